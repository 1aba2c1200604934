import type { League } from './league.record';

/** It is being stored, or its storing was cut off. It can be completed or deleted, and nothing else happens to it. */
export const isUnfinishedLeague = ({ setupStatus }: Pick<League, 'setupStatus'>): boolean =>
  setupStatus === 'season_draft';

export const leagueUnfinished = (name: string): string =>
  `A liga ${name} já começou a ser preparada, e ainda não está concluída. Conclui-a ou apaga-a em Ligas do clube.`;

/** Whatever else changed it would hide that players don't see it yet, or would be lost once it is completed. */
export function refuseUnfinishedLeague(league: Pick<League, 'name' | 'setupStatus'>): void {
  if (isUnfinishedLeague(league)) throw new Error(leagueUnfinished(league.name));
}
