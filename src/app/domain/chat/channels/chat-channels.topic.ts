import { computed } from '@angular/core';

import type { ChatChannelMembership } from '../../../core/data/chat/chat-channel-membership.record';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { groupedBy } from '../../../core/tools/lists';
import { mapCell } from '../../../core/tools/map-cell';
import { mergeMemberships, type ChatAccessContext } from './channel-access.rules';
import { clubWideChannelsOf, channelsOfLeague, sortChannels } from './channel-list.rules';
import { normalizeChatChannel } from './channel.rules';
import type { ReadableChannels } from './readable-channels';

interface ReadChannel {
  readonly channel: ChatChannel;
  /** Missing for a new channel, whose row the server derives a moment later. */
  readonly row?: ChatChannelMembership;
}

interface ChannelList extends ReadableChannels {
  /** False once the query has ended. Its last answer may be out of date. */
  readonly isLive: boolean;
}

export type ChatChannelsTopic = ReturnType<typeof chatChannelsTopic>;

/** The channels as the server has them, and the user's rights in them. `lastMessageTime` includes unsent messages. */
export function chatChannelsTopic(lastMessageTime: (channelId: string) => number) {
  /** The answers of the queries, by league or club. */
  const lists = mapCell<ChannelList>();
  /** Channels that no live query returns, as they were last read or written: archived ones, and new ones at first. */
  const others = mapCell<ReadChannel>();
  /** Channels that the server may not have yet. They are found by id, but no list has them. */
  const drafts = mapCell<ChatChannel>();
  /** Caches normalized channels: live queries return all channels of a league, even if only one of them has changed. */
  const normalForms = new WeakMap<ChatChannel, ChatChannel>();

  function normal(channel: ChatChannel): ChatChannel {
    const form = normalForms.get(channel) ?? normalizeChatChannel(channel);
    normalForms.set(channel, form);
    return form;
  }

  /** All that was read, in groups. For the same channel, a later group is more up to date. */
  const read = computed((): readonly (readonly ReadableChannels[])[] => {
    const listed = [...lists.all().values()];
    const once = [...others.all().values()];
    return [
      listed.filter(({ isLive }) => !isLive),
      [{ found: once.map(({ channel }) => channel), rows: once.flatMap(({ row }) => row ?? []) }],
      listed.filter(({ isLive }) => isLive),
    ];
  });
  const stored = computed(() => {
    const found = read().flatMap((group) => group.flatMap((list) => list.found));
    return new Map(found.map((channel) => [channel.id, normal(channel)]));
  });
  const rowsByChannel = computed(() => {
    const rowsOf = (group: readonly ReadableChannels[]) => group.flatMap(({ rows }) => rows);
    return new Map(read().flatMap((group) => [...groupedBy(rowsOf(group), ({ channelId }) => channelId)]));
  });

  const getChannelById = (channelId: string): ChatChannel | undefined =>
    stored().get(channelId) ?? drafts.get(channelId);

  const getChannelMembership = (channelId: string): ChatChannelMembership | null =>
    mergeMemberships(rowsByChannel().get(channelId) ?? []);

  const canUserSendToChannel = ({ id, status }: ChatChannel): boolean =>
    status !== 'archived' && getChannelMembership(id)?.canWrite === true;

  const allChannels = (): ChatChannel[] => [...stored().values()];
  const getChannelsForLeague = (leagueId: string): ChatChannel[] =>
    sortChannels(channelsOfLeague(allChannels(), leagueId), lastMessageTime);
  const getChannelsForClub = (clubId: string): ChatChannel[] =>
    sortChannels(clubWideChannelsOf(allChannels(), clubId), lastMessageTime);

  const visible = (found: readonly ChatChannel[], { includeArchived = false }: ChatAccessContext = {}): ChatChannel[] =>
    found.filter(
      ({ id, status }) => (includeArchived || status !== 'archived') && getChannelMembership(id)?.canRead === true,
    );

  const isLive = (channelId: string): boolean =>
    [...lists.all().values()].some((list) => list.isLive && list.found.some(({ id }) => id === channelId));

  return {
    getChannelById,
    getStoredChannel: (channelId: string): ChatChannel | undefined => stored().get(channelId),
    getChannelMembership,
    canUserSendToChannel,
    allChannels,
    getChannelsForLeague,
    getVisibleChannelsForLeague: (leagueId: string, context?: ChatAccessContext) =>
      visible(getChannelsForLeague(leagueId), context),
    getVisibleChannelsForClub: (clubId: string, context?: ChatAccessContext) =>
      visible(getChannelsForClub(clubId), context),
    getPreferredGlobalChannelForLeague: (leagueId: string): ChatChannel | undefined =>
      getChannelsForLeague(leagueId).find((channel) => channel.type === 'global'),
    isListed: (key: string): boolean => lists.get(key) !== undefined,
    setList(key: string, list: ReadableChannels): void {
      lists.set(key, { ...list, isLive: true });
      const live = new Set(list.found.map(({ id }) => id));
      others.keepKeys((channelId) => !live.has(channelId));
      drafts.clear();
    },
    /** Call this when the query of a list has ended. The list stays loaded. */
    endList(key: string): void {
      const list = lists.get(key);
      if (list) lists.set(key, { ...list, isLive: false });
    },
    removeList: lists.remove,
    /** Keeps channels that were read or written, unless a live query returns them. */
    keep(found: readonly ChatChannel[], rows: readonly ChatChannelMembership[] = []): void {
      const rowOf = new Map(rows.map((row) => [row.channelId, row]));
      for (const channel of found.filter(({ id }) => !isLive(id))) {
        others.set(channel.id, { channel, row: rowOf.get(channel.id) ?? others.get(channel.id)?.row });
      }
    },
    forget: (isForgotten: (channelId: string) => boolean): void => others.keepKeys((id) => !isForgotten(id)),
    addDraft: (channel: ChatChannel): void => drafts.set(channel.id, channel),
    removeDraft: drafts.remove,
  };
}
