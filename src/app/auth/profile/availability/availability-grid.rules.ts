import type { PlayerAvailabilitySlot } from '../../../core/data/competition/player-availability.record';

/** A half-hour of a week, such as "1|08:00" for Monday at eight. */
export type AvailabilityCell = string;

type Slots = readonly PlayerAvailabilitySlot[];

const firstMinute = 480;
const lastMinute = 1440;
const cellMinutes = 30;

/** Monday first. */
export const availabilityGridDays: readonly number[] = [1, 2, 3, 4, 5, 6, 0];

/** The end of the day stays "24:00". */
const timeOf = (minutes: number): string =>
  [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0')).join(':');

/** What is no time counts as midnight. */
function minutesOf(time: string): number {
  const [hours = NaN, minutes = NaN] = time.split(':').map(Number);
  return hours * 60 + minutes || 0;
}

const cellsBetween = (start: number, end: number): number[] =>
  Array.from({ length: (end - start) / cellMinutes }, (_, index) => start + index * cellMinutes);

export const availabilityGridTimes: readonly string[] = cellsBetween(firstMinute, lastMinute).map(timeOf);

export const availabilityCell = (dayOfWeek: number, time: string): AvailabilityCell => `${dayOfWeek}|${time}`;

export function isGridRepresentableSlot({ active, dayOfWeek, startTime, endTime }: PlayerAvailabilitySlot): boolean {
  const [start, end] = [minutesOf(startTime), minutesOf(endTime)];
  return (
    active &&
    availabilityGridDays.includes(dayOfWeek) &&
    start >= firstMinute &&
    end <= lastMinute &&
    end > start &&
    start % cellMinutes === 0 &&
    end % cellMinutes === 0
  );
}

/** A slot without length would block every save, and no control could remove it. */
export const withoutEmptySlots = (slots: Slots): PlayerAvailabilitySlot[] =>
  slots.filter(({ active, startTime, endTime }) => !active || minutesOf(endTime) > minutesOf(startTime));

export const cellsOfSlots = (slots: Slots): AvailabilityCell[] =>
  slots
    .filter(isGridRepresentableSlot)
    .flatMap(({ dayOfWeek, startTime, endTime }) =>
      cellsBetween(minutesOf(startTime), minutesOf(endTime)).map((minutes) =>
        availabilityCell(dayOfWeek, timeOf(minutes)),
      ),
    );

/** Neighbouring cells become one slot. */
export function gridSelectionToSlots(cells: ReadonlySet<AvailabilityCell>): PlayerAvailabilitySlot[] {
  const isIn = (dayOfWeek: number, minutes: number) => cells.has(availabilityCell(dayOfWeek, timeOf(minutes)));
  return availabilityGridDays.flatMap((dayOfWeek) =>
    availabilityGridTimes
      .map(minutesOf)
      .filter((start) => isIn(dayOfWeek, start) && !isIn(dayOfWeek, start - cellMinutes))
      .map((start) => {
        let end = start + cellMinutes;
        while (isIn(dayOfWeek, end)) end += cellMinutes;
        const [startTime, endTime] = [timeOf(start), timeOf(end)];
        const id = `availability-${dayOfWeek}-${startTime}-${endTime}`.replaceAll(':', '');
        return { id, dayOfWeek, startTime, endTime, active: true };
      }),
  );
}

/** Painted slots never overlap each other, and of what the grid can't show the player can mend nothing. */
export const overlapsPreservedSlot = (painted: Slots, preserved: Slots): boolean =>
  painted.some((slot) =>
    preserved.some(
      (other) =>
        other.active &&
        other.dayOfWeek === slot.dayOfWeek &&
        minutesOf(other.startTime) < minutesOf(slot.endTime) &&
        minutesOf(slot.startTime) < minutesOf(other.endTime),
    ),
  );
