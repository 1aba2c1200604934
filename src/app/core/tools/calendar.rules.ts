const dayInMs = 86_400_000;

/** Calendar dates know no time zone: they are counted as if every day began in UTC. */
const dayOf = (date: string): number => (/^\d{4}-\d{2}-\d{2}$/.test(date) ? Date.parse(date) : NaN);

const dateOf = (day: number): string => new Date(day).toISOString().slice(0, 10);

/** Today, as the device's own clock and calendar show it. */
export const localDate = (now = new Date()): string =>
  [now.getFullYear(), now.getMonth() + 1, now.getDate()].map((part) => String(part).padStart(2, '0')).join('-');

export const isCalendarDate = (date: string): boolean => !Number.isNaN(dayOf(date));

/** A text that is no date stays as it is. */
export const addDays = (date: string, days: number): string =>
  isCalendarDate(date) ? dateOf(dayOf(date) + days * dayInMs) : date;

/** From Sunday (0) on; undefined for a text that is no date. */
export const weekdayOf = (date: string): number | undefined =>
  isCalendarDate(date) ? new Date(dayOf(date)).getUTCDay() : undefined;

const minutesInDay = 1440;
const eveningInMinutes = 1140;

/** "19:30" in minutes of the day; a text that is no time of day counts as 19:00. */
export function timeToMinutes(time: string): number {
  const [hours = NaN, minutes = NaN] = time.split(':').map(Number);
  const total = hours * 60 + minutes;
  return Number.isNaN(total) ? eveningInMinutes : total;
}

/** Goes on after midnight: "23:30" and 90 minutes are "01:00". */
export function addMinutesToTime(time: string, minutes: number): string {
  const total = (((timeToMinutes(time) + minutes) % minutesInDay) + minutesInDay) % minutesInDay;
  return [Math.floor(total / 60), total % 60].map((part) => String(part).padStart(2, '0')).join(':');
}
