import { foldText } from '../../core/names/text-keys';
import { isFirstName } from './first-names';
import { alsoSurname, isListWord, saidIn, isAboutPlayers, smallWord, statusIn } from './pasted-words.rules';

/** A name at the start of a text. */
export interface Name {
  readonly name: string;
  /** What follows the name. */
  readonly rest: string;
  /** Whether it starts with a usual first name. Otherwise, it may be something else, such as "Vila Nova". */
  readonly isKnown: boolean;
  /** Whether it consists of first names only, as "Ana" and "Ana Rita". */
  readonly isGiven: boolean;
  /** Whether it is in small letters. */
  readonly isSmall: boolean;
  /** Whether it may have another part, as in "Ana reis". */
  readonly isOdd: boolean;
}

const capital = /^(\p{Ll}{0,3}['’-])?\p{Lu}[\p{L}\p{M}'’‘ʼ`´.-]*$/u;
const small = /^\p{Ll}[\p{L}\p{M}'’‘ʼ`´.-]*$/u;
/** Matches "Ana Padel" in a phone, "Rui Suplente" and "Ana Reis Pagou". Any other word can be a surname. */
const remarkLast =
  / (padel|tenn?is|supl(ente)?s?|substitut\w*)$| \S+ (new|yes|s[iy]m?|nao|no|paid|pag[oa]u?|falta|ok|nivel|level)$/;
const courtesy =
  /^(?:(?:sra?|dra?|dña|don|doña|dona|mrs?|ms|miss|rev|fr|prof[ae]?|doutora?|eng[ao]?|enf[ao]?)\b\.?[ºª]? )+(?=\p{Lu})/iu;
/** Matches "REIS Ana". */
const surnameFirst = /^((?:Ma?c)?\p{Lu}['’]?\p{Lu}[\p{Lu}'’ -]+) (\p{Lu}\p{Ll}+(?: \p{Lu}\p{Ll}+)*)/u;

/** Clubs often keep names in capitals: "JOÃO DA SILVA" becomes "João da Silva". */
export const withUsualCapitals = (text: string): string =>
  /^[^\p{Ll}@]*\p{Lu}{3}[^\p{Ll}@]*$/u.test(text)
    ? text
        .toLowerCase()
        .replace(/(?<!\p{L})\p{L}[\p{L}\p{M}]*/gu, (word) =>
          smallWord.test(word) ? word : word[0]!.toUpperCase() + word.slice(1),
        )
    : text;

/** Removes a list number, a title such as "Dr." and the article in "o Rui". */
const withoutStart = (text: string): string =>
  text
    .replace(/^(?:(?:\p{Lu}\d|\d[ºª]?\p{Lu}|\p{L}\)|l\.)(?= )|[^\p{L}]|[ºª])+/u, '')
    .replace(courtesy, '')
    .replace(/^(?:(?:d\.|[oa]s?|el|la|en|na) |l['’])(?=(\p{Lu}\S*))/iu, (article, next: string) =>
      /^\p{Lu}/u.test(article) && !isFirstName(next) ? article : '',
    )
    .replace(surnameFirst, (typed, surname: string, first: string) =>
      isFirstName(first) || !isListWord(surname) ? `${first} ${withUsualCapitals(surname)}` : typed,
    );

/** Whether words are a title, such as "Torneio Verão 2026". In a column of names, "Nao Tanaka" is a person. */
const isTitle = (text: string, isCertain: boolean): boolean =>
  isCertain
    ? /\d/.test(text) && text.split(' ').every((word) => isListWord(word) || /\d/.test(word))
    : text
        .replace(/ \d.*/, '')
        .split(' ')
        .some((word, place) => isListWord(word) && !(place > 0 && alsoSurname.test(foldText(word))));

/** How many of the words belong to the name. */
function countIn(words: readonly string[], isSmall: boolean): number {
  const isName = (word: string, place: number) => {
    const last = foldText(words.slice(Math.max(0, place - 2), place + 1).join(' '));
    if (/['’]s$/.test(word) || remarkLast.test(last)) return false;
    return isSmall ? small.test(word) : capital.test(word) && !(place > 0 && isListWord(words[0]!) && isListWord(word));
  };
  let count = 0;
  for (const [place, word] of words.entries())
    if (isName(word, place)) count = place + 1;
    // "João da Silva" and "Luis filipe Coelho"
    else if (!smallWord.test(word) && (place === 0 || word.length < 3 || !isFirstName(word))) break;
  return count;
}

/** Whether "costa" in "Ana costa" is a part of the name. In "Ana canta fado", the words say something else. */
const areSurnames = (words: readonly string[]): boolean =>
  words.length > 0 &&
  words.length < 4 &&
  words.every((word) =>
    smallWord.test(word)
      ? !/^([eyi]|el|l[ao])$/.test(word)
      : small.test(word) && word.length !== 2 && !isListWord(word),
  ) &&
  !isAboutPlayers(words.join(' '));

/** Whether words behind an unusual name make it something else, such as "Comprar bolas". */
const isTalk = (rest: string): boolean =>
  /\p{L}/u.test(rest) &&
  !/^\d\S*( \p{Ll}+)?$/u.test(rest) &&
  !(rest.split(' ').length < 5 && (statusIn(rest) ?? saidIn(rest).division));

/** The name at the start of a text, or undefined. If `isCertain`, the text is in a column of names. */
export function nameAt(typed: string, isCertain = false): Name | undefined {
  // "josé Santos"
  const text = withUsualCapitals(withoutStart(typed)).replace(/^\p{Ll}+(?= \p{Lu}\p{Ll})/u, (word) =>
    isFirstName(word) ? word[0]!.toUpperCase() + word.slice(1) : word,
  );
  const isSmall = !/\p{Lu}/u.test(text);
  // Clubs try out the app with "Jogador 1".
  if (/^(jogador|jugador|player) (\d+|[a-z])$/i.test(text))
    return { name: text, rest: '', isKnown: true, isGiven: false, isSmall, isOdd: false };
  const words = text.split(' ');
  // "J. Smith"
  const isShort = /^\p{Lu}\.? (\p{Lu}\.? )?\p{Lu}\p{Ll}/u.test(text) && !isListWord(words[1]!);
  const isKnown = isShort || isFirstName(words[0]!);
  if (!isKnown && isTitle(text, isCertain && !isSmall)) return undefined;
  const count = countIn(words, isSmall);
  const name = words.slice(0, count).join(' ');
  const rest = words.slice(count).join(' ');
  if (name.length < 2) return undefined;
  if (!isKnown && !isCertain && (isTalk(rest) || (isSmall && count > 3))) return undefined;
  // "Na 2ª", "Santiago Padel Club" and "Summer League"
  if (count === 1 && !isCertain && rest && isListWord(name)) return undefined;
  if (count === 1 && !isCertain && /^\D+ /.test(rest) && isListWord(rest) && !isAboutPlayers(rest)) return undefined;
  const isGiven = words.slice(0, count).every((word) => smallWord.test(word) || isFirstName(word));
  const isLonger = (count === 1 || isGiven) && areSurnames(words.slice(count));
  // "João Reis e Paz" may be two people.
  const areTwo = / [eyi] \S+ \S/.test(name) || (/ [eyi] \S+$/.test(name) && isFirstName(words[count - 1]!));
  return {
    name: isLonger ? `${name} ${rest}` : name,
    rest: isLonger ? '' : rest,
    isKnown: isKnown || isCertain,
    isGiven,
    isSmall,
    isOdd: isLonger || areTwo || / (\p{Lu}\S* ){5}/u.test(name),
  };
}

export const isPerson = (text = ''): boolean => nameAt(text)?.isKnown === true;
