import type { Draft, StoredDocument } from '../documents/documents';
import { text, texts, Timestamp } from '../documents/values';
import { refuse } from '../errors';
import { progressIn, withOwnMessages } from '../../src/app/core/data/chat/read-progress.rules';

interface SystemMessage {
  readonly leagueId: string;
  readonly senderUserId: string;
  readonly systemKind: string;
  readonly text: string;
  readonly friendlyMatchId: string;
}

/**
 * Posts a message of the server in a channel. Writes the same documents as the app: also the channel's summary and the
 * sender's read state.
 */
export function postSystemMessage(draft: Draft, channel: StoredDocument, message: SystemMessage): string {
  const { counterEpoch, messageCount, sharedLeagueIds, type } = channel.fields;
  if (channel.fields['chatSchemaVersion'] !== 2 || !text(counterEpoch)) {
    throw refuse('failed-precondition', 'channelNotReady');
  }
  const id = draft.newId();
  const sequence = Math.max(0, Math.floor(Number(messageCount) || 0)) + 1;
  const createdAt = draft.now.toISOString();
  const storedAt = Timestamp.at(draft.now);
  const { leagueId, senderUserId, systemKind } = message;
  const senderName = 'Sistema';

  draft.set(`messages/${id}`, {
    ...message,
    id,
    schemaVersion: 2,
    channelLeagueIds: [...new Set([text(channel.fields['leagueId']), ...texts(sharedLeagueIds)])].sort(),
    channel: text(type) || 'global',
    channelId: channel.id,
    sequence,
    countsTowardUnread: true,
    notificationEvent: true,
    senderName,
    sentAt: createdAt,
    createdAt,
    kind: 'system',
    reactionsByUser: {},
    read: true,
    firestoreCreatedAt: storedAt,
    updatedAt: storedAt,
  });
  draft.update(channel.path, {
    messageCount: sequence,
    messageCountUpdatedAt: storedAt,
    lastMessageId: id,
    lastMessageText: message.text,
    lastMessageAt: createdAt,
    lastMessageLeagueId: leagueId,
    lastMessageSenderId: senderUserId,
    lastMessageSenderName: senderName,
    lastMessageKind: 'system',
    lastMessageSystemKind: systemKind,
    lastMessageHasAttachment: false,
    firestoreUpdatedAt: storedAt,
  });
  const readStatePath = `chatReadStates/${channel.id}__${senderUserId}`;
  const before = progressIn(draft.get(readStatePath)?.fields, text(counterEpoch));
  const progress = withOwnMessages(before, [sequence]);
  draft.merge(readStatePath, {
    schemaVersion: 2,
    leagueId,
    channelId: channel.id,
    userId: senderUserId,
    counterEpoch: text(counterEpoch),
    ...progress,
    ...(progress.readCount === sequence && {
      lastReadMessageId: id,
      lastReadMessageAt: createdAt,
      lastReadAt: storedAt,
    }),
    updatedAt: storedAt,
  });
  return id;
}
