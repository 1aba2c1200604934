import type { AppLanguage } from '../../../core/language/app-language';
import type { Match } from '../../../core/data/matches/match.record';
import { dateFormat } from '../../../core/language/date-format';
import { getMatchPlayerDisplayNames } from '../../../core/names/match-player-name.rules';
import { matchLabelTexts } from './match-labels.texts';

type Slot = Pick<Match, 'scheduledDate' | 'scheduledStartTime' | 'scheduledEndTime' | 'courtName'>;

const noValue = '—';
const separator = ' · ';

/** Who stands on court: "Ana / (Sub) Rui vs Eva / Gil". */
export function buildAdminMatchPlayersLabel(match: Match): string {
  const [a1, a2, b1, b2] = getMatchPlayerDisplayNames(match);
  return `${a1} / ${a2} vs ${b1} / ${b2}`;
}

const timeLabel = ({ scheduledStartTime: start, scheduledEndTime: end }: Slot): string =>
  start ? `${start}${end ? ` - ${end}` : ''}` : '';

export const buildAdminScheduleSlotLabel = (match: Slot, withCourt = true): string =>
  [match.scheduledDate || noValue, timeLabel(match), withCourt ? match.courtName : '']
    .filter((part) => part !== '')
    .join(separator);

/** What is still open says so in its place. */
export function buildUnscheduledMatchSlotLabel(match: Slot, language: AppLanguage): string {
  const texts = matchLabelTexts[language];
  return [
    match.scheduledDate || texts.missingDate,
    timeLabel(match) || texts.missingTime,
    match.courtName.trim() || texts.missingCourt,
  ].join(separator);
}

export function buildUnscheduledMissingFieldsLabel(match: Slot, language: AppLanguage): string {
  const texts = matchLabelTexts[language];
  const missing = [
    !match.scheduledDate && texts.dateField,
    !match.scheduledStartTime && texts.timeField,
    !match.courtName.trim() && texts.courtField,
  ];
  return missing.filter((field) => field !== false).join(separator);
}

/** How long ago, in the largest whole unit: "59 min", "23 h", "4 d". */
export function formatMatchValidationRelativeDuration(since: string, now: Date, language: AppLanguage): string {
  const minutes = Math.floor(Math.max(0, now.getTime() - Date.parse(since)) / 60_000);
  if (Number.isNaN(minutes)) return noValue;
  if (minutes < 1) return matchLabelTexts[language].underOneMinute;
  if (minutes < 60) return `${minutes} min`;
  const hours = Math.floor(minutes / 60);
  return hours < 24 ? `${hours} h` : `${Math.floor(hours / 24)} d`;
}

export const getOverdueScheduledAgeLabel = (dueAt: string, now: Date, language: AppLanguage): string =>
  matchLabelTexts[language].overdueFor(formatMatchValidationRelativeDuration(dueAt, now, language));

/** Accents count: "divisao" doesn't find "Divisão". */
export const normalizeMatchValidationSearchTerm = (text: string): string =>
  text.trim().toLowerCase().replace(/\s+/g, ' ');

/** Day and time as people of that language write them; "" for what is no time. */
export function formatTimestamp(timestamp: string | undefined, language: AppLanguage): string {
  const time = Date.parse(timestamp ?? '');
  return Number.isNaN(time) ? '' : dateFormat(language, { dateStyle: 'short', timeStyle: 'short' }).format(time);
}

/** "Rita · 21/12/2026, 20:31" */
export const byWhomAndWhen = (name: string, timestamp: string | undefined, language: AppLanguage): string =>
  [name, formatTimestamp(timestamp, language)].filter(Boolean).join(separator);
