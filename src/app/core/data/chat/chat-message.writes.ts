import { inTurn } from '../../tools/in-turn';
import { nowText } from '../../tools/time';
import { collectionNames, documentIds } from '../collections';
import { fieldDeletion, serverTime, type DocumentTransaction, type StoredFields } from '../document';
import type { DocumentStore } from '../document-store';
import { optionalText } from '../stored-values';
import { merge, replace, update } from '../write-values';
import type { ChatChannel } from './chat-channel.record';
import { channelPath } from './chat-channel.writes';
import { speakerOf, type ChatMessage, type ChatMessageReaction } from './chat-message.record';
import {
  buildChatChannelCounterAndSummaryPayload,
  buildChatMessageReactionPayload,
  buildChatMessageV2CreatePayload,
  buildChatReadStatePayload,
  getChatMessagePreview,
  isChatNotificationEvent,
  normalizeChannelLeagueIds,
  toNonNegativeInteger,
} from './chat-payloads';
import { mapChatReadState, type ChatReadMark, type ChatReadState } from './chat-read-state.record';
import { chatRefusals } from './chat-refusals.texts';
import { progressIn, withOwnMessages } from './read-progress.rules';
import { Refusal } from '../../connection/refusal';

export interface SentChatMessage {
  readonly message: ChatMessage;
  readonly channel: ChatChannel;
  readonly readState?: ChatReadState;
}

interface ChatMessageDeletion {
  readonly messageId: string;
  readonly channelId?: string;
  readonly replacementText: string;
  readonly deletedAt: string;
  readonly deletedByUserId: string;
  readonly deletedByName: string;
}

export const messagePath = (messageId: string): string =>
  `${collectionNames.messages}/${documentIds.message(messageId)}`;
const readStatePath = ({ channelId, userId }: Pick<ChatReadState, 'channelId' | 'userId'>): string =>
  `${collectionNames.chatReadStates}/${documentIds.chatReadState(channelId, userId)}`;

export function chatMessageWrites(store: DocumentStore) {
  const takeTurn = inTurn();

  return {
    /**
     * Stores a message with the next number of its channel, after those of earlier calls. Pass `isRetry` if an earlier
     * attempt may have stored the message. Fails without storing it once `isWithdrawn` returns true.
     */
    createChatMessageV2: (
      message: ChatMessage,
      channel: ChatChannel,
      isRetry = false,
      isWithdrawn = () => false,
    ): Promise<SentChatMessage> =>
      takeTurn(message.channelId, () => {
        const { replyTo } = message;
        let mayBeStored = isRetry;
        return store.transaction(async (transaction) => {
          if (isWithdrawn()) throw new Refusal(chatRefusals, 'messageMissing');
          const read = async (messageId?: string) => messageId && (await transaction.read(messagePath(messageId)));
          // All at once: on a slow connection, more time until the commit means more conflicts.
          const [readState, found, quoted, earlier] = await Promise.all([
            readStateOfSender(transaction, message),
            transaction.read(channelPath(message.channelId)),
            read(replyTo?.messageId),
            read(mayBeStored ? message.id : undefined),
          ]);
          // After a lost response.
          mayBeStored = true;
          const stored = found?.fields;
          if (!stored) throw new Refusal(chatRefusals, 'channelNotStored');
          if (earlier) return numbered(message, channel, stored, readState, earlier.fields['sequence']);
          // The database would refuse both, but then the app first retries for a while.
          if (message.kind === 'user' && stored['status'] === 'archived') throw new Refusal(chatRefusals, 'archived');
          const hasQuote = quoted && !quoted.fields['deletedAt'];
          const sent = hasQuote ? message : { ...message, replyTo: undefined };
          return putMessage(transaction, sent, channel, stored, readState);
        });
      }),

    /**
     * Stores how far the user has read, unless another device of the user has already stored more. Doesn't read the
     * channel: a transaction that did so would conflict with each new message.
     */
    async markChatChannelReadV2(mark: ChatReadMark): Promise<ChatReadState> {
      const { counterEpoch, readCount } = mark;
      if (!counterEpoch) throw new Refusal(chatRefusals, 'channelNotReady');
      const now = nowText();
      return store.transaction(async (transaction) => {
        const stored = await transaction.read(readStatePath(mark));
        if (stored && progressIn(stored.fields, counterEpoch).readCount >= readCount) {
          return mapChatReadState(stored.id, stored.fields);
        }
        const state: ChatReadState = { ...mark, schemaVersion: 2, lastReadAt: now, updatedAt: now };
        applyReadState(transaction, state);
        return state;
      });
    },

    /**
     * Each user has one reaction per message: a new one replaces it. Writes only this reaction, without a transaction that
     * reads the others: many users can react at once.
     */
    async updateChatMessageReactionV2({
      messageId,
      ...reaction
    }: ChatMessageReaction & { readonly messageId: string }): Promise<ChatMessageReaction> {
      const message = await readMessage(store, messageId);
      if (message['schemaVersion'] !== 2 || message['deletedAt']) throw new Refusal(chatRefusals, 'noReactions');
      await store.write(messagePath(messageId), {
        reactionsByUser: { [reaction.userId]: buildChatMessageReactionPayload(reaction) },
        updatedAt: serverTime,
      });
      return reaction;
    },

    moderateDeleteChatMessage: (deletion: ChatMessageDeletion): Promise<void> =>
      store.transaction(async (transaction) =>
        deleteMessage(transaction, deletion, await readMessage(transaction, deletion.messageId)),
      ),

    deleteOwnChatMessage: (deletion: ChatMessageDeletion): Promise<void> =>
      store.transaction(async (transaction) => {
        const message = await readMessage(transaction, deletion.messageId);
        if (message['deletedAt']) return;
        if (message['senderUserId'] !== deletion.deletedByUserId) {
          throw new Refusal(chatRefusals, 'messageOfAnother');
        }
        await deleteMessage(transaction, deletion, message);
      }),
  };
}

/** The sender's read state, if there is one. `putMessage` needs it. */
export const readStateOfSender = async (
  transaction: DocumentTransaction,
  { channelId, senderUserId = '' }: ChatMessage,
): Promise<StoredFields | undefined> => {
  const userId = senderUserId.trim();
  return userId ? (await transaction.read(readStatePath({ channelId, userId })))?.fields : undefined;
};

/**
 * Stores the message with the next number. `stored` is the channel and `readState` the sender's read state, as read in
 * the same transaction.
 */
export function putMessage(
  transaction: DocumentTransaction,
  message: ChatMessage,
  channel: ChatChannel,
  stored: StoredFields,
  readState: StoredFields | undefined,
  channelChanges: StoredFields = {},
): SentChatMessage {
  const sent = numbered(message, channel, stored, readState, undefined);
  transaction.apply(replace(messagePath(message.id), buildChatMessageV2CreatePayload(sent.message)));
  transaction.apply(
    update(channelPath(message.channelId), {
      ...buildChatChannelCounterAndSummaryPayload(sent.channel),
      ...channelChanges,
    }),
  );
  if (sent.readState) applyReadState(transaction, sent.readState);
  return sent;
}

/** The id of the channel's numbering. Throws if the channel doesn't support numbered messages. */
function epochOf(channel: StoredFields): string {
  const epoch = optionalText(channel['counterEpoch']);
  if (channel['chatSchemaVersion'] !== 2 || !epoch) {
    throw new Refusal(chatRefusals, 'channelNotReady');
  }
  return epoch;
}

function numbered(
  { reactions: _reactions, reactionsByUser: _reactionsByUser, ...message }: ChatMessage,
  channel: ChatChannel,
  stored: StoredFields,
  readState: StoredFields | undefined,
  givenSequence: unknown,
): SentChatMessage {
  const counterEpoch = epochOf(stored);
  const { id, leagueId, channelId, createdAt } = message;
  const sequence = toNonNegativeInteger(givenSequence) || toNonNegativeInteger(stored['messageCount']) + 1;
  const userId = message.senderUserId?.trim();
  const progress = withOwnMessages(progressIn(readState, counterEpoch), [sequence]);
  return {
    message: {
      ...message,
      schemaVersion: 2,
      sequence,
      countsTowardUnread: true,
      notificationEvent: isChatNotificationEvent(message),
      channelLeagueIds: normalizeChannelLeagueIds(
        optionalText(stored['leagueId']) ?? channel.leagueId,
        stored['sharedLeagueIds'],
      ),
      firestoreCreatedAt: message.firestoreCreatedAt ?? createdAt,
      read: true,
    },
    channel: {
      ...channel,
      chatSchemaVersion: 2,
      counterEpoch,
      messageCount: sequence,
      messageCountUpdatedAt: createdAt,
      lastMessageId: id,
      lastMessageText: getChatMessagePreview(message),
      lastMessageAt: createdAt,
      lastMessageLeagueId: leagueId,
      lastMessageSenderId: message.senderUserId,
      lastMessageSenderName: speakerOf(message),
      lastMessageKind: message.kind,
      lastMessageSystemKind: message.systemKind,
      lastMessageHasAttachment: !!message.attachment,
      updatedAt: createdAt,
    },
    readState: userId
      ? {
          schemaVersion: 2,
          leagueId,
          channelId,
          userId,
          counterEpoch,
          ...progress,
          ...(progress.readCount === sequence && {
            lastReadMessageId: id,
            lastReadMessageAt: createdAt,
            lastReadAt: createdAt,
          }),
          updatedAt: createdAt,
        }
      : undefined,
  };
}

const applyReadState = (transaction: DocumentTransaction, state: ChatReadState): void =>
  transaction.apply(merge(readStatePath(state), buildChatReadStatePayload(state)));

async function readMessage(reader: Pick<DocumentTransaction, 'read'>, messageId: string): Promise<StoredFields> {
  const message = await reader.read(messagePath(messageId));
  if (!message) throw new Refusal(chatRefusals, 'messageMissing');
  return message.fields;
}

/** Replaces a message's text, but keeps its number. Also replaces the channel's preview if it shows this message. */
async function deleteMessage(
  transaction: DocumentTransaction,
  { messageId, replacementText, deletedAt, deletedByUserId, deletedByName, ...given }: ChatMessageDeletion,
  message: StoredFields,
): Promise<void> {
  const channelId = given.channelId || optionalText(message['channelId']);
  const channel = channelId ? await transaction.read(channelPath(channelId)) : undefined;
  transaction.apply(
    update(messagePath(messageId), {
      text: replacementText,
      attachment: fieldDeletion,
      replyTo: fieldDeletion,
      reactions: fieldDeletion,
      reactionsByUser: fieldDeletion,
      mentions: fieldDeletion,
      mentionAll: fieldDeletion,
      mentionRecipientKeys: fieldDeletion,
      deletedAt,
      deletedByUserId,
      deletedByName,
      updatedAt: serverTime,
    }),
  );
  if (channel?.fields['lastMessageId'] !== messageId) return;
  transaction.apply(
    update(channelPath(channel.id), {
      lastMessageText: replacementText,
      lastMessageHasAttachment: false,
      lastMessageSystemKind: fieldDeletion,
      firestoreUpdatedAt: serverTime,
    }),
  );
}
