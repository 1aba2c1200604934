import { minutesOf } from '../../core/tools/calendar.rules';

interface Period {
  readonly weekday: number;
  readonly startTime: string;
  readonly endTime: string;
}

/** A busy time, in minutes of the day. */
interface TakenTime {
  readonly weekday: number;
  readonly start: number;
  readonly end: number;
}

/** The start times of as many classes as fit into the free time, each as early as possible, in minutes of the day. */
export function findFreeTimes(
  periods: readonly Period[],
  taken: readonly TakenTime[],
  duration: number,
): { readonly weekday: number; readonly start: number }[] {
  const occupied = [...taken];
  const free: { weekday: number; start: number }[] = [];
  for (const { weekday, startTime, endTime } of periods) {
    let start = minutesOf(startTime);
    while (start + duration <= minutesOf(endTime)) {
      const overlaps = occupied.filter(
        (time) => time.weekday === weekday && start < time.end && start + duration > time.start,
      );
      if (overlaps.length > 0) {
        start = Math.max(start + 1, Math.min(...overlaps.map(({ end }) => end)));
        continue;
      }
      occupied.push({ weekday, start, end: start + duration });
      free.push({ weekday, start });
      start += duration;
    }
  }
  return free;
}
