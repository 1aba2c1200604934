import {
  isoWeekdays,
  type CoachAvailability,
  type IsoWeekday,
} from '../../../core/data/training/training-coach.record';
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
} from '../../../shared/week-grid/week-cells.rules';

/** The cells of the week grid in which a coach is available. The grid has half-hours from 08:00 to 24:00. */
export const cellsOfAvailability = (availability: readonly CoachAvailability[]): ReadonlySet<WeekCell> =>
  new Set(
    availability.flatMap(({ weekday, startTime, endTime }) => {
      const start = Math.ceil(Math.max(firstMinute, minutesOf(startTime)) / cellMinutes) * cellMinutes;
      const end = Math.min(lastMinute, minutesOf(endTime));
      return cellsBetween(start, end).map((minutes) => weekCell(weekday, timeOf(minutes)));
    }),
  );

export const availabilityOfCells = (cells: ReadonlySet<WeekCell>): CoachAvailability[] =>
  runsOfCells(cells, isoWeekdays).map(({ id, day, startTime, endTime }) => ({
    id,
    weekday: day as IsoWeekday,
    startTime,
    endTime,
  }));
