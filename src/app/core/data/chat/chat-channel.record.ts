import type { ChatMessageKind, ChatSystemMessageKind } from './chat-message.record';

export const chatChannelTypes = ['global', 'division', 'match', 'custom'] as const;
export type ChatChannelType = (typeof chatChannelTypes)[number];

export const chatChannelStatuses = ['active', 'archived'] as const;
export type ChatChannelStatus = (typeof chatChannelStatuses)[number];

export const chatChannelWriteModes = ['admins', 'all', 'members'] as const;
export type ChatChannelWriteMode = (typeof chatChannelWriteModes)[number];

export const chatChannelAccessModes = ['league', 'admins', 'divisions', 'players', 'custom'] as const;
export type ChatChannelAccessMode = (typeof chatChannelAccessModes)[number];

export interface ChatChannel {
  readonly id: string;
  readonly leagueId: string;
  readonly clubAccountId?: string;
  readonly type: ChatChannelType;
  readonly status: ChatChannelStatus;
  readonly writeMode?: ChatChannelWriteMode;
  readonly accessMode?: ChatChannelAccessMode;
  readonly allowedDivisionIds?: readonly string[];
  readonly allowedUserIds?: readonly string[];
  readonly allowedPlayerNames?: readonly string[];
  readonly title: string;
  readonly subtitle?: string;
  readonly avatarUrl?: string;
  readonly avatarStoragePath?: string;
  /** A ready-made look, chosen instead of a picture. */
  readonly avatarTemplateKey?: string;
  readonly sharedGroupId?: string;
  readonly sharedLeagueIds?: readonly string[];
  readonly clubWideAccess?: boolean;
  readonly divisionId?: string;
  readonly matchId?: string;
  readonly participantUserIds?: readonly string[];
  readonly participantNames?: readonly string[];
  readonly adminVisible?: boolean;
  readonly friendlyMatchesEnabled?: boolean;
  readonly matchPublicationsEnabled?: boolean;
  readonly createdAt: string;
  readonly updatedAt?: string;
  readonly archivedAt?: string;
  readonly archivedByUserId?: string;
  /** Only channels with it take numbered messages. */
  readonly chatSchemaVersion?: 2;
  /** Names the present numbering: read states count only under the same one. */
  readonly counterEpoch?: string;
  readonly messageCount?: number;
  readonly messageCountUpdatedAt?: string;
  readonly lastMessageId?: string;
  readonly lastMessageText?: string;
  readonly lastMessageAt?: string;
  readonly lastMessageLeagueId?: string;
  readonly lastMessageSenderId?: string;
  readonly lastMessageSenderName?: string;
  readonly lastMessageKind?: ChatMessageKind;
  readonly lastMessageSystemKind?: ChatSystemMessageKind;
  readonly lastMessageHasAttachment?: boolean;
}
