import { Refusal } from '../../connection/refusal';
import type { League } from './league.record';
import { leagueRefusals } from './league-refusals.texts';

/** The league is still being created, or its creation was interrupted. It can only be completed or deleted. */
export const isUnfinishedLeague = ({ setupStatus }: Pick<League, 'setupStatus'>): boolean =>
  setupStatus === 'season_draft';

/**
 * Throws if the league is unfinished. A change could make it look complete although players don't see it yet, or would
 * be lost when the setup is completed.
 */
export function refuseUnfinishedLeague(league: Pick<League, 'name' | 'setupStatus'>): void {
  if (isUnfinishedLeague(league)) throw new Refusal(leagueRefusals, 'leagueUnfinished', league.name);
}
