import { isCalendarDate, localDate } from '../../core/tools/calendar.rules';

/** The values of the date and time fields, in local time. */
export interface LocalTime {
  readonly date: string;
  readonly time: string;
}

const localDateValue = (day: Date): string => localDate(day);

export function nextFullHour(now: Date): LocalTime {
  const next = new Date(now);
  next.setHours(now.getHours() + 1, 0, 0, 0);
  return { date: localDateValue(next), time: `${String(next.getHours()).padStart(2, '0')}:00` };
}

/** The ISO time of the fields; undefined if it isn't in the future. */
export function futureInstant({ date, time }: LocalTime, now: number): string | undefined {
  const start = new Date(`${date}T${time}:00`);
  return isCalendarDate(date) && start.getTime() > now ? start.toISOString() : undefined;
}

/** Names the kept content of the form, see `keptInput`. */
export const enteredMatchName = (leagueId: string): string => `friendly-match ${leagueId}`;

export const mostChannels = 5;

/** Keeps the chosen channels that are still available, or else chooses the first one. */
export function keepOfferedChannels(
  offered: readonly { readonly id: string }[],
  chosen: readonly string[],
): readonly string[] {
  const kept = chosen.filter((chosenId) => offered.some(({ id }) => id === chosenId));
  return kept.length > 0 ? kept : offered.slice(0, 1).map(({ id }) => id);
}

export const eventImageTypes = ['image/jpeg', 'image/png', 'image/webp'];
const largestEventImage = 5 * 1024 * 1024;

export const isEventImage = ({ type, size }: Pick<File, 'type' | 'size'>): boolean =>
  eventImageTypes.includes(type.toLowerCase()) && size <= largestEventImage;
