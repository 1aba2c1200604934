import { byField } from '../../language/text-order';
import { collectionNames } from '../collections';
import { documentId } from '../document';
import { forId, idGroups, matching, mostFieldValues, type RecordReader, type RecordView } from '../record-reader';
import { mapChatChannelMembership, type ChatChannelMembership } from './chat-channel-membership.record';
import { mapChatChannel, type ChatChannel } from './chat-channel.record';
import { mergeAndSortChatChannels } from './chat-order';
import { mapChatReadState, type ChatReadState } from './chat-read-state.record';

const { chatChannelMemberships, chatReadStates, chats } = collectionNames;

export const chatChannelReads = ({ all, one, once, live, followAll, followOne }: RecordReader) => ({
  /** No page calls this. */
  getChatChannelMembershipsForLeague: once(openMembershipsInLeague),
  listenChatChannelMembershipsForLeague: live(openMembershipsInLeague),
  /** No page calls this. */
  getChatChannelMembershipsForUser: once(openMembershipsInClubs),
  listenChatChannelMembershipsForUser: live(openMembershipsInClubs),
  getChatChannelMembershipsForChannels: once(membershipsInChannels),
  getChatChannelById: (channelId: string) => one(chats, channelId, mapChatChannel),
  getChatChannelsByIds: once(channelsWithIds),
  listenChatChannelsByIds: live(channelsWithIds),
  followChatChannel: (channelId: string) => followOne(chats, channelId, mapChatChannel),
  followManagedChatChannels: (leagueId: string) => followAll(managedChannels(leagueId)),
  /** No page calls this. */
  getChatChannelsForLeagueAdmin: once(managedChannels),
  listenChatChannelsForLeagueAdmin: live(managedChannels),
  getArchivedChatChannels: once(archivedChannels),
  getArchivedCustomChannels: once(archivedCustomChannels),
  /** Returns the read states of all channels, also of archived ones. No page calls this. */
  getChatReadStatesForUser: forId((userId) => all(matching(chatReadStates, { userId }), mapChatReadState)),
  listenChatReadStatesForUser: live(readStatesOfChannels),
});

/** Query conditions for access rows of active channels. Archived channels can be many, so they load on demand. */
const openAndReadable = (userId: string) => ({ userId: userId.trim(), canRead: true, channelStatus: 'active' });

function openMembershipsInLeague(userId: string, leagueId: string): RecordView<ChatChannelMembership> {
  const league = leagueId.trim();
  const isAsked = userId.trim() !== '' && league !== '';
  return {
    queries: isAsked
      ? [matching(chatChannelMemberships, openAndReadable(userId), ['leagueIds', 'array-contains', league])]
      : [],
    map: mapChatChannelMembership,
    shape: readableRows,
  };
}

/** Access rows for general and custom channels. Those of divisions and matches are read with their league. */
const openMembershipsInClubs = (userId: string): RecordView<ChatChannelMembership> => ({
  queries: userId.trim()
    ? [matching(chatChannelMemberships, openAndReadable(userId), ['channelType', 'in', ['global', 'custom']])]
    : [],
  map: mapChatChannelMembership,
  shape: readableRows,
});

/** The user's access rows for these channels, also for archived ones. */
const membershipsInChannels = (userId: string, channelIds: readonly string[]): RecordView<ChatChannelMembership> => ({
  queries: groupsOfChannels(userId, channelIds).map((ids) =>
    matching(chatChannelMemberships, { userId: userId.trim(), canRead: true }, ['channelId', 'in', ids]),
  ),
  map: mapChatChannelMembership,
  shape: readableRows,
});

const groupsOfChannels = (userId: string, channelIds: readonly string[]): string[][] =>
  userId.trim() ? idGroups(channelIds, mostFieldValues) : [];

const readableRows = (rows: ChatChannelMembership[]): ChatChannelMembership[] =>
  rows.filter(({ canRead }) => canRead).sort(byField('channelId'));

const channelsWithIds = (channelIds: readonly string[]): RecordView<ChatChannel> => ({
  queries: idGroups(channelIds).map((ids) => matching(chats, {}, [documentId, 'in', ids])),
  map: mapChatChannel,
  shape: mergeAndSortChatChannels,
});

/** All active channels of a league. Only admins may run this query. */
function managedChannels(leagueId: string): RecordView<ChatChannel> {
  const league = leagueId.trim();
  return {
    queries: league ? [matching(chats, { status: 'active' }, ['sharedLeagueIds', 'array-contains', league])] : [],
    map: mapChatChannel,
    shape: mergeAndSortChatChannels,
  };
}

/** A page of a league's archive, latest first. `after` is the id of the last channel of the previous page. */
const archivedChannels = (leagueId: string, limit: number, after = ''): RecordView<ChatChannel> => ({
  queries: leagueId.trim()
    ? [
        {
          ...matching(chats, { leagueId: leagueId.trim(), status: 'archived' }),
          orderBy: [['archivedAt', 'desc']],
          limit,
          ...(after && { after: `${chats}/${after}` }),
        },
      ]
    : [],
  map: mapChatChannel,
});

const archivedCustomChannels = (leagueId: string): RecordView<ChatChannel> => ({
  queries: leagueId.trim() ? [matching(chats, { leagueId: leagueId.trim(), type: 'custom', status: 'archived' })] : [],
  map: mapChatChannel,
});

const readStatesOfChannels = (userId: string, channelIds: readonly string[]): RecordView<ChatReadState> => ({
  queries: groupsOfChannels(userId, channelIds).map((ids) =>
    matching(chatReadStates, { userId: userId.trim() }, ['channelId', 'in', ids]),
  ),
  map: mapChatReadState,
});
