import type { Signal, WritableSignal } from '@angular/core';

import type { Season } from '../../core/data/competition/season.record';
import type { League } from '../../core/data/leagues/league.record';
import type { Match } from '../../core/data/matches/match.record';
import type { LeagueUiTexts } from '../../i18n/league-ui.texts';
import type { AdminDashboardTexts } from './admin-dashboard.texts';
import type { WorkSection } from '../../shared/admin-work/admin-work.service';
import type { AdminReviewTexts } from './admin-review.texts';
import type { ContextLabels } from './context-labels';
import type { LabelledPlayer } from './player-messages.texts';

/** Opens a section at its open tasks, or at the request with this id. */
export interface WaitingWanted {
  readonly requestId?: string | undefined;
  /** Opens the rosters that an admin has to fill and confirm. */
  readonly rosters?: boolean;
}

/**
 * How a section gets data from the dashboard:
 *
 * - overview, players and matches get this context (the page itself) as their input `context`;
 * - the others inject the services of `core` and `domain`.
 *
 * Sections report the result of an action through the message signals below. The dashboard shows it in a toast.
 *
 * Templates may contain fixed Portuguese texts. `appStaticUiTranslation` on the dashboard's content translates them if
 * its phrase table has the exact text. It skips bound values, so a bound Portuguese text needs the pipe `phrase`.
 * A dialog renders outside that content, so its own content needs the directive.
 */
export interface AdminDashboardContext {
  readonly adminTexts: Signal<AdminDashboardTexts>;
  readonly reviewTexts: Signal<AdminReviewTexts>;
  readonly uiText: Signal<LeagueUiTexts>;
  readonly labels: ContextLabels;

  /** The selected club's leagues, inactive ones included. */
  readonly availableLeagues: Signal<readonly League[]>;
  readonly selectedLeague: Signal<League | null>;
  readonly activeSeason: Signal<Season | undefined>;
  /** The matches of all divisions, beginning with the first division. */
  readonly activeSeasonMatches: Signal<readonly Match[]>;
  /** A CSS colour as entered: bind it as a style, never build markup with it. */
  readonly primaryColor: Signal<string>;

  readonly canAccessAdminSection: (key: string) => boolean;
  readonly selectSection: (key: string) => void;
  readonly openWaitingWork: (section: WorkSection) => void;
  readonly openRosters: () => void;
  readonly selectAdminLeagueFromOverview: (leagueId: string) => void;
  readonly getAdminSectionAccessDeniedMessage: () => string;

  readonly canCreatePlayers: () => boolean;
  readonly canImportPlayers: () => boolean;
  readonly canEditPlayers: () => boolean;
  readonly canMovePlayers: () => boolean;
  readonly canManageDisabledPlayers: () => boolean;
  readonly canPermanentlyDeletePlayers: () => boolean;
  readonly canViewLeagueRanking: () => boolean;

  /** Results of actions, shared by all sections. */
  readonly playerMoveSavingSignal: WritableSignal<boolean>;
  readonly playerMoveMessageSignal: WritableSignal<string | null>;
  readonly playerMoveErrorSignal: WritableSignal<string | null>;
  readonly playerMoveSaving: Signal<boolean>;
  readonly playerMoveMessage: Signal<string | null>;
  readonly playerMoveError: Signal<string | null>;

  readonly getPlayerCreateDivisionOptions: () => readonly DivisionOption[];
  readonly getPlayerInitials: (name: string) => string;
  readonly getPlayerAvatarGradient: (player: Pick<LabelledPlayer, 'userId' | 'displayName'>) => string;
  /** URL of the picture above the league's ranking, or "". */
  readonly getLeagueRankingBrandAssetUrl: (league: unknown) => string;
}

export interface DivisionOption {
  readonly id: string;
  readonly name: string;
  readonly order: number;
}
