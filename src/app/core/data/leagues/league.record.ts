import type { LeagueAdminDashboardSettings } from './league-admin-dashboard-settings.record';
import type { LeagueChatSettings } from './league-chat-settings.record';
import type { LeagueStructureSettings } from './league-structure.record';

/** In the order in which a league goes through them. */
export const leagueSetupStatuses = [
  'setup_required',
  'season_draft',
  'players_imported',
  'divisions_ready',
  'calendar_ready',
  'active',
  'archived',
] as const;
export type LeagueSetupStatus = (typeof leagueSetupStatuses)[number];

export const leagueDataModes = ['demo', 'legacy', 'real'] as const;
export type LeagueDataMode = (typeof leagueDataModes)[number];

/** CSS colours, as entered. */
export interface LeagueColors {
  readonly primary: string;
  readonly secondary: string;
  readonly accent?: string;
}

/** The week days that one division of the next season prefers, from Sunday (0) on. */
export interface DivisionSchedulingPreference {
  readonly divisionOrder: number;
  readonly preferredDaysOfWeek: readonly number[];
}

export interface League {
  readonly id: string;
  readonly name: string;
  readonly slug: string;
  readonly clubAccountId?: string;
  readonly clubId?: string;
  readonly clubName?: string;
  readonly clubLogoUrl?: string;
  readonly clubLogoStoragePath?: string;
  readonly accountId?: string;
  readonly accountName?: string;
  readonly accountLogoUrl?: string;
  readonly accountLogoStoragePath?: string;
  readonly organizationName?: string;
  readonly organizationLogoUrl?: string;
  readonly ownerClubName?: string;
  readonly setupStatus: LeagueSetupStatus;
  readonly setupCompletedAt?: string;
  readonly setupUpdatedAt?: string;
  readonly dataMode: LeagueDataMode;
  readonly colors: LeagueColors;
  readonly defaultLanguage: string;
  readonly active: boolean;
  readonly bannerUrl?: string;
  readonly bannerStoragePath?: string;
  readonly logoUrl?: string;
  readonly logoStoragePath?: string;
  readonly createdAt: string;
  readonly createdBy: string;
  readonly structureSettings: LeagueStructureSettings;
  readonly nextSeasonStructureSettings?: LeagueStructureSettings;
  readonly nextSeasonDivisionSchedulingPreferences?: readonly DivisionSchedulingPreference[];
  readonly nextSeasonStructureSettingsUpdatedAt?: string;
  readonly chatSettings: LeagueChatSettings;
  readonly adminDashboardSettings?: LeagueAdminDashboardSettings;
}
