// Ids of the competition are built from their parents: league, season, division, round, match.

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

interface Place {
  readonly seasonId: string;
  readonly leagueId: string;
}

/** To what a division or a player pool belongs; undefined for an id of another form. */
export function placeOf(id: string): Place | undefined {
  const { seasonId, leagueId } =
    /^(?<seasonId>(?<leagueId>.+)-season-\d+)-(?:division-\d+|player-pool)$/.exec(id)?.groups ?? {};
  return seasonId && leagueId ? { seasonId, leagueId } : undefined;
}

// For those who hold such an id for sure: of any other one they get what stands before the expected ending, if it has one.
export const getSeasonIdFromDivisionId = (divisionId: string): string =>
  placeOf(divisionId)?.seasonId ?? withoutSuffix(divisionId, division);
export const getLeagueIdFromSeasonId = (seasonId: string): string => withoutSuffix(seasonId, season);
export const getLeagueIdFromDivisionId = (divisionId: string): string =>
  placeOf(divisionId)?.leagueId ?? getLeagueIdFromSeasonId(getSeasonIdFromDivisionId(divisionId));

export function parseRoundId(roundId: string): { divisionId: string; number: number } | undefined {
  const number = numberAt(roundId, round);
  return number === undefined ? undefined : { divisionId: withoutSuffix(roundId, round), number };
}

export const isPlayerPoolDivisionId = (divisionId: string): boolean => divisionId.endsWith(playerPool);

/** Only for the divisions in which people play; never for a season's player pool. */
const divisionPlaceOf = (id: string): Place | undefined => (isPlayerPoolDivisionId(id) ? undefined : placeOf(id));
export const extractSeasonIdFromDivisionId = (divisionId: string): string | undefined =>
  divisionPlaceOf(divisionId)?.seasonId;
export const extractLeagueIdFromDivisionId = (divisionId: string): string | undefined =>
  divisionPlaceOf(divisionId)?.leagueId;
