/*
 * Builds complete matches for tests from the few fields that a test cares about. The defaults go
 * through `mapMatch`, so they have the shape of matches that were really read; the given fields
 * then replace them, and missing player ids are derived from the names.
 */
import { mapMatch, type Match, type MatchSubstitution, type MatchTeam } from './match.record';

/** Returns "ana" for "Ana Reis". */
const idOf = (name: string | undefined): string | undefined => name?.trim().split(' ')[0]?.toLowerCase();

/**
 * Ids that are given win. Players who share a first name get the same id, so tests must name them
 * differently.
 */
const seated = (team: MatchTeam): MatchTeam => ({
  ...team,
  player1Id: team.player1Id ?? idOf(team.player1Name),
  player2Id: team.player2Id ?? idOf(team.player2Name),
});

/**
 * A substitute's user id comes before the first name.
 */
const known = (one: MatchSubstitution): MatchSubstitution => ({
  ...one,
  replacedPlayerId: one.replacedPlayerId ?? idOf(one.replacedPlayerName),
  substitutePlayerId: one.substitutePlayerId ?? one.substitutePlayerUserId ?? idOf(one.substitutePlayerName),
});

/** The id of each player is their first name in lower case. */
export function aMatch(fields: Partial<Match> = {}): Match {
  const match: Match = {
    ...mapMatch('liga-season-1-division-1-round-1-match-1', {
      seasonId: 'liga-season-1',
      divisionId: 'liga-season-1-division-1',
      roundId: 'liga-season-1-division-1-round-1',
      teamA: { player1Name: 'Ana', player2Name: 'Bruno' },
      teamB: { player1Name: 'Carla', player2Name: 'Duarte' },
    }),
    ...fields,
  };
  // The ids are added last, so that teams and substitutions passed in `fields` get them too.
  return {
    ...match,
    teamA: seated(match.teamA),
    teamB: seated(match.teamB),
    ...(match.substitutions && { substitutions: match.substitutions.map(known) }),
  };
}
