import type { DivisionMember } from '../../core/data/competition/division-member.record';
import type { Division } from '../../core/data/competition/division.record';
import type {
  SeasonMovement,
  SeasonTransitionDivisionSummary,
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

/** Who plays where next season. Divisions are given from the top one down. */
export function buildNextSeasonMembers(
  closing: readonly ClosingDivision[],
  next: readonly Division[],
  settings: MovementSettings,
): SeasonTransitionPlan {
  const orders = next.map(({ order }) => order);
  const top = Math.min(...orders, orders.length > 0 ? Infinity : 1);
  const bottom = Math.max(...orders, 1);
  const placed: { order: number; member: DivisionMember }[] = [];

  const divisions = closing.map(({ order, standings, members }): SeasonTransitionDivisionSummary => {
    const people = new Map(members.map((member) => [personIdOf(member), member]));
    const rows = standings.filter(({ rosterRole }) => rosterRole === 'player');
    const up = order === 1 ? 0 : Math.min(settings.promotedPerDivision, rows.length);
    const down = order === closing.length ? 0 : Math.min(settings.relegatedPerDivision, rows.length - up);
    const stay = rows.length - down;

    const move = (movement: SeasonMovement, movers: readonly StandingRow[]): SeasonTransitionPlayerMovement[] => {
      const target = Math.min(bottom, Math.max(top, order + steps[movement]));
      const division = next.find((candidate) => candidate.order === target);
      return movers.map(({ playerId, playerName }) => {
        const old = people.get(playerId);
        if (division && old) placed.push({ order: target, member: memberOfNextSeason(old, division.id) });
        return { playerId, playerName, movement, fromDivisionNumber: order, toDivisionNumber: target };
      });
    };
    return {
      divisionNumber: order,
      promoted: move('promoted', rows.slice(0, up)),
      stayed: move('stayed', rows.slice(up, stay)),
      relegated: move('relegated', rows.slice(stay)),
    };
  });

  const total = (movement: SeasonMovement) => divisions.reduce((sum, division) => sum + division[movement].length, 0);
  return {
    members: placed.sort((a, b) => a.order - b.order).map(({ member }) => member),
    divisions,
    totals: { promoted: total('promoted'), stayed: total('stayed'), relegated: total('relegated') },
  };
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
