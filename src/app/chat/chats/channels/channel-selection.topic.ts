import { computed, inject, linkedSignal } from '@angular/core';

import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { allOf, failureOf, isKnown } from '../../../core/data/live-records';
import { isFoundIn, searchKey } from '../../../core/names/text-keys';
import type { ChatAccessContext } from '../../../domain/chat/channels/channel-access.rules';
import { ChatService } from '../../../domain/chat/chat.service';
import type { ChatSceneTopic } from '../chat-scene.topic';
import type { ChatViewTopic } from '../chat-view.topic';
import { isArchived } from './channel-labels.rules';
import {
  channelListFilters,
  channelRow,
  getChannelSearchBlob,
  type ChannelListFilter,
  type RowScene,
} from './channel-rows.rules';

interface Shown {
  readonly channel: ChatChannel | undefined;
  /** The last channel that was readable. Kept when the user loses access to it. */
  readonly last: ChatChannel | undefined;
}

export type ChannelSelectionTopic = ReturnType<typeof channelSelectionTopic>;

/** The readable channels, the filtered list and the open channel. While a requested channel loads, none is open. */
export function channelSelectionTopic(scene: ChatSceneTopic, view: ChatViewTopic, askedId: () => string) {
  const chat = inject(ChatService);
  const { chatContextId, resetKey, leagueId, clubId } = scene;

  // The next three signals are reset when another league or club opens.
  /** An archived match channel that was opened from its match. */
  const archivedHistoryChannelId = linkedSignal({ source: resetKey, computation: () => '' });
  const channelSearchTerm = linkedSignal({ source: resetKey, computation: () => '' });
  const channelListFilter = linkedSignal<string, ChannelListFilter>({
    source: resetKey,
    computation: () => 'active',
  });

  function visibleIn(context?: ChatAccessContext): ChatChannel[] {
    if (leagueId()) return chat.getVisibleChannelsForLeague(leagueId(), context);
    return clubId() ? chat.getVisibleChannelsForClub(clubId(), context) : [];
  }
  const accessibleChannels = computed(() => visibleIn());
  /** While this is false, an empty list doesn't mean that there are no channels. */
  const isListKnown = computed(() =>
    isKnown(leagueId() ? chat.answerChannelsForLeague(leagueId()) : chat.answerChannelsForClub(clubId())),
  );

  const rowScene = computed((): RowScene => ({
    titleOf: scene.titleOf,
    texts: scene.texts(),
    now: view.today(),
    lastMessage: (channelId) => chat.getMessagesForChannelId(channelId).at(-1),
    unread: chat.getUnreadCountForChannel,
  }));
  const accessibleRows = computed(() => accessibleChannels().map((channel) => channelRow(channel, rowScene())));
  const unreadCounts = computed(() => allOf(accessibleChannels().map(({ id }) => chat.unreadOf(id))));
  const unreadCountError = computed(() => failureOf(unreadCounts()) ?? null);
  const unreadRows = computed(() => accessibleRows().filter(({ unread }) => unread > 0));
  const matchRows = computed(() => accessibleRows().filter(({ channel }) => channel.type === 'match'));
  const rowsIn = (filter: ChannelListFilter) =>
    ({ active: accessibleRows, unread: unreadRows, matches: matchRows })[filter]();

  const visibleRows = computed(() => {
    const wanted = searchKey(channelSearchTerm());
    const rows = rowsIn(channelListFilter());
    return wanted
      ? rows.filter(({ channel, preview }) => isFoundIn(getChannelSearchBlob(channel, preview), wanted))
      : rows;
  });

  /** Whether the list is loaded, with the unread counts if the filter needs them. */
  const isFilterKnown = (filter: string | null): boolean =>
    isListKnown() && (filter !== 'unread' || isKnown(unreadCounts()));

  const firstId = (): string => visibleRows()[0]?.id ?? accessibleChannels()[0]?.id ?? '';
  /** Starts with the first channel, which stays selected when the order of the list changes. */
  const selectedChannelId = linkedSignal<{ readonly key: string; readonly first: string }, string>({
    source: () => ({ key: resetKey(), first: isFilterKnown(channelListFilter()) ? firstId() : '' }),
    computation: ({ key, first }, previous) =>
      previous?.source.key === key && previous.value ? previous.value : first,
  });

  function findArchived(channelId: string): ChatChannel | undefined {
    const held = channelId ? chat.getChannelById(channelId) : undefined;
    if (!held || !isArchived(held)) return undefined;
    return visibleIn({ includeArchived: true }).find(({ id }) => id === channelId);
  }
  /** Chats of finished matches and seasons stay readable. An admin archives a custom channel to close it. */
  const findHistory = (channelId: string): ChatChannel | undefined =>
    chat.getChannelById(channelId)?.type === 'custom' ? undefined : findArchived(channelId);
  const archivedHistoryChannel = computed(() => findHistory(archivedHistoryChannelId() || selectedChannelId()));

  /** The selected channel, if the user can read it. It may have been archived while it was open. */
  const readableChannel = computed(
    () => accessibleChannels().find(({ id }) => id === selectedChannelId()) ?? findArchived(selectedChannelId()),
  );
  const shown = linkedSignal<ChatChannel | undefined, Shown>({
    source: readableChannel,
    computation: (channel, previous) => ({ channel, last: channel ?? previous?.value.last }),
  });
  const canOpen = (channelId: string): boolean =>
    accessibleChannels().some(({ id }) => id === channelId) || findHistory(channelId) !== undefined;
  const awaitedChannelId = computed(() => (chatContextId() && !canOpen(askedId()) ? askedId() : ''));
  const activeChannel = computed(() => (awaitedChannelId() ? undefined : shown().channel));
  /** The selected channel, if it was deleted or the user has lost access to it. No other channel opens in its place. */
  const lostChannel = computed(() => {
    const { channel, last } = shown();
    return !channel && isListKnown() && last?.id === selectedChannelId() ? last : undefined;
  });

  /** Selects the first listed channel if the selected one is not in the list. */
  function ensureSelectedChannelForCurrentFilter(): void {
    const rows = visibleRows();
    const [first] = rows;
    if (first && !lostChannel() && !rows.some(({ id }) => id === selectedChannelId())) selectedChannelId.set(first.id);
  }

  function search(term: string): void {
    channelSearchTerm.set(term);
    const channel = activeChannel();
    const isKept = channelListFilter() === 'unread' || (channel && isArchived(channel));
    if (!isKept) ensureSelectedChannelForCurrentFilter();
  }

  return {
    channelSearchTerm: channelSearchTerm.asReadonly(),
    channelListFilter: channelListFilter.asReadonly(),
    archivedHistoryChannelId: archivedHistoryChannelId.asReadonly(),
    accessibleChannels,
    archivedHistoryChannel,
    canOpen,
    awaitedChannelId,
    isListKnown,
    isFilterKnown,
    unreadCountError,
    visibleRows,
    activeChannel,
    lostChannel,
    activeChannelId: computed(() => activeChannel()?.id ?? ''),
    getChannelListFilterCount: (filter: ChannelListFilter): number | undefined =>
      isFilterKnown(filter) ? rowsIn(filter).length : undefined,

    onChannelSearchInput: (event: Event): void => search((event.target as HTMLInputElement | null)?.value ?? ''),
    clearChannelSearch: (): void => search(''),
    selectChannelListFilter(filter: ChannelListFilter): void {
      channelListFilter.set(filter);
      ensureSelectedChannelForCurrentFilter();
    },
    applyRequestedChannelListFilter(filter: string | null): void {
      channelListFilter.set(channelListFilters.find((known) => known === filter) ?? 'active');
    },
    /** Selects the first unread channel or match channel, for links from other pages. */
    selectFirstIn(filter: 'unread' | 'matches'): void {
      const [first] = rowsIn(filter);
      if (first) selectedChannelId.set(first.id);
    },
    selectChannel({ id }: Pick<ChatChannel, 'id'>): void {
      archivedHistoryChannelId.set('');
      selectedChannelId.set(id);
      view.mobileConversationOpen.set(true);
    },
    openHistory(channelId: string): void {
      archivedHistoryChannelId.set(channelId);
      selectedChannelId.set(channelId);
      view.mobileConversationOpen.set(true);
    },
    leaveHistory: (): void => archivedHistoryChannelId.set(''),
    leaveLostChannel(): void {
      if (lostChannel()) selectedChannelId.set(firstId());
    },
  };
}
