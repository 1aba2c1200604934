// Each id starts with the id of its parent: league, season, division, round, match.

const withoutSuffix = (id: string, suffix: RegExp): string => id.replace(suffix, '');

const numberAt = (id: string, suffix: RegExp): number | undefined => {
  const digits = suffix.exec(id)?.[1];
  return digits === undefined ? undefined : Number(digits);
};

const season = /-season-(\d+)$/;
const division = /-division-(\d+)$/;
const round = /-round-(\d+)$/;
const playerPool = '-player-pool';

export const buildSeasonId = (leagueId: string, number: number): string => `${leagueId}-season-${number}`;
export const buildDivisionId = (seasonId: string, number: number): string => `${seasonId}-division-${number}`;
export const buildPlayerPoolId = (seasonId: string): string => `${seasonId}${playerPool}`;
export const buildRoundId = (divisionId: string, number: number): string => `${divisionId}-round-${number}`;

export const seasonNumberOf = (seasonId: string): number => numberAt(seasonId, season) ?? 0;
export const divisionNumberOf = (divisionId: string): number | undefined => numberAt(divisionId, division);
export const roundNumberOf = (roundId: string): number => numberAt(roundId, round) ?? 0;

/** The season before this one. Undefined for the first one. */
export const seasonBefore = (seasonId: string): string | undefined =>
  seasonNumberOf(seasonId) > 1
    ? buildSeasonId(getLeagueIdFromSeasonId(seasonId), seasonNumberOf(seasonId) - 1)
    : undefined;

interface Parents {
  readonly seasonId: string;
  readonly leagueId: string;
}

/** The season and the league of a division or a player pool. Undefined for any other id. */
export function parentsOf(id: string): Parents | undefined {
  const { seasonId, leagueId } =
    /^(?<seasonId>(?<leagueId>.+)-season-\d+)-(?:division-\d+|player-pool)$/.exec(id)?.groups ?? {};
  return seasonId && leagueId ? { seasonId, leagueId } : undefined;
}

// For ids that are known to be valid. From any other id, these only remove the expected suffix.
export const getSeasonIdFromDivisionId = (divisionId: string): string =>
  parentsOf(divisionId)?.seasonId ?? withoutSuffix(divisionId, division);
export const getLeagueIdFromSeasonId = (seasonId: string): string => withoutSuffix(seasonId, season);
export const getLeagueIdFromDivisionId = (divisionId: string): string =>
  parentsOf(divisionId)?.leagueId ?? getLeagueIdFromSeasonId(getSeasonIdFromDivisionId(divisionId));
/** The league of a division, round or match. */
export const leagueIdIn = (id: string): string => /^(.+)-season-\d+-/.exec(id)?.[1] ?? '';

export function parseRoundId(roundId: string): { divisionId: string; number: number } | undefined {
  const number = numberAt(roundId, round);
  return number === undefined ? undefined : { divisionId: withoutSuffix(roundId, round), number };
}

export const isPlayerPoolDivisionId = (divisionId: string): boolean => divisionId.endsWith(playerPool);

/** The season and the league of a division. Undefined for the player pool of a season. */
const parentsOfDivision = (id: string): Parents | undefined => (isPlayerPoolDivisionId(id) ? undefined : parentsOf(id));
export const extractSeasonIdFromDivisionId = (divisionId: string): string | undefined =>
  parentsOfDivision(divisionId)?.seasonId;
export const extractLeagueIdFromDivisionId = (divisionId: string): string | undefined =>
  parentsOfDivision(divisionId)?.leagueId;
