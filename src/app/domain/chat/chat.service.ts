import {
  computed,
  effect,
  inject,
  Injectable,
  Injector,
  linkedSignal,
  runInInjectionContext,
  untracked,
} from '@angular/core';

import { validateAttachmentFile } from '../../core/files/chat-attachment.rules';
import { shouldUseLoadedMessageForChannelSummary } from './channels/channel-summary.rules';
import { getClubChatContextKey, getMatchChannelId } from './channels/channel.rules';
import { chatOfUser } from './chat-of-user';
import { chatSessionTopic } from './chat-session.topic';
import { unsentMessagesTopic } from './messages/unsent-messages.topic';

type Chat = ReturnType<typeof chatOfUser>;

/** State and operations of all chats. Access rows define which channels the user may read, write in or manage. */
@Injectable({ providedIn: 'root' })
export class ChatService {
  private readonly injector = inject(Injector);
  private readonly session = chatSessionTopic();
  readonly unsent = unsentMessagesTopic(this.session);
  private readonly chat = linkedSignal<string, Chat>({
    // Changes with the user, but not with their profile.
    source: computed(this.session.userId),
    computation: (userId, previous) =>
      untracked(() => {
        previous?.value.stop();
        return runInInjectionContext(this.injector, () => chatOfUser(userId, this.session, this.unsent));
      }),
  });

  constructor() {
    // Stops the live queries of a user who has left.
    effect(() => void this.chat());
    this.unsent.sendWith((entry, isWithdrawn) => untracked(this.chat).storeMessage(entry, isWithdrawn));
    window.addEventListener('online', () => untracked(this.chat).clearErrors());
  }

  /** The id of the signed-in user. In the demo, visitors without an account also have one. */
  readonly userId = this.session.userId;

  readonly getChannelById = this.state('getChannelById');
  readonly getChannelMembership = this.state('getChannelMembership');
  readonly getChannelsForLeague = this.state('getChannelsForLeague');
  readonly getVisibleChannelsForLeague = this.state('getVisibleChannelsForLeague');
  readonly getVisibleChannelsForClub = this.state('getVisibleChannelsForClub');
  readonly canUserSendToChannel = this.state('canUserSendToChannel');
  /** The channels that the user can see, or the reason why they failed to load. Undefined while they load. */
  readonly answerChannelsForLeague = this.state('answerChannelsForLeague');
  readonly answerChannelsForClub = this.state('answerChannelsForClub');
  readonly getMatchChannelId = getMatchChannelId;

  readonly messages = this.state('messages');
  readonly getMessagesForChannelId = this.state('getMessagesForChannelId');
  readonly shouldUseLoadedMessageForChannelSummary = shouldUseLoadedMessageForChannelSummary;
  readonly getMentionNotificationMessagesForChannelId = this.state('getMentionNotificationMessagesForChannelId');
  readonly isMessageMentioningCurrentUser = this.state('isMessageMentioningCurrentUser');

  readonly hasMoreMessagesForChannel = this.state('hasMoreMessagesForChannel');
  readonly getConversation = this.state('getConversation');
  readonly isConversationWhole = this.state('isConversationWhole');
  readonly isConversationUnknown = this.state('isConversationUnknown');
  readonly hasLatestMessages = this.state('hasLatestMessages');
  readonly isLoadingOlderMessagesForChannel = this.state('isLoadingOlderMessagesForChannel');
  readonly startRealtimeMessagesForChannel = this.operation('startRealtimeMessagesForChannel');
  readonly stopRealtimeMessagesForChannel = this.operation('stopRealtimeMessagesForChannel');
  readonly ensureLatestMessagesForChannel = this.operation('ensureLatestMessagesForChannel');
  readonly loadOlderMessagesForChannel = this.operation('loadOlderMessagesForChannel');

  readonly unreadOf = this.state('unreadOf');
  readonly getUnreadCountForChannel = this.state('getUnreadCountForChannel');
  readonly getUnreadCountForVisibleChannels = this.state('getUnreadCountForVisibleChannels'); // no page calls this
  readonly getUnreadCountForVisibleChannelsForClub = this.state('getUnreadCountForVisibleChannelsForClub'); // no page calls this
  readonly isMessageUnreadForCurrentUser = this.state('isMessageUnreadForCurrentUser');
  readonly markChannelAsReadById = this.operation('markChannelAsReadById');
  readonly storeReadMarks = this.operation('storeReadMarks');

  readonly startRealtimeChatForLeague = this.operation('startRealtimeChatForLeague');
  readonly stopRealtimeChatForLeague = this.operation('stopRealtimeChatForLeague');
  readonly startRealtimeChatForClub = this.operation('startRealtimeChatForClub');
  readonly stopRealtimeChatForClub = this.operation('stopRealtimeChatForClub');
  readonly refreshChannelsForLeague = this.operation('refreshChannelsForLeague');
  readonly refreshChannelsForClub = this.operation('refreshChannelsForClub');
  readonly refreshLeagueMessages = this.operation('refreshLeagueMessages');
  /** Does the same as `refreshLeagueMessages`, because live data is always up to date. */
  readonly ensureLeagueMessagesFresh = this.refreshLeagueMessages;
  readonly pruneUnauthorizedChatState = this.operation('pruneUnauthorizedChatState');

  /** The next methods load archived channels on demand: by id, or page by page for a league. */
  readonly ensureChannel = this.operation('ensureChannel');
  readonly ensureChannels = this.operation('ensureChannels');
  readonly loadArchivedChannels = this.operation('loadArchivedChannels');
  readonly loadWholeArchive = this.operation('loadWholeArchive');
  readonly loadArchivedCustomChannels = this.operation('loadArchivedCustomChannels');
  readonly hasMoreArchivedChannels = this.state('hasMoreArchivedChannels');

  readonly ensureLeagueBaseChannels = this.operation('ensureLeagueBaseChannels'); // no page calls this
  readonly persistLeagueBaseChannels = this.operation('persistLeagueBaseChannels');
  readonly ensureDivisionChannel = this.operation('ensureDivisionChannel');
  readonly ensureMatchChannel = this.operation('ensureMatchChannel');
  readonly persistMatchChannel = this.operation('persistMatchChannel');
  readonly archiveMatchChannel = this.operation('archiveMatchChannel');
  readonly createCustomChannel = this.operation('createCustomChannel');
  readonly updateChatChannel = this.operation('updateChatChannel');
  readonly changeChannel = this.operation('changeChannel');
  readonly deleteChannel = this.operation('deleteChannel');
  readonly updateChannelWriteMode = this.operation('updateChannelWriteMode'); // no page calls this

  readonly sendChannelMessage = this.operation('sendChannelMessage');
  readonly sendSystemMessage = this.operation('sendSystemMessage');
  readonly sendMessage = this.operation('sendMessage'); // no page calls this
  readonly newsFor = this.operation('newsFor');
  readonly tellOnce = this.operation('tellOnce');
  /** Whether to notify the sender that a reply was sent without its quote, because the quoted message was removed. */
  readonly hasLostQuote = this.state('hasLostQuote');
  readonly forgetLostQuote = this.operation('forgetLostQuote');
  readonly setMessageReaction = this.operation('setMessageReaction');
  readonly deleteChannelMessage = this.operation('deleteChannelMessage');
  readonly reportChannelMessage = this.operation('reportChannelMessage');
  readonly validateAttachmentFile = validateAttachmentFile;

  readonly getErrorForLeague = this.state('getErrorForLeague');
  readonly getReasonForLeague = this.state('getReasonForLeague');
  readonly getReasonForClub = (clubId: string) => this.getReasonForLeague(getClubChatContextKey(clubId));
  /** No page calls this. */
  readonly getErrorForClub = (clubId: string) => this.getErrorForLeague(getClubChatContextKey(clubId));

  /** Returns a function that reads the chat of the current user. */
  private state<Name extends keyof Chat>(name: Name): Chat[Name] {
    const read = (...args: never[]) => (this.chat()[name] as (...args: never[]) => unknown)(...args);
    return read as Chat[Name];
  }

  /** As `state`, but effects don't track the signals that the function reads. */
  private operation<Name extends keyof Chat>(name: Name): Chat[Name] {
    const run = (...args: never[]) => untracked(() => (this.chat()[name] as (...args: never[]) => unknown)(...args));
    return run as Chat[Name];
  }
}
