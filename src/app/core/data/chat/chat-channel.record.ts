import { nowText } from '../../tools/time';
import type { StoredFields } from '../document';
import {
  flag,
  instant,
  oneOf,
  optionalCount,
  optionalFlag,
  optionalText,
  optionalTexts,
  someTexts,
  text,
} from '../stored-values';
import {
  chatMessageKinds,
  chatSystemMessageKinds,
  type ChatMessageKind,
  type ChatSystemMessageKind,
} from './chat-message-kind';

export const chatChannelTypes = ['global', 'division', 'match', 'custom'] as const;
export type ChatChannelType = (typeof chatChannelTypes)[number];

const chatChannelStatuses = ['active', 'archived'] as const;
export type ChatChannelStatus = (typeof chatChannelStatuses)[number];

const chatChannelWriteModes = ['admins', 'all', 'members'] as const;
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
  /** Ids of cards without an account. These people get access once they have an account. */
  readonly allowedPlayerIds?: readonly string[];
  /** The names of the people in `allowedUserIds`, and then of those in `allowedPlayerIds`. */
  readonly allowedPlayerNames?: readonly string[];
  readonly title: string;
  readonly subtitle?: string;
  readonly avatarUrl?: string;
  readonly avatarStoragePath?: string;
  /** A predefined avatar, used instead of an image. */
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
  /** Only channels with version 2 can number their messages. */
  readonly chatSchemaVersion?: 2;
  /** Id of the current message numbering. Read states with another id are ignored. */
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

export function mapChatChannel(id: string, stored: StoredFields): ChatChannel {
  const type = mapChatChannelType(stored['type']);
  return {
    id,
    leagueId: text(stored['leagueId']),
    clubAccountId: optionalText(stored['clubAccountId']),
    type,
    status: mapChatChannelStatus(stored['status']),
    writeMode: oneOf(chatChannelWriteModes, stored['writeMode'], type === 'global' ? 'all' : 'members'),
    accessMode: mapChatChannelAccessMode(stored['accessMode'], type),
    allowedDivisionIds: someTexts(stored['allowedDivisionIds']),
    allowedUserIds: someTexts(stored['allowedUserIds']),
    allowedPlayerIds: someTexts(stored['allowedPlayerIds']),
    allowedPlayerNames: someTexts(stored['allowedPlayerNames']),
    title: text(stored['title'], id),
    subtitle: optionalText(stored['subtitle']),
    avatarUrl: optionalText(stored['avatarUrl']),
    avatarStoragePath: optionalText(stored['avatarStoragePath']),
    avatarTemplateKey: optionalText(stored['avatarTemplateKey']),
    sharedGroupId: optionalText(stored['sharedGroupId']),
    sharedLeagueIds: someTexts(stored['sharedLeagueIds']),
    // Check the stored type here: a channel without one is mapped as global, but isn't open to the whole club.
    clubWideAccess: flag(stored['clubWideAccess'], stored['type'] === 'global'),
    matchPublicationsEnabled: flag(stored['matchPublicationsEnabled'], stored['type'] === 'division'),
    divisionId: optionalText(stored['divisionId']),
    matchId: optionalText(stored['matchId']),
    participantUserIds: optionalTexts(stored['participantUserIds']),
    participantNames: optionalTexts(stored['participantNames']),
    adminVisible: flag(stored['adminVisible'], true),
    friendlyMatchesEnabled: stored['friendlyMatchesEnabled'] === true,
    createdAt: instant(stored['createdAt']) ?? nowText(),
    updatedAt: instant(stored['updatedAt']),
    archivedAt: instant(stored['archivedAt']),
    archivedByUserId: optionalText(stored['archivedByUserId']),
    chatSchemaVersion: stored['chatSchemaVersion'] === 2 ? 2 : undefined,
    counterEpoch: optionalText(stored['counterEpoch']),
    messageCount: optionalCount(stored['messageCount']),
    messageCountUpdatedAt: instant(stored['messageCountUpdatedAt']),
    lastMessageId: optionalText(stored['lastMessageId']),
    lastMessageText: optionalText(stored['lastMessageText']),
    lastMessageAt: instant(stored['lastMessageAt']),
    lastMessageLeagueId: optionalText(stored['lastMessageLeagueId']),
    lastMessageSenderId: optionalText(stored['lastMessageSenderId']),
    lastMessageSenderName: optionalText(stored['lastMessageSenderName']),
    lastMessageKind: oneOf(chatMessageKinds, stored['lastMessageKind']),
    lastMessageSystemKind: oneOf(chatSystemMessageKinds, stored['lastMessageSystemKind']),
    lastMessageHasAttachment: optionalFlag(stored['lastMessageHasAttachment']),
  };
}

export const mapChatChannelType = (value: unknown): ChatChannelType => oneOf(chatChannelTypes, value, 'global');

export const mapChatChannelStatus = (value: unknown): ChatChannelStatus => oneOf(chatChannelStatuses, value, 'active');

const accessModeOf: Record<ChatChannelType, ChatChannelAccessMode> = {
  global: 'league',
  division: 'divisions',
  match: 'players',
  custom: 'custom',
};

/** An unknown mode may be meant for few people, so it only admits admins. */
export const mapChatChannelAccessMode = (value: unknown, type: ChatChannelType): ChatChannelAccessMode =>
  (value ?? '') === '' ? accessModeOf[type] : oneOf(chatChannelAccessModes, value, 'admins');
