import type { Match, MatchSetScore } from '../../core/data/matches/match.record';
import type { AppLanguage } from '../../core/language/app-language';
import { clockText, dateFormat, dayParts, weekdayText } from '../../core/language/date-format';
import { addDays, localDate } from '../../core/tools/calendar.rules';
import { parseScheduledMatchDate } from './match-time.rules';

type Slot = Pick<Match, 'scheduledDate' | 'scheduledStartTime' | 'scheduledEndTime'>;

/** What stands where a match has no day or hour yet. */
export interface OpenSlotWords {
  readonly date: string;
  readonly time: string;
}

/**
 * "sexta, 25/12 · 18:00": the one way in which pages write when something begins, by the clock of `timeZone`. A list that
 * is read on the day itself says "Hoje", and gives `today` for that.
 */
export function momentLabel(moment: Date, language: AppLanguage, timeZone?: string, today = ''): string {
  const dayOf = (at: Date) =>
    timeZone ? dateFormat(language, { ...dayParts, timeZone }).format(at) : weekdayText(at, language);
  const nearDay =
    today &&
    nearDays[language].find((_, index) => dayOf(new Date(`${addDays(today, index - 1)}T12:00`)) === dayOf(moment));
  const time = timeZone
    ? dateFormat(language, { hour: '2-digit', minute: '2-digit', timeZone }).format(moment)
    : clockText(moment);
  return `${nearDay || dayOf(moment)} · ${time}`;
}

/** "sexta, 25/12", and with its year where another such day comes before it. A day that is none stays as it is. */
export function dayLabelOf(date: string, language: AppLanguage, today = localDate()): string {
  const day = parseScheduledMatchDate(date, undefined);
  if (!day) return date;
  const inOneYear = `${Number(today.slice(0, 4)) + 1}${today.slice(4)}`;
  return localDate(day) < inOneYear
    ? weekdayText(day, language)
    : dateFormat(language, { ...dayParts, year: 'numeric' }).format(day);
}

/** Yesterday, today and tomorrow. */
const nearDays: Readonly<Record<AppLanguage, readonly [string, string, string]>> = {
  'pt-PT': ['Ontem', 'Hoje', 'Amanhã'],
  'en-GB': ['Yesterday', 'Today', 'Tomorrow'],
  'es-ES': ['Ayer', 'Hoy', 'Mañana'],
};
const nearDayOf = (date: string, today: string, language: AppLanguage): string | undefined =>
  nearDays[language].find((_, index) => addDays(today, index - 1) === date);

/** "sexta, 25/12 · 18:00 - 19:30"; a list that is read on the day itself says "Hoje", and gives `today` for that. */
export function slotLabelOf(slot: Slot, language: AppLanguage, open: OpenSlotWords, today = ''): string {
  const { scheduledDate: date, scheduledStartTime: start, scheduledEndTime: end } = slot;
  const day = date && (nearDayOf(date, today, language) ?? dayLabelOf(date, language));
  return `${day || open.date} · ${start ? [start, end].filter(Boolean).join(' - ') : open.time}`;
}

/** "6-4 · 6-3"; empty without a score. */
export const setsLabelOf = (score: readonly MatchSetScore[] = []): string =>
  score.map(({ teamA, teamB }) => `${teamA}-${teamB}`).join(' · ');
