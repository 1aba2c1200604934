import { Refusal } from '../../connection/refusal';
import type { League } from './league.record';
import { leagueRefusals } from './league-refusals.texts';

/** It is being stored, or its storing was cut off. It can be completed or deleted, and nothing else happens to it. */
export const isUnfinishedLeague = ({ setupStatus }: Pick<League, 'setupStatus'>): boolean =>
  setupStatus === 'season_draft';

/** Whatever else changed it would hide that players don't see it yet, or would be lost once it is completed. */
export function refuseUnfinishedLeague(league: Pick<League, 'name' | 'setupStatus'>): void {
  if (isUnfinishedLeague(league)) throw new Refusal(leagueRefusals, 'leagueUnfinished', league.name);
}
