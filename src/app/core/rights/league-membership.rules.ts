import type { LeagueMember } from '../data/competition/league-member.record';
import { dictionaryOrder } from '../language/text-order';

const keyOf = ({ leagueId, userId }: LeagueMember): string => `${leagueId.trim()}__${userId.trim()}`;

/** Merges the members of several lists. If a user has several records in a league, the last one stays. */
export const mergeLeagueMembers = (members: readonly LeagueMember[]): LeagueMember[] =>
  [
    ...new Map(
      members
        .filter(({ leagueId, userId }) => leagueId.trim() && userId.trim())
        .map((member) => [keyOf(member), member]),
    ).values(),
  ].sort((a, b) => dictionaryOrder(a.leagueId, b.leagueId) || dictionaryOrder(a.userId, b.userId));

/** The membership of an app-wide league admin. It also stores the role and status that the user had before. */
export function globalLeagueAdmin(
  leagueId: string,
  userId: string,
  base: LeagueMember | undefined,
  now: string,
): LeagueMember {
  const raised = base && base.role !== 'league_admin' ? base : undefined;
  return {
    id: base?.id ?? `${leagueId}__${userId}`,
    leagueId,
    userId,
    role: 'league_admin',
    status: 'active',
    invitedAt: base?.invitedAt,
    joinedAt: base?.joinedAt ?? now,
    globalAdminManaged: true,
    globalAdminPreviousRole: base?.globalAdminPreviousRole ?? raised?.role,
    globalAdminPreviousStatus: base?.globalAdminPreviousStatus ?? raised?.status,
  };
}
