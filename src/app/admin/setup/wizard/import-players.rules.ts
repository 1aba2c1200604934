import type { ClubPersonKnown } from '../../../core/data/people/known-people.rules';
import type { LeagueSize } from '../../../domain/season-changes/league-size.rules';
import type { PeopleChosen } from '../../../core/names/people-meant.rules';
import {
  parsePastedPlayers,
  type PastedListScene,
  type PastedPlayer,
  type PastedWarning,
} from '../../shared/pasted-players.rules';

/** "active" is in a division, "substitute" is a substitute of the league, and "outside" is only in the club. */
export type SetupImportStatus = PastedPlayer['status'];
export type SetupImportWarning = PastedWarning | 'invalid_division';

export interface SetupImportLine extends Pick<PastedPlayer, 'displayName' | 'meant' | 'unknownStatus'> {
  /** The number of the player on the list, which can differ from the line in the text. */
  readonly lineNumber: number;
  readonly nickname?: string;
  readonly email?: string;
  readonly status: SetupImportStatus;
  readonly divisionNumber?: number;
  readonly divisionLabel: string;
  readonly warningCodes: readonly SetupImportWarning[];
  readonly valid: boolean;
}

export const importHeader = 'Nome; Nickname; Email; Estado; Divisão';

const statusWords: Readonly<Record<SetupImportStatus, string>> = {
  active: 'na liga',
  substitute: 'suplente',
  outside: 'fora da liga',
};

/**
 * The text with the players placed in a league of another size. They stay in their order, from the first division down,
 * and those without a place become substitutes.
 */
export function textForSize(
  text: string,
  lines: readonly SetupImportLine[],
  { divisionsCount, playersPerDivision }: LeagueSize,
): string {
  const placed = lines
    .filter(({ divisionNumber }) => divisionNumber !== undefined)
    .sort((a, b) => a.divisionNumber! - b.divisionNumber!);
  const places = divisionsCount * playersPerDivision;
  const next = new Map(
    placed.slice(0, places).map((line, place) => [line, Math.floor(place / playersPerDivision) + 1]),
  );
  if (placed.every((line) => next.get(line) === line.divisionNumber)) return text;
  const rows = lines.map((line) => {
    const { displayName, nickname = '', email = '' } = line;
    const number = next.get(line);
    const status = line.divisionNumber !== undefined && number === undefined ? 'substitute' : line.status;
    return [displayName, nickname, email, statusWords[status], number ?? ''].join('; ');
  });
  return [importHeader, ...rows].join('\n');
}

export const getDivisionName = (number: number): string => `Divisão ${number}`;

/**
 * Returns an entry for each player in the pasted text. Only a missing name makes it invalid. Players who share the
 * address of another person in the list or the club get a warning, but remain separate people.
 */
export function parseImportPlayers(
  text: string,
  divisionsCount: number,
  clubPeople?: readonly ClubPersonKnown[],
  chosen?: PeopleChosen,
  writer?: PastedListScene['writer'],
): SetupImportLine[] {
  const lastDivision = Number.isInteger(divisionsCount) && divisionsCount > 0 ? divisionsCount : 1;
  const players = parsePastedPlayers(text, { clubPeople, chosen, writer, hasSeveralInLine: true });
  return players.map((player, index) => {
    const { displayName, nickname, email, status: wanted, division, warningCodes, meant, unknownStatus } = player;
    const digits = wanted === 'active' ? /\d+/.exec(division)?.[0] : undefined;
    const number = Number(digits);
    const isDivision = number >= 1 && number <= lastDivision;
    const status = wanted === 'active' && !isDivision ? 'outside' : wanted;
    return {
      lineNumber: index + 1,
      displayName,
      nickname: nickname || undefined,
      email: email || undefined,
      status,
      divisionNumber: isDivision ? number : undefined,
      divisionLabel: isDivision ? getDivisionName(number) : status === 'substitute' ? 'Suplente geral' : 'Fora da liga',
      warningCodes: digits === undefined || isDivision ? warningCodes : [...warningCodes, 'invalid_division'],
      valid: displayName !== '',
      meant,
      unknownStatus,
    };
  });
}
