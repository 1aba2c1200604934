import { dictionaryOrder } from '../language/text-order';
import type { LeagueAdminDashboardSettings } from '../data/leagues/league-admin-dashboard-settings.record';
import type { League } from '../data/leagues/league.record';

/** What a club's leagues still carry from before the club itself kept it. */
export const olderAdminSettings = (leagues: readonly League[]): LeagueAdminDashboardSettings | undefined =>
  [...leagues].sort((a, b) => dictionaryOrder(a.id, b.id)).find((league) => league.adminDashboardSettings)
    ?.adminDashboardSettings;
