import type { ChatChannelType } from './chat-channel.record';

export const chatSystemMessageKinds = [
  'announcement',
  'match_scheduled',
  'match_rescheduled',
  'match_result_submitted',
  'match_result_confirmed',
  'match_finalized',
  'reschedule_requested',
  'reschedule_rejected',
  'substitute_requested',
  'substitute_request_broadcast',
  'substitute_accepted',
  'substitute_assigned',
  'substitute_assigned_broadcast',
  'absence_reported',
  'open_match_created',
  'channel_archived',
] as const;
export type ChatSystemMessageKind = (typeof chatSystemMessageKinds)[number];

export const chatMessageKinds = ['user', 'system'] as const;
export type ChatMessageKind = (typeof chatMessageKinds)[number];

export const matchPublicationKinds = ['upcoming', 'result'] as const;
export type MatchPublicationKind = (typeof matchPublicationKinds)[number];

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

export const chatAttachmentTypes = ['image', 'document'] as const;
export type ChatAttachmentType = (typeof chatAttachmentTypes)[number];

export interface ChatAttachment {
  readonly name: string;
  readonly type: ChatAttachmentType;
  readonly url?: string;
  readonly thumbnailUrl?: string;
  readonly storagePath?: string;
  readonly mimeType?: string;
  readonly sizeLabel?: string;
  readonly sizeBytes?: number;
  readonly uploadedByUserId?: string;
  readonly uploadedAt?: string;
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
  /** Everyone in the channel is meant. */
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
  readonly text: string;
  readonly sentAt: string;
  readonly createdAt: string;
  readonly firestoreCreatedAt?: string;
  readonly kind: ChatMessageKind;
  readonly systemKind?: ChatSystemMessageKind;
  readonly attachment?: ChatAttachment;
  readonly replyTo?: ChatMessageReply;
  readonly reactionsByUser?: Readonly<Record<string, ChatMessageReaction>>;
  /** The same reactions in the order in which they were given. */
  readonly reactions?: readonly ChatMessageReaction[];
  readonly deletedAt?: string;
  readonly deletedByUserId?: string;
  readonly deletedByName?: string;
  readonly read: boolean;
}

/** By this key a user's mentions are found; "" without a league or a user. */
export function buildChatMentionRecipientKey(leagueId: string, userId: string): string {
  const [league, user] = [leagueId.trim(), userId.trim()];
  return league && user ? `${league}__${user}` : '';
}
