import { nowText } from '../../tools/time';
import type { StoredFields } from '../document';
import {
  fieldsOf,
  filledText,
  firstText,
  flag,
  instant,
  list,
  mapped,
  numeric,
  oneOf,
  optionalList,
  optionalText,
  text,
} from '../stored-values';
import {
  mapLeagueAdminDashboardSettings,
  type LeagueAdminDashboardSettings,
} from './league-admin-dashboard-settings.record';
import { mapLeagueChatSettings, type LeagueChatSettings } from './league-chat-settings.record';
import { mapLeagueStructureSettings, type LeagueStructureSettings } from './league-structure.record';

/** The states of a league, in the order in which it reaches them. */
const leagueSetupStatuses = [
  'setup_required',
  'season_draft',
  'players_imported',
  'divisions_ready',
  'calendar_ready',
  'active',
  'archived',
] as const;
export type LeagueSetupStatus = (typeof leagueSetupStatuses)[number];

const leagueDataModes = ['demo', 'legacy', 'real'] as const;
type LeagueDataMode = (typeof leagueDataModes)[number];

/** CSS colours, as entered. */
export interface LeagueColors {
  readonly primary: string;
  readonly secondary: string;
  readonly accent?: string;
}

/** The preferred weekdays of a division in the next season. 0 is Sunday. */
export interface DivisionSchedulingPreference {
  readonly divisionOrder: number;
  readonly preferredDaysOfWeek: readonly number[];
}

export interface League {
  readonly id: string;
  readonly name: string;
  readonly slug: string;
  readonly clubAccountId?: string;
  readonly clubName?: string;
  /** The dashboard shows it if the league has no `logoUrl`. */
  readonly clubLogoUrl?: string;
  readonly clubLogoStoragePath?: string;
  readonly setupStatus: LeagueSetupStatus;
  readonly setupCompletedAt?: string;
  readonly setupUpdatedAt?: string;
  /** Id of the request that has created the league. */
  readonly setupRunId?: string;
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

export function mapLeague(id: string, stored: StoredFields): League {
  const nextStructure = fieldsOf(stored['nextSeasonStructureSettings']);
  return {
    id,
    name: text(stored['name'], id),
    slug: text(stored['slug'], id),
    // Older data have only some of these fields.
    clubAccountId: firstText(stored, ['clubAccountId', 'clubId', 'accountId']),
    clubName: firstText(stored, ['clubName', 'accountName', 'organizationName', 'ownerClubName']),
    clubLogoUrl: firstText(stored, ['clubLogoUrl', 'accountLogoUrl', 'organizationLogoUrl']),
    clubLogoStoragePath: firstText(stored, ['clubLogoStoragePath', 'accountLogoStoragePath']),
    setupStatus: mapLeagueSetupStatus(stored['setupStatus'], stored['active']),
    setupCompletedAt: optionalText(stored['setupCompletedAt']),
    setupUpdatedAt: optionalText(stored['setupUpdatedAt']),
    setupRunId: optionalText(stored['setupRunId']),
    dataMode: oneOf(leagueDataModes, stored['dataMode'], 'real'),
    colors: mapLeagueColors(stored['colors']),
    defaultLanguage: text(stored['defaultLanguage'], 'pt-PT'),
    active: flag(stored['active'], true),
    bannerUrl: filledText(stored['bannerUrl']),
    bannerStoragePath: filledText(stored['bannerStoragePath']),
    logoUrl: filledText(stored['logoUrl']),
    logoStoragePath: filledText(stored['logoStoragePath']),
    createdAt: optionalText(stored['createdAt']) ?? nowText(),
    createdBy: text(stored['createdBy'], 'system'),
    structureSettings: mapLeagueStructureSettings(stored['structureSettings']),
    nextSeasonStructureSettings: nextStructure && mapLeagueStructureSettings(nextStructure),
    nextSeasonDivisionSchedulingPreferences:
      optionalList(stored['nextSeasonDivisionSchedulingPreferences']) &&
      mapped(stored['nextSeasonDivisionSchedulingPreferences'], mapDivisionSchedulingPreference),
    nextSeasonStructureSettingsUpdatedAt: instant(stored['nextSeasonStructureSettingsUpdatedAt']),
    chatSettings: mapLeagueChatSettings(stored['chatSettings']),
    adminDashboardSettings: mapLeagueAdminDashboardSettings(stored['adminDashboardSettings']),
  } satisfies Record<keyof League, unknown>;
}

const mapLeagueSetupStatus = (value: unknown, active: unknown): LeagueSetupStatus =>
  oneOf(leagueSetupStatuses, value, active === false ? 'setup_required' : 'active');

function mapLeagueColors(value: unknown): LeagueColors {
  const stored = fieldsOf(value);
  return {
    primary: text(stored?.['primary'], '#3880ff'),
    secondary: text(stored?.['secondary'], '#5260ff'),
    accent: optionalText(stored?.['accent']),
  };
}

const mapDivisionSchedulingPreference = (stored: StoredFields): DivisionSchedulingPreference => ({
  divisionOrder: Math.max(1, Math.round(numeric(stored['divisionOrder']) || 1)),
  preferredDaysOfWeek: list(stored['preferredDaysOfWeek'])
    .map(numeric)
    .filter((day) => Number.isInteger(day) && day >= 0 && day <= 6),
});

/** Fills in the defaults of a league that was not read from the database. */
export const normalizeLeague = (league: League): League => mapLeague(league.id, { ...league });
