import { Injectable, untracked } from '@angular/core';

import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import { whenKnown, type Answer } from '../../core/data/live-records';
import { validateAttachmentFile } from '../../core/files/chat-attachment.rules';
import { channelPreparationTopic } from './channels/channel-preparation.topic';
import { shouldUseLoadedMessageForChannelSummary } from './channels/channel-summary.rules';
import { getClubChatContextKey, getMatchChannelId } from './channels/channel.rules';
import { chatChannelsTopic } from './channels/chat-channels.topic';
import { chatSessionTopic } from './chat-session.topic';
import { chatStatusTopic } from './chat-status.topic';
import { liveUpdatesTopic } from './live-updates.topic';
import { mentionNotificationsTopic } from './messages/mention-notifications.topic';
import { messageChangesTopic } from './messages/message-changes.topic';
import { messagePagesTopic } from './messages/message-pages.topic';
import { messageSendingTopic } from './messages/message-sending.topic';
import { messageStoreTopic } from './messages/message-store.topic';
import { unsentMessagesTopic } from './messages/unsent-messages.topic';
import { readStatesTopic } from './read-states.topic';

/** State and operations of all chats. Access rows define which channels the user may read, write in or manage. */
@Injectable({ providedIn: 'root' })
export class ChatService {
  private readonly session = chatSessionTopic();
  private readonly status = chatStatusTopic();
  private readonly store = messageStoreTopic();
  private readonly mentions = mentionNotificationsTopic(this.session);
  private readonly channels = chatChannelsTopic(this.store);
  private readonly reading = readStatesTopic(this.session, this.status, this.store, this.channels);
  readonly unsent = unsentMessagesTopic(this.session);
  private readonly pages = messagePagesTopic(this.session, this.status, this.store, this.channels, this.unsent);
  private readonly live = liveUpdatesTopic(
    this.session,
    this.status,
    this.store,
    this.channels,
    this.pages,
    this.reading,
    this.mentions,
  );
  private readonly preparation = channelPreparationTopic(this.session, this.channels);
  private readonly sending = messageSendingTopic(
    this.session,
    this.status,
    this.store,
    this.channels,
    this.reading,
    this.preparation,
    this.unsent,
  );
  private readonly changes = messageChangesTopic(this.session, this.store, this.channels);

  /** The id of the signed-in user. In the demo, visitors without an account also have one. */
  readonly userId = this.session.userId;

  readonly getChannelById = this.channels.getChannelById;
  readonly getChannelMembership = this.channels.getChannelMembership;
  readonly getChannelsForLeague = this.channels.getChannelsForLeague;
  readonly getVisibleChannelsForLeague = this.channels.getVisibleChannelsForLeague;
  readonly getVisibleChannelsForClub = this.channels.getVisibleChannelsForClub;
  readonly canUserSendToChannel = this.channels.canUserSendToChannel;
  /** The channels that the user can see, or the reason why they failed to load. Undefined while they load. */
  readonly answerChannelsForLeague = (leagueId: string): Answer<readonly ChatChannel[]> =>
    whenKnown(this.live.answerFor(leagueId), () => this.getVisibleChannelsForLeague(leagueId));
  readonly answerChannelsForClub = (clubId: string): Answer<readonly ChatChannel[]> =>
    whenKnown(this.live.answerFor(getClubChatContextKey(clubId)), () => this.getVisibleChannelsForClub(clubId));
  readonly getMatchChannelId = getMatchChannelId;

  readonly messages = this.store.messages;
  readonly getMessagesForChannelId = this.store.getMessagesForChannelId;
  readonly shouldUseLoadedMessageForChannelSummary = shouldUseLoadedMessageForChannelSummary;
  readonly getMentionNotificationMessagesForChannelId = this.mentions.getMentionNotificationMessagesForChannelId;
  readonly isMessageMentioningCurrentUser = this.mentions.isMessageMentioningCurrentUser;

  readonly hasMoreMessagesForChannel = this.pages.hasMoreMessagesForChannel;
  readonly getConversation = this.pages.getConversation;
  readonly isConversationWhole = this.pages.isConversationWhole;
  readonly isConversationUnknown = this.pages.isConversationUnknown;
  readonly hasLatestMessages = this.pages.hasLatestMessages;
  readonly isLoadingOlderMessagesForChannel = this.pages.isLoadingOlderMessagesForChannel;
  readonly startRealtimeMessagesForChannel = this.operation(this.pages.startRealtimeMessagesForChannel);
  readonly stopRealtimeMessagesForChannel = this.operation(this.pages.stopRealtimeMessagesForChannel);
  readonly ensureLatestMessagesForChannel = this.operation(this.pages.ensureLatestMessagesForChannel);
  readonly loadOlderMessagesForChannel = this.operation(this.pages.loadOlderMessagesForChannel);

  readonly unreadOf = this.reading.unreadOf;
  readonly getUnreadCountForChannel = this.reading.getUnreadCountForChannel;
  readonly getUnreadCountForVisibleChannels = this.reading.getUnreadCountForVisibleChannels; // no page calls this
  readonly getUnreadCountForVisibleChannelsForClub = this.reading.getUnreadCountForVisibleChannelsForClub; // no page calls this
  readonly isMessageUnreadForCurrentUser = this.reading.isMessageUnreadForCurrentUser;
  readonly markChannelAsReadById = this.operation(this.reading.markChannelAsReadById);

  readonly startRealtimeChatForLeague = this.operation(this.live.startRealtimeChatForLeague);
  readonly stopRealtimeChatForLeague = this.operation(this.live.stopRealtimeChatForLeague);
  readonly startRealtimeChatForClub = this.operation(this.live.startRealtimeChatForClub);
  readonly stopRealtimeChatForClub = this.operation(this.live.stopRealtimeChatForClub);
  readonly refreshChannelsForLeague = this.operation(this.live.refreshChannelsForLeague);
  readonly refreshChannelsForClub = this.operation(this.live.refreshChannelsForClub);
  readonly refreshLeagueMessages = this.operation(this.live.refreshLeagueMessages);
  /** Does the same as `refreshLeagueMessages`, because live data is always up to date. */
  readonly ensureLeagueMessagesFresh = this.refreshLeagueMessages;
  readonly pruneUnauthorizedChatState = this.operation(this.live.pruneUnauthorizedChatState);

  /** The next methods load archived channels on demand: by id, or page by page for a league. */
  readonly ensureChannel = this.operation(this.live.opened.ensureChannel);
  readonly ensureChannels = this.operation(this.live.opened.ensureChannels);
  readonly loadArchivedChannels = this.operation(this.live.opened.loadArchivedChannels);
  readonly loadWholeArchive = this.operation(this.live.opened.loadWholeArchive);
  readonly loadArchivedCustomChannels = this.operation(this.live.opened.loadArchivedCustomChannels);
  readonly hasMoreArchivedChannels = this.live.opened.hasMoreArchivedChannels;

  readonly ensureLeagueBaseChannels = this.operation(this.preparation.ensureLeagueBaseChannels); // no page calls this
  readonly persistLeagueBaseChannels = this.operation(this.preparation.persistLeagueBaseChannels);
  readonly ensureDivisionChannel = this.operation(this.preparation.ensureDivisionChannel);
  readonly ensureMatchChannel = this.operation(this.preparation.ensureMatchChannel);
  readonly persistMatchChannel = this.operation(this.preparation.persistMatchChannel);
  readonly archiveMatchChannel = this.operation(this.preparation.archiveMatchChannel);
  readonly createCustomChannel = this.operation(this.preparation.createCustomChannel);
  readonly updateChatChannel = this.operation(this.preparation.updateChatChannel);
  readonly changeChannel = this.operation(this.preparation.changeChannel);
  readonly deleteChannel = this.operation(this.preparation.deleteChannel);
  readonly updateChannelWriteMode = this.operation(this.preparation.updateChannelWriteMode); // no page calls this

  readonly sendChannelMessage = this.operation(this.sending.sendChannelMessage);
  readonly sendSystemMessage = this.operation(this.sending.sendSystemMessage);
  readonly sendMessage = this.operation(this.sending.sendMessage); // no page calls this
  readonly newSystemMessage = this.operation(this.sending.newSystemMessage);
  readonly tellOnce = this.operation(this.sending.tellOnce);
  readonly takeStoredMessage = this.operation(this.sending.takeStoredMessage);
  /** Whether to notify the sender that a reply was sent without its quote, because the quoted message was removed. */
  readonly hasLostQuote = this.sending.hasLostQuote;
  readonly forgetLostQuote = this.sending.forgetLostQuote;
  readonly setMessageReaction = this.operation(this.changes.setMessageReaction);
  readonly deleteChannelMessage = this.operation(this.changes.deleteChannelMessage);
  readonly reportChannelMessage = this.operation(this.changes.reportChannelMessage);
  readonly validateAttachmentFile = validateAttachmentFile;

  readonly getErrorForLeague = this.status.getErrorForLeague;
  readonly getReasonForLeague = this.status.getReasonForLeague;
  readonly getReasonForClub = (clubId: string) => this.status.getReasonForLeague(getClubChatContextKey(clubId));
  /** No page calls this. */
  readonly getErrorForClub = (clubId: string) => this.status.getErrorForLeague(getClubChatContextKey(clubId));

  /** Wraps a method so that effects don't track its signals. Each call first drops the state of a previous user. */
  private operation<A extends unknown[], R>(run: (...args: A) => R): (...args: A) => R {
    return (...args) =>
      untracked(() => {
        this.live.settleUser();
        return run(...args);
      });
  }
}
