/*
 * Turns the divisions of a league into one ranking. `playersOfDivisions` joins the members with
 * the order of their division, and `rankLeague` drops those who take no place, sorts the rest and
 * gives them points that fall evenly by rank.
 */
import type { DivisionMember } from '../../core/data/competition/division-member.record';
import type { Division } from '../../core/data/competition/division.record';
import { takesPlace } from '../../core/data/competition/taken-places.rules';
import { naturalOrder } from '../../core/language/text-order';

/**
 * The status fields are optional: a player given without them is ranked.
 */
export interface RankablePlayer
  extends Pick<DivisionMember, 'displayName'>, Partial<Pick<DivisionMember, 'accountStatus' | 'leagueStatus'>> {
  readonly divisionOrder: number;
}

interface RankedPlayer<Player> {
  readonly player: Player;
  readonly ranking: number;
  readonly points: number;
}

export const leagueRankingBasePoints = 10_000;

/** The difference in points between one rank and the next. */
export const getLeagueRankingStep = (playerCount: number): number =>
  playerCount > 0 ? leagueRankingBasePoints / playerCount : 0;

const roundLeagueRankingPoints = (points: number): number => Math.max(0, Math.round(points));

export const playersOfDivisions = (
  divisions: readonly Division[],
  membersOf: (divisionId: string) => readonly DivisionMember[],
) =>
  divisions.flatMap(({ id, order, name }) =>
    membersOf(id).map((member) => ({ ...member, divisionOrder: order, divisionName: name })),
  );

/** All active players of a league, by division and then by name. Disabled players have no rank. */
export function rankLeague<Player extends RankablePlayer>(players: readonly Player[]): RankedPlayer<Player>[] {
  const ranked = players
    .filter(takesPlace)
    .sort((a, b) => a.divisionOrder - b.divisionOrder || naturalOrder(a.displayName, b.displayName));
  // Counted after the filter, so players without a place do not make the steps smaller.
  const step = getLeagueRankingStep(ranked.length);
  // With 4 players the points are 10000, 7500, 5000 and 2500: the last still gets one step, not 0.
  // Rounding comes after the multiplication, so rounding errors do not add up.
  return ranked.map((player, place) => ({
    player,
    ranking: place + 1,
    points: roundLeagueRankingPoints(leagueRankingBasePoints - place * step),
  }));
}
