import type { Match, MatchSetScore } from '../../core/data/matches/match.record';
import type { AppLanguage, InLanguages } from '../../core/language/app-language';
import { calledPairs } from '../../core/names/called-names.rules';
import { clockText, dateFormat, dayParts, shortDateText } from '../../core/language/date-format';
import { clock } from '../../core/tools/clock';
import { addDays, localDate } from '../../core/tools/calendar.rules';
import { winnerOf } from './match-score.rules';
import { dayOfStart } from './match-night.rules';
import { isAfterMidnight, parseScheduledMatchDate } from './match-time.rules';

type Slot = Pick<Match, 'scheduledDate' | 'scheduledStartTime' | 'scheduledEndTime'>;

/** Placeholders for a missing date or time. */
export interface OpenSlotWords {
  readonly date: string;
  readonly time: string;
}

/** "sexta, 25/12 · 18:00": how all pages show a start. */
export const momentLabel = (moment: Date, language: AppLanguage): string =>
  `${shortDateText(moment, language)} · ${clockText(moment)}`;

/** "sexta, 25/12"; with the year if the day is at least one year ahead. Returns an invalid date unchanged. */
export function dayLabelOf(date: string, language: AppLanguage, today = clock.today()): string {
  const day = parseScheduledMatchDate(date, undefined);
  if (!day) return date;
  const inOneYear = `${Number(today.slice(0, 4)) + 1}${today.slice(4)}`;
  return localDate(day) < inOneYear
    ? shortDateText(day, language)
    : dateFormat(language, { ...dayParts, year: 'numeric' }).format(day);
}

const nearDays: InLanguages<readonly [string, string, string]> = {
  'pt-PT': ['Ontem', 'Hoje', 'Amanhã'],
  'en-GB': ['Yesterday', 'Today', 'Tomorrow'],
  'es-ES': ['Ayer', 'Hoy', 'Mañana'],
};
const nearNights: typeof nearDays = {
  'pt-PT': ['Ontem à noite', 'Hoje à noite', 'Amanhã à noite'],
  'en-GB': ['Last night', 'Tonight', 'Tomorrow night'],
  'es-ES': ['Anoche', 'Esta noche', 'Mañana por la noche'],
};

/** "Hoje", or "Hoje à noite" for a start after midnight. `days` from today. */
export function nearDayOf(days: number, start: string | undefined, language: AppLanguage): string | undefined {
  if (!start || !isAfterMidnight(start)) return nearDays[language][days + 1];
  const nights = nearNights[language];
  if (!isAfterMidnight(clockText(clock.now()))) return nights[days + 1];
  // After midnight, yesterday's night is still "tonight". Other nights are shown with their date.
  return days === -1 ? nights[1] : undefined;
}
const aroundToday = [-1, 0, 1];

/** Turns "sexta, 25/12 · 18:00" into "Hoje · 18:00". Only for display: a stored text would be wrong the next day. */
export function slotInNearDays(slot: string, language: AppLanguage, today: string): string {
  const [day = ''] = slot.split(' · ');
  const labelOf = (days: number, start?: string) =>
    dayOfStart(dayLabelOf(addDays(today, days), language, today), start, language);
  // Only matches belong to the night before. A class at five starts in the morning.
  const start = aroundToday.some((days) => labelOf(days, '00:00') === day) ? '00:00' : undefined;
  const days = aroundToday.find((near) => labelOf(near, start) === day);
  const near = days === undefined ? undefined : nearDayOf(days, start, language);
  return near ? near + slot.slice(day.length) : slot;
}

/** "sexta, 25/12 · 18:00 - 19:30". With `today`, near days are shown by name: "Hoje". */
export function slotLabelOf(slot: Slot, language: AppLanguage, open: OpenSlotWords, today = ''): string {
  const { scheduledDate: date, scheduledStartTime: start, scheduledEndTime: end } = slot;
  const days = aroundToday.find((near) => addDays(today, near) === date);
  const near = days === undefined ? undefined : nearDayOf(days, start, language);
  const day = date && (near ?? dayOfStart(dayLabelOf(date, language), start, language));
  return `${day || open.date} · ${start ? [start, end].filter(Boolean).join(' - ') : open.time}`;
}

/** "6-4 · 6-3"; empty without a score. */
export const setsLabelOf = (score: readonly MatchSetScore[] = []): string =>
  score.map(({ teamA, teamB }) => `${teamA}-${teamB}`).join(' · ');

/** The short names of the winners among "Ana Reis / Rui Lobo vs Eva Couto / Gil Nunes"; empty without a winner. */
export function winnersOf(players: string, score: Match['score']): string {
  const [teamA, teamB] = calledPairs(players).split(' vs ');
  const winner = winnerOf(score);
  return teamA && teamB && winner ? { teamA, teamB }[winner] : '';
}
