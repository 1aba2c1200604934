import type { DivisionMember } from '../../core/data/competition/division-member.record';
import type { Division } from '../../core/data/competition/division.record';
import type {
  SeasonMovement,
  SeasonTransitionPlayerMovement,
  SeasonTransitionSummary,
} from '../../core/data/competition/season-transition.record';
import type { League } from '../../core/data/leagues/league.record';
import { personIdOf } from '../../core/names/person-id.rules';
import type { StandingRow } from '../standings/standings.rules';

export interface ClosingDivision {
  readonly order: number;
  readonly standings: readonly StandingRow[];
  readonly members: readonly DivisionMember[];
}

export interface MovementSettings {
  readonly promotedPerDivision: number;
  readonly relegatedPerDivision: number;
}

interface SeasonTransitionPlan {
  readonly members: readonly DivisionMember[];
  readonly divisions: SeasonTransitionSummary['divisions'];
  readonly totals: SeasonTransitionSummary['totals'];
}

const steps: Record<SeasonMovement, number> = { promoted: -1, stayed: 0, relegated: 1 };

interface Move extends SeasonTransitionPlayerMovement {
  readonly member: DivisionMember | undefined;
}

/** Who plays where next season. Divisions are given from the top one down. */
export function buildNextSeasonMembers(
  closing: readonly ClosingDivision[],
  next: readonly Division[],
  settings: MovementSettings,
): SeasonTransitionPlan {
  const orders = next.map(({ order }) => order);
  const top = Math.min(...orders, orders.length > 0 ? Infinity : 1);
  const bottom = Math.max(...orders, 1);

  const planned = closing.flatMap(({ order, standings, members }): Move[] => {
    const people = new Map(members.map((member) => [personIdOf(member), member]));
    const rows = standings.filter(({ rosterRole }) => rosterRole === 'player');
    // Where both have no room, going up comes first.
    const up = order === 1 ? 0 : settings.promotedPerDivision;
    const down = order === closing.length ? 0 : settings.relegatedPerDivision;
    return rows.map(({ playerId, playerName }, place) => {
      const movement = place < up ? 'promoted' : place < rows.length - down ? 'stayed' : 'relegated';
      const target = Math.min(bottom, Math.max(top, order + steps[movement]));
      const member = people.get(playerId);
      return { playerId, playerName, movement, fromDivisionNumber: order, toDivisionNumber: target, member };
    });
  });
  const moves = withinPlaces(
    planned.sort((a, b) => a.toDivisionNumber - b.toDivisionNumber),
    next,
  );

  const movesOf = (wanted: SeasonMovement, from?: number): SeasonTransitionPlayerMovement[] =>
    moves
      .filter(
        ({ movement, fromDivisionNumber }) =>
          movement === wanted && fromDivisionNumber === (from ?? fromDivisionNumber),
      )
      .map(({ member: _, ...move }) => move);
  return {
    members: moves.flatMap(({ member, toDivisionNumber }) => {
      const division = next.find(({ order }) => order === toDivisionNumber);
      return division && member ? memberOfNextSeason(member, division.id) : [];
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
 * Where a division gets more people than it has places while another has room, the order of the tables goes on into the
 * next one. `moves` come in that order.
 */
function withinPlaces(moves: readonly Move[], next: readonly Division[]): readonly Move[] {
  const takesPlace = ({ member }: Move): boolean => member !== undefined && member.leagueStatus !== 'disabled';
  const divisions = next.map(({ order, maxPlayers }) => ({
    order,
    places: maxPlayers,
    count: moves.filter((move) => move.toDivisionNumber === order && takesPlace(move)).length,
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

  const targets = divisions.flatMap(({ order, count }) => Array.from({ length: count }, () => order));
  return moves.map((move) => {
    const target = takesPlace(move) ? targets.shift() : undefined;
    if (target === undefined || target === move.toDivisionNumber) return move;
    const way = Math.sign(target - move.fromDivisionNumber);
    const movement = way < 0 ? 'promoted' : way > 0 ? 'relegated' : 'stayed';
    return { ...move, movement, toDivisionNumber: target };
  });
}

/**
 * Substitutes stay substitutes, and whoever has left the divisions stays where they went: nobody falls out of the league
 * because a season ends. `waiting` are the people of the closing season's pool.
 */
export function buildNextSeasonPool(
  waiting: readonly DivisionMember[],
  closing: readonly Pick<ClosingDivision, 'members'>[],
  placed: readonly DivisionMember[],
  poolId: string,
): readonly DivisionMember[] {
  const left = closing.flatMap(({ members }) => members.filter(({ seasonRosterExit }) => seasonRosterExit));
  const taken = new Set(placed.map(personIdOf));
  return [...waiting, ...left]
    .filter((member) => {
      const isNew = !member.seasonPlaceholder && !taken.has(personIdOf(member));
      taken.add(personIdOf(member));
      return isNew;
    })
    .map((member) => ({ ...memberOfNextSeason(member, poolId), leagueStatus: member.leagueStatus }));
}

/** The same person: the club's card, the account and all names go along, the marks of the old season do not. */
const memberOfNextSeason = (old: DivisionMember, divisionId: string): DivisionMember => ({
  ...old,
  id: `division-member-${divisionId}-${personIdOf(old)}`,
  divisionId,
  leagueStatus: old.leagueStatus === 'disabled' ? 'disabled' : 'active',
  seasonRosterExit: undefined,
  seasonPlaceholder: undefined,
  placedBy: undefined,
  createdAt: undefined,
  updatedAt: undefined,
});

/** The settings that were prepared for the next season take effect; undefined when there are none. */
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
