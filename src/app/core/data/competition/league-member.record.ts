import { pairId } from '../collections';
import type { StoredFields } from '../document';
import { adminRoles, type AdminRole } from '../people/user-profile.record';
import { oneOf, optionalFlag, optionalText, text } from '../stored-values';

const leagueMemberStatuses = ['invited', 'active', 'disabled'] as const;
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
  /** The role was given or raised because of the user's global role. The next two fields keep the previous values. */
  readonly globalAdminManaged?: boolean;
  readonly globalAdminPreviousRole?: AdminRole;
  readonly globalAdminPreviousStatus?: LeagueMemberStatus;
}

/** The copy of a `LeagueMember` that the access rules read. Both are written together. */
export type LeagueMemberAccess = Omit<LeagueMember, 'id' | 'invitedAt' | 'joinedAt'> & {
  readonly clubId?: string;
  readonly clubPlayerId?: string;
  readonly playerId?: string;
  readonly acceptedInviteId?: string;
  readonly acceptedClubInviteId?: string;
};

export const mapLeagueMember = (id: string, stored: StoredFields): LeagueMember => ({
  id,
  leagueId: text(stored['leagueId']),
  userId: text(stored['userId']),
  role: oneOf(adminRoles, stored['role'], 'player'),
  status: oneOf(leagueMemberStatuses, stored['status'], 'active'),
  invitedAt: optionalText(stored['invitedAt']),
  joinedAt: optionalText(stored['joinedAt']),
  globalAdminManaged: optionalFlag(stored['globalAdminManaged']),
  globalAdminPreviousRole: oneOf(adminRoles, stored['globalAdminPreviousRole']),
  globalAdminPreviousStatus: oneOf(leagueMemberStatuses, stored['globalAdminPreviousStatus']),
});

/** Reads a membership from its copy, whose path has the league and the user. */
export const mapLeagueMemberAccess = (leagueId: string, userId: string, stored: StoredFields): LeagueMember => ({
  ...mapLeagueMember(pairId(leagueId, userId), stored),
  leagueId: text(stored['leagueId'], leagueId),
  userId: text(stored['userId'], userId),
});
