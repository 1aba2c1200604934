import { getSeasonIdFromDivisionId } from '../../core/names/competition-id.rules';
import { personIdOf } from '../../core/names/person-id.rules';
import type { DivisionMember } from '../../core/data/competition/division-member.record';
import { isDisabledPlace } from '../../core/data/competition/taken-places.rules';
import { dictionaryOrder } from '../../core/language/text-order';
import type { MatchScoringImpact } from '../matches/match-impact.rules';

/** Whether a table has results or adjustments. Without them, its rows are only sorted by name. */
export const hasTableBegun = (rows: readonly StandingRow[]): boolean =>
  rows.some(({ gamesWon, gamesLost, totalPoints }) => gamesWon + gamesLost > 0 || totalPoints !== 0);

/** The leader of a table. Undefined without results, or if all players have left. */
export const leaderOf = (rows: readonly StandingRow[]): StandingRow | undefined =>
  hasTableBegun(rows) ? rows.find(({ rosterRole }) => rosterRole === 'player') : undefined;

export interface StandingRow {
  readonly id: string;
  readonly seasonId: string;
  readonly divisionId: string;
  /** The id of the player, from `personIdOf`. */
  readonly playerId: string;
  readonly playerName: string;
  readonly setPoints: number;
  readonly presencePoints: number;
  /** The sum of all adjustments, by an admin or by rules. */
  readonly penalties: number;
  readonly totalPoints: number;
  readonly gamesWon: number;
  readonly gamesLost: number;
  readonly gameDiff: number;
  readonly rank: number;
  readonly rosterRole: 'player' | 'season_sub' | 'withdrawn';
}

interface DivisionTable {
  readonly divisionId: string;
  readonly members: readonly DivisionMember[];
  /** The points from final matches only. */
  readonly impacts: readonly MatchScoringImpact[];
  readonly penaltyOf: (member: DivisionMember) => number;
}

/** Rounds a sum of points. Adjustments can be fractions, so equal sums could differ without this. */
const exact = (points: number): number => Math.round(points * 1e6) / 1e6;

const rosterRoleOf = (member: DivisionMember): StandingRow['rosterRole'] => {
  if (member.seasonPlaceholder) return 'season_sub';
  const hasLeft = member.seasonRosterExit || member.leagueStatus === 'inactive' || isDisabledPlace(member);
  return hasLeft ? 'withdrawn' : 'player';
};

const noPoints = { setPoints: 0, presencePoints: 0, penalties: 0, gamesWon: 0, gamesLost: 0 };

export function rankDivision({ divisionId, members, impacts, penaltyOf }: DivisionTable): StandingRow[] {
  const people = new Map(members.map((member) => [personIdOf(member), member]));
  const sums = new Map([...people].map(([id, member]) => [id, { ...noPoints, penalties: penaltyOf(member) }]));
  for (const impact of impacts) {
    const sum = sums.get(impact.playerId);
    if (!sum) continue;
    sum.setPoints += impact.setPoints;
    sum.presencePoints += impact.presencePoints;
    sum.penalties += impact.adjustmentPoints;
    sum.gamesWon += impact.gamesWon;
    sum.gamesLost += impact.gamesLost;
  }

  return [...people]
    .map(([id, member]) => ({ id, member, rosterRole: rosterRoleOf(member), sum: sums.get(id) ?? noPoints }))
    .filter(({ rosterRole, sum }) => rosterRole !== 'withdrawn' || Object.values(sum).some((value) => value !== 0))
    .map(({ id, member, rosterRole, sum }) => {
      const annulled = rosterRole === 'season_sub' || member.seasonRosterExit?.annulHistoricalPoints === true;
      const counted = annulled ? noPoints : sum;
      return {
        ...counted,
        id: `standing-${divisionId}-${id}`,
        seasonId: getSeasonIdFromDivisionId(divisionId),
        divisionId,
        playerId: id,
        playerName: member.displayName,
        penalties: exact(counted.penalties),
        totalPoints: exact(counted.setPoints + counted.presencePoints + counted.penalties),
        gameDiff: counted.gamesWon - counted.gamesLost,
        rosterRole,
      };
    })
    .sort(
      (a, b) =>
        // A "Sub" and players who have left keep their points, but take no rank from the others.
        Number(b.rosterRole === 'player') - Number(a.rosterRole === 'player') ||
        b.totalPoints - a.totalPoints ||
        b.gameDiff - a.gameDiff ||
        dictionaryOrder(a.playerName, b.playerName),
    )
    .map((row, index) => ({ ...row, rank: index + 1 }));
}
