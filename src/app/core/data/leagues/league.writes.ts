import { collectionNames } from '../collections';
import { fieldDeletion, serverTime, type StoredFields } from '../document';
import type { DocumentStore } from '../document-store';
import {
  filled,
  flags,
  givenOrDeleted,
  only,
  update,
  allGivenOrDeleted,
  type WithDefaults,
  type Payload,
} from '../write-values';
import { settingsIn } from './league-settings';
import type { LeagueAdminDashboardSettings } from './league-admin-dashboard-settings.record';
import type { LeagueChatSettings } from './league-chat-settings.record';
import type {
  AdjustmentRule,
  LeagueCourt,
  LeagueScheduling,
  LeagueStructureSettings,
  LeagueTableRankingSettings,
} from './league-structure.record';
import type { DivisionSchedulingPreference, League, LeagueColors } from './league.record';

type LeagueChanges = Partial<Omit<League, 'id' | StructureField>>;
type LeagueToStore = WithDefaults<League, 'setupStatus' | 'dataMode' | 'chatSettings'>;

export const leaguePath = (id: string): string => `${collectionNames.leagues}/${id}`;

export const leagueWrites = (store: DocumentStore) => ({
  /** No page calls this. */
  upsertLeague: (league: LeagueToStore): Promise<void> => store.write(leaguePath(league.id), leagueFields(league)),

  /** Updates only the given fields, and deletes those that are `undefined`. */
  changeLeague: (leagueId: string, changes: LeagueChanges): Promise<void> =>
    store.commit([
      update(leaguePath(leagueId), { ...withClubCopies(allGivenOrDeleted(changes)), updatedAt: serverTime }),
    ]),
});

const clubCopies = {
  clubId: 'clubAccountId',
  accountId: 'clubAccountId',
  accountName: 'clubName',
  ownerClubName: 'clubName',
  accountLogoUrl: 'clubLogoUrl',
  accountLogoStoragePath: 'clubLogoStoragePath',
};

/** Adds copies of the fields about the league's club, because earlier releases of the app read the copies. */
export function withClubCopies<T extends StoredFields>(fields: T): T {
  const copies = Object.entries(clubCopies).filter(([, copied]) => copied in fields);
  return { ...fields, ...Object.fromEntries(copies.map(([copy, copied]) => [copy, fields[copied]])) };
}

/** All stored fields of a league. */
export function leagueFields(league: LeagueToStore): Payload<League> {
  const { active, colors, chatSettings, adminDashboardSettings: dashboard } = league;
  return withClubCopies({
    ...only(league, 'id', 'name', 'slug', 'defaultLanguage', 'active', 'createdAt', 'createdBy'),
    ...filled(league, 'clubAccountId', 'clubName', 'clubLogoUrl', 'clubLogoStoragePath'),
    ...filled(league, 'setupCompletedAt', 'setupUpdatedAt', 'setupRunId'),
    setupStatus: league.setupStatus ?? (active ? 'active' : 'setup_required'),
    dataMode: league.dataMode ?? 'real',
    colors: { ...only(colors, 'primary', 'secondary'), ...filled(colors, 'accent') } satisfies Payload<LeagueColors>,
    bannerUrl: league.bannerUrl ?? '',
    bannerStoragePath: league.bannerStoragePath ?? '',
    logoUrl: league.logoUrl ?? '',
    logoStoragePath: league.logoStoragePath ?? '',
    chatSettings: chatSettings && chatSettingsPayload(chatSettings),
    adminDashboardSettings: dashboard && dashboardPayload(dashboard),
    ...structureFields(league),
    updatedAt: serverTime,
  });
}

const chatSettingsPayload = (settings: LeagueChatSettings): Payload<LeagueChatSettings> => ({
  ...only(settings, 'attachmentsEnabled', 'imageMaxSizeMb', 'documentMaxSizeMb'),
  ...only(settings, 'allowedImageMimeTypes', 'allowedDocumentMimeTypes', 'customEmojis'),
});

const dashboardPayload = (settings: LeagueAdminDashboardSettings): Payload<LeagueAdminDashboardSettings> => ({
  ...only(settings, 'sections', 'actions'),
  ...filled(settings, 'updatedAt', 'updatedByUserId'),
});

/** The fields for the current rules and for those planned for the next season. */
export type StructureField = Extract<keyof League, 'structureSettings' | `nextSeason${string}`>;

export function structureFields(league: LeagueToStore): Payload<Pick<League, StructureField>> {
  const { nextSeasonStructureSettings: next, nextSeasonDivisionSchedulingPreferences: preferences } = league;
  return {
    structureSettings: buildLeagueStructureSettingsPayload(league.structureSettings),
    nextSeasonStructureSettings: next ? buildLeagueStructureSettingsPayload(next) : fieldDeletion,
    nextSeasonDivisionSchedulingPreferences:
      preferences?.map((preference): Payload<DivisionSchedulingPreference> =>
        only(preference, 'divisionOrder', 'preferredDaysOfWeek'),
      ) ?? fieldDeletion,
    ...givenOrDeleted(league, 'nextSeasonStructureSettingsUpdatedAt'),
  };
}

export const schedulingPayload = (scheduling: LeagueScheduling): Payload<LeagueScheduling> => ({
  ...only(scheduling, 'autoGenerateOnSeasonStart', 'preferredDaysOfWeek', 'defaultStartTime'),
  ...only(scheduling, 'matchDurationMinutes', 'gapBetweenRoundsDays'),
  ...only(scheduling, 'keepDivisionSameSlot', 'usePlayerAvailability', 'avoidRepeatedPartners'),
  ...filled(scheduling, 'startDate'),
});

export function buildLeagueStructureSettingsPayload(
  settings: WithDefaults<LeagueStructureSettings, 'tableRankingSettings'>,
): Payload<LeagueStructureSettings> {
  const { courts, scheduling, adjustmentRules, tableRankingSettings: shown } = settings;
  return {
    ...settingsIn(settings),
    courts: courts.map((court): Payload<LeagueCourt> => only(court, 'id', 'name', 'active', 'order')),
    scheduling: schedulingPayload(scheduling),
    adjustmentRules: adjustmentRules.map((rule): Payload<AdjustmentRule> =>
      only(rule, 'id', 'name', 'description', 'trigger', 'pointsDelta', 'enabled'),
    ),
    tableRankingSettings: {
      classificationTable: flags(
        shown?.classificationTable,
        'showWins',
        'showLosses',
        'showSetDifference',
        'showAvatars',
      ),
      leagueRanking: flags(shown?.leagueRanking, 'enabled'),
    } satisfies { [part in keyof LeagueTableRankingSettings]: Payload<LeagueTableRankingSettings[part]> },
  };
}
