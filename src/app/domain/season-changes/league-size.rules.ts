import { usualSettings } from '../../core/data/leagues/league-settings';
import { countRoundsWithNewPartners } from '../matches/partner-rotation.rules';
import type { MovementSettings } from '../standings/movements.rules';

export interface LeagueSize {
  readonly divisionsCount: number;
  readonly playersPerDivision: number;
}

/** A league size with its number of rounds. */
export interface LeagueFormat extends LeagueSize {
  readonly roundsPerSeason: number;
}

/** The nearest league sizes in which all players of a division can play. */
export interface SizeAdvice {
  readonly present: LeagueFormat;
  readonly players: number;
  /** How many players are missing for `full`. */
  readonly missing: number;
  readonly full: LeagueFormat;
  /** A size for the present players, of whom some wait as substitutes. */
  readonly smaller?: { readonly size: LeagueFormat; readonly waiting: number };
  /** Both sizes, each with how many players lose their division and how many are missing. Fewest moves first. */
  readonly ways: readonly { readonly size: LeagueFormat; readonly moving: number; readonly missing: number }[];
  /** Whether the substitutes could fill the free places of the present size. */
  readonly canFill: boolean;
}

/** Players per court. */
const court = 4;

export const isPlayable = (playersPerDivision: number): boolean =>
  playersPerDivision >= court && playersPerDivision % court === 0;

/** The number of players in each division. */
export const countByDivision = (
  { divisionsCount }: LeagueSize,
  players: readonly { readonly divisionNumber?: number }[],
): number[] =>
  Array.from(
    { length: divisionsCount },
    (_, index) => players.filter(({ divisionNumber }) => divisionNumber === index + 1).length,
  );

/** A league can be scheduled once each division has exactly its number of players. */
export const setupStatusOf = (
  size: LeagueSize,
  players: readonly { readonly divisionNumber?: number }[],
): 'divisions_ready' | 'players_imported' =>
  countByDivision(size, players).every((count) => count === size.playersPerDivision)
    ? 'divisions_ready'
    : 'players_imported';

export const isSameSize = (a: LeagueSize, b: LeagueSize): boolean =>
  a.divisionsCount === b.divisionsCount && a.playersPerDivision === b.playersPerDivision;

const usualRounds = (playersPerDivision: number): number =>
  countRoundsWithNewPartners(playersPerDivision, usualSettings.roundsPerSeason);

/** The number of rounds after the size of the divisions has changed. Only the usual number follows it. */
export const roundsAfter = (playersBefore: number, rounds: number, players: number): number =>
  rounds === usualRounds(playersBefore) ? usualRounds(players) : rounds;

/** The usual number of promotions and relegations. At least one player stays in each division. */
function usualMovement(playersPerDivision: number): number {
  const { promotedPerDivision: usual } = usualSettings;
  // The "1" of a "12" that is being typed is no size yet.
  return playersPerDivision < 3 ? usual : Math.min(usual, Math.floor((playersPerDivision - 1) / 2));
}

/** The promotions and relegations to change with the size of the divisions. Only the usual numbers follow it. */
export function movementAfter(
  playersBefore: number,
  { promotedPerDivision, relegatedPerDivision }: Readonly<Record<keyof MovementSettings, number | null>>,
  players: number,
): Partial<MovementSettings> {
  const isUsual = [promotedPerDivision, relegatedPerDivision].every((count) => count === usualMovement(playersBefore));
  const usual = usualMovement(players);
  return isUsual ? { promotedPerDivision: usual, relegatedPerDivision: usual } : {};
}

export const placesIn = ({ divisionsCount, playersPerDivision }: LeagueSize): number =>
  divisionsCount * playersPerDivision;

/**
 * Of all league sizes for this number of players, returns the one that moves the fewest of them. If several do, returns
 * the one whose divisions change least. `waiting` is the number of players without a place in the new size. All others
 * who lose their division count twice: it is better to split divisions than to remove them.
 */
function sizeFor(players: number, counts: readonly number[], present: LeagueFormat, waiting = 0) {
  const sizes = Array.from({ length: players / court }, (_, index) => index + 1)
    .filter((divisionsCount) => isPlayable(players / divisionsCount))
    .map((divisionsCount) => ({ divisionsCount, playersPerDivision: players / divisionsCount }));
  const sum = (numbers: readonly number[]): number => numbers.reduce((total, number) => total + number, 0);
  const moving = ({ divisionsCount, playersPerDivision }: LeagueSize): number => {
    const withoutDivision = sum(counts.slice(divisionsCount));
    const tooMany = sum(counts.slice(0, divisionsCount).map((count) => Math.max(0, count - playersPerDivision)));
    return tooMany + withoutDivision + Math.max(0, withoutDivision - waiting);
  };
  const other = ({ playersPerDivision }: LeagueSize): number =>
    Math.abs(playersPerDivision - present.playersPerDivision);
  const size = sizes.sort((a, b) => moving(a) - moving(b) || other(a) - other(b))[0]!;
  const rounds = roundsAfter(present.playersPerDivision, present.roundsPerSeason, size.playersPerDivision);
  const roundsPerSeason = countRoundsWithNewPartners(size.playersPerDivision, rounds);
  return { size: { ...size, roundsPerSeason }, moving: moving(size) };
}

type Divided<Player> = readonly (readonly Player[])[];

/**
 * The players for whom a league has no place at all: the last ones of divisions that are too full, from the last division
 * up. `divisions` are the players of each division, in the order in which they keep their places.
 */
export function surplusPlayers<Player>(divisions: Divided<Player>, size: LeagueSize): Player[] {
  const tooMany = Math.max(0, divisions.flat().length - placesIn(size));
  const places = (index: number): number => (index < size.divisionsCount ? size.playersPerDivision : 0);
  const last = divisions.map((players, index) => players.slice(places(index)).reverse()).reverse();
  return last.flat().slice(0, tooMany);
}

/**
 * The players of each division after a change of the league's size. Those without a place are missing. If a division is
 * removed or too small now, all divisions are filled again from the first one down, in the present order.
 */
export function resizedDivisions<Player>(
  divisions: Divided<Player>,
  before: LeagueSize,
  size: LeagueSize,
): Divided<Player> {
  const { divisionsCount: count, playersPerDivision: places } = size;
  const surplus = new Set(surplusPlayers(divisions, size));
  const staying = divisions.map((players) => players.filter((player) => !surplus.has(player)));
  const most = isSameSize(before, size) ? Infinity : places;
  const isRoom = staying.every((players, index) => players.length <= (index < count ? most : 0));
  if (isRoom) return staying;
  return Array.from({ length: count }, (_, index) => staying.flat().slice(index * places, (index + 1) * places));
}

/**
 * Suggests other sizes for a league that does not fit its players; undefined if it does. `counts` are the players of
 * each division, top division first.
 */
export function adviseSize(present: LeagueFormat, counts: readonly number[], substitutes = 0): SizeAdvice | undefined {
  const players = counts.reduce((sum, count) => sum + count, 0);
  const free = placesIn(present) - players;
  if (isPlayable(present.playersPerDivision) && free === 0) return undefined;
  const waiting = players % court || court;
  const enough = Math.max(court, Math.ceil(players / court) * court);
  const full = sizeFor(enough, counts, present);
  const fewer = players > waiting ? sizeFor(players - waiting, counts, present, waiting) : undefined;
  // If all could play, a smaller size must move fewer players, and keep the league's size or all divisions with players.
  const isBetter =
    fewer?.moving === waiting &&
    full.moving > waiting &&
    (isSameSize(fewer.size, present) || !counts.slice(fewer.size.divisionsCount).some(Boolean));
  const missing = enough - players;
  const smaller = missing > 0 || isBetter ? fewer : undefined;
  const ways = [{ ...full, missing }, ...(smaller ? [{ ...smaller, missing: 0 }] : [])];
  return {
    present,
    players,
    missing,
    full: full.size,
    smaller: smaller && { size: smaller.size, waiting },
    ways: ways.sort((a, b) => a.moving - b.moving),
    canFill: isPlayable(present.playersPerDivision) && free > 0 && substitutes >= free,
  };
}

/** The same for names without a division. They first fill divisions of the present size, in the order of the list. */
export function adviseSizeForNames(present: LeagueFormat, names: number): SizeAdvice | undefined {
  const places = present.playersPerDivision;
  const counts = Array.from({ length: Math.ceil(names / places) }, (_, index) =>
    Math.min(places, names - index * places),
  );
  const advice = adviseSize(present, counts);
  if (!advice) return undefined;
  const { missing, full, smaller, ways } = advice;
  const best = missing === 0 ? full : smaller?.size;
  const canKeepSize = ways.some(({ size }) => size !== best && isSameSize(size, present));
  // Rather look for one more player than let three wait.
  if (canKeepSize || !best || missing === 1) return advice;
  // Names have no division that they could lose.
  return { ...advice, ways: [{ size: best, moving: 0, missing: 0 }, ...ways.filter(({ size }) => size !== best)] };
}
