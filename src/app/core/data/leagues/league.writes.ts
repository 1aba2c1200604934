import { answerField, callServerFunction } from '../../connection/server-functions';
import { collectionNames } from '../collections';
import { fieldDeletion, serverTime, type StoredFields } from '../document';
import type { DocumentStore } from '../document-store';
import { number } from '../stored-values';
import { filled, flags, givenOrDeleted, only, type Draft } from '../write-values';
import type { LeagueStructureSettings } from './league-structure.record';
import type { League } from './league.record';

export const leagueWrites = (store: DocumentStore) => ({
  upsertLeague: (league: Draft<League, 'setupStatus' | 'dataMode' | 'chatSettings'>): Promise<void> => {
    const { clubAccountId, active, colors, chatSettings, adminDashboardSettings: dashboard } = league;
    const { nextSeasonStructureSettings: next, nextSeasonDivisionSchedulingPreferences: preferences } = league;
    return store.write(`${collectionNames.leagues}/${league.id}`, {
      ...only(league, 'id', 'name', 'slug', 'defaultLanguage', 'active', 'createdAt', 'createdBy'),
      clubAccountId: clubAccountId || undefined,
      clubId: (league.clubId ?? clubAccountId) || undefined,
      accountId: (league.accountId ?? clubAccountId) || undefined,
      ...filled(league, 'clubName', 'clubLogoUrl', 'clubLogoStoragePath', 'ownerClubName'),
      ...filled(league, 'accountName', 'accountLogoUrl', 'accountLogoStoragePath'),
      ...filled(league, 'organizationName', 'organizationLogoUrl', 'setupCompletedAt', 'setupUpdatedAt'),
      setupStatus: league.setupStatus ?? (active ? 'active' : 'setup_required'),
      dataMode: league.dataMode ?? 'real',
      colors: { ...only(colors, 'primary', 'secondary'), ...filled(colors, 'accent') },
      bannerUrl: league.bannerUrl ?? '',
      bannerStoragePath: league.bannerStoragePath ?? '',
      logoUrl: league.logoUrl ?? '',
      logoStoragePath: league.logoStoragePath ?? '',
      chatSettings: chatSettings && {
        ...only(chatSettings, 'attachmentsEnabled', 'imageMaxSizeMb', 'documentMaxSizeMb'),
        ...only(chatSettings, 'allowedImageMimeTypes', 'allowedDocumentMimeTypes'),
        customEmojis: chatSettings.customEmojis,
      },
      adminDashboardSettings: dashboard && {
        ...only(dashboard, 'sections', 'actions'),
        ...filled(dashboard, 'updatedAt', 'updatedByUserId'),
      },
      structureSettings: buildLeagueStructureSettingsPayload(league.structureSettings),
      nextSeasonStructureSettings: next ? buildLeagueStructureSettingsPayload(next) : fieldDeletion,
      nextSeasonDivisionSchedulingPreferences:
        preferences?.map((preference) => only(preference, 'divisionOrder', 'preferredDaysOfWeek')) ?? fieldDeletion,
      ...givenOrDeleted(league, 'nextSeasonStructureSettingsUpdatedAt'),
      updatedAt: serverTime,
    });
  },

  async deleteLeagueCascade(leagueId: string): Promise<LeagueDeletion> {
    if (!leagueId.trim()) throw new Error('Liga inválida.');
    const answer = await callServerFunction('deleteLeagueCascade', { leagueId: leagueId.trim() });
    return countsOf(answer, leagueDeletionCounts);
  },

  /** Deletes what was played in the season; its divisions and players stay. */
  async resetSeasonCompetitionData(season: SeasonReset): Promise<SeasonResetCounts> {
    const [leagueId, seasonId] = [season.leagueId.trim(), season.seasonId.trim()];
    const payload = { leagueId, seasonId, ...filled(season, 'setupStatus', 'setupUpdatedAt') };
    const answer = leagueId && seasonId ? await callServerFunction('resetLeagueSeason', payload) : undefined;
    return countsOf(answer, seasonResetCounts);
  },
});

const leagueDeletionCounts = [
  'seasonsDeleted',
  'divisionsDeleted',
  'divisionMembersDeleted',
  'matchesDeleted',
  'chatChannelsDeleted',
  'chatMessagesDeleted',
] as const;
export type LeagueDeletion = Readonly<Record<(typeof leagueDeletionCounts)[number], number>>;

const seasonResetCounts = [
  'roundsDeleted',
  'matchesDeleted',
  'penaltiesDeleted',
  'playerAvailabilitiesDeleted',
  'chatChannelsDeleted',
  'chatMessagesDeleted',
] as const;
export type SeasonResetCounts = Readonly<Record<(typeof seasonResetCounts)[number], number>>;

export interface SeasonReset {
  readonly leagueId: string;
  readonly seasonId: string;
  readonly setupStatus?: League['setupStatus'];
  readonly setupUpdatedAt?: string;
}

const countsOf = <Name extends string>(answer: unknown, names: readonly Name[]) =>
  Object.fromEntries(names.map((name) => [name, number(answerField(answer, name))])) as Record<Name, number>;

/** Exactly the fields that a league keeps, whatever else the settings carry. */
export function buildLeagueStructureSettingsPayload(
  settings: Draft<LeagueStructureSettings, 'tableRankingSettings'>,
): StoredFields {
  const { courts, scheduling, adjustmentRules, tableRankingSettings: shown } = settings;
  return {
    ...only(settings, 'divisionsCount', 'playersPerDivision', 'roundsPerSeason', 'setsPerMatch', 'tieBreakEnabled'),
    ...only(settings, 'allowAllSetsAfterWinner', 'pointsPerSet', 'presencePoints'),
    ...only(settings, 'promotedPerDivision', 'relegatedPerDivision'),
    courts: courts.map((court) => only(court, 'id', 'name', 'active', 'order')),
    scheduling: {
      ...only(scheduling, 'autoGenerateOnSeasonStart', 'preferredDaysOfWeek', 'defaultStartTime'),
      ...only(scheduling, 'matchDurationMinutes', 'gapBetweenRoundsDays'),
      ...only(scheduling, 'keepDivisionSameSlot', 'usePlayerAvailability', 'avoidRepeatedPartners'),
      ...filled(scheduling, 'startDate'),
    },
    adjustmentRules: adjustmentRules.map((rule) =>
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
    },
  };
}
