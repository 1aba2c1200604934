import { writtenStartOf, type FriendlyMatch } from '../../core/data/matches/friendly-match.record';
import type { AppLanguage } from '../../core/language/app-language';
import type { FriendlyMatchTexts } from './friendly-match.texts';

const dayInMs = 86_400_000;

/** Returns the date and time of a match, after "Hoje", "Amanhã" or the weekday. */
export function getFriendlyMatchDateLabel(
  match: Pick<FriendlyMatch, 'startsAt' | 'localStart'>,
  now: Date,
  language: AppLanguage,
  texts: Pick<FriendlyMatchTexts, 'today' | 'tomorrow'>,
): string {
  const start = new Date(writtenStartOf(match));
  const midnight = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate()).getTime();
  // Round the number of days, because a day can have 23 or 25 hours.
  const days = Math.round((midnight(start) - midnight(now)) / dayInMs);
  const prefix = [texts.today, texts.tomorrow][days];
  const label = start.toLocaleString(language, {
    weekday: prefix ? undefined : 'short',
    day: '2-digit',
    month: '2-digit',
    hour: '2-digit',
    minute: '2-digit',
  });
  return prefix ? `${prefix}, ${label}` : label;
}

/** A match that has started is shown as closed, even if it has free spots. */
export const closedAfterStart = (match: FriendlyMatch, now: Date): FriendlyMatch =>
  match.status === 'open' && Date.parse(match.startsAt) <= now.getTime() ? { ...match, status: 'closed' } : match;

export const getFriendlyMatchTypeLabel = ({ type }: Pick<FriendlyMatch, 'type'>, texts: FriendlyMatchTexts): string =>
  type === 'event' ? texts.typeEvent : texts.typeFriendly;

export function getFriendlyMatchStatusLabel(
  { status }: Pick<FriendlyMatch, 'status'>,
  texts: FriendlyMatchTexts,
): string {
  return { open: texts.openStatus, closed: texts.closedStatus, cancelled: texts.cancelledStatus }[status];
}
