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

/** An id without the expected ending is taken whole, here and below. */
export const getSeasonIdFromDivisionId = (divisionId: string): string => withoutSuffix(divisionId, division);
export const getLeagueIdFromSeasonId = (seasonId: string): string => withoutSuffix(seasonId, season);
export const getLeagueIdFromDivisionId = (divisionId: string): string =>
  getLeagueIdFromSeasonId(getSeasonIdFromDivisionId(divisionId));

export function parseRoundId(roundId: string): { divisionId: string; number: number } | undefined {
  const number = numberAt(roundId, round);
  return number === undefined ? undefined : { divisionId: withoutSuffix(roundId, round), number };
}

export const isPlayerPoolDivisionId = (divisionId: string): boolean => divisionId.endsWith(playerPool);

const placedDivision = /^(?<season>(?<league>.+)-season-\d+)-division-\d+$/;

/** Only for the divisions in which people play; never for a season's player pool. */
export const extractSeasonIdFromDivisionId = (divisionId: string): string | undefined =>
  placedDivision.exec(divisionId)?.groups?.['season'];
export const extractLeagueIdFromDivisionId = (divisionId: string): string | undefined =>
  placedDivision.exec(divisionId)?.groups?.['league'];

const anyPlace = /^(.+-season-\d+)-(?:division-\d+|player-pool)$/;

/** The season of a division or of a player pool. */
export const seasonIdOfPlace = (divisionId: string): string | undefined => anyPlace.exec(divisionId)?.[1];
/** An id of another form is taken whole. */
export const leagueIdOfPlace = (divisionId: string): string =>
  getLeagueIdFromSeasonId(seasonIdOfPlace(divisionId) ?? divisionId);
