import { inject } from '@angular/core';
import { chatRefusals } from '../../../core/data/chat/chat-refusals.texts';
import { Refusal } from '../../../core/connection/refusal';

import type { ChatMessage, ChatMessageReaction } from '../../../core/data/chat/chat-message.record';
import { getChatMessagePreview } from '../../../core/data/chat/chat-payloads';
import { injectDataService } from '../../../core/data/lazy-data-service';
import { FirebaseAuthService } from '../../../core/session/firebase-auth.service';
import { injectFileStorage } from '../../../core/files/lazy-file-storage';
import { untilFree } from '../../../core/connection/retries';
import { shownName } from '../../../core/names/shown-name.rules';
import { clock } from '../../../core/tools/clock';
import { nowText } from '../../../core/tools/time';
import { getMessageLeagueIdForChannel } from '../channels/channel.rules';
import type { ChatChannelsTopic } from '../channels/chat-channels.topic';
import type { ChatSessionTopic } from '../chat-session.topic';
import type { ConversationsTopic } from './conversations.topic';
import type { UnsentMessagesTopic } from './unsent-messages.topic';
import { applyRemovedChatMessageView, removedByAdminText, removedBySenderText } from './removed-message.rules';

/** The user who reacts to, deletes or reports a message. Default: the signed-in user. */
interface ChatActor {
  readonly userId?: string;
  readonly name?: string;
}

export function messageChangesTopic(
  session: ChatSessionTopic,
  channels: ChatChannelsTopic,
  conversations: ConversationsTopic,
  unsent: UnsentMessagesTopic,
) {
  const data = injectDataService();
  const files = injectFileStorage();
  const auth = inject(FirebaseAuthService);

  function requireMessage(messageId: string): ChatMessage {
    const message = conversations.getMessageById(messageId);
    if (!message) throw new Refusal(chatRefusals, 'messageMissing');
    return message;
  }

  async function setMessageReaction(messageId: string, emoji: string, actor: ChatActor = {}): Promise<void> {
    const message = requireMessage(messageId);
    if (message.deletedAt) throw new Refusal(chatRefusals, 'messageRemoved');
    if (!emoji.trim()) return;
    const user = session.currentUser();
    const userId = actor.userId?.trim() || session.userId() || user?.email.trim();
    if (!userId) throw new Refusal(chatRefusals, 'nobodySignedIn');
    const channel = channels.getChannelById(message.channelId);
    const reaction: ChatMessageReaction = {
      userId,
      senderName: shownName(actor.name, user?.name, user?.nickname) || 'Utilizador',
      emoji: emoji.trim(),
      createdAt: nowText(),
      leagueId: channel ? getMessageLeagueIdForChannel(channel, message.leagueId) : message.leagueId,
    };
    await conversations.showWhile(withReaction(message, reaction), async () => {
      const { updateChatMessageReactionV2 } = await data();
      await untilFree(() => updateChatMessageReactionV2({ messageId, ...reaction }));
    });
  }

  async function deleteChannelMessage(messageId: string, actor: ChatActor = {}): Promise<void> {
    const message = requireMessage(messageId);
    if (message.deletedAt) return;
    // Ends the upload.
    const uploading = unsent.sent().find(({ id, file }) => id === messageId && file);
    if (uploading) return unsent.withdraw(uploading);
    if (message.kind === 'system') throw new Refusal(chatRefusals, 'systemMessage');
    const deletedByUserId = actor.userId?.trim() || session.userId();
    if (!deletedByUserId) throw new Refusal(chatRefusals, 'nobodyDeletes');
    const isOwn = message.senderUserId === deletedByUserId;
    const deletion = {
      messageId,
      channelId: message.channelId,
      replacementText: isOwn ? removedBySenderText : removedByAdminText,
      deletedAt: nowText(),
      deletedByUserId,
      deletedByName: isOwn ? message.senderName : actor.name || session.currentUser()?.name || 'Admin',
    };
    const { replacementText: text, deletedAt, deletedByName } = deletion;
    const removed = applyRemovedChatMessageView({ ...message, text, deletedAt, deletedByUserId, deletedByName });
    await conversations.showWhile(removed, async () => {
      const { deleteOwnChatMessage, moderateDeleteChatMessage } = await data();
      await (isOwn ? deleteOwnChatMessage(deletion) : moderateDeleteChatMessage(deletion));
    });
    const { storagePath } = message.attachment ?? {};
    if (storagePath) await (await files()).deleteChatAttachment(storagePath).catch(() => undefined);
    if (!isOwn) await addModerationLog(message, deletion).catch(() => undefined);
  }

  const addModerationLog = async (
    message: ChatMessage,
    {
      deletedAt,
      deletedByUserId,
      deletedByName,
    }: { deletedAt: string; deletedByUserId: string; deletedByName: string },
  ): Promise<void> =>
    (await data()).upsertChatModerationLog({
      id: `${message.leagueId}__${message.channelId}__${message.id}__${clock.now().getTime()}`,
      leagueId: message.leagueId,
      channelId: message.channelId,
      messageId: message.id,
      deletedByUserId,
      deletedByName,
      deletedAt,
      messageSenderName: message.senderName,
      messageTextPreview: getChatMessagePreview(message),
      hadAttachment: !!message.attachment,
      attachmentName: message.attachment?.name || undefined,
      reason: 'admin_delete',
    });

  async function reportChannelMessage(
    messageId: string,
    reporter: ChatActor,
    reason = 'reported_message',
  ): Promise<void> {
    const message = requireMessage(messageId);
    const reportedByUserId = auth.getCurrentFirebaseUser()?.uid || reporter.userId;
    if (!reportedByUserId) throw new Refusal(chatRefusals, 'nobodySignedIn');
    const createdAt = nowText();
    await (
      await data()
    ).upsertChatMessageReport({
      id: `${messageId}__${reportedByUserId}`,
      leagueId: message.leagueId,
      channelId: message.channelId,
      messageId,
      messageTextPreview: getChatMessagePreview(message) || 'Mensagem sem texto',
      messageSenderName: message.senderName,
      messageSenderUserId: message.senderUserId,
      reportedByUserId,
      reportedByName: reporter.name || 'Utilizador',
      reason,
      status: 'open',
      createdAt,
      updatedAt: createdAt,
    });
  }

  return { setMessageReaction, deleteChannelMessage, reportChannelMessage };
}

function withReaction(message: ChatMessage, reaction: ChatMessageReaction): ChatMessage {
  const known = message.reactionsByUser ? Object.values(message.reactionsByUser) : (message.reactions ?? []);
  const others = known.filter(({ userId }) => userId && userId !== reaction.userId);
  const reactions = [...others, reaction];
  return {
    ...message,
    reactions,
    reactionsByUser: Object.fromEntries(reactions.map((one) => [one.userId, one])),
  };
}
