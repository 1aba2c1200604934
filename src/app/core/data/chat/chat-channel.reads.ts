import { byField } from '../../language/text-order';
import { collectionNames } from '../collections';
import { documentId } from '../document';
import { idGroups, matching, type RecordReader, type RecordView } from '../record-reader';
import { mapChatChannelMembership, type ChatChannelMembership } from './chat-channel-membership.record';
import { mapChatChannel, type ChatChannel } from './chat-channel.record';
import { mergeAndSortChatChannels } from './chat-order';
import { mapChatReadState, type ChatReadState } from './chat-read-state.record';

const { chatChannelMemberships, chatReadStates, chats } = collectionNames;

export const chatChannelReads = ({ once, live }: RecordReader) => ({
  getChatChannelMembershipsForLeague: once(membershipsInLeague),
  listenChatChannelMembershipsForLeague: live(membershipsInLeague),
  getChatChannelMembershipsForUser: once(membershipsOfUser),
  listenChatChannelMembershipsForUser: live(membershipsOfUser),
  getChatChannelsByIds: once(channelsWithIds),
  listenChatChannelsByIds: live(channelsWithIds),
  getChatChannelsForLeagueAdmin: once(channelsOfLeague),
  listenChatChannelsForLeagueAdmin: live(channelsOfLeague),
  getChatReadStatesForUser: once(readStatesOfUser),
  listenChatReadStatesForUser: live(readStatesOfUser),
});

function membershipsInLeague(userId: string, leagueId: string): RecordView<ChatChannelMembership> {
  const [user, league] = [userId.trim(), leagueId.trim()];
  const readable = { userId: user, canRead: true };
  return {
    queries:
      user && league ? [matching(chatChannelMemberships, readable, ['leagueIds', 'array-contains', league])] : [],
    map: mapChatChannelMembership,
    shape: readableRows,
  };
}

function membershipsOfUser(userId: string): RecordView<ChatChannelMembership> {
  const user = userId.trim();
  return {
    queries: user ? [matching(chatChannelMemberships, { userId: user, canRead: true })] : [],
    map: mapChatChannelMembership,
    shape: readableRows,
  };
}

const readableRows = (rows: ChatChannelMembership[]): ChatChannelMembership[] =>
  rows.filter(({ canRead }) => canRead).sort(byField('channelId'));

const channelsWithIds = (channelIds: readonly string[]): RecordView<ChatChannel> => ({
  queries: idGroups(channelIds).map((ids) => matching(chats, {}, [documentId, 'in', ids])),
  map: mapChatChannel,
  shape: mergeAndSortChatChannels,
});

function channelsOfLeague(leagueId: string): RecordView<ChatChannel> {
  const league = leagueId.trim();
  return {
    queries: league
      ? [matching(chats, { leagueId: league }), matching(chats, {}, ['sharedLeagueIds', 'array-contains', league])]
      : [],
    map: mapChatChannel,
    shape: mergeAndSortChatChannels,
  };
}

function readStatesOfUser(userId: string): RecordView<ChatReadState> {
  const user = userId.trim();
  return { queries: user ? [matching(chatReadStates, { userId: user })] : [], map: mapChatReadState };
}
