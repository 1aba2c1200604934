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

/** "sexta, 25/12 · 18:00": the one way in which pages write when something begins, by the clock of `timeZone`. */
export function momentLabel(moment: Date, language: AppLanguage, timeZone?: string): string {
  if (!timeZone) return `${weekdayText(moment, language)} · ${clockText(moment)}`;
  const day = dateFormat(language, { ...dayParts, timeZone }).format(moment);
  return `${day} · ${dateFormat(language, { hour: '2-digit', minute: '2-digit', timeZone }).format(moment)}`;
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

/** "Hoje · 18:00" for "sexta, 25/12 · 18:00". Only for what is on the screen: stored or sent, it would be wrong tomorrow. */
export function slotInNearDays(slot: string, language: AppLanguage, today: string): string {
  const [day = ''] = slot.split(' · ');
  const near = nearDays[language].find((_, index) => dayLabelOf(addDays(today, index - 1), language, today) === day);
  return near ? near + slot.slice(day.length) : slot;
}

/** "sexta, 25/12 · 18:00 - 19:30"; a list that is read on the day itself says "Hoje", and gives `today` for that. */
export function slotLabelOf(slot: Slot, language: AppLanguage, open: OpenSlotWords, today = ''): string {
  const { scheduledDate: date, scheduledStartTime: start, scheduledEndTime: end } = slot;
  const day = date && (nearDayOf(date, today, language) ?? dayLabelOf(date, language));
  return `${day || open.date} · ${start ? [start, end].filter(Boolean).join(' - ') : open.time}`;
}

/** "6-4 · 6-3"; empty without a score. */
export const setsLabelOf = (score: readonly MatchSetScore[] = []): string =>
  score.map(({ teamA, teamB }) => `${teamA}-${teamB}`).join(' · ');
