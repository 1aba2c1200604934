import type { LeagueMember } from '../data/competition/league-member.record';
import type { ClubMemberRole } from '../data/clubs/club-account.record';
import type { AdminRole } from '../data/people/user-profile.record';

/** A league without a club stands in every club. */
export const isLeagueInSelectedClub = (selectedClubId: string, leagueClubId: string): boolean =>
  leagueClubId.trim() === '' || leagueClubId.trim() === selectedClubId.trim();

const adminRoleOf: Record<ClubMemberRole, AdminRole> = {
  club_owner: 'super_admin',
  club_admin: 'league_admin',
  member: 'player',
};

export const mapClubRoleToAdminRole = (clubRole: ClubMemberRole | undefined, fallback: AdminRole): AdminRole =>
  (clubRole && adminRoleOf[clubRole]) ?? fallback;

/** For users whom no club gives a role: the role set for the whole app, else the highest one in any league. */
export function resolveRoleFromLeagueMemberships(
  userId: string,
  storedRole: AdminRole | undefined,
  memberships: readonly LeagueMember[],
): AdminRole {
  if (storedRole) return storedRole;
  const roles = memberships
    .filter((member) => member.userId === userId && member.status === 'active')
    .map((member) => member.role);
  return (['super_admin', 'league_admin'] as const).find((role) => roles.includes(role)) ?? 'player';
}

/** The admin entry also opens for those whom only this league made an admin. */
export const canOpenAdminFromMembership = (
  hasAdminAccess: boolean,
  membership: Pick<LeagueMember, 'role' | 'status'> | null | undefined,
): boolean => hasAdminAccess || (membership?.status === 'active' && membership.role !== 'player');
