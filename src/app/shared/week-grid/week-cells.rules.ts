import { minutesOf, minutesToTime as timeOf } from '../../core/tools/calendar.rules';

export { minutesOf, timeOf };

/** A half-hour of a week, such as "1|08:00" for Monday at eight. */
export type WeekCell = string;

export const firstMinute = 480;
export const lastMinute = 1440;
export const cellMinutes = 30;

export const cellsBetween = (start: number, end: number): number[] =>
  Array.from(
    { length: Math.max(0, Math.floor((end - start) / cellMinutes)) },
    (_, index) => start + index * cellMinutes,
  );

export const weekGridTimes: readonly string[] = cellsBetween(firstMinute, lastMinute).map(timeOf);

export const weekCell = (day: number, time: string): WeekCell => `${day}|${time}`;

interface WeekRun {
  readonly id: string;
  readonly day: number;
  readonly startTime: string;
  readonly endTime: string;
}

/** Merges adjacent cells of a day into periods. */
export function runsOfCells(cells: ReadonlySet<WeekCell>, days: readonly number[]): WeekRun[] {
  const isIn = (day: number, minutes: number) => cells.has(weekCell(day, timeOf(minutes)));
  return days.flatMap((day) =>
    weekGridTimes
      .map(minutesOf)
      .filter((start) => isIn(day, start) && !isIn(day, start - cellMinutes))
      .map((start) => {
        let end = start + cellMinutes;
        while (isIn(day, end)) end += cellMinutes;
        const [startTime, endTime] = [timeOf(start), timeOf(end)];
        return { id: `availability-${day}-${startTime}-${endTime}`.replaceAll(':', ''), day, startTime, endTime };
      }),
  );
}
