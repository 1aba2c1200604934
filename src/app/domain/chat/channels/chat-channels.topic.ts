import { computed } from '@angular/core';

import type { ChatChannelMembership } from '../../../core/data/chat/chat-channel-membership.record';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { groupedBy } from '../../../core/tools/lists';
import { mapCell } from '../map-cell';
import { mergeMemberships, type ChatAccessContext } from './channel-access.rules';
import { channelsOfClub, channelsOfLeague, sortChannels } from './channel-list.rules';
import { normalizeChatChannel } from './channel.rules';
import type { ReadableChannels } from './readable-channels';

interface ReadChannel {
  readonly channel: ChatChannel;
  /** Missing for a new channel, whose row the server derives a moment later. */
  readonly row?: ChatChannelMembership;
}

export type ChatChannelsTopic = ReturnType<typeof chatChannelsTopic>;

/** The channels as the server has them, and the user's rights in them. `lastMessageTime` includes unsent messages. */
export function chatChannelsTopic(lastMessageTime: (channelId: string) => number) {
  /** The answers of the live queries, by league or club. */
  const lists = mapCell<ReadableChannels>();
  /** Channels that no live query returns, as they were last read or written: archived ones, and new ones at first. */
  const others = mapCell<ReadChannel>();
  /** Caches normalized channels: live queries return all channels of a league, even if only one of them has changed. */
  const normalForms = new WeakMap<ChatChannel, ChatChannel>();

  function normal(channel: ChatChannel): ChatChannel {
    const form = normalForms.get(channel) ?? normalizeChatChannel(channel);
    normalForms.set(channel, form);
    return form;
  }

  const channels = computed(() => {
    const read = [...others.all().values()].map(({ channel }) => channel);
    const live = [...lists.all().values()].flatMap(({ found }) => found);
    return new Map([...read, ...live].map((channel) => [channel.id, normal(channel)]));
  });
  const rowsByChannel = computed(() => {
    const live = groupedBy(
      [...lists.all().values()].flatMap(({ rows }) => rows),
      ({ channelId }) => channelId,
    );
    for (const { row } of others.all().values()) if (row && !live.has(row.channelId)) live.set(row.channelId, [row]);
    return live;
  });

  const getChannelById = (channelId: string): ChatChannel | undefined => channels().get(channelId);

  const getChannelMembership = (channelId: string): ChatChannelMembership | null =>
    mergeMemberships(rowsByChannel().get(channelId) ?? []);

  const canUserSendToChannel = ({ id, status }: ChatChannel): boolean =>
    status !== 'archived' && getChannelMembership(id)?.canWrite === true;

  const allChannels = (): ChatChannel[] => [...channels().values()];
  const getChannelsForLeague = (leagueId: string): ChatChannel[] =>
    sortChannels(channelsOfLeague(allChannels(), leagueId), lastMessageTime);
  const getChannelsForClub = (clubId: string): ChatChannel[] =>
    sortChannels(channelsOfClub(allChannels(), clubId), lastMessageTime);

  const visible = (found: readonly ChatChannel[], { includeArchived = false }: ChatAccessContext = {}): ChatChannel[] =>
    found.filter(
      ({ id, status }) => (includeArchived || status !== 'archived') && getChannelMembership(id)?.canRead === true,
    );

  const isLive = (channelId: string): boolean =>
    [...lists.all().values()].some(({ found }) => found.some(({ id }) => id === channelId));

  return {
    getChannelById,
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
      lists.set(key, list);
      const live = new Set(list.found.map(({ id }) => id));
      others.keepKeys((channelId) => !live.has(channelId));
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
  };
}
