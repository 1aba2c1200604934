import type { DivisionMember } from '../../core/data/competition/division-member.record';
import { isDisabledPlace } from '../../core/data/competition/taken-places.rules';
import type { Division } from '../../core/data/competition/division.record';
import type {
  SeasonMovement,
  SeasonTransitionPlayerMovement,
  SeasonTransitionSummary,
} from '../../core/data/competition/season-transition.record';
import type { DivisionSchedulingPreference, League } from '../../core/data/leagues/league.record';
import { personIdOf } from '../../core/names/person-id.rules';
import { sameContent } from '../../core/tools/lists';
import { movementAt, movementsOf, type MovementSettings } from '../standings/movements.rules';
import type { StandingRow } from '../standings/standings.rules';

export interface ClosingDivision {
  readonly order: number;
  readonly maxPlayers: number;
  readonly standings: readonly StandingRow[];
  readonly members: readonly DivisionMember[];
}

export interface SeasonTransitionPlan {
  readonly members: readonly DivisionMember[];
  /** The names of the players who get a lower division than the tables say, or are marked as relegated and are not. */
  readonly displaced: readonly string[];
  readonly divisions: SeasonTransitionSummary['divisions'];
  readonly totals: SeasonTransitionSummary['totals'];
}

const steps: Record<SeasonMovement, number> = { promoted: -1, stayed: 0, relegated: 1 };

interface Move extends SeasonTransitionPlayerMovement {
  readonly member: DivisionMember;
  readonly leads: boolean;
}

/** Decides in which division each player plays in the next season. Both lists of divisions start with the top one. */
export function buildNextSeasonMembers(
  closing: readonly ClosingDivision[],
  next: readonly Division[],
  settings: MovementSettings,
): SeasonTransitionPlan {
  const orders = next.map(({ order }) => order);
  const top = Math.min(...orders, orders.length > 0 ? Infinity : 1);
  const bottom = Math.max(...orders, 1);

  const closingOrders = closing.map(({ order }) => order);
  const planned = closing.flatMap(({ order, standings, members }): Move[] => {
    const people = new Map(members.map((member) => [personIdOf(member), member]));
    const players = standings.filter(({ rosterRole }) => rosterRole === 'player');
    const movements = movementsOf(order, closingOrders, settings);
    return players.flatMap(({ playerId, playerName }, index) => {
      const movement = movementAt(index + 1, players.length, movements);
      const target = Math.min(bottom, Math.max(top, order + steps[movement]));
      const member = people.get(playerId);
      return member
        ? {
            playerId,
            playerName,
            movement,
            fromDivisionNumber: order,
            toDivisionNumber: target,
            member,
            leads: index === 0,
          }
        : [];
    });
  });
  const inOrder = planned.sort((a, b) => a.toDivisionNumber - b.toDivisionNumber);
  const allRemain = closing.every(({ maxPlayers }, index) => maxPlayers <= (next[index]?.maxPlayers ?? 0));
  // Otherwise players would stay or move against the marks in the tables.
  const moves = allRemain ? inOrder : withinPlaces(inOrder, next);

  const movesOf = (wanted: SeasonMovement, from?: number): SeasonTransitionPlayerMovement[] =>
    moves
      .filter(
        ({ movement, fromDivisionNumber }) =>
          movement === wanted && fromDivisionNumber === (from ?? fromDivisionNumber),
      )
      .map(({ member: _member, leads: _leads, ...move }) => move);
  const marked = new Map(inOrder.map(({ member, toDivisionNumber }) => [member, toDivisionNumber]));
  return {
    displaced: moves
      .filter(({ member, fromDivisionNumber: from, toDivisionNumber: to }) => {
        const wanted = marked.get(member)!;
        return to > wanted || (wanted > from && to < wanted);
      })
      .map(({ playerName }) => playerName),
    members: moves.flatMap(({ member, toDivisionNumber }) => {
      const division = next.find(({ order }) => order === toDivisionNumber);
      return division ? memberOfNextSeason(member, division.id) : [];
    }),
    divisions: closing.map(({ order }) => ({
      divisionNumber: order,
      promoted: movesOf('promoted', order),
      stayed: movesOf('stayed', order),
      relegated: movesOf('relegated', order),
    })),
    totals: {
      promoted: movesOf('promoted').length,
      stayed: movesOf('stayed').length,
      relegated: movesOf('relegated').length,
    },
  };
}

/**
 * If a division would get too many players while another has room, moves some to the next one, in the order of the
 * tables. Players who are promoted into a division have priority over those who stay there. `moves` are in order.
 */
function withinPlaces(moves: readonly Move[], next: readonly Division[]): readonly Move[] {
  const divisions = next.map(({ order, maxPlayers }) => ({
    order,
    places: maxPlayers,
    count: moves.filter(({ toDivisionNumber }) => toDivisionNumber === order).length,
  }));
  for (const way of [divisions, [...divisions].reverse()]) {
    for (const [index, division] of way.entries()) {
      const further = way.slice(index + 1);
      const room = further.reduce((sum, { places, count }) => sum + Math.max(0, places - count), 0);
      const moved = Math.min(room, Math.max(0, division.count - division.places));
      division.count -= moved;
      if (further[0]) further[0].count += moved;
    }
  }

  let waiting = moves;
  return divisions.flatMap(({ order, count }) => {
    // Players for whom the divisions above have no place come first, then the leader and the promoted ones.
    const turnOf = ({ toDivisionNumber, movement, leads }: Move): number =>
      toDivisionNumber < order ? 0 : toDivisionNumber === order && (leads || movement === 'promoted') ? 1 : 2;
    const placed = new Set([...waiting].sort((a, b) => turnOf(a) - turnOf(b)).slice(0, count));
    waiting = waiting.filter((move) => !placed.has(move));
    return moves.filter((move) => placed.has(move)).map((move) => movedTo(order, move));
  });
}

function movedTo(target: number, move: Move): Move {
  if (target === move.toDivisionNumber) return move;
  const way = Math.sign(target - move.fromDivisionNumber);
  const movement = way < 0 ? 'promoted' : way > 0 ? 'relegated' : 'stayed';
  return { ...move, movement, toDivisionNumber: target };
}

/**
 * The player pool of the next season: all players without a division there. Substitutes and players who have left keep
 * their status, and disabled players are outside the league. Players who were disabled and taken out, or deleted, get no
 * place. `waiting` are the players in the pool of the closing season, `played` those in its divisions.
 */
export function buildNextSeasonPool(
  waiting: readonly DivisionMember[],
  played: readonly DivisionMember[],
  placed: readonly DivisionMember[],
  poolId: string,
): readonly DivisionMember[] {
  const taken = new Set(placed.map(personIdOf));
  return [...waiting, ...played]
    .filter((member) => {
      const isGone = isDisabledPlace(member) && member.seasonRosterExit?.destination === 'inactive';
      const isNew = !member.seasonPlaceholder && !isGone && !taken.has(personIdOf(member));
      taken.add(personIdOf(member));
      return isNew;
    })
    .map((member) => ({
      ...memberOfNextSeason(member, poolId),
      leagueStatus: member.leagueStatus === 'active' && isDisabledPlace(member) ? 'inactive' : member.leagueStatus,
    }));
}

/** Copies the card, the account and the names, but not the data of the old season. */
const memberOfNextSeason = (old: DivisionMember, divisionId: string): DivisionMember => ({
  ...old,
  id: `division-member-${divisionId}-${personIdOf(old)}`,
  // Only the old place can identify a player without a card or an account.
  playerId: personIdOf(old) === old.id ? old.id : old.playerId,
  divisionId,
  leagueStatus: 'active',
  seasonRosterExit: undefined,
  seasonPlaceholder: undefined,
  placedBy: undefined,
  createdAt: undefined,
  updatedAt: undefined,
});

/**
 * The weekdays on which only this division plays. Empty if it has the old or new days of the league: it then follows the
 * league, also when the league's days change again.
 */
export const ownDaysOf = (
  { preferredDaysOfWeek: days }: Pick<DivisionSchedulingPreference, 'preferredDaysOfWeek'>,
  leagueDays: readonly (readonly number[])[],
): readonly number[] => (leagueDays.some((others) => sameContent(new Set(days), new Set(others))) ? [] : days);

/** Applies the settings that were prepared for the next season; undefined if there are none. */
export const withNextSeasonSettings = (league: League, setupUpdatedAt: string): League | undefined =>
  league.nextSeasonStructureSettings || league.nextSeasonDivisionSchedulingPreferences?.length
    ? {
        ...league,
        structureSettings: league.nextSeasonStructureSettings ?? league.structureSettings,
        setupUpdatedAt,
        nextSeasonStructureSettings: undefined,
        nextSeasonDivisionSchedulingPreferences: undefined,
        nextSeasonStructureSettingsUpdatedAt: undefined,
      }
    : undefined;
