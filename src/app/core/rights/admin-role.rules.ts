import type { LeagueMember } from '../data/competition/league-member.record';
import type { ClubMemberRole } from '../data/clubs/club-account.record';
import type { AdminRole } from '../data/people/user-profile.record';

/** Whether a league belongs to the selected club. A league without a club belongs to every club. */
export const isLeagueInSelectedClub = (selectedClubId: string, leagueClubId: string): boolean =>
  leagueClubId.trim() === '' || leagueClubId.trim() === selectedClubId.trim();

const adminRoleOf: Record<ClubMemberRole, AdminRole> = {
  club_owner: 'super_admin',
  club_admin: 'league_admin',
  member: 'player',
};

export const mapClubRoleToAdminRole = (clubRole: ClubMemberRole | undefined, fallback: AdminRole): AdminRole =>
  (clubRole && adminRoleOf[clubRole]) ?? fallback;

/** The role of a user who has none in the club: the app-wide role, or else the highest one in any league. */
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

/** Whether a user may open the dashboard. Admins of one league may open it, but not use its sections. */
export const canOpenAdminFromMembership = (
  hasAdminAccess: boolean,
  membership: Pick<LeagueMember, 'role' | 'status'> | null | undefined,
): boolean => hasAdminAccess || (membership?.status === 'active' && membership.role !== 'player');
