import type { WorkSection } from '../../shared/admin-work/admin-work.service';

/** What to open among the rosters: the divisions, the players without one, or the form for a new player. */
export type WantedInRosters = 'divisions' | 'waiting players' | 'new player';

/** Opens a section at its open tasks, or at the request with this id. */
export interface WaitingWanted {
  readonly requestId?: string | undefined;
  /** Opens the rosters that an admin has to fill and confirm. */
  readonly rosters?: WantedInRosters;
}

/** How sections open another section or league. */
export interface AdminDashboardContext {
  readonly selectSection: (key: string) => void;
  readonly openWaitingWork: (section: WorkSection) => void;
  readonly openRosters: (wanted?: WantedInRosters) => void;
  readonly selectAdminLeagueFromOverview: (leagueId: string) => void;
}
