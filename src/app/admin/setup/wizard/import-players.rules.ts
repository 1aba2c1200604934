import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { divisionNumberOf } from '../../../core/names/competition-id.rules';
import type { ClubPersonKnown } from '../../../core/data/people/known-people.rules';
import {
  maySayTheSame,
  peopleMeant,
  type DescribedPerson,
  type PeopleChosen,
  type PersonMeant,
} from '../../../core/names/people-meant.rules';
import { emailKey, foldText, isEmailAddress } from '../../../core/names/text-keys';
import {
  cellsBelow,
  cellsUnder,
  isEmptyLine,
  isPlayerBulkImportHeaderLine,
  pastedCells,
  pastedHeading,
  pastedStatus,
  type PastedHeading,
  type PastedStatus,
} from '../../shared/pasted-players.rules';

/** In a division of the league, a substitute for all of it, or in the club only. */
export type SetupImportStatus = PastedStatus;
export type SetupImportWarning =
  | 'missing_name'
  | 'duplicate_identity'
  | 'invalid_division'
  | 'invalid_email'
  | 'shared_email'
  | 'several_people'
  | 'maybe_known'
  | 'disabled';

export interface SetupImportLine {
  /** Its place among the players, whatever the lines of the text. */
  readonly lineNumber: number;
  readonly displayName: string;
  readonly nickname?: string;
  readonly email?: string;
  readonly status: SetupImportStatus;
  readonly divisionNumber?: number;
  readonly divisionLabel: string;
  readonly warningCodes: readonly SetupImportWarning[];
  readonly valid: boolean;
  /** Whom of the club the line means: their card takes the place in the league. */
  readonly meant: PersonMeant<ClubPersonKnown>;
}

/** Whoever enters the list. */
interface ListWriter {
  readonly name: string;
  readonly email: string;
}

export const importHeader = 'Nome; Nickname; Email; Estado; Divisão';

/** Players who are stored already, as they would have been entered. */
export const textOfPlayers = (places: readonly DivisionMember[], people: readonly ClubPersonKnown[]): string =>
  [
    importHeader,
    ...places.map(({ displayName, nickname = '', clubPlayerId, leagueStatus, divisionId }) => {
      const email = people.find(({ id }) => id === clubPlayerId)?.email ?? '';
      const status =
        leagueStatus === 'substitute' ? 'suplente' : leagueStatus === 'inactive' ? 'fora da liga' : 'na liga';
      return [displayName, nickname, email, status, divisionNumberOf(divisionId) ?? ''].join('; ');
    }),
  ].join('\n');

const fieldCount = 5;
const parsePlayerStatus = (field: string, usual: PastedStatus = 'active'): SetupImportStatus =>
  pastedStatus(field) ?? usual;

const looksLikeSetupDivisionValue = (field: string): boolean =>
  /^(-|sem divisao|divisao.*|\d+)?$/.test(foldText(field));

/** A line copied from a table may hold several players, one after the other. */
function expandSetupImportLine(fields: string[]): string[][] {
  if (fields.length <= fieldCount) return [fields];
  const players: string[][] = [];
  for (let next = 0; next < fields.length;) {
    const player = [0, 1, 2, 3].map((place) => fields[next + place] ?? '');
    next += player.length;
    if (player.every((field) => field === '')) continue;
    const division = fields[next];
    const takesDivision =
      division !== undefined &&
      (parsePlayerStatus(player[3] ?? '') === 'active' || looksLikeSetupDivisionValue(division));
    if (takesDivision) next += 1;
    players.push([...player, takesDivision ? division : '']);
  }
  return players.filter(([name]) => name !== '');
}

interface PlayerFields {
  readonly fields: readonly string[];
  /** What the heading above says of whoever has neither status nor division. */
  readonly usual?: PastedStatus;
}

function extractSetupImportPlayerLines(text: string): PlayerFields[] {
  const lines = text.split(/\r\n?|\n/).filter((line) => !isEmptyLine(line));
  const header = lines.slice(0, 1).find(isPlayerBulkImportHeaderLine);
  const cellsOf = header === undefined ? pastedCells : cellsBelow(header);
  let above: PastedHeading | undefined;
  return lines.slice(header === undefined ? 0 : 1).flatMap((line) => {
    const heading = pastedHeading(line);
    above = heading ?? above;
    if (heading) return [];
    return expandSetupImportLine(cellsOf(line)).map((fields) => ({
      fields: cellsUnder(fields, above),
      usual: above?.status,
    }));
  });
}

export const getDivisionName = (number: number): string => `Divisão ${number}`;

/**
 * One entry for each player in the pasted text; only a player without a name stands in the way. Whoever has an address that
 * somebody else of the list or of the club had before is told, and stays a person of their own.
 */
export function parseImportPlayers(
  text: string,
  divisionsCount: number,
  people: readonly ClubPersonKnown[] = [],
  chosen?: PeopleChosen,
  writer?: ListWriter | null,
): SetupImportLine[] {
  const lines = withOwnAddress(parseLines(text, divisionsCount), writer);
  const meant = peopleMeant(lines, people, chosen);
  const addresses = new Set(people.flatMap(({ emails }) => emails));
  return lines.map((line, index) => {
    const { person, isOpen, among } = meant[index]!;
    const email = emailKey(line.email);
    const warnings = {
      invalid_email: email !== '' && !isEmailAddress(email),
      shared_email: email !== '' && !person && !isOpen && addresses.has(email),
      several_people: isOpen,
      maybe_known: !person && !isOpen && among.length > 0 && !chosen?.has(meant[index]!.key),
      disabled: person?.isDisabled === true,
    };
    addresses.add(email);
    const found = (Object.keys(warnings) as (keyof typeof warnings)[]).filter((code) => warnings[code]);
    return { ...line, warningCodes: [...line.warningCodes, ...found], meant: meant[index]! };
  });
}

/**
 * Who runs a club and plays in it writes down the own name, and no address: by it the place becomes that of their account.
 * A first name alone may be anybody's.
 */
function withOwnAddress<L extends DescribedPerson>(lines: readonly L[], writer: ListWriter | null | undefined): L[] {
  const [name, email] = [foldText(writer?.name ?? ''), emailKey(writer?.email)];
  const own = lines.filter(({ displayName }) => foldText(displayName) === name);
  const isTheirs = name.includes(' ') && own.length === 1 && lines.every((line) => emailKey(line.email) !== email);
  return lines.map((line) => (isTheirs && line === own[0] && !line.email ? { ...line, email } : line));
}

function parseLines(text: string, divisionsCount: number): Omit<SetupImportLine, 'meant'>[] {
  const lastDivision = Number.isInteger(divisionsCount) && divisionsCount > 0 ? divisionsCount : 1;
  const seen = new Map<string, DescribedPerson[]>();
  return extractSetupImportPlayerLines(text).map(({ fields, usual }, index) => {
    const [displayName = '', nickname = '', email = '', statusField = '', divisionField = ''] = fields;
    const wanted = parsePlayerStatus(statusField, divisionField ? 'active' : usual);
    const digits = /\d+/.exec(divisionField)?.[0];
    const number = wanted === 'active' && digits !== undefined ? Number(digits) : undefined;
    const isDivision = number !== undefined && number >= 1 && number <= lastDivision;
    const status = wanted === 'active' && !isDivision ? 'outside' : wanted;

    const said = { displayName, nickname, email };
    const warningCodes: SetupImportWarning[] = [];
    if (!displayName) warningCodes.push('missing_name');
    const namesakes = seen.get(foldText(displayName)) ?? [];
    if (namesakes.some((other) => maySayTheSame(said, other))) warningCodes.push('duplicate_identity');
    if (number !== undefined && !isDivision) warningCodes.push('invalid_division');
    seen.set(foldText(displayName), [...namesakes, said]);

    return {
      lineNumber: index + 1,
      displayName,
      nickname: nickname || undefined,
      email: email || undefined,
      status,
      divisionNumber: isDivision ? number : undefined,
      divisionLabel: isDivision ? getDivisionName(number) : status === 'substitute' ? 'Suplente geral' : 'Fora da liga',
      warningCodes,
      valid: displayName !== '',
    };
  });
}
