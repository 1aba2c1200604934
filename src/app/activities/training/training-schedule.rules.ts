import { isoWeekdays, type IsoWeekday } from '../../core/data/training/training-coach.record';
import type { TrainingGroup } from '../../core/data/training/training-group.record';
import { dictionaryOrder } from '../../core/language/text-order';

export interface TrainingScheduleEntry {
  readonly id: string;
  readonly group: TrainingGroup;
  readonly startTime: string;
}

export interface TrainingScheduleDay {
  readonly weekday: IsoWeekday;
  readonly label: string;
  readonly entries: readonly TrainingScheduleEntry[];
}

/** Groups classes by weekday, Monday first. Days without a class are left out. */
export function scheduleDays(
  groups: readonly TrainingGroup[],
  weekdays: Readonly<Record<IsoWeekday, string>>,
): TrainingScheduleDay[] {
  const entries = groups.flatMap((group) =>
    group.weeklySlots.map(({ id, weekday, startTime }) => ({ id: `${group.id}:${id}`, group, startTime, weekday })),
  );
  return isoWeekdays
    .map((weekday) => ({
      weekday,
      label: weekdays[weekday],
      entries: entries
        .filter((entry) => entry.weekday === weekday)
        .sort((a, b) =>
          a.startTime === b.startTime
            ? dictionaryOrder(a.group.name, b.group.name)
            : a.startTime < b.startTime
              ? -1
              : 1,
        ),
    }))
    .filter((day) => day.entries.length > 0);
}

export const getAvailableSpots = ({ capacity, acceptedCount }: TrainingGroup): number =>
  Math.max(0, capacity - acceptedCount);
