import type { AppLanguage } from '../../core/language/app-language';
import { dateFormat, dayParts } from '../../core/language/date-format';
import { clock } from '../../core/tools/clock';

/** "segunda, 21/12, 20:31", with the year if it isn't the current one. Returns "" for an invalid time. */
export function formatTimestamp(timestamp: string | undefined, language: AppLanguage, today = clock.today()): string {
  const time = new Date(timestamp ?? '');
  if (Number.isNaN(time.getTime())) return '';
  const day = time.getFullYear() === Number(today.slice(0, 4)) ? dayParts : ({ ...dayParts, year: 'numeric' } as const);
  return dateFormat(language, { ...day, hour: '2-digit', minute: '2-digit' }).format(time);
}

/** The name of a person and the time of their action: "Rita · segunda, 21/12, 20:31" */
export const byWhomAndWhen = (name: string, timestamp: string | undefined, language: AppLanguage): string =>
  [name, formatTimestamp(timestamp, language)].filter(Boolean).join(' · ');
