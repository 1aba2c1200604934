import { isFirstName } from './first-names';
import { cellsOf } from './pasted-cells.rules';
import { isPerson, nameAt, type Name } from './pasted-names.rules';
import { columnOf, isAboutPlayers, smallWord, type Column } from './pasted-words.rules';

/** A part of a line: a name, an address, or what is said about a player. */
export interface Part {
  readonly text: string;
  /** What stands in front of it: the number of its column, a separator such as ",", or both. */
  readonly by: string;
  /** What the title of its column says. */
  readonly column?: Column;
  readonly name?: Name;
}

/** Separates the words of a sentence from a name in it. */
export const inside = '\v';
/** Matches what separates people, addresses and remarks, but not the comma in "4,5". */
const joint =
  /\s*([\v&<>•]|\+(?!\S*@)|(?<!\d)[,:/;|]|[,:/](?!\d)|…|\s[-–—]+|[-–—]+(?=\s|$)|\s(?=[^\s,;:/|]+@)|(?<=@[^\s,;:/|]+)\s)\s*/u;
/** Matches the word between two people, as in "Ana e Rui", but not in "João Reis e Sousa". */
const and =
  /(?<=\p{Lu}[^\s,;/]*|\)) (?!(?<=^\P{L}*\p{Lu}\p{L}* \p{Lu}\p{L}* )[eyi] \p{Lu}\p{L}*$)(e|y|i|and|com|con|with|x|vs\.?) (?=(?:([oa]) )?(\p{Lu}[^\s,;/]*)( \p{Lu})?)/gu;
/** Matches it in "ana reis e rui sá". */
const smallAnd = /^([^\p{Lu}]+) (?:e|y|and) (?=(\p{Ll}+)[^\p{Lu}]*$)/u;
/** Matches the word before a name in a sentence, as in "Em primeira ficam o Rui e a Ana". */
const mention =
  /(?<!\p{L}|@\S*|, (?=[oa] ))(\p{Ll}+[,:.!]?|\p{Lu}\p{Ll}+(?= [oa] )) ((?:[oa]s?|el|la) )?(?=(\p{Lu}[^\s,;/]*)( \p{Lu}|, ?\p{Lu})?)/gu;
/** Matches a nickname, as in 'Bernardo Costa "Bé"' and "Rajesh (Raj) Patel". */
const quoted =
  /(?:(?<=\p{L}[^:]*)|(?="[^"]+" \p{Lu}))["“”«]+([^"“”«»,]+)["“”»]+ ?|(?<=^\P{L}*\p{Lu}\p{L}+ )\((\p{Lu}\p{L}+)\) (?=\p{Lu})/u;

const separatorOf = (typed = ''): string => typed.replace(/(?<=\S) +| +(?=\S)/g, '').replace(/[–—-]+/, '-');

/** Whether `and` has found a word between two people. In "João Sousa e Silva Pinto", it belongs to a name. */
function isBetweenPeople([word = '', article, next = '', surname, at, text = '']: readonly string[]): boolean {
  const before = text
    .slice(0, Number(at))
    .split(/[,&] */)
    .at(-1)!;
  const isAlone = !before.includes(' ');
  if (article || isFirstName(next)) return true;
  return isAlone ? isFirstName(before) || surname !== undefined : surname !== undefined && !/^[eyi]$/.test(word);
}

/** The parts of a text in a column. */
export function partsIn(typed: string, column = ''): readonly Part[] {
  const [all = '', one, two] = quoted.exec(typed) ?? [];
  const pieces = typed
    .replace(all, '')
    .replace(/["“”«»]/g, '')
    .replace(/ {2,}/g, ' ')
    .replace(/[^\p{L}\p{M}\d)?❌."”»]+$/u, '')
    .replace(smallAnd, (whole, first: string, next: string) => (isFirstName(next) ? `${first} & ` : whole))
    .replace(and, (whole, ...found: string[]) => (isBetweenPeople(found) ? ' & ' : whole))
    .replace(mention, (whole, word: string, article: string | undefined, next: string, more?: string) =>
      isFirstName(next) && (smallWord.test(word) ? article : (article ?? more)) ? `${word}${inside}` : whole,
    )
    .split(/\s*\(([^()]*)(?:\)|$)/);
  const parts = pieces.flatMap((piece, index) => {
    if (index % 2 === 1) return { by: '(', text: piece.replaceAll(inside, ' ') };
    const split = piece.split(joint);
    return split.flatMap((text, place) => (place % 2 === 0 ? { by: separatorOf(split[place - 1]), text } : []));
  });
  return [...parts, ...(all ? [{ by: '"', text: (one ?? two)! }] : [])]
    .filter(({ text }) => /[\p{L}\d❌?]/u.test(text))
    .map(({ by, text }) => ({ by: `${column}${by}`, text, name: /\S@/.test(text) ? undefined : nameAt(text) }));
}

/** The parts of a text that starts with a name, even if it looks like something else. */
export function namedParts(typed: string, column = ''): readonly Part[] {
  const [first, ...others] = partsIn(typed, column);
  const name = first && nameAt(first.text, true);
  return name ? [{ ...first, column: 'name', name }, ...others] : others;
}

/** Separates a name from what follows it, as in "Ana Reis 2". */
export const withRests = (parts: readonly Part[]): readonly Part[] =>
  parts.flatMap((part) =>
    part.name?.rest ? [part, { by: `${/^\d*/.exec(part.by)![0]} `, text: part.name.rest }] : part,
  );

export const separatorIn = (line: string): string | undefined => ['\t', ';', '|'].find((one) => line.includes(one));

/** The parts of a line that isn't below a header. */
export function partsOf(line: string): readonly Part[] {
  const separator = separatorIn(line);
  // "Nome: Ana" and "Email: ana@x.test"
  const [, label = '', value = ''] = /^\P{L}*([^:\t]+): *(.*)$/u.exec(line) ?? [];
  const column = /^(to|para|b?cc|cco)$/i.test(label) ? 'name' : isAboutPlayers(label) ? undefined : columnOf(label);
  const [cell = value, ...cells] = separator ? cellsOf(column === 'name' ? value : line, separator) : [];
  if (column === 'name') return [...namedParts(cell), ...cells.flatMap((text, place) => partsIn(text, `${place + 1}`))];
  if (separator) return [cell, ...cells].flatMap((text, place) => partsIn(text, `${place}`));
  if (!value && column && !isPerson(label)) return [];
  if (!column || !value || column === 'pair' || partsIn(value).some(({ name }) => name?.isKnown)) return partsIn(line);
  return [{ by: ':', text: value, column }];
}
