import { buildDivisionId, divisionNumberOf } from '../../core/names/competition-id.rules';
import type { DivisionMember } from '../../core/data/competition/division-member.record';
import type { League } from '../../core/data/leagues/league.record';
import type { UserProfile } from '../../core/data/people/user-profile.record';
import { numberedName } from '../../core/names/competition-names';
import { foldName } from '../../core/names/text-keys';
import { newMemberSettings } from '../divisions/division-member.rules';

/** The user's division in each demo league. */
const userDivisions: Readonly<Record<string, number>> = { 'liga-varzino': 3, 'liga-corvel': 1 };

export function demoDivisionOfUser(league: League, seasonId: string): string | undefined {
  const division = userDivisions[league.id];
  if (division === undefined) return undefined;
  return buildDivisionId(seasonId, Math.min(division, Math.max(1, league.structureSettings.divisionsCount)));
}

/** Whether a demo player is the user. Compares names, because demo players have no accounts. */
export function memberMatchesUserIdentity(member: DivisionMember, user: UserProfile): boolean {
  const names = [user.name, user.nickname].map(foldName).filter((name) => name !== '');
  return (
    member.userId === user.id ||
    [member.displayName, member.nickname ?? ''].some((name) => names.includes(foldName(name)))
  );
}

interface DemoDivision {
  readonly id: string;
  readonly leagueId: string;
  readonly playerCount: number;
  /** Only in the user's own division: the user is its first player. */
  readonly user?: { readonly id: string; readonly name: string };
}

export function buildMockMembersForDivision({ id, leagueId, playerCount, user }: DemoDivision): DivisionMember[] {
  const earlier = ((divisionNumberOf(id) ?? 1) - 1) * playerCount;
  return Array.from({ length: playerCount }, (_, index) => {
    const place = index + 1;
    const isUser = user !== undefined && place === 1;
    return {
      ...newMemberSettings,
      id: `division-member-${id}-${isUser ? user.id : `player-${place}`}`,
      divisionId: id,
      userId: isUser ? user.id : `${id}-player-${place}`,
      displayName: isUser ? user.name : numberedName(leagueId, 'player', earlier + place),
    };
  });
}
