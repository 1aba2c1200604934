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

/** What waits for an admin in a section. */
export interface WaitingWork {
  readonly section: WorkSection;
  readonly label: string;
  /** Undefined while nobody has counted it. */
  readonly count: number | undefined;
}

/** A section is to open where somebody waits; with a request's id, at that one. */
export interface WaitingWanted {
  readonly requestId?: string | undefined;
  /** What waits are the rosters, to be filled and confirmed. */
  readonly rosters?: boolean;
}

/**
 * How a section gets what it needs from the dashboard:
 *
 * - overview, players and matches get this context as their input `context` (it is the page itself), and read it
 *   when they need a value, so they always see the dashboard's present state and language;
 * - chat gets its `permissions`, structure, setup and visual get `adminTexts`;
 * - roles, training, broadcasts and audit get nothing: they ask the services of `core` and `domain`.
 *
 * A section's own texts speak `injectSectionLanguage()` or the app's language; who may do what is decided by
 * `admin-permissions.rules.ts` alone. The outcome of an action goes into the message cells below: the dashboard
 * shows it as a toast for 4.5 s, an error before a success. Members that only one section asks for "if present"
 * are left out here; such a section keeps its own rules.
 *
 * Fixed texts may stand in the templates in Portuguese: `appStaticUiTranslation` on the dashboard's content shows
 * them in the app's language where its phrase table has them, letter for letter. What a template binds is taken for a
 * name and stays; a Portuguese text among it goes through the pipe `phrase`. A dialog lies outside that content, so its
 * own content carries the directive.
 */
export interface AdminDashboardContext {
  readonly adminTexts: Signal<AdminDashboardTexts>;
  readonly reviewTexts: Signal<AdminReviewTexts>;
  readonly uiText: Signal<LeagueUiTexts>;
  /** Captions and messages about players and the league's ranking, for the sections that show them. */
  readonly labels: ContextLabels;

  /** The selected club's leagues, inactive ones included. */
  readonly availableLeagues: Signal<readonly League[]>;
  readonly selectedLeague: Signal<League | null>;
  readonly activeSeason: Signal<Season | undefined>;
  /** Of all divisions, from the top one down. */
  readonly activeSeasonMatches: Signal<readonly Match[]>;
  /** A CSS colour as entered: bind it as a style, never build markup with it. */
  readonly primaryColor: Signal<string>;

  readonly canAccessAdminSection: (key: string) => boolean;
  readonly selectSection: (key: string) => void;
  readonly waitingWork: Signal<readonly WaitingWork[]>;
  readonly openWaitingWork: (section: WaitingWork['section']) => void;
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

  /** The shared outcome of actions, for whichever section is open. */
  readonly playerMoveSavingSignal: WritableSignal<boolean>;
  readonly playerMoveMessageSignal: WritableSignal<string | null>;
  readonly playerMoveErrorSignal: WritableSignal<string | null>;
  readonly playerMoveSaving: Signal<boolean>;
  readonly playerMoveMessage: Signal<string | null>;
  readonly playerMoveError: Signal<string | null>;

  readonly isConfirmingMatch: (divisionId: string, matchId: string) => boolean;
  readonly isFinalizingMatch: (divisionId: string, matchId: string) => boolean;
  readonly confirmPendingMatch: (divisionId: string, matchId: string) => Promise<void>;
  readonly finalizeConfirmedMatch: (divisionId: string, matchId: string) => Promise<void>;

  readonly getPlayerCreateDivisionOptions: () => readonly DivisionOption[];
  readonly getPlayerInitials: (name: string) => string;
  readonly getPlayerAvatarGradient: (player: Pick<LabelledPlayer, 'userId' | 'displayName'>) => string;
  /** The picture that heads a league's ranking, "" for none. */
  readonly getLeagueRankingBrandAssetUrl: (league: unknown) => string;
}

export interface DivisionOption {
  readonly id: string;
  readonly name: string;
  readonly order: number;
}

/** What the chat section lets its user do. */
export interface AdminChatPermissions {
  readonly canCreateChannels: boolean;
  readonly canEditChannels: boolean;
  readonly canArchiveChannels: boolean;
  readonly canManageWritePermissions: boolean;
  readonly canDeleteChannels: boolean;
}
