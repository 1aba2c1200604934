/** Ids of competition records begin with the id of their parent. */
export const seasonOfDivision = (divisionId: string): string =>
  divisionId.replace(/-(?:division-\d+|player-pool)$/, '');

export const leagueOfSeason = (seasonId: string): string => seasonId.replace(/-season-\d+$/, '');

export const leagueOfDivision = (divisionId: string): string => leagueOfSeason(seasonOfDivision(divisionId));

/** Of a season or whatever stands below it. */
export const leagueOfRecord = (id: string): string => /^(.+)-season-\d/.exec(id.split('__')[0]!)?.[1] ?? '';
