import { nowText } from '../../tools/time';
import { pairId } from '../collections';
import type { StoredFields } from '../document';
import {
  fieldsOf,
  instant,
  mapFirestoreDateString,
  mapped,
  oneOf,
  optionalCount,
  optionalFlag,
  optionalText,
  pickTexts,
  someTexts,
  text,
  trimmedText,
  type OptionalTexts,
  number,
} from '../stored-values';
import {
  chatMessageKinds,
  chatSystemMessageKinds,
  type ChatMessageKind,
  type ChatSystemMessageKind,
} from './chat-message-kind';
import { mapChatChannelType, type ChatChannelType } from './chat-channel.record';
import { mapToldStep, type ToldStep } from './told-step.record';

const matchPublicationKinds = ['upcoming', 'result'] as const;
type MatchPublicationKind = (typeof matchPublicationKinds)[number];

export interface ChatMessageMention {
  readonly userId: string;
  readonly displayName: string;
  readonly leagueId: string;
}

export interface ChatMessageReaction {
  readonly userId: string;
  readonly senderName: string;
  readonly emoji: string;
  readonly createdAt: string;
  readonly leagueId?: string;
}

/** The message that a reply quotes. */
export interface ChatMessageReply {
  readonly messageId: string;
  readonly senderName: string;
  readonly text: string;
}

const chatAttachmentTypes = ['image', 'document'] as const;
export type ChatAttachmentType = (typeof chatAttachmentTypes)[number];

const chatAttachmentDetails = [
  'url',
  'thumbnailUrl',
  'storagePath',
  'mimeType',
  'sizeLabel',
  'uploadedByUserId',
  'uploadedAt',
] as const;

export interface ChatAttachment extends OptionalTexts<typeof chatAttachmentDetails> {
  readonly name: string;
  readonly type: ChatAttachmentType;
  readonly sizeBytes?: number;
}

export interface ChatMessage {
  readonly id: string;
  readonly leagueId: string;
  readonly schemaVersion?: 2;
  /** The message's number within its channel. */
  readonly sequence?: number;
  readonly countsTowardUnread?: boolean;
  readonly notificationEvent?: boolean;
  readonly channelLeagueIds?: readonly string[];
  readonly mentions?: readonly ChatMessageMention[];
  readonly mentionAll?: true;
  readonly mentionRecipientKeys?: readonly string[];
  readonly channel: ChatChannelType;
  readonly channelId: string;
  readonly divisionId?: string;
  readonly matchId?: string;
  readonly matchPublicationKind?: MatchPublicationKind;
  readonly friendlyMatchId?: string;
  readonly senderName: string;
  readonly senderUserId?: string;
  /** The user whose action a system message reports, shown as its sender. */
  readonly toldByName?: string;
  readonly text: string;
  readonly sentAt: string;
  readonly createdAt: string;
  readonly firestoreCreatedAt?: string;
  readonly kind: ChatMessageKind;
  readonly systemKind?: ChatSystemMessageKind;
  readonly step?: ToldStep;
  readonly attachment?: ChatAttachment;
  readonly replyTo?: ChatMessageReply;
  readonly reactionsByUser?: Readonly<Record<string, ChatMessageReaction>>;
  /** The reactions as a list, in the order in which they were given. */
  readonly reactions?: readonly ChatMessageReaction[];
  readonly deletedAt?: string;
  readonly deletedByUserId?: string;
  readonly deletedByName?: string;
  readonly read: boolean;
}

/** The name to show as the sender. */
export const speakerOf = ({ toldByName, senderName }: Pick<ChatMessage, 'toldByName' | 'senderName'>): string =>
  toldByName ?? senderName.trim();

/** The key for queries on a user's mentions; "" without a league or a user. */
export function buildChatMentionRecipientKey(leagueId: string, userId: string): string {
  const [league, user] = [leagueId.trim(), userId.trim()];
  return league && user ? pairId(league, user) : '';
}

export function mapChatMessage(id: string, stored: StoredFields): ChatMessage {
  const leagueId = text(stored['leagueId']);
  const channel = mapChatChannelType(stored['channel']);
  const divisionId = optionalText(stored['divisionId']);
  const matchId = optionalText(stored['matchId']);
  const sentAt = mapFirestoreDateString(stored['sentAt']);
  const reactionsByUser = mapChatMessageReactionMap(stored['reactionsByUser']);
  const kind = oneOf(chatMessageKinds, stored['kind'], 'user');
  const systemKind = oneOf(chatSystemMessageKinds, stored['systemKind']);
  return {
    id,
    leagueId,
    schemaVersion: stored['schemaVersion'] === 2 ? 2 : undefined,
    sequence: optionalCount(stored['sequence']),
    countsTowardUnread: optionalFlag(stored['countsTowardUnread']),
    notificationEvent: optionalFlag(stored['notificationEvent']),
    channelLeagueIds: someTexts(stored['channelLeagueIds']),
    mentions: mapChatMessageMentions(stored['mentions']),
    mentionAll: stored['mentionAll'] === true ? true : undefined,
    mentionRecipientKeys: someTexts(stored['mentionRecipientKeys']),
    channel,
    channelId: optionalText(stored['channelId']) ?? buildLegacyChatChannelId(leagueId, channel, divisionId, matchId),
    divisionId,
    matchId,
    matchPublicationKind: oneOf(matchPublicationKinds, stored['matchPublicationKind']),
    friendlyMatchId: optionalText(stored['friendlyMatchId']),
    senderName: text(stored['senderName'], unnamed),
    senderUserId: optionalText(stored['senderUserId']),
    toldByName: trimmedText(stored['toldByName']),
    text: text(stored['text']),
    sentAt,
    createdAt: instant(stored['createdAt']) ?? sentAt,
    firestoreCreatedAt: instant(stored['firestoreCreatedAt']),
    kind,
    systemKind,
    step: kind === 'system' ? mapToldStep(stored['step']) : undefined,
    attachment: mapChatAttachment(stored['attachment']),
    replyTo: mapChatMessageReply(stored['replyTo']),
    reactionsByUser,
    reactions: mapChatMessageReactionsView(reactionsByUser, stored['reactions']),
    deletedAt: instant(stored['deletedAt']),
    deletedByUserId: optionalText(stored['deletedByUserId']),
    deletedByName: optionalText(stored['deletedByName']),
    read: stored['read'] === true,
  };
}

const unnamed = 'Utilizador';

/** Channel id of older messages, which don't store one. */
function buildLegacyChatChannelId(
  leagueId: string,
  type: ChatChannelType,
  divisionId = `${leagueId}-division`,
  matchId = 'match',
): string {
  const suffixes: Record<ChatChannelType, string> = {
    global: 'global',
    division: pairId('division', divisionId),
    match: pairId('match', matchId),
    custom: pairId('custom', 'custom'),
  };
  return pairId(leagueId, suffixes[type]);
}

function mapChatMessageMentions(value: unknown): ChatMessageMention[] | undefined {
  const mentions = mapped(value, (stored) => {
    const userId = trimmedText(stored['userId']);
    const displayName = trimmedText(stored['displayName']);
    const leagueId = trimmedText(stored['leagueId']);
    return userId && displayName && leagueId ? { userId, displayName, leagueId } : undefined;
  });
  return mentions.length > 0 ? mentions : undefined;
}

function mapChatMessageReactionMap(value: unknown): Record<string, ChatMessageReaction> | undefined {
  const reactions = new Map<string, ChatMessageReaction>();
  for (const [key, entry] of Object.entries(fieldsOf(value) ?? {})) {
    const reaction = mapChatMessageReaction(fieldsOf(entry), key);
    if (reaction) reactions.set(reaction.userId, reaction);
  }
  return reactions.size > 0 ? Object.fromEntries(reactions) : undefined;
}

function mapChatMessageReactions(value: unknown): ChatMessageReaction[] | undefined {
  const reactions = mapped(value, (stored) => mapChatMessageReaction(stored));
  return reactions.length > 0 ? reactions : undefined;
}

/** The reactions to a message, earliest first. Older messages store them as a list, not as a map. */
const mapChatMessageReactionsView = (
  byUser: Readonly<Record<string, ChatMessageReaction>> | undefined,
  earlierList: unknown,
): ChatMessageReaction[] | undefined =>
  byUser
    ? Object.values(byUser).sort((a, b) => (a.createdAt < b.createdAt ? -1 : a.createdAt > b.createdAt ? 1 : 0))
    : mapChatMessageReactions(earlierList);

function mapChatMessageReaction(stored: StoredFields | undefined, mapKey = ''): ChatMessageReaction | undefined {
  const userId = text(stored?.['userId'], mapKey);
  const emoji = text(stored?.['emoji']);
  if (!stored || !userId || !emoji) return undefined;
  return {
    userId,
    senderName: text(stored['senderName'], unnamed),
    emoji,
    createdAt: instant(stored['createdAt']) ?? nowText(),
    leagueId: optionalText(stored['leagueId']),
  };
}

function mapChatMessageReply(value: unknown): ChatMessageReply | undefined {
  const stored = fieldsOf(value);
  const [messageId, senderName, quoted] = [stored?.['messageId'], stored?.['senderName'], stored?.['text']].map(
    optionalText,
  );
  return messageId && senderName && quoted ? { messageId, senderName, text: quoted } : undefined;
}

function mapChatAttachment(value: unknown): ChatAttachment | undefined {
  const stored = fieldsOf(value);
  const name = text(stored?.['name']);
  const type = oneOf(chatAttachmentTypes, stored?.['type']);
  if (!stored || !name || !type) return undefined;
  const sizeBytes = number(stored['sizeBytes'], Number.NaN);
  return {
    ...pickTexts(stored, chatAttachmentDetails, (detail) => text(detail) || undefined),
    name,
    type,
    sizeBytes: Number.isFinite(sizeBytes) ? sizeBytes : undefined,
  };
}
