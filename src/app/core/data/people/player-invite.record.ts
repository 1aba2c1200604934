import type { InviteStatus } from './club-invite.record';

/** The older invite to a place in a league. Still accepted, no longer made. */
export interface PlayerInvite {
  readonly id: string;
  readonly leagueId: string;
  readonly divisionId: string;
  readonly divisionMemberId: string;
  readonly email: string;
  readonly displayName: string;
  readonly token: string;
  readonly invitationLink?: string;
  readonly status: InviteStatus;
  readonly invitedByUserId: string;
  readonly invitedByName?: string;
  readonly acceptedByUserId?: string;
  readonly acceptedAt?: string;
  readonly revokedByUserId?: string;
  readonly revokedAt?: string;
  readonly createdAt: string;
  readonly expiresAt: string;
  readonly updatedAt?: string;
}
