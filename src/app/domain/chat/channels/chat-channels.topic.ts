import { computed, signal } from '@angular/core';

import type { ChatChannelMembership } from '../../../core/data/chat/chat-channel-membership.record';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { mergeMemberships, type ChatAccessContext } from './channel-access.rules';
import { channelsOfClub, channelsOfLeague, sortChannels } from './channel-list.rules';
import { normalizeChatChannel } from './channel.rules';
import { mapCell } from '../map-cell';
import type { MessageStoreTopic } from '../messages/message-store.topic';

export type ChatChannelsTopic = ReturnType<typeof chatChannelsTopic>;

/** The loaded channels, and the user's rights in them. */
export function chatChannelsTopic(store: MessageStoreTopic) {
  const channels = mapCell<ChatChannel>();
  const memberships = mapCell<readonly ChatChannelMembership[]>();
  /** Rows that were read once, of channels without a listener. */
  const readRows = signal<readonly ChatChannelMembership[]>([]);
  /** The channels as last read from the server. Those in `channels` may have local changes. */
  const stored = new Map<string, ChatChannel>();
  /** Caches normalized channels: listeners emit all channels of a league, even if only one of them has changed. */
  const normalForms = new WeakMap<ChatChannel, ChatChannel>();
  /** Ids of channels that this device is loading or creating. Their access rows may arrive later. */
  const expected = new Set<string>();
  /** Ids of deleted channels, to ignore them in late responses. */
  const deleted = new Set<string>();

  const rowsByChannel = computed(() => {
    const rows = new Map<string, ChatChannelMembership[]>();
    for (const row of [...memberships.all().values()].flat()) {
      rows.set(row.channelId, [...(rows.get(row.channelId) ?? []), row]);
    }
    // Rows of a listener are newer.
    for (const row of readRows()) if (!rows.has(row.channelId)) rows.set(row.channelId, [row]);
    return rows;
  });

  const getChannelById = (channelId: string): ChatChannel | undefined => channels.get(channelId);

  const getChannelMembership = (channelId: string): ChatChannelMembership | null =>
    mergeMemberships(rowsByChannel().get(channelId) ?? []);

  const canUserSendToChannel = ({ id, status }: ChatChannel): boolean =>
    status !== 'archived' && getChannelMembership(id)?.canWrite === true;

  const sorted = (found: readonly ChatChannel[]) => sortChannels(found, store.lastMessageTime);
  const getChannelsForLeague = (leagueId: string): ChatChannel[] =>
    sorted(channelsOfLeague([...channels.all().values()], leagueId));
  const getChannelsForClub = (clubId: string): ChatChannel[] =>
    sorted(channelsOfClub([...channels.all().values()], clubId));

  const visible = (found: readonly ChatChannel[], { includeArchived = false }: ChatAccessContext = {}): ChatChannel[] =>
    found.filter(
      ({ id, status }) => (includeArchived || status !== 'archived') && getChannelMembership(id)?.canRead === true,
    );

  /** Adds or replaces channels that were read from the server. The others stay. */
  function mergeChannels(arriving: readonly ChatChannel[]): void {
    const existing = arriving.filter(({ id }) => !deleted.has(id));
    channels.replaceAll(byId([...channels.all().values(), ...existing.map(keepStored)]));
  }

  function keepStored(channel: ChatChannel): ChatChannel {
    const normal = normalForms.get(channel) ?? normalizeChatChannel(channel);
    normalForms.set(channel, normal);
    stored.set(channel.id, normal);
    return normal;
  }

  function pruneChannels(): void {
    channels.keepKeys(isAuthorized);
    // Forget the stored versions, too: if the user gets access again, the channels may have changed.
    for (const channelId of [...stored.keys()]) if (!isAuthorized(channelId)) stored.delete(channelId);
  }

  function replaceMemberships(key: string, rows: readonly ChatChannelMembership[]): void {
    memberships.set(key, rows);
    for (const row of rows) expected.delete(row.channelId);
  }

  function replaceReadMemberships(rows: readonly ChatChannelMembership[]): void {
    readRows.set(rows);
    for (const row of rows) expected.delete(row.channelId);
  }

  const isAuthorized = (channelId: string): boolean =>
    expected.has(channelId) ||
    !!rowsByChannel()
      .get(channelId)
      ?.some((row) => row.canRead);

  return {
    getChannelById,
    getChannelMembership,
    canUserSendToChannel,
    getChannelsForLeague,
    getVisibleChannelsForLeague: (leagueId: string, context?: ChatAccessContext) =>
      visible(getChannelsForLeague(leagueId), context),
    getVisibleChannelsForClub: (clubId: string, context?: ChatAccessContext) =>
      visible(getChannelsForClub(clubId), context),
    getPreferredGlobalChannelForLeague: (leagueId: string): ChatChannel | undefined =>
      getChannelsForLeague(leagueId).find((channel) => channel.type === 'global'),
    getStoredChannel: (channelId: string) => stored.get(channelId),
    markStored: (channel: ChatChannel) => void stored.set(channel.id, channel),
    putChannel: (channel: ChatChannel): void => channels.set(channel.id, channel),
    allChannels: (): ChatChannel[] => [...channels.all().values()],
    mergeChannels,
    /** Removes a channel that was never stored. */
    forgetDraft(channelId: string): void {
      if (!stored.has(channelId)) channels.remove(channelId);
    },
    forgetDeletedChannel(channelId: string): void {
      deleted.add(channelId);
      channels.remove(channelId);
    },
    replaceMemberships,
    replaceReadMemberships,
    removeMemberships: memberships.remove,
    /** Call this before a channel has an access row, so that the channel stays loaded until the row arrives. */
    expectAccess: (channelId: string) => void expected.add(channelId),
    isAuthorized,
    pruneChannels,
    reset(): void {
      memberships.clear();
      readRows.set([]);
      expected.clear();
      stored.clear();
      channels.clear();
    },
  };
}

const byId = (channels: readonly ChatChannel[]): Map<string, ChatChannel> =>
  new Map(channels.map((channel) => [channel.id, channel]));
