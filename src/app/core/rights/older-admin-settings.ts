import { dictionaryOrder } from '../language/text-order';
import type { LeagueAdminDashboardSettings } from '../data/leagues/league-admin-dashboard-settings.record';
import type { League } from '../data/leagues/league.record';

/** Earlier releases stored these settings in the leagues of a club. */
export const olderAdminSettings = (leagues: readonly League[]): LeagueAdminDashboardSettings | undefined =>
  [...leagues].sort((a, b) => dictionaryOrder(a.id, b.id)).find((league) => league.adminDashboardSettings)
    ?.adminDashboardSettings;
