import type { ClubPersonKnown } from '../../core/data/people/known-people.rules';
import {
  peopleMeant,
  type DescribedPerson,
  type PeopleChosen,
  type PersonMeant,
} from '../../core/names/people-meant.rules';
import { emailKey, foldText, isEmailAddress, personNameKey } from '../../core/names/text-keys';
import { addressesIn, columns, inTheirColumns, playersIn } from './pasted-cells.rules';
import { hasDivisionFirst } from './pasted-columns.rules';
import { isPlacement, type PastedHeading, type PastedStatus } from './pasted-headings.rules';
import { pastedLines } from './pasted-lines.rules';

/** The possible warnings about a pasted player, in the order in which they are shown. */
export type PastedWarning =
  | 'missing_name'
  | 'duplicate_identity'
  | 'odd_name'
  | 'invalid_email'
  | 'several_emails'
  | 'shared_email'
  | 'unknown_status'
  | 'several_people'
  | 'maybe_known'
  | 'disabled';

/** One player of a pasted list. Missing fields are "". */
interface PlayerLine extends Required<DescribedPerson> {
  /** The line in the pasted text. Blank lines and headers count, too. */
  readonly lineNumber: number;
  readonly status: PastedStatus;
  /** The division as typed in the list. */
  readonly division: string;
  /** The status as typed, if it is not one of this app, such as "lesionado". The player counts as "active". */
  readonly unknownStatus?: string;
  /** Whether the line has other addresses, too. Only the first one counts. */
  readonly hasOtherEmails: boolean;
}

export interface PastedPlayer extends PlayerLine {
  readonly warningCodes: readonly PastedWarning[];
  /** The player card that the line refers to. */
  readonly meant: PersonMeant<ClubPersonKnown>;
}

export interface PastedListScene {
  readonly clubPeople?: readonly ClubPersonKnown[];
  readonly chosen?: PeopleChosen;
  /** The user who enters the list. */
  readonly writer?: { readonly name: string; readonly email: string } | null;
  /** Reads several players from a line of more than five cells. Otherwise the cells after the fifth are ignored. */
  readonly hasSeveralInLine?: boolean;
  /** If locked, players without a status and a division stay outside the league. */
  readonly isSeasonLocked?: boolean;
}

function parsePlayerStatus(cell: string, usual: PastedStatus = 'active'): PastedStatus {
  const status = foldText(cell);
  if (status === '') return usual;
  if (/supl|^reserv|^sub(stitutes?)?$/.test(status)) return 'substitute';
  return /fora|fuera|^outside|inactiv|inativ|disabled/.test(status) ? 'outside' : 'active';
}

/** Moves a status such as "suplente" out of the column of the divisions. */
const statusAndDivision = ([said = '', typed = '']: readonly string[]): readonly string[] =>
  said === '' && parsePlayerStatus(typed) !== 'active' ? [typed] : [said, typed];

const looksLikeSetupDivisionValue = (cell: string): boolean => /^(-|sem divisao|divisao.*|\d+)?$/.test(foldText(cell));

function expandSetupImportLine(cells: readonly string[]): (readonly string[])[] {
  if (cells.length <= columns) return [cells];
  const players: string[][] = [];
  for (let next = 0; next < cells.length;) {
    const player = [0, 1, 2, 3].map((place) => cells[next + place] ?? '');
    next += player.length;
    if (player.every((cell) => cell === '')) continue;
    const division = cells[next];
    const takesDivision =
      division !== undefined && (parsePlayerStatus(player[3]!) === 'active' || looksLikeSetupDivisionValue(division));
    if (takesDivision) next += 1;
    players.push([...player, takesDivision ? division : '']);
  }
  return players.filter(([name]) => name !== '');
}

const capitals = /^[^\p{Ll}]*\p{Lu}{3}[^\p{Ll}]*$/u;
const smallWords = /(?<= )(da|das|de|del|do|dos|e|la|y)(?= )/gi;
/** Clubs often keep names in capitals: "JOÃO DA SILVA" becomes "João da Silva". */
const withoutCapitals = (name: string): string =>
  capitals.test(name)
    ? name
        .toLowerCase()
        .replace(/(?<!\p{L})\p{L}/gu, (letter) => letter.toUpperCase())
        .replace(smallWords, (word) => word.toLowerCase())
    : name;

/** Matches "Eva (suplente)" and "Ana - Divisão 1", but not "João (2)", which tells namesakes apart. */
const noted = /^(.+?)(?: ?[([]| [-–—] |: )(\D[^)\]]*|\d+\D[^)\]]*)[)\]]?$/;

/** Moves a status or a division behind a name to its column. */
function withoutNote([typed = '', nickname = '', email = '', ...about]: readonly string[]): readonly string[] {
  const [, name = typed, note = ''] = noted.exec(typed) ?? [];
  const isFree = about.every((cell) => cell === '') && isPlacement(note);
  return isFree ? inTheirColumns([name, nickname, email, note]) : [typed, nickname, email, ...about];
}

/** The columns of each player. */
const fieldsIn = (cells: readonly string[], hasSeveral = false): (readonly string[])[] =>
  (hasSeveral ? expandSetupImportLine(cells) : [cells])
    .flatMap((player) => playersIn(inTheirColumns(player.slice(0, columns))))
    .map(withoutNote);

/** Says that a player takes part, so it needs no warning. */
const takesPart = /^(confirmad[oa]|confirmed|inscrit[oa]|efetiv[oa]|titular|pag[oa]|pagad[oa]|paid|ok|sim|si|yes)$/;

/**
 * Matches titles, days and times, and "Eva e Gil", "Eva - Gil" or "Ana Reis e Rui Sá", but not "João Reis e Sousa". They
 * still count as a player.
 */
const oddName =
  /^((segunda|terca|quarta|quinta|sexta|sabado|lune|marte|miercole|jueve|vierne|\w+day)s?|nome|nombre|name|email|inscritos|jogadores|jugadores|players|campo|pista|court|nivel|level|categoria|category|lista?|liga|league|torneio|torneo|tournament|clube?|padel|epoca|temporada|season|divisao|division|grupo|group|serie|dupla|pareja|equipa|equipo|team)\b|\d ?h| [-–—] \p{L}|^\p{L}+ (e|y|and) \p{L}| (e|y|and) \p{L}+ \p{L}/u;

function extractSetupImportPlayerLines(
  text: string,
  { hasSeveralInLine, isSeasonLocked }: PastedListScene,
): PlayerLine[] {
  const players: PlayerLine[] = [];
  let above: PastedHeading = {};
  const lines = pastedLines(text).map((line) => {
    const described = line.players.flatMap((cells) => fieldsIn(cells, hasSeveralInLine));
    const first = line.header !== undefined && hasDivisionFirst(line.header) && described[0]?.[columns - 1];
    return { ...line, described, first };
  });
  // Divisions left of the names can be merged cells, which count for the rows below them. Then none is repeated.
  const divisions = lines.flatMap(({ first }) => first || []);
  const areMerged = new Set(divisions).size === divisions.length;
  for (const { lineNumber, heading, described, first } of lines) {
    if (heading) above = heading;
    if (first) above = areMerged ? { division: first } : {};
    for (const [name = '', nickname = '', addresses = '', ...about] of described) {
      const [email = '', ...otherEmails] = addressesIn(addresses);
      const [said = '', typed = ''] = statusAndDivision(about);
      const division = typed || (parsePlayerStatus(said) === 'active' && above.division) || '';
      const status = parsePlayerStatus(said, division ? 'active' : isSeasonLocked ? 'outside' : above.status);
      const isKnown = status !== 'active' || isPlacement(said) || takesPart.test(foldText(said));
      players.push({
        ...{ lineNumber, displayName: withoutCapitals(name), nickname, email, status, division },
        unknownStatus: said && !isKnown ? said : undefined,
        hasOtherEmails: otherEmails.length > 0,
      });
    }
  }
  return players;
}

/**
 * Adds the admin's email address to the line with their name, because it links the new card to their account. Requires
 * the full name: a first name alone may belong to another person.
 */
function withOwnAddress(lines: readonly PlayerLine[], { writer }: PastedListScene): readonly PlayerLine[] {
  const [name, email] = [personNameKey(writer?.name ?? ''), emailKey(writer?.email)];
  const own = lines.filter(({ displayName }) => personNameKey(displayName) === name);
  const isTheirs = name.includes(' ') && own.length === 1 && lines.every((line) => emailKey(line.email) !== email);
  return lines.map((line) => (isTheirs && line === own[0] && !line.email ? { ...line, email } : line));
}

/** Reads a pasted list of players, for all dialogs that accept one. The dialogs have the texts of the warnings. */
export function parsePastedPlayers(text: string, scene: PastedListScene): PastedPlayer[] {
  const { clubPeople = [], chosen } = scene;
  const lines = withOwnAddress(extractSetupImportPlayerLines(text, scene), scene);
  const meant = peopleMeant(lines, clubPeople, chosen);
  const addresses = new Set(clubPeople.flatMap(({ emails }) => emails));
  return lines.map((line, index) => {
    const { person, isOpen, isRepeated, among, key } = meant[index]!;
    const [name, email] = [foldText(line.displayName), emailKey(line.email)];
    const isNew = !person && !isOpen;
    const warnings: Readonly<Record<PastedWarning, boolean>> = {
      missing_name: name === '',
      duplicate_identity: isRepeated,
      odd_name: oddName.test(name) || takesPart.test(name) || isPlacement(name),
      invalid_email: email !== '' && !isEmailAddress(email),
      several_emails: line.hasOtherEmails,
      shared_email: isNew && email !== '' && addresses.has(email),
      unknown_status: line.unknownStatus !== undefined,
      several_people: isOpen,
      maybe_known: isNew && among.length > 0 && !chosen?.has(key),
      disabled: person?.isDisabled === true,
    };
    addresses.add(email);
    const warningCodes = (Object.keys(warnings) as PastedWarning[]).filter((code) => warnings[code]);
    return { ...line, warningCodes, meant: meant[index]! };
  });
}
