import { answerField, callServerFunction, longPatience } from '../../connection/server-functions';
import { collectionNames } from '../collections';
import { fieldDeletion, serverTime, type StoredFields } from '../document';
import type { DocumentStore } from '../document-store';
import { number } from '../stored-values';
import {
  filled,
  flags,
  givenOrDeleted,
  merge,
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
import { mapLeague, type DivisionSchedulingPreference, type League, type LeagueColors } from './league.record';
import { isUnfinishedLeague } from './unfinished-league';
import { leagueRefusals } from './league-refusals.texts';
import { codeOf } from '../../connection/failure.rules';
import { Refusal } from '../../connection/refusal';

type LeagueChanges = Partial<Omit<League, 'id' | StructureField>>;
type LeagueToStore = WithDefaults<League, 'setupStatus' | 'dataMode' | 'chatSettings'>;

export const leaguePath = (id: string): string => `${collectionNames.leagues}/${id}`;

/** The most ids that `createLeague` tries for leagues with the same name. */
const mostOfOneName = 50;

export const leagueWrites = (store: DocumentStore) => ({
  upsertLeague: (league: LeagueToStore): Promise<void> => store.write(leaguePath(league.id), leagueFields(league)),

  /**
   * Stores a new league and returns its id: the wanted one, or the next that is free. `isOwn` returns whether an
   * existing league was stored by an earlier attempt to create this one.
   */
  async createLeague(
    wantedId: string,
    build: (id: string, unfinished?: League) => LeagueToStore,
    isOwn: (found: League) => boolean,
  ) {
    for (let number = 1; number <= mostOfOneName; number++) {
      const id = number === 1 ? wantedId : `${wantedId}-${number}`;
      const path = leaguePath(id);
      // Access is denied if the id belongs to a league of another club.
      const mayBeFree = await store.read(path).then(
        (found) => !found || isOwn(mapLeague(id, found.fields)),
        (failure) => codeOf(failure) !== 'permission-denied' && Promise.reject(failure),
      );
      if (!mayBeFree) continue;
      const isCreated = await store.transaction(async (transaction) => {
        const found = await transaction.read(path);
        const known = found && mapLeague(id, found.fields);
        const isTaken = known !== undefined && !isOwn(known);
        const isDone = known !== undefined && !isUnfinishedLeague(known);
        if (!isTaken && !isDone) transaction.apply(merge(path, leagueFields(build(id, known))));
        return !isTaken;
      });
      if (isCreated) return id;
    }
    throw new Refusal(leagueRefusals, 'tooManyNamesakes');
  },

  /** Updates only the given fields, and deletes those that are `undefined`. */
  changeLeague: (leagueId: string, changes: LeagueChanges): Promise<void> =>
    store.commit([
      update(leaguePath(leagueId), { ...withClubCopies(allGivenOrDeleted(changes)), updatedAt: serverTime }),
    ]),

  async deleteLeagueCascade(leagueId: string): Promise<LeagueDeletion> {
    if (!leagueId.trim()) throw new Refusal(leagueRefusals, 'leagueInvalid');
    const answer = await callServerFunction('deleteLeagueCascade', { leagueId: leagueId.trim() }, longPatience);
    return { ...countsOf(answer, leagueDeletionCounts), isClearing: answerField(answer, 'isClearing') === true };
  },

  /**
   * Deletes the rounds, matches, penalties, availabilities and chat channels of the season, but keeps its divisions and
   * players.
   */
  async resetSeasonCompetitionData(season: SeasonReset): Promise<SeasonResetCounts> {
    const [leagueId, seasonId] = [season.leagueId.trim(), season.seasonId.trim()];
    const payload = {
      leagueId,
      seasonId,
      setupStatus: season.setupStatus || undefined,
      setupUpdatedAt: season.setupUpdatedAt || undefined,
    };
    const answer =
      leagueId && seasonId ? await callServerFunction('resetLeagueSeason', payload, longPatience) : undefined;
    return countsOf(answer, seasonResetCounts);
  },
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

function leagueFields(league: LeagueToStore): Payload<League> {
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

const leagueDeletionCounts = [
  'seasonsDeleted',
  'divisionsDeleted',
  'divisionMembersDeleted',
  'matchesDeleted',
  'chatChannelsDeleted',
  'chatMessagesDeleted',
] as const;
export type LeagueDeletion = Readonly<Record<(typeof leagueDeletionCounts)[number], number>> & {
  /** The league is deleted, but the server is still deleting its data. */
  readonly isClearing: boolean;
};

const seasonResetCounts = [
  'roundsDeleted',
  'matchesDeleted',
  'penaltiesDeleted',
  'playerAvailabilitiesDeleted',
  'chatChannelsDeleted',
  'chatMessagesDeleted',
] as const;
type SeasonResetCounts = Readonly<Record<(typeof seasonResetCounts)[number], number>>;

interface SeasonReset {
  readonly leagueId: string;
  readonly seasonId: string;
  readonly setupStatus?: League['setupStatus'];
  readonly setupUpdatedAt?: string;
}

const countsOf = <Name extends string>(
  answer: Readonly<Record<NoInfer<Name>, number>> | undefined,
  names: readonly Name[],
) => Object.fromEntries(names.map((name) => [name, number(answer?.[name])])) as Record<Name, number>;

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
