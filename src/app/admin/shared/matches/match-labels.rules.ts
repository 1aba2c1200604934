/*
 * Builds the short texts that admin lists show for a match: slot, missing fields and durations.
 * The slot labels share `timeLabel`, two of them also `dayLabel`, and differ in how they treat
 * missing parts: a dash, nothing, or a text in the user's language. The durations take the current
 * time as an argument, so the results depend on the arguments and not on the clock.
 */
import type { AppLanguage } from '../../../core/language/app-language';
import type { Match } from '../../../core/data/matches/match.record';
import { dayOfStart } from '../../../domain/matches/match-night.rules';
import { dayLabelOf } from '../../../domain/matches/match-words.rules';
import { matchLabelTexts } from './match-labels.texts';

type Slot = Pick<Match, 'scheduledDate' | 'scheduledStartTime' | 'scheduledEndTime' | 'courtName'>;
/**
 * Lets callers pass a match that lacks some of these fields.
 */
type SlotOf = Partial<Slot>;

const noValue = '—';
const separator = ' · ';

export { onCourtLabel as buildAdminMatchPlayersLabel } from '../../../core/names/match-player-name.rules';

/**
 * An end without a start gives an empty text, so "20:30" alone counts as no time.
 */
const timeLabel = ({ scheduledStartTime: start, scheduledEndTime: end }: SlotOf): string =>
  start ? `${start}${end ? ` - ${end}` : ''}` : '';

/**
 * Shows the date as stored, not in words. A missing date leaves a dash, while a missing time or
 * court disappears with its separator.
 */
export const buildAdminScheduleSlotLabel = (match: Slot, withCourt = true): string =>
  [match.scheduledDate || noValue, timeLabel(match), withCourt ? match.courtName : '']
    .filter((part) => part !== '')
    .join(separator);

/**
 * Without a date, the start time is ignored and the result is the dash.
 */
const dayLabel = ({ scheduledDate: date, scheduledStartTime: start }: SlotOf, language: AppLanguage): string =>
  date ? dayOfStart(dayLabelOf(date, language), start, language) : noValue;

/** Date, time and court of a match: "sexta, 25/12 · 18:00 - 19:30 · Campo 1". */
export const matchSlotLabel = (match: SlotOf, language: AppLanguage, withCourt = true): string =>
  [dayLabel(match, language), timeLabel(match), withCourt ? match.courtName : ''].filter(Boolean).join(separator);

/** Date, time and court of a match. Missing parts are replaced by a text such as "Date to be defined". */
export function buildUnscheduledMatchSlotLabel(match: Slot, language: AppLanguage): string {
  const texts = matchLabelTexts[language];
  // Has three parts in any case, so the position tells which one is missing. A court name of
  // spaces counts as missing.
  return [
    match.scheduledDate ? dayLabel(match, language) : texts.missingDate,
    timeLabel(match) || texts.missingTime,
    match.courtName.trim() || texts.missingCourt,
  ].join(separator);
}

/**
 * Uses the same conditions as `buildUnscheduledMatchSlotLabel`, so both agree on what is missing.
 * Change them together.
 */
export function buildUnscheduledMissingFieldsLabel(match: Slot, language: AppLanguage): string {
  const texts = matchLabelTexts[language];
  const missing = [
    !match.scheduledDate && texts.dateField,
    !match.scheduledStartTime && texts.timeField,
    !match.courtName.trim() && texts.courtField,
  ];
  // A field that is present leaves `false` in the list. If nothing is missing, the result is an
  // empty text.
  return missing.filter((field) => field !== false).join(separator);
}

/** How long ago, in the largest whole unit: "59 min", "23 h", "4 d". */
export function formatMatchValidationRelativeDuration(since: string, now: Date, language: AppLanguage): string {
  // A time in the future counts as 0. An invalid `since` gives NaN, which passes through `max` and
  // `floor` to the check below.
  const minutes = Math.floor(Math.max(0, now.getTime() - Date.parse(since)) / 60_000);
  // Must come before the comparisons: they are all false for NaN, and the result would be "NaN d".
  if (Number.isNaN(minutes)) return noValue;
  if (minutes < 1) return matchLabelTexts[language].underOneMinute;
  if (minutes < 60) return `${minutes} min`;
  const hours = Math.floor(minutes / 60);
  // Rounds down at each step: 47 hours are "1 d", and 1439 minutes are 23 hours.
  return hours < 24 ? `${hours} h` : `${Math.floor(hours / 24)} d`;
}

/**
 * Wraps the duration in the text of the language: 90 minutes give "Overdue for 1 h" in English.
 */
export const getOverdueScheduledAgeLabel = (dueAt: string, now: Date, language: AppLanguage): string =>
  matchLabelTexts[language].overdueFor(formatMatchValidationRelativeDuration(dueAt, now, language));

/** Normalizes a text for the search, but keeps accents: "divisao" doesn't match "Divisão". */
export const normalizeMatchValidationSearchTerm = (text: string): string =>
  text.trim().toLowerCase().replace(/\s+/g, ' ');
