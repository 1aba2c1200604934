import { mostDivisions } from '../../../core/data/leagues/league-settings';
import type { ClubPersonKnown } from '../../../core/data/people/known-people.rules';
import {
  countByDivision,
  resizedDivisions,
  surplusPlayers,
  type LeagueSize,
} from '../../../domain/season-changes/league-size.rules';
import type { PeopleChosen } from '../../../core/names/people-meant.rules';
import { foldText } from '../../../core/names/text-keys';
import {
  importHeader,
  lineWith,
  parsePastedPlayers,
  type PastedListScene,
  type PastedPlayer,
  type PastedWarning,
} from '../../pasted-list/pasted-list';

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
  /** A division that the league lacks, such as "Ouro". */
  readonly otherDivision?: string;
  readonly divisionLabel: string;
  readonly warningCodes: readonly SetupImportWarning[];
  readonly valid: boolean;
  /** Whether the player has no division, or one that the league lacks, and the list gives no reason for it. */
  readonly isUnplaced: boolean;
  /** Whether the player is outside the league only because no division was found. */
  readonly isLeftOut: boolean;
}

const statusWords: Readonly<Record<SetupImportStatus, string>> = {
  active: 'na liga',
  substitute: 'suplente',
  outside: 'fora da liga',
};

function rowOf(line: SetupImportLine): string {
  const { displayName, nickname = '', email = '', isLeftOut, status, unknownStatus, otherDivision = '' } = line;
  const word = unknownStatus ?? statusWords[isLeftOut ? 'active' : status];
  return lineWith([displayName, nickname, email, word, `${line.divisionNumber || otherDivision}`]);
}

export const listOf = (lines: readonly SetupImportLine[]): string => [importHeader, ...lines.map(rowOf), ''].join('\n');

/** Where the admin can put a player: into a division, by its number, or elsewhere. */
export type PlaceChosen = number | 'substitute' | 'outside';

export const movedTo = (line: SetupImportLine, place: PlaceChosen): SetupImportLine => ({
  ...line,
  isLeftOut: false,
  otherDivision: undefined,
  unknownStatus: undefined,
  status: typeof place === 'number' ? 'active' : place,
  divisionNumber: typeof place === 'number' ? place : undefined,
});

/** Fits a list to a league of another size. Also returns the players who change their division, or lose their place. */
export function resizedList(text: string, lines: readonly SetupImportLine[], before: LeagueSize, size: LeagueSize) {
  const last = Math.max(0, ...lines.map(({ divisionNumber = 0 }) => divisionNumber));
  const inDivisions = (players: readonly SetupImportLine[]) =>
    Array.from({ length: last }, (_, index) => players.filter(({ divisionNumber }) => divisionNumber === index + 1));
  // Players with a status such as "lesionado" are the first to lose their place.
  const presentFirst = [...lines].sort((a, b) => Number(!!a.unknownStatus) - Number(!!b.unknownStatus));
  const surplus = surplusPlayers(inDivisions(presentFirst), size);
  const resized = resizedDivisions(inDivisions(lines.filter((line) => !surplus.includes(line))), before, size);
  const nextOf = (line: SetupImportLine): number => resized.findIndex((players) => players.includes(line)) + 1;
  const changed = lines.filter((line) => nextOf(line) !== (line.divisionNumber ?? 0));
  const substitutes = changed.filter((line) => !nextOf(line));
  const next = lines.map((line) =>
    substitutes.includes(line) ? movedTo(line, 'substitute') : { ...line, divisionNumber: nextOf(line) },
  );
  return {
    text: changed.length > 0 ? listOf(next) : text,
    moving: changed.filter(nextOf),
    substitutes,
  };
}

/** Puts the players without a place into the first divisions with room, in the order of the list. */
export function placedList(lines: readonly SetupImportLine[], { playersPerDivision }: LeagueSize): string {
  const counts = countByDivision({ divisionsCount: mostDivisions, playersPerDivision }, lines);
  const placed = lines.map((line) => {
    const index = line.isUnplaced ? counts.findIndex((count) => count < playersPerDivision) : -1;
    if (index < 0) return line;
    counts[index]! += 1;
    return { ...line, divisionNumber: index + 1 };
  });
  return listOf(placed);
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
    const number = wanted === 'active' ? player.divisionNumber : NaN;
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
      otherDivision: isUnknown ? (number ? getDivisionName(number) : division) : undefined,
      divisionLabel: isDivision ? getDivisionName(number) : status === 'substitute' ? 'Suplente geral' : 'Fora da liga',
      warningCodes: isUnknown ? [...warningCodes, 'invalid_division'] : warningCodes,
      valid: displayName !== '',
      isUnplaced: wanted === 'active' && !unknownStatus && (!division || number > lastDivision),
      isLeftOut: wanted === 'active' && (!division || isUnknown),
      meant,
      unknownStatus,
      unused: player.unused,
    };
  });
}
