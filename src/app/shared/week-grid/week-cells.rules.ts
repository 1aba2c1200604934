/** A half-hour of a week, such as "1|08:00" for Monday at eight. */
export type WeekCell = string;

export const firstMinute = 480;
export const lastMinute = 1440;
export const cellMinutes = 30;

/** The time for a number of minutes since midnight, such as "08:30". The end of the day is "24:00". */
export const timeOf = (minutes: number): string =>
  [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0')).join(':');

/** The minutes since midnight. An invalid time counts as midnight. */
export function minutesOf(time: string): number {
  const [hours = NaN, minutes = NaN] = time.split(':').map(Number);
  return hours * 60 + minutes || 0;
}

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
