import { nowText } from '../../tools/time';
import { uniqueId } from '../../tools/unique-id';
import { serverTime, type StoredFields } from '../document';
import { fieldsOf, optionalCount, texts } from '../stored-values';
import { distinct, filled, givenOrDeleted, only, type Payload } from '../write-values';
import type { ChatChannel } from './chat-channel.record';
import type {
  ChatAttachment,
  ChatMessage,
  ChatMessageMention,
  ChatMessageReaction,
  ChatMessageReply,
} from './chat-message.record';
import type { ChatReadState } from './chat-read-state.record';

const longestPreview = 180;

type LastMessageField = Extract<keyof ChatChannel, `lastMessage${string}`>;
type CounterField = 'chatSchemaVersion' | 'counterEpoch' | 'messageCount' | 'messageCountUpdatedAt';
type DeletionField = 'deletedAt' | 'deletedByUserId' | 'deletedByName';

export const buildChatChannelCreatePayload = (
  channel: ChatChannel,
): Payload<ChatChannel, LastMessageField | 'archivedAt' | 'archivedByUserId'> => ({
  ...only(channel, 'id', 'leagueId', 'type', 'status', 'title', 'createdAt'),
  ...filled(channel, 'clubAccountId', 'subtitle', 'avatarUrl', 'avatarStoragePath', 'avatarTemplateKey'),
  ...filled(channel, 'sharedGroupId', 'divisionId', 'matchId'),
  ...peopleOf(channel),
  writeMode: channel.writeMode ?? (channel.type === 'global' ? 'all' : 'members'),
  accessMode: channel.accessMode ?? 'league',
  sharedLeagueIds: normalizeChannelLeagueIds(channel.leagueId, channel.sharedLeagueIds),
  clubWideAccess: channel.clubWideAccess === true || channel.type === 'global',
  updatedAt: channel.updatedAt ?? channel.createdAt,
  chatSchemaVersion: 2,
  counterEpoch: channel.counterEpoch || createCounterEpoch(),
  messageCount: toNonNegativeInteger(channel.messageCount),
  messageCountUpdatedAt: channel.messageCountUpdatedAt ?? channel.createdAt,
  firestoreUpdatedAt: serverTime,
});

/** The fields of a channel without its counter and last message, which stay as stored. */
export const buildChatChannelMetadataPayload = (
  channel: ChatChannel,
): Payload<ChatChannel, LastMessageField | CounterField> => ({
  ...only(channel, 'id', 'leagueId', 'type', 'status', 'title', 'createdAt'),
  ...givenOrDeleted(channel, 'clubAccountId', 'writeMode', 'accessMode', 'subtitle', 'sharedGroupId'),
  ...givenOrDeleted(channel, 'avatarUrl', 'avatarStoragePath', 'avatarTemplateKey'),
  ...givenOrDeleted(channel, 'divisionId', 'matchId', 'archivedAt', 'archivedByUserId'),
  ...peopleOf(channel),
  sharedLeagueIds: channel.sharedLeagueIds ?? [],
  clubWideAccess: channel.clubWideAccess === true,
  updatedAt: channel.updatedAt ?? nowText(),
  firestoreUpdatedAt: serverTime,
});

const peopleOf = (channel: ChatChannel) => ({
  allowedDivisionIds: channel.allowedDivisionIds ?? [],
  allowedUserIds: channel.allowedUserIds ?? [],
  allowedPlayerIds: channel.allowedPlayerIds ?? [],
  allowedPlayerNames: channel.allowedPlayerNames ?? [],
  participantUserIds: channel.participantUserIds ?? [],
  participantNames: channel.participantNames ?? [],
  adminVisible: channel.adminVisible ?? true,
  friendlyMatchesEnabled: channel.friendlyMatchesEnabled === true,
  matchPublicationsEnabled: channel.matchPublicationsEnabled === true,
});

export const buildChatChannelCounterAndSummaryPayload = (
  channel: ChatChannel,
): Payload<Pick<ChatChannel, LastMessageField | CounterField>> => ({
  chatSchemaVersion: 2,
  counterEpoch: channel.counterEpoch,
  messageCount: channel.messageCount ?? 0,
  messageCountUpdatedAt: serverTime,
  ...buildChatChannelSummaryPayload(channel),
});

export const buildChatChannelSummaryPayload = (channel: ChatChannel): Payload<Pick<ChatChannel, LastMessageField>> => ({
  ...givenOrDeleted(channel, 'lastMessageId', 'lastMessageText', 'lastMessageAt', 'lastMessageLeagueId'),
  ...givenOrDeleted(channel, 'lastMessageSenderId', 'lastMessageSenderName'),
  ...givenOrDeleted(channel, 'lastMessageKind', 'lastMessageSystemKind'),
  lastMessageHasAttachment: channel.lastMessageHasAttachment ?? false,
  firestoreUpdatedAt: serverTime,
});

export const buildChatMessageV2CreatePayload = (
  message: ChatMessage,
): Payload<ChatMessage, 'mentionRecipientKeys' | 'friendlyMatchId' | 'reactions' | DeletionField> => ({
  ...only(message, 'id', 'leagueId', 'channel', 'channelId', 'sequence'),
  ...only(message, 'senderName', 'text', 'sentAt', 'createdAt', 'kind'),
  ...filled(message, 'senderUserId', 'toldByName', 'systemKind', 'divisionId', 'matchId', 'matchPublicationKind'),
  schemaVersion: 2,
  channelLeagueIds: message.channelLeagueIds ?? [message.leagueId],
  countsTowardUnread: true,
  notificationEvent: message.notificationEvent ?? false,
  mentions: message.mentions?.length
    ? message.mentions.map((mention): Payload<ChatMessageMention> => only(mention, 'userId', 'displayName', 'leagueId'))
    : undefined,
  mentionAll: message.mentionAll === true || undefined,
  attachment: message.attachment && buildChatAttachmentPayload(message.attachment),
  replyTo: message.replyTo && buildChatReplyPayload(message.replyTo),
  step: message.step,
  reactionsByUser: {},
  read: true,
  firestoreCreatedAt: serverTime,
  updatedAt: serverTime,
});

export const buildChatAttachmentPayload = (attachment: ChatAttachment): Payload<ChatAttachment> => ({
  ...only(attachment, 'name', 'type', 'sizeBytes'),
  ...filled(attachment, 'url', 'thumbnailUrl', 'storagePath', 'mimeType', 'sizeLabel'),
  ...filled(attachment, 'uploadedByUserId', 'uploadedAt'),
});

export const buildChatReplyPayload = (reply: ChatMessageReply): Payload<ChatMessageReply> =>
  only(reply, 'messageId', 'senderName', 'text');

export const buildChatReadStatePayload = (state: ChatReadState): Payload<ChatReadState> => ({
  ...only(state, 'schemaVersion', 'leagueId', 'channelId', 'userId', 'counterEpoch', 'readCount'),
  ...filled(state, 'lastReadMessageId', 'lastReadMessageAt'),
  ownSequences: state.ownSequences?.length ? state.ownSequences : undefined,
  lastReadAt: state.lastReadAt && serverTime,
  updatedAt: serverTime,
});

export const buildChatMessageReactionPayload = (reaction: ChatMessageReaction): Payload<ChatMessageReaction> => ({
  ...only(reaction, 'userId', 'senderName', 'emoji', 'createdAt'),
  ...filled(reaction, 'leagueId'),
});

/** The league of a channel and those that share it, sorted and without duplicates. */
export const normalizeChannelLeagueIds = (leagueId: string, sharedLeagueIds: unknown): string[] =>
  distinct([leagueId, ...texts(sharedLeagueIds)].map((id) => id.trim())).sort();

export const normalizeReactionMap = (value: unknown): StoredFields => ({ ...fieldsOf(value) });

/** Whether the message reports an event about which users get a notification. */
export const isChatNotificationEvent = ({ kind, systemKind }: Pick<ChatMessage, 'kind' | 'systemKind'>): boolean =>
  kind === 'system' && !!systemKind;

/** The message in one short line, for the list of channels. */
export function getChatMessagePreview({ text, attachment }: Pick<ChatMessage, 'text' | 'attachment'>): string {
  const line = (text || attachment?.name || '').replace(/\s+/g, ' ').trim();
  return line.length > longestPreview ? `${line.slice(0, longestPreview - 1)}…` : line;
}

export const toNonNegativeInteger = (value: unknown): number => optionalCount(value) ?? 0;

export const createCounterEpoch = uniqueId;
