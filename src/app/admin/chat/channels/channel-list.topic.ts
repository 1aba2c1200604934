import { computed, effect, inject, signal, untracked } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import { injectBaseChannels } from '../../../domain/chat/channels/base-channels';
import { ChatService } from '../../../domain/chat/chat.service';
import { leagueBelongsToClub } from '../../../core/selection/league-club.rules';
import { LeagueDataSyncService } from '../../../domain/league-sync/league-data-sync.service';
import { SeasonContextService } from '../../../domain/seasons/season-context.service';
import { followKey } from '../../../shared/follow-key';
import type { ChatSectionTopic } from '../chat-section.topic';
import {
  buildAdminChatChannelSections,
  channelFilters,
  passesFilter,
  type ChannelFilter,
} from './channel-sections.rules';
import type { LeagueRostersTopic } from './league-rosters.topic';

const chatConsumerId = 'admin-chat';

/** The club's channels as the section lists them. Channels of finished matches load page by page. */
export function channelListTopic(section: ChatSectionTopic, rosters: LeagueRostersTopic) {
  const chat = inject(ChatService);
  const seasons = inject(SeasonContextService);
  const leagueData = inject(LeagueDataSyncService);
  const prepareBaseChannels = injectBaseChannels();
  const { texts, leagues, selectedLeague, channels } = section;
  const filter = signal<ChannelFilter>('all');
  const loading = signal(true);
  const failure = signal<string | undefined>(undefined);
  let latestRequest = 0;

  const around = computed(() => ({
    leagues: leagues(),
    selectedLeagueId: selectedLeague()?.id ?? '',
    divisionsOf: rosters.divisionsOf,
    getSeasonName: seasons.getSeasonName,
    texts: texts(),
  }));
  const sectionsOf = (wanted: ChannelFilter) =>
    buildAdminChatChannelSections(
      channels().filter((channel) => passesFilter(channel, wanted)),
      around(),
    );
  const leagueWithMore = computed(() => leagues().find(({ id }) => chat.hasMoreArchivedChannels(id)));
  const isWhole = (wanted: ChannelFilter) => wanted === 'active' || wanted === 'custom' || !leagueWithMore();

  const tabs = computed(() =>
    channelFilters.map((id) => ({
      id,
      label: texts().filters[id],
      count: loading() ? undefined : sectionsOf(id).reduce((sum, { items }) => sum + items.length, 0),
      hasMore: !isWhole(id),
    })),
  );

  // A channel that an admin creates here can then be used at once, in all leagues.
  followKey(
    () =>
      leagues()
        .map(({ id }) => id)
        .join(' '),
    (ids) => {
      const leagueIds = ids.split(' ');
      leagueIds.forEach((id) => chat.startRealtimeChatForLeague(id, chatConsumerId));
      return () => leagueIds.forEach((id) => chat.stopRealtimeChatForLeague(id, chatConsumerId));
    },
  );

  /** Loads the current channels and part of the archive. Then creates or updates the general and division channels. */
  async function prepareAdminChatChannels(): Promise<void> {
    const clubId = section.clubId();
    const prepared = leagues().filter((league) => !clubId || leagueBelongsToClub(league, clubId));
    for (const { id } of prepared) {
      await Promise.all([rosters.loadDivisions(id), chat.refreshChannelsForLeague(id)]);
      // Ignore a failure: only admins of the league may read its archived channels.
      await Promise.all([chat.loadArchivedCustomChannels(id), chat.loadArchivedChannels(id)]).catch(() => undefined);
    }
    // Ignore a failure: missing channels are created the next time.
    await prepareBaseChannels(prepared, section.language()).catch(() => undefined);
  }

  async function readChannels(): Promise<void> {
    const request = ++latestRequest;
    loading.set(true);
    failure.set(undefined);
    const reason = await prepareAdminChatChannels().then(() => undefined, failureText);
    if (request !== latestRequest) return;
    failure.set(reason);
    loading.set(false);
  }

  const preparedFor = computed(() => {
    const leagueId = selectedLeague()?.id ?? '';
    const season = seasons.getActiveSeasonForLeague(leagueId);
    const isRead = season || leagueData.answerForLeague(leagueId);
    return isRead && [season?.id, ...leagues().map(({ id }) => id)].join(' ');
  });
  effect(() => {
    if (preparedFor()) void untracked(readChannels);
  });

  return {
    filter: filter.asReadonly(),
    tabs,
    sections: computed(() => sectionsOf(filter())),
    hasMore: computed(() => !isWhole(filter())),
    loading: loading.asReadonly(),
    /** Why some channels may be missing. */
    failure: failure.asReadonly(),
    readAgain: (): void => void readChannels(),

    selectAdminChatChannelFilterFromTabs(id: string): void {
      const wanted = channelFilters.find((known) => known === id);
      if (wanted) filter.set(wanted);
    },

    async loadMore(): Promise<void> {
      const league = leagueWithMore();
      if (league) await chat.loadArchivedChannels(league.id).catch(() => undefined);
    },
  };
}
