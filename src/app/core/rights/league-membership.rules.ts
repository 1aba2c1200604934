import type { LeagueMember } from '../data/competition/league-member.record';
import { dictionaryOrder } from '../language/text-order';

const keyOf = ({ leagueId, userId }: LeagueMember): string => `${leagueId.trim()}__${userId.trim()}`;

/** Keeps the last record of each user and league. */
export const mergeLeagueMembers = (members: readonly LeagueMember[]): LeagueMember[] =>
  [
    ...new Map(
      members
        .filter(({ leagueId, userId }) => leagueId.trim() && userId.trim())
        .map((member) => [keyOf(member), member]),
    ).values(),
  ].sort((a, b) => dictionaryOrder(a.leagueId, b.leagueId) || dictionaryOrder(a.userId, b.userId));

/** The record of an app-wide league admin. It keeps their previous role and status. */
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
