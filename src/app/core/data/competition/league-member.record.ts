import type { AdminRole } from '../people/user-profile.record';

export const leagueMemberStatuses = ['invited', 'active', 'disabled'] as const;
export type LeagueMemberStatus = (typeof leagueMemberStatuses)[number];

/** A user's role in a league. */
export interface LeagueMember {
  readonly id: string;
  readonly leagueId: string;
  readonly userId: string;
  readonly role: AdminRole;
  readonly status: LeagueMemberStatus;
  readonly invitedAt?: string;
  readonly joinedAt?: string;
  /** Made or raised because of the user's app-wide role; the two fields below tell what stood here before. */
  readonly globalAdminManaged?: boolean;
  readonly globalAdminPreviousRole?: AdminRole;
  readonly globalAdminPreviousStatus?: LeagueMemberStatus;
}

/** The mirror of a `LeagueMember` by which the access rules find it, written together with it. */
export type LeagueMemberAccess = Omit<LeagueMember, 'id' | 'invitedAt' | 'joinedAt'> & {
  readonly clubId?: string;
  readonly clubPlayerId?: string;
  readonly playerId?: string;
  readonly acceptedInviteId?: string;
  readonly acceptedClubInviteId?: string;
};
