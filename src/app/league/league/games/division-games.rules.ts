import type { ShownPerson } from '../../../domain/matches/match-people.service';
import type { Match } from '../../../core/data/matches/match.record';
import type { TeamSide } from '../../../domain/matches/match-score.rules';
import { isPendingMatchReschedule } from '../../../domain/matches/match-list.rules';
import { matchDue, matchStart } from '../../../domain/matches/match-time.rules';
import type { NextStep } from '../../../domain/match-workflow/requests/next-step.rules';
import type { OpenMatchStatus } from '../league.texts';

/** "pending" matches wait for a result or for a decision about it. Only admins can list them separately. */
export type MatchScope = 'upcoming' | 'pending' | 'completed';

export interface LeagueMatchCard {
  readonly id: string;
  readonly divisionId: string;
  readonly roundId: string;
  readonly roundName: string;
  readonly roundNumber: number;
  readonly scheduleLabel: string;
  readonly courtName: string;
  readonly teamA: readonly ShownPerson[];
  readonly teamB: readonly ShownPerson[];
  readonly scoreLabel: string;
  readonly winner?: TeamSide;
  /** The outcome for the user, or a warning if the result is disputed. */
  readonly tone: 'won' | 'lost' | 'warning' | 'neutral';
  readonly isCurrentPlayer: boolean;
  readonly step?: NextStep;
}

export interface MatchRoundGroup {
  readonly roundId: string;
  readonly roundName: string;
  readonly roundNumber: number;
  readonly matches: readonly LeagueMatchCard[];
}

/** The start of a match as a timestamp, to sort by; 0 without a date. */
export const getMatchSortValue = (match: Match): number => matchStart(match)?.getTime() ?? 0;

const isMatchPast = (match: Match, now: number): boolean => (matchDue(match)?.getTime() ?? Infinity) < now;

export const isCompletedMatch = ({ status }: Match): boolean => status === 'final';

const isPendingResultMatch = (match: Match, now: number): boolean =>
  !isCompletedMatch(match) && (match.status !== 'scheduled' || isMatchPast(match, now));

export function isMatchInSelectedScope(match: Match, scope: MatchScope, now: number): boolean {
  if (scope === 'pending') return isPendingResultMatch(match, now);
  return isCompletedMatch(match) === (scope === 'completed');
}

export function getOpenMatchStatus(match: Match, now: number): OpenMatchStatus {
  if (isPendingMatchReschedule(match)) return 'postponed';
  if (match.status === 'submitted' || match.status === 'confirmed') return 'admin';
  if (match.status === 'conflict') return 'conflict';
  return isMatchPast(match, now) ? 'noResult' : 'scheduled';
}

/** Groups matches by round, in ascending order or with the latest round first. Keeps the order within a round. */
export function groupByRound(cards: readonly LeagueMatchCard[], latestFirst = false): MatchRoundGroup[] {
  const rounds = new Map<string, LeagueMatchCard[]>();
  for (const card of cards) {
    const round = rounds.get(card.roundId);
    if (round) round.push(card);
    else rounds.set(card.roundId, [card]);
  }
  return [...rounds]
    .map(([roundId, matches]) => ({
      roundId,
      roundName: matches[0]?.roundName ?? '',
      roundNumber: matches[0]?.roundNumber ?? 0,
      matches,
    }))
    .sort((a, b) => (a.roundNumber - b.roundNumber) * (latestFirst ? -1 : 1));
}
