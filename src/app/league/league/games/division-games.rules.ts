import type { AppLanguage } from '../../../core/language/app-language';
import type { Match, MatchSetScore } from '../../../core/data/matches/match.record';
import { dateFormat } from '../../../core/language/date-format';
import { matchStart } from '../../../domain/matches/match-time.rules';
import type { LeaguePageTexts, OpenMatchStatus } from '../league.texts';

/** "pending" is what waits for a result or for a decision about one: only admins see it apart. */
export type MatchScope = 'upcoming' | 'pending' | 'completed';

export interface LeagueMatchPlayer {
  readonly name: string;
  readonly avatarUrl: string;
  readonly isCurrentUser: boolean;
}

export interface LeagueMatchCard {
  readonly id: string;
  readonly divisionId: string;
  readonly roundId: string;
  readonly roundName: string;
  readonly roundNumber: number;
  readonly scheduleLabel: string;
  readonly courtName: string;
  readonly teamA: readonly LeagueMatchPlayer[];
  readonly teamB: readonly LeagueMatchPlayer[];
  readonly scoreLabel: string;
  readonly tone: 'success' | 'warning' | 'neutral';
  readonly isCurrentPlayer: boolean;
}

export interface MatchRoundGroup {
  readonly roundId: string;
  readonly roundName: string;
  readonly roundNumber: number;
  readonly matches: readonly LeagueMatchCard[];
}

/** When the match begins on this device's clock; 0 while that is open. */
export const getMatchSortValue = (match: Match): number => matchStart(match)?.getTime() ?? 0;

function isMatchPast(match: Match, now: number): boolean {
  const start = getMatchSortValue(match);
  return start > 0 && start < now;
}

export const isCompletedMatch = ({ status }: Match): boolean => status === 'final';

const isPendingResultMatch = (match: Match, now: number): boolean =>
  !isCompletedMatch(match) && (match.status !== 'scheduled' || isMatchPast(match, now));

export function isMatchInSelectedScope(match: Match, scope: MatchScope, now: number): boolean {
  if (scope === 'pending') return isPendingResultMatch(match, now);
  return isCompletedMatch(match) === (scope === 'completed');
}

export function getOpenMatchStatus(match: Match, now: number): OpenMatchStatus {
  const request = match.rescheduleMeta?.status;
  if (request === 'requested' || request === 'waiting_new_date') return 'postponed';
  if (match.status === 'submitted' || match.status === 'confirmed') return 'admin';
  if (match.status === 'conflict') return 'conflict';
  return isMatchPast(match, now) ? 'noResult' : 'scheduled';
}

export const formatMatchScore = (score: readonly MatchSetScore[] | undefined, noScore: string): string =>
  score?.map(({ teamA, teamB }) => `${teamA}-${teamB}`).join(' · ') || noScore;

const oneDay = 86_400_000;

/** "Ontem", "Hoje", "Amanhã", else "05 jan". What is no date stays as it is. */
export function formatDate(date: string, language: AppLanguage, texts: LeaguePageTexts, now: number): string {
  const day = new Date(`${date}T00:00:00`);
  if (Number.isNaN(day.getTime())) return date;
  // Days with a change of the clock are an hour longer or shorter.
  const distance = Math.round((day.getTime() - new Date(now).setHours(0, 0, 0, 0)) / oneDay);
  const near = [texts.yesterdayLabel, texts.todayLabel, texts.tomorrowLabel][distance + 1];
  const month = dateFormat(language, { month: 'short' }).format(day).replace('.', '');
  return near ?? `${String(day.getDate()).padStart(2, '0')} ${month}`;
}

export function buildScheduleLabel(
  { scheduledDate, scheduledStartTime }: Match,
  language: AppLanguage,
  texts: LeaguePageTexts,
  now: number,
): string {
  const date = scheduledDate ? formatDate(scheduledDate, language, texts, now) : texts.noDateLabel;
  return `${date} · ${scheduledStartTime || texts.noTimeLabel}`;
}

/** Rounds in their order; within one, the cards keep theirs. */
export function groupByRound(cards: readonly LeagueMatchCard[]): MatchRoundGroup[] {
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
    .sort((a, b) => a.roundNumber - b.roundNumber);
}
