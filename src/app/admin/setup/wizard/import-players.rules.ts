import type { ClubPersonKnown } from '../../../core/data/people/known-people.rules';
import { surplusPlayers, type LeagueSize } from '../../../domain/season-changes/league-size.rules';
import type { PeopleChosen } from '../../../core/names/people-meant.rules';
import { foldText } from '../../../core/names/text-keys';
import { divisionNumberIn } from '../../shared/pasted-cells.rules';
import {
  parsePastedPlayers,
  type PastedListScene,
  type PastedPlayer,
  type PastedWarning,
} from '../../shared/pasted-players.rules';

/** "active" is in a division, "substitute" is a substitute of the league, and "outside" is only in the club. */
export type SetupImportStatus = PastedPlayer['status'];
export type SetupImportWarning = PastedWarning | 'invalid_division';

export interface SetupImportLine extends Pick<PastedPlayer, 'displayName' | 'meant' | 'unknownStatus' | 'unused'> {
  /** The number of the player on the list, which can differ from the line in the text. */
  readonly lineNumber: number;
  /** The line in the text. */
  readonly textLine: number;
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

/** A list of players for a league of another size. */
export interface ResizedList {
  readonly text: string;
  /** The players who become substitutes, because the league has no place for them. */
  readonly substitutes: readonly SetupImportLine[];
}

/**
 * Fits a list to a league of another size. Players only change their division if the league needs another number of
 * divisions. Then all divisions are filled again from the first one down, in the present order.
 */
export function resizedList(
  text: string,
  lines: readonly SetupImportLine[],
  before: LeagueSize,
  size: LeagueSize,
): ResizedList {
  const placed = lines
    .filter(({ divisionNumber }) => divisionNumber !== undefined)
    .sort((a, b) => a.divisionNumber! - b.divisionNumber!);
  const last = placed.at(-1)?.divisionNumber ?? 0;
  // Players with a status such as "lesionado" are the first to lose their place.
  const divisions = Array.from({ length: last }, (_, index) =>
    placed
      .filter(({ divisionNumber }) => divisionNumber === index + 1)
      .sort((a, b) => Number(a.unknownStatus !== undefined) - Number(b.unknownStatus !== undefined)),
  );
  const substitutes = surplusPlayers(divisions, size);
  const staying = placed.filter((line) => !substitutes.includes(line));
  const hasSamePlaces = size.playersPerDivision === before.playersPerDivision;
  const keepsDivisions = last === size.divisionsCount || (hasSamePlaces && last < size.divisionsCount);
  const next = new Map(
    staying.map((line, place) => [
      line,
      keepsDivisions ? line.divisionNumber : Math.floor(place / size.playersPerDivision) + 1,
    ]),
  );
  if (placed.every((line) => next.get(line) === line.divisionNumber)) return { text, substitutes };
  const rows = lines.map((line) => {
    const { displayName, nickname = '', email = '' } = line;
    const status = substitutes.includes(line)
      ? statusWords.substitute
      : (line.unknownStatus ?? statusWords[line.status]);
    return [displayName, nickname, email, status, next.get(line) ?? ''].join('; ');
  });
  return { text: [importHeader, ...rows].join('\n'), substitutes };
}

/** Matches "Sem divisão" and an empty cell, which need no warning. */
const noDivision = /^(s[ei][mn] divis.*)?$/;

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
    const digits = wanted === 'active' ? (/\d+/.exec(division)?.[0] ?? divisionNumberIn(division)) : undefined;
    const number = Number(digits);
    const isDivision = number >= 1 && number <= lastDivision;
    const status = wanted === 'active' && !isDivision ? 'outside' : wanted;
    const isUnknown = wanted === 'active' && !isDivision && !noDivision.test(foldText(division));
    return {
      lineNumber: index + 1,
      textLine: player.lineNumber,
      displayName,
      nickname: nickname || undefined,
      email: email || undefined,
      status,
      divisionNumber: isDivision ? number : undefined,
      divisionLabel: isDivision ? getDivisionName(number) : status === 'substitute' ? 'Suplente geral' : 'Fora da liga',
      warningCodes: isUnknown ? [...warningCodes, 'invalid_division'] : warningCodes,
      valid: displayName !== '',
      meant,
      unknownStatus,
      unused: player.unused,
    };
  });
}
