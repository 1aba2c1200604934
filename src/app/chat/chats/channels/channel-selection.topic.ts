import { computed, inject, linkedSignal } from '@angular/core';

import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { foldText } from '../../../core/names/text-keys';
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

export type ChannelSelectionTopic = ReturnType<typeof channelSelectionTopic>;

/** The channels that the user may read, which of them are listed, and which one is open. */
export function channelSelectionTopic(scene: ChatSceneTopic, view: ChatViewTopic) {
  const chat = inject(ChatService);
  const { chatContextId, leagueId, clubId } = scene;

  // Another league or club starts afresh.
  const selectedChannelId = linkedSignal({ source: chatContextId, computation: () => '' });
  /** An archived match channel that was opened from its match. */
  const archivedHistoryChannelId = linkedSignal({ source: chatContextId, computation: () => '' });
  const channelSearchTerm = linkedSignal({ source: chatContextId, computation: () => '' });
  const channelListFilter = linkedSignal<string, ChannelListFilter>({
    source: chatContextId,
    computation: () => 'active',
  });

  function visibleIn(context: ChatAccessContext): ChatChannel[] {
    if (leagueId()) return chat.getVisibleChannelsForLeague(leagueId(), context);
    return clubId() ? chat.getVisibleChannelsForClub(clubId(), context) : [];
  }
  const accessibleChannels = computed(() => visibleIn(scene.accessContext()));

  const rowScene = computed((): RowScene => ({
    language: scene.language(),
    texts: scene.texts(),
    now: new Date(),
    lastMessage: (channelId) => chat.getMessagesForChannelId(channelId).at(-1),
    unread: chat.getUnreadCountForChannel,
  }));
  const accessibleRows = computed(() => accessibleChannels().map((channel) => channelRow(channel, rowScene())));
  const unreadRows = computed(() => accessibleRows().filter(({ unread }) => unread > 0));
  const matchRows = computed(() => accessibleRows().filter(({ channel }) => channel.type === 'match'));
  const rowsIn = (filter: ChannelListFilter) =>
    ({ active: accessibleRows, unread: unreadRows, matches: matchRows })[filter]();

  const visibleRows = computed(() => {
    const wanted = foldText(channelSearchTerm());
    const rows = rowsIn(channelListFilter());
    return wanted
      ? rows.filter(({ channel, preview }) => getChannelSearchBlob(channel, preview).includes(wanted))
      : rows;
  });

  function findHistory(channelId: string): ChatChannel | undefined {
    const held = channelId ? chat.getChannelById(channelId) : undefined;
    if (held?.type !== 'match' || !isArchived(held)) return undefined;
    return visibleIn({ ...scene.accessContext(), includeArchived: true }).find(({ id }) => id === channelId);
  }
  /** Also a match channel that was archived while it was open: nobody is thrown out of what they read. */
  const archivedHistoryChannel = computed(() => findHistory(archivedHistoryChannelId() || selectedChannelId()));

  const activeChannel = computed((): ChatChannel | undefined => {
    const selectedId = selectedChannelId();
    const isSelected = ({ id }: { readonly id: string }) => id === selectedId;
    const history = archivedHistoryChannel();
    if (history && isSelected(history)) return history;
    const listed = visibleRows().find(isSelected)?.channel;
    if (listed) return listed;
    const accessible = accessibleChannels().find(isSelected);
    // What was just read leaves the list of unread channels, and stays open.
    if (accessible && channelListFilter() === 'unread') return accessible;
    return visibleRows()[0]?.channel ?? accessible ?? accessibleChannels()[0];
  });

  /** A selection that is not listed any more gives way to the first channel that is, for good. */
  function ensureSelectedChannelForCurrentFilter(): void {
    const rows = visibleRows();
    const [first] = rows;
    if (first && !rows.some(({ id }) => id === selectedChannelId())) selectedChannelId.set(first.id);
  }

  function search(term: string): void {
    channelSearchTerm.set(term);
    const isKept = channelListFilter() === 'unread' || selectedChannelId() === archivedHistoryChannel()?.id;
    if (!isKept) ensureSelectedChannelForCurrentFilter();
  }

  return {
    channelSearchTerm: channelSearchTerm.asReadonly(),
    channelListFilter: channelListFilter.asReadonly(),
    archivedHistoryChannelId: archivedHistoryChannelId.asReadonly(),
    accessibleChannels,
    archivedHistoryChannel,
    canOpen: (channelId: string): boolean =>
      accessibleChannels().some(({ id }) => id === channelId) || findHistory(channelId) !== undefined,
    visibleRows,
    activeChannel,
    activeChannelId: computed(() => activeChannel()?.id ?? ''),
    getChannelListFilterCount: (filter: ChannelListFilter): number => rowsIn(filter).length,

    onChannelSearchInput: (event: Event): void => search((event.target as HTMLInputElement | null)?.value ?? ''),
    clearChannelSearch: (): void => search(''),
    selectChannelListFilter(filter: ChannelListFilter): void {
      channelListFilter.set(filter);
      ensureSelectedChannelForCurrentFilter();
    },
    applyRequestedChannelListFilter(filter: string | null): void {
      channelListFilter.set(channelListFilters.find((known) => known === filter) ?? 'active');
    },
    /** The first channel with something unread, or the first match channel: what a link to them asks for. */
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
  };
}
