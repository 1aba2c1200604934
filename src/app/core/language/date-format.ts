import type { AppLanguage } from './app-language';

/** The format of a day, such as "sexta, 25/12" or "Fri 25 Dec". */
export const dayParts = { weekday: 'short', day: '2-digit', month: 'short' } as const;

const formats = new Map<string, Intl.DateTimeFormat>();

/**
 * Returns a date format, from a cache, because creating one is slow. On phones, the first format of a run takes even
 * longer, so the first pages use `shortDateText` and `clockText` instead.
 */
export function dateFormat(language: string, options: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  const key = `${language} ${JSON.stringify(options)}`;
  let format = formats.get(key);
  if (!format) {
    format = new Intl.DateTimeFormat(language, options);
    formats.set(key, format);
  }
  return format;
}

const weekdays: Record<AppLanguage, readonly string[]> = {
  'pt-PT': ['domingo, ', 'segunda, ', 'terça, ', 'quarta, ', 'quinta, ', 'sexta, ', 'sábado, '],
  'en-GB': ['Sun ', 'Mon ', 'Tue ', 'Wed ', 'Thu ', 'Fri ', 'Sat '],
  'es-ES': ['dom, ', 'lun, ', 'mar, ', 'mié, ', 'jue, ', 'vie, ', 'sáb, '],
};
/** Portuguese is missing here, because it writes the month as a number. */
const months: Partial<Record<AppLanguage, readonly string[]>> = {
  'en-GB': ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sept', 'Oct', 'Nov', 'Dec'],
  'es-ES': ['ene', 'feb', 'mar', 'abr', 'may', 'jun', 'jul', 'ago', 'sept', 'oct', 'nov', 'dic'],
};

const twoDigits = (number: number): string => String(number).padStart(2, '0');

/** The local time, such as "18:05". */
export const clockText = (time: Date): string => `${twoDigits(time.getHours())}:${twoDigits(time.getMinutes())}`;

/** The day and the month, such as "25/12". */
export const dayInNumbers = (time: Date): string => `${twoDigits(time.getDate())}/${twoDigits(time.getMonth() + 1)}`;

/** Formats like `dayParts`, but without `Intl`. */
export function shortDateText(time: Date, language: AppLanguage): string {
  const month = months[language]?.[time.getMonth()];
  return `${weekdays[language][time.getDay()]}${month ? `${twoDigits(time.getDate())} ${month}` : dayInNumbers(time)}`;
}
