import type { AppLanguage } from './app-language';

/** How every page names a day: "sexta, 25/12", "Fri 25 Dec". */
export const dayParts = { weekday: 'short', day: '2-digit', month: 'short' } as const;

const formats = new Map<string, Intl.DateTimeFormat>();

/**
 * Making a format takes longer than a hundred uses of it, and a page shows hundreds of dates: each is made once. The
 * first one of all keeps a phone busy for longer still: what the first pages write is put together below.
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

/** People take part where they are: the clock of their device shows the hours of their club. */
export const deviceTimeZone = (): string => new Intl.DateTimeFormat().resolvedOptions().timeZone;

const weekdays: Record<AppLanguage, readonly string[]> = {
  'pt-PT': ['domingo, ', 'segunda, ', 'terça, ', 'quarta, ', 'quinta, ', 'sexta, ', 'sábado, '],
  'en-GB': ['Sun ', 'Mon ', 'Tue ', 'Wed ', 'Thu ', 'Fri ', 'Sat '],
  'es-ES': ['dom, ', 'lun, ', 'mar, ', 'mié, ', 'jue, ', 'vie, ', 'sáb, '],
};
/** Portuguese writes the month as a number. */
const months: Partial<Record<AppLanguage, readonly string[]>> = {
  'en-GB': ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sept', 'Oct', 'Nov', 'Dec'],
  'es-ES': ['ene', 'feb', 'mar', 'abr', 'may', 'jun', 'jul', 'ago', 'sept', 'oct', 'nov', 'dic'],
};

const twoDigits = (number: number): string => String(number).padStart(2, '0');

/** "18:05", by this device's clock. */
export const clockText = (time: Date): string => `${twoDigits(time.getHours())}:${twoDigits(time.getMinutes())}`;

/** "25/12" */
export const dayInNumbers = (time: Date): string => `${twoDigits(time.getDate())}/${twoDigits(time.getMonth() + 1)}`;

/** What `dayParts` would give: "sexta, 25/12", "Fri 25 Dec". */
export function weekdayText(time: Date, language: AppLanguage): string {
  const month = months[language]?.[time.getMonth()];
  return `${weekdays[language][time.getDay()]}${month ? `${twoDigits(time.getDate())} ${month}` : dayInNumbers(time)}`;
}
