export const inviteStatuses = ['pending', 'accepted', 'revoked', 'expired'] as const;
export type InviteStatus = (typeof inviteStatuses)[number];

export const emailDeliveryStatuses = ['queued', 'sent', 'failed'] as const;
export type EmailDeliveryStatus = (typeof emailDeliveryStatuses)[number];

/** Invites the person on a club player's card to claim it with an account. */
export interface ClubInvite {
  readonly id: string;
  readonly clubId: string;
  readonly clubName?: string;
  readonly playerId: string;
  readonly email: string;
  readonly normalizedEmail: string;
  readonly emailHash?: string;
  readonly status: InviteStatus;
  readonly shortCode?: string;
  readonly invitationLink?: string;
  readonly token?: string;
  readonly tokenHash?: string;
  readonly invitedByUserId?: string;
  readonly invitedByName?: string;
  readonly createdAt: string;
  readonly expiresAt?: string;
  readonly updatedAt?: string;
  readonly acceptedByUserId?: string;
  readonly acceptedAt?: string;
  readonly revokedByUserId?: string;
  readonly revokedAt?: string;
  readonly emailDeliveryStatus?: EmailDeliveryStatus;
  readonly emailLastQueuedAt?: string;
  readonly emailLastSentAt?: string;
  readonly emailLastError?: string;
  readonly emailSendCount?: number;
  /** Older invites that this one replaces. */
  readonly migratedFromInviteIds: readonly string[];
  readonly source?: string;
}

/** Leads from the short code that a person types to the invite. */
export interface ClubInviteCode {
  readonly id: string;
  readonly clubInviteId: string;
  readonly inviteId: string;
  readonly clubId: string;
  readonly playerId: string;
  readonly status: InviteStatus;
  readonly normalizedEmail: string;
  readonly createdAt: string;
  readonly updatedAt: string;
}
