import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import { whenKnown, type Answer } from '../../core/data/live-records';
import { channelPreparationTopic } from './channels/channel-preparation.topic';
import { getClubChatContextKey } from './channels/channel.rules';
import { chatChannelsTopic } from './channels/chat-channels.topic';
import type { ChatSessionTopic } from './chat-session.topic';
import { chatStatusTopic } from './chat-status.topic';
import { liveUpdatesTopic } from './live-updates.topic';
import { conversationsTopic, type ConversationsTopic } from './messages/conversations.topic';
import { mentionNotificationsTopic } from './messages/mention-notifications.topic';
import { messageChangesTopic } from './messages/message-changes.topic';
import { messageSendingTopic } from './messages/message-sending.topic';
import type { UnsentMessagesTopic } from './messages/unsent-messages.topic';
import { readStatesTopic } from './read-states.topic';

/** The chats as one user sees them. Another user gets new ones, so an answer that comes too late changes nothing. */
export function chatOfUser(userId: string, everyone: ChatSessionTopic, unsent: UnsentMessagesTopic) {
  const session = { ...everyone, userId: () => userId };
  const status = chatStatusTopic();
  const channels = chatChannelsTopic((channelId) => conversations.lastMessageTime(channelId));
  const conversations: ConversationsTopic = conversationsTopic(session, status, unsent, channels.getChannelById);
  const mentions = mentionNotificationsTopic(session);
  const reading = readStatesTopic(session, status, channels, conversations);
  const live = liveUpdatesTopic(session, status, channels, conversations, reading, mentions);
  const preparation = channelPreparationTopic(channels);

  return {
    ...channels,
    ...conversations,
    ...mentions,
    ...reading,
    ...live,
    ...live.opened,
    ...preparation,
    ...messageSendingTopic(session, status, channels, conversations, preparation, unsent),
    ...messageChangesTopic(session, channels, conversations, unsent),
    ...status,
    answerChannelsForLeague: (leagueId: string): Answer<readonly ChatChannel[]> =>
      whenKnown(live.answerFor(leagueId), () => channels.getVisibleChannelsForLeague(leagueId)),
    answerChannelsForClub: (clubId: string): Answer<readonly ChatChannel[]> =>
      whenKnown(live.answerFor(getClubChatContextKey(clubId)), () => channels.getVisibleChannelsForClub(clubId)),
    stop(): void {
      reading.stop();
      live.stop();
      conversations.stop();
    },
  };
}
