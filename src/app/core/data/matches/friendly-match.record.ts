export const friendlyMatchCapacities = [4, 8, 12] as const;
export type FriendlyMatchCapacity = (typeof friendlyMatchCapacities)[number];

/** From the strongest to the beginners. */
export const friendlyMatchLevels = ['m1', 'm2', 'm3', 'm4', 'm5', 'm6'] as const;
export type FriendlyMatchLevel = (typeof friendlyMatchLevels)[number];

export type FriendlyMatchType = 'friendly' | 'event';

export const friendlyMatchStatuses = ['open', 'closed', 'cancelled'] as const;
export type FriendlyMatchStatus = (typeof friendlyMatchStatuses)[number];

export interface FriendlyMatchParticipant {
  readonly userId: string;
  readonly displayName: string;
  readonly avatarUrl?: string;
  readonly joinedAt: string;
}

/** The chat message that announces the match in one channel. */
export interface FriendlyMatchPublication {
  readonly channelId: string;
  readonly channelTitle: string;
  readonly messageId: string;
}

/** A match that others join until it is full, or an event of the club. Written by the server. */
export interface FriendlyMatch {
  readonly id: string;
  readonly leagueId: string;
  readonly creatorUserId: string;
  readonly creatorName: string;
  readonly startsAt: string;
  readonly capacity: FriendlyMatchCapacity;
  readonly level: FriendlyMatchLevel;
  readonly type: FriendlyMatchType;
  readonly description?: string;
  readonly imageUrl?: string;
  readonly imageStoragePath?: string;
  readonly status: FriendlyMatchStatus;
  readonly participants: readonly FriendlyMatchParticipant[];
  readonly participantUserIds: readonly string[];
  readonly publications: readonly FriendlyMatchPublication[];
  readonly createdAt: string;
  readonly updatedAt: string;
  readonly closedAt?: string;
  readonly cancelledAt?: string;
}

export const friendlyMatchNotificationKinds = [
  'open_match_created',
  'open_match_joined',
  'open_match_left',
  'open_match_cancelled',
] as const;
export type FriendlyMatchNotificationKind = (typeof friendlyMatchNotificationKinds)[number];

export interface FriendlyMatchNotification {
  readonly id: string;
  readonly kind: FriendlyMatchNotificationKind;
  readonly userId: string;
  readonly leagueId: string;
  readonly channelId: string;
  readonly channelTitle: string;
  readonly messageId: string;
  readonly matchId: string;
  readonly matchType: FriendlyMatchType;
  readonly senderUserId: string;
  readonly senderName: string;
  readonly preview: string;
  readonly createdAt: string;
}
