import { byField } from '../../language/text-order';
import { buildPlayerPoolId, isPlayerPoolDivisionId, parentsOf } from '../../names/competition-id.rules';
import type { DivisionMember, PlacedBy } from './division-member.record';

type Place = Partial<Pick<DivisionMember, 'accountStatus' | 'leagueStatus'>>;

/** Whether the club has disabled the player. Older places store this in `leagueStatus`. */
export const isDisabledPlace = ({ accountStatus, leagueStatus }: Place): boolean =>
  accountStatus === 'inactive' || leagueStatus === 'disabled';

/** Whether a player or a "Sub" takes one of the places of the division. Disabled players leave theirs free. */
export const takesPlace = ({ accountStatus, leagueStatus = 'active' }: Place): boolean =>
  leagueStatus === 'active' && !isDisabledPlace({ accountStatus });

/** How many substitutes of a season can play. `places` are at least those of its player pool. */
export const countSubstitutes = (places: readonly DivisionMember[], seasonId: string): number =>
  places.filter(
    (place) =>
      place.divisionId === buildPlayerPoolId(seasonId) &&
      place.leagueStatus === 'substitute' &&
      !isDisabledPlace(place),
  ).length;

/** Those who take a place of the division, in the order in which they keep it if there are too many. */
export const takenPlaces = (places: readonly DivisionMember[]): DivisionMember[] =>
  places.filter(takesPlace).sort(byField('createdAt', 'displayName'));

/** The disabled players who must leave when the rosters are locked: the divisions are full without them. */
export const losePlaceByLock = (places: readonly DivisionMember[]): DivisionMember[] =>
  places.filter(
    (place) => place.leagueStatus === 'active' && !isPlayerPoolDivisionId(place.divisionId) && isDisabledPlace(place),
  );

/** The changes of a place when another player has got it. */
export const lostPlace = ({ divisionId }: DivisionMember, placedBy: PlacedBy) => ({
  divisionId: buildPlayerPoolId(parentsOf(divisionId)?.seasonId ?? ''),
  leagueStatus: 'inactive' as const,
  placedBy,
});
