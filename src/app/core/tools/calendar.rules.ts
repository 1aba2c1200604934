const dayInMs = 86_400_000;

/** The date as a number: midnight in UTC, because calendar dates have no time zone. NaN for an invalid date. */
const dayOf = (date: string): number => (/^\d{4}-\d{2}-\d{2}$/.test(date) ? Date.parse(date) : NaN);

const dateOf = (day: number): string => new Date(day).toISOString().slice(0, 10);

/** The local date. */
export const localDate = (now: Date): string =>
  [now.getFullYear(), now.getMonth() + 1, now.getDate()].map((part) => String(part).padStart(2, '0')).join('-');

export const isCalendarDate = (date: string): boolean => !Number.isNaN(dayOf(date));

/** Adds days to a date. Returns an invalid date unchanged. */
export const addDays = (date: string, days: number): string =>
  isCalendarDate(date) ? dateOf(dayOf(date) + days * dayInMs) : date;

/** The day of the week, where 0 is Sunday. Undefined for an invalid date. */
export const weekdayOf = (date: string): number | undefined =>
  isCalendarDate(date) ? new Date(dayOf(date)).getUTCDay() : undefined;

/** Whether the text is a time of the day, such as "08:30". */
export const isTime = (text: string): boolean => /^([01]\d|2[0-3]):[0-5]\d$/.test(text);

const minutesInDay = 1440;
const eveningInMinutes = 1140;

/** Minutes since midnight: 1440 for "24:00". An invalid time counts as midnight. */
export function minutesOf(time: string, ifInvalid = 0): number {
  const [hours = NaN, minutes = NaN] = time.split(':').map(Number);
  const total = hours * 60 + minutes;
  return Number.isNaN(total) ? ifInvalid : total;
}

/** As `minutesOf`, but an invalid time counts as 19:00. */
export const timeToMinutes = (time: string): number => minutesOf(time, eveningInMinutes);

/** The time for a number of minutes since midnight, such as "08:30". The end of the day is "24:00". */
export const minutesToTime = (minutes: number): string =>
  [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0')).join(':');

/** Wraps at midnight: "23:30" plus 90 minutes is "01:00". */
export const addMinutesToTime = (time: string, minutes: number): string =>
  minutesToTime((((timeToMinutes(time) + minutes) % minutesInDay) + minutesInDay) % minutesInDay);
