import { addDays, isCalendarDate, localDate } from '../../../core/tools/calendar.rules';
import { numberIn } from '../../../core/tools/typed-number';
import type { MatchSetScore } from '../../../core/data/matches/match.record';
import type { ChatTexts } from '../texts/chat.texts';

export interface TypedSet {
  readonly teamA: string;
  readonly teamB: string;
}

export type InputProblem = keyof Pick<
  ChatTexts,
  'invalidSets' | 'incompleteSet' | 'invalidDate' | 'pastDate' | 'wrongHour'
>;

const isBlank = (typed: string): boolean => typed.trim() === '';

/** Reads the entered result. Only the last sets may be empty or 0–0, because they were not played. */
export function readSets(typed: readonly TypedSet[]): {
  readonly score: readonly MatchSetScore[];
  readonly problem?: InputProblem;
} {
  const last = typed.map(({ teamA, teamB }) => /^[\s0]*$/.test(teamA + teamB)).lastIndexOf(false);
  const played = typed.slice(0, last + 1);
  if (played.length === 0) return { score: [], problem: 'invalidSets' };
  if (played.some(({ teamA, teamB }) => isBlank(teamA) || isBlank(teamB)))
    return { score: [], problem: 'incompleteSet' };
  const score = played.map(({ teamA, teamB }) => ({ teamA: numberIn(teamA), teamB: numberIn(teamB) }));
  const isCount = (games: number) => Number.isInteger(games) && games >= 0;
  return score.every(({ teamA, teamB }) => isCount(teamA) && isCount(teamB))
    ? { score }
    : { score, problem: 'invalidSets' };
}

const firstHour = 8;
const lastHour = 23;

export function getMatchScheduleValidationError(date: string, time: string, now: Date): InputProblem | undefined {
  const start = new Date(`${date}T${time}`);
  if (!isCalendarDate(date) || !time || Number.isNaN(start.getTime())) return 'invalidDate';
  if (start <= now) return 'pastDate';
  const hour = Number(time.split(':')[0]);
  return hour < firstHour || hour > lastHour ? 'wrongHour' : undefined;
}

/** Tomorrow in the device's time zone. */
export const nextLocalDay = (now: Date): string => addDays(localDate(now), 1);
