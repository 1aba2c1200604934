import type { PlayerAvailabilitySlot } from '../../core/data/competition/player-availability.record';
import {
  cellMinutes,
  cellsBetween,
  firstMinute,
  lastMinute,
  minutesOf,
  runsOfCells,
  timeOf,
  weekCell,
  type WeekCell,
} from '../../shared/week-grid/week-cells.rules';

type Slots = readonly PlayerAvailabilitySlot[];

/** The weekdays in the order of the grid: from Monday (1) to Sunday (0). */
export const availabilityGridDays: readonly number[] = [1, 2, 3, 4, 5, 6, 0];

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

/** An empty slot would conflict with times around it. The grid can't show it, so the player could not remove it. */
export const withoutEmptySlots = (slots: Slots): PlayerAvailabilitySlot[] =>
  slots.filter(({ active, startTime, endTime }) => !active || minutesOf(endTime) > minutesOf(startTime));

export const cellsOfSlots = (slots: Slots): WeekCell[] =>
  slots
    .filter(isGridRepresentableSlot)
    .flatMap(({ dayOfWeek, startTime, endTime }) =>
      cellsBetween(minutesOf(startTime), minutesOf(endTime)).map((minutes) => weekCell(dayOfWeek, timeOf(minutes))),
    );

/** Merges adjacent cells into slots. */
export const gridSelectionToSlots = (cells: ReadonlySet<WeekCell>): PlayerAvailabilitySlot[] =>
  runsOfCells(cells, availabilityGridDays).map(({ day, ...run }) => ({ ...run, dayOfWeek: day, active: true }));

const overlap = (slot: PlayerAvailabilitySlot, other: PlayerAvailabilitySlot): boolean =>
  slot.active &&
  other.active &&
  other.dayOfWeek === slot.dayOfWeek &&
  minutesOf(other.startTime) < minutesOf(slot.endTime) &&
  minutesOf(slot.startTime) < minutesOf(other.endTime);

export const hasOverlaps = (slots: Slots): boolean =>
  slots.some((slot, index) => slots.slice(index + 1).some((other) => overlap(slot, other)));

/** Whether new times overlap slots outside the grid. Ignores overlaps between those, which players can't edit. */
export const overlapsPreservedSlot = (painted: Slots, preserved: Slots): boolean =>
  painted.some((slot) => preserved.some((other) => overlap(slot, other)));
