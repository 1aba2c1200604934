import type { DivisionMember, DivisionMemberLeagueStatus } from '../../../core/data/competition/division-member.record';
import type { ClubPlayer, ClubPlayerLeagueMembership } from '../../../core/data/people/club-player.record';
import { naturalOrder } from '../../../core/language/text-order';
import {
  buildPlayerPoolId,
  buildSeasonId,
  isPlayerPoolDivisionId,
  getLeagueIdFromDivisionId,
  parentsOf,
} from '../../../core/names/competition-id.rules';
import { uniqueById } from '../../../core/tools/lists';

/** The leagues of the club, with their active seasons and divisions. */
export interface Competition {
  readonly leagueNameOf: (leagueId: string) => string;
  readonly activeSeasonOf: (leagueId: string) => string | undefined;
  readonly divisionOf: (divisionId: string) => { readonly name: string; readonly order: number };
}

const ranks: readonly DivisionMemberLeagueStatus[] = ['active', 'substitute', 'inactive', 'disabled'];

/** Returns a comparison function for the places of a player: active ones first, then by league and division. */
export const comparePlayerMemberships =
  ({ leagueNameOf, divisionOf }: Competition) =>
  (a: DivisionMember, b: DivisionMember): number =>
    ranks.indexOf(a.leagueStatus) - ranks.indexOf(b.leagueStatus) ||
    naturalOrder(
      leagueNameOf(getLeagueIdFromDivisionId(a.divisionId)),
      leagueNameOf(getLeagueIdFromDivisionId(b.divisionId)),
    ) ||
    divisionOf(a.divisionId).order - divisionOf(b.divisionId).order ||
    naturalOrder(a.displayName, b.displayName);

/** The places in the active seasons, without any "Sub". In a league without an active season, all places count. */
export const currentPlaces = (places: readonly DivisionMember[], { activeSeasonOf }: Competition): DivisionMember[] =>
  uniqueById(
    places.filter(({ id, divisionId, seasonPlaceholder }) => {
      if (!id || !divisionId || seasonPlaceholder) return false;
      const [season, active] = [parentsOf(divisionId)?.seasonId, activeSeasonOf(getLeagueIdFromDivisionId(divisionId))];
      return !season || !active || season === active;
    }),
  );

/** The places in the divisions of the active seasons, sorted. Places in player pools are left out. */
export const getRelevantPlayerMemberships = (
  places: readonly DivisionMember[],
  competition: Competition,
): DivisionMember[] =>
  currentPlaces(places, competition)
    .filter(({ divisionId }) => !isPlayerPoolDivisionId(divisionId))
    .sort(comparePlayerMemberships(competition));

const isParticipating = ({ divisionId, leagueStatus }: DivisionMember): boolean =>
  leagueStatus === 'substitute' || (leagueStatus === 'active' && !isPlayerPoolDivisionId(divisionId));

/**
 * A person's places in the leagues that they belong to. If a league has an active membership but no place, the
 * membership is converted to a place. A place that is older than the removal of the membership is left out.
 */
export function getEffectivePlayerMemberships(
  places: readonly DivisionMember[],
  stored: readonly ClubPlayerLeagueMembership[],
  card: ClubPlayer | undefined,
  competition: Competition,
): DivisionMember[] {
  const ofLeague = new Map(stored.map((membership) => [membership.leagueId, membership]));
  const hasLeftSince = ({ divisionId, updatedAt = '' }: DivisionMember) => {
    const membership = ofLeague.get(getLeagueIdFromDivisionId(divisionId));
    return membership?.status === 'removed' && updatedAt <= membership.updatedAt;
  };
  const placed = new Set(places.map(({ divisionId }) => getLeagueIdFromDivisionId(divisionId)));
  const unplaced = [...ofLeague.values()].filter(
    ({ leagueId, status, placement }) => status === 'active' && placement && !placed.has(leagueId),
  );
  return [
    ...places.filter((place) => isParticipating(place) && !hasLeftSince(place)),
    ...unplaced.map((membership) => placeOfMembership(membership, card)),
  ].sort(comparePlayerMemberships(competition));
}

const placeOfMembership = (membership: ClubPlayerLeagueMembership, card: ClubPlayer | undefined): DivisionMember => ({
  id: membership.id,
  clubPlayerId: membership.clubPlayerId,
  playerId: membership.clubPlayerId,
  userId: membership.userId ?? card?.userId ?? '',
  displayName: card?.displayName ?? 'Player',
  nickname: card?.nickname,
  email: card?.email,
  normalizedEmail: card?.normalizedEmail,
  accountStatus: 'local',
  accountRole: 'user',
  role: 'player',
  leagueStatus: membership.placement === 'substitute' ? 'substitute' : 'active',
  divisionId: membership.divisionId ?? buildPlayerPoolId(membership.seasonId ?? buildSeasonId(membership.leagueId, 1)),
  createdAt: membership.createdAt,
  updatedAt: membership.updatedAt,
});

export function getGlobalPlayerDirectoryLeagueStatus(
  memberships: readonly DivisionMember[],
): DivisionMemberLeagueStatus {
  const has = (status: DivisionMemberLeagueStatus) => memberships.some(({ leagueStatus }) => leagueStatus === status);
  return has('active') ? 'active' : has('substitute') ? 'substitute' : 'inactive';
}

export interface PlayerMembershipPlacement {
  readonly leagueName: string;
  readonly divisionName: string;
}

/** Lists each division of a player once. Places in the player pools, such as those of substitutes, are left out. */
export function getPlayerMembershipPlacements(
  memberships: readonly DivisionMember[],
  { leagueNameOf, divisionOf }: Competition,
): PlayerMembershipPlacement[] {
  const placements = memberships
    .filter(({ divisionId }) => !isPlayerPoolDivisionId(divisionId))
    .map(({ divisionId }) => {
      const { name: divisionName, order } = divisionOf(divisionId);
      const leagueName = leagueNameOf(getLeagueIdFromDivisionId(divisionId));
      return { id: `${leagueName} - ${divisionName}`, leagueName, divisionName, order };
    });
  return uniqueById(placements).sort((a, b) => naturalOrder(a.leagueName, b.leagueName) || a.order - b.order);
}
