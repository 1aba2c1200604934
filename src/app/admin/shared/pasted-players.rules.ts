import type { ClubPersonKnown } from '../../core/data/people/known-people.rules';
import {
  peopleMeant,
  type DescribedPerson,
  type PeopleChosen,
  type PersonMeant,
} from '../../core/names/people-meant.rules';
import { emailKey, foldText, isEmailAddress, personNameKey } from '../../core/names/text-keys';
import { columns, inTheirColumns, pastedCells } from './pasted-cells.rules';
import { cellReaderFor } from './pasted-columns.rules';
import { isPlacement, type PastedHeading, type PastedStatus } from './pasted-headings.rules';
import { pastedLines } from './pasted-lines.rules';

/** The possible warnings about a pasted player, in the order in which they are shown. */
export type PastedWarning =
  | 'missing_name'
  | 'duplicate_identity'
  | 'invalid_email'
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
  if (/supl|^sub(stitutes?)?$/.test(status)) return 'substitute';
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

function extractSetupImportPlayerLines(
  text: string,
  { hasSeveralInLine, isSeasonLocked }: PastedListScene,
): PlayerLine[] {
  const players: PlayerLine[] = [];
  let cellsOf: (line: string) => string[] = pastedCells;
  let above: PastedHeading = {};
  for (const { text: line, lineNumber, kind, heading } of pastedLines(text)) {
    if (kind === 'header') cellsOf = cellReaderFor(line);
    if (heading) above = heading;
    if (kind !== 'player') continue;
    const cells = cellsOf(line);
    for (const player of hasSeveralInLine ? expandSetupImportLine(cells) : [cells]) {
      const fields = inTheirColumns(player.slice(0, columns));
      const [displayName = '', nickname = '', email = '', ...about] = fields;
      const [said = '', typed = ''] = statusAndDivision(about);
      const division = typed || (parsePlayerStatus(said) === 'active' && above.division) || '';
      const status = parsePlayerStatus(said, division ? 'active' : isSeasonLocked ? 'outside' : above.status);
      const unknownStatus = said && status === 'active' && !isPlacement(said) ? said : undefined;
      players.push({ lineNumber, displayName, nickname, email, status, division, unknownStatus });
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
      invalid_email: email !== '' && !isEmailAddress(email),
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
