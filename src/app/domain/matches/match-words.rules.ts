import type { Match, MatchSetScore } from '../../core/data/matches/match.record';
import type { AppLanguage } from '../../core/language/app-language';
import { clockText, dateFormat, dayParts, weekdayText } from '../../core/language/date-format';
import { parseScheduledMatchDate } from './match-time.rules';

type Slot = Pick<Match, 'scheduledDate' | 'scheduledStartTime' | 'scheduledEndTime'>;

/** What stands where a match has no day or hour yet. */
export interface OpenSlotWords {
  readonly date: string;
  readonly time: string;
}

/** "sexta, 25/12 · 18:00": the one way in which pages write when something begins, by the clock of `timeZone`. */
export function momentLabel(moment: Date, language: AppLanguage, timeZone?: string): string {
  if (!timeZone) return `${weekdayText(moment, language)} · ${clockText(moment)}`;
  const day = dateFormat(language, { ...dayParts, timeZone }).format(moment);
  return `${day} · ${dateFormat(language, { hour: '2-digit', minute: '2-digit', timeZone }).format(moment)}`;
}

/** "sexta, 25/12". A day that is none stays as it is. */
export function dayLabelOf(date: string, language: AppLanguage): string {
  const day = parseScheduledMatchDate(date, undefined);
  return day ? weekdayText(day, language) : date;
}

/** "sexta, 25/12 · 18:00 - 19:30" */
export function slotLabelOf(slot: Slot, language: AppLanguage, open: OpenSlotWords): string {
  const { scheduledDate: date, scheduledStartTime: start, scheduledEndTime: end } = slot;
  return `${date ? dayLabelOf(date, language) : open.date} · ${start ? [start, end].filter(Boolean).join(' - ') : open.time}`;
}

/** "6-4 · 6-3"; empty without a score. */
export const setsLabelOf = (score: readonly MatchSetScore[] = []): string =>
  score.map(({ teamA, teamB }) => `${teamA}-${teamB}`).join(' · ');
