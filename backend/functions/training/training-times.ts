import type { RefusalReason } from '../../../src/app/core/connection/refusals.texts';
import { isTime, minutesOf, minutesToTime } from '../../../src/app/core/tools/calendar.rules';
import { findFreeTimes } from '../../../src/app/domain/training/free-times.rules';
import { maps, text, type FieldValue, type Fields } from '../../documents/values';
import { invalid, isDate, isPayload, requireInteger, requireList, textOf, type Payload } from '../payload';

export interface WeeklySlot extends Fields {
  readonly id: string;
  /** 1 is Monday, 7 is Sunday. */
  readonly weekday: number;
  readonly startTime: string;
}

export interface Period extends WeeklySlot {
  readonly endTime: string;
}

const weekdays = [
  'Segunda-feira',
  'Terça-feira',
  'Quarta-feira',
  'Quinta-feira',
  'Sexta-feira',
  'Sábado',
  'Domingo',
] as const;

export const nameOfSlot = ({ weekday, startTime }: WeeklySlot): string => `${weekdays[weekday - 1]} · ${startTime}`;

const day = 24 * 3_600_000;
/** The date at the club, which the app sends because the server runs in UTC. Older apps send none. */
export const todayInClub = (now: Date, sent: string): string =>
  isDate(sent) && Math.abs(Date.parse(sent) + day / 2 - now.getTime()) < 1.5 * day
    ? sent
    : now.toLocaleDateString('sv-SE', { timeZone: 'Europe/Lisbon' });

function readSlot(item: unknown, reason: RefusalReason): WeeklySlot {
  const slot = isPayload(item) ? item : {};
  const startTime = textOf(slot, 'startTime');
  const weekday = requireInteger(slot['weekday'], 1, 7, reason);
  if (!isTime(startTime)) throw invalid(reason);
  return { id: textOf(slot, 'id') || `${weekday}-${startTime.replace(':', '')}`, weekday, startTime };
}

export function readWeeklySlots(data: Payload): WeeklySlot[] {
  const slots = requireList(data, 'weeklySlots').map((item) => readSlot(item, 'slotTime'));
  if (slots.length === 0) throw invalid('slotMissing');
  if (new Set(slots.map(nameOfSlot)).size < slots.length) {
    throw invalid('slotTwice');
  }
  return slots;
}

export function readAvailability(data: Payload): Period[] {
  const periods = requireList(data, 'availability').map((item) => {
    const slot = readSlot(item, 'availability');
    const endTime = textOf(item as Payload, 'endTime');
    if (!isTime(endTime) && endTime !== '24:00') throw invalid('availability');
    if (minutesOf(endTime) <= minutesOf(slot.startTime)) throw invalid('availability');
    return { ...slot, endTime };
  });
  if (periods.length === 0) throw invalid('availabilityMissing');
  return periods;
}

export const storedSlots = <T extends WeeklySlot>(value: FieldValue | undefined): readonly T[] =>
  maps(value) as unknown as T[];

/** Whether the coach is available for the whole slot. The slot may extend over adjacent periods. */
export function fitsIn(periods: readonly Period[], { weekday, startTime }: WeeklySlot, duration: number): boolean {
  let time = minutesOf(startTime);
  const end = time + duration;
  const ofDay = periods.filter((period) => period.weekday === weekday);
  for (const period of ofDay.sort((a, b) => minutesOf(a.startTime) - minutesOf(b.startTime))) {
    if (minutesOf(period.startTime) <= time) time = Math.max(time, minutesOf(period.endTime));
  }
  return time >= end;
}

/** Returns the coach's free slots for new classes. The dashboard shows their number, using the same `findFreeTimes`. */
export function freeSlots(periods: readonly Period[], classes: readonly Fields[], duration: number): WeeklySlot[] {
  const taken = classes.flatMap((group) =>
    storedSlots(group['weeklySlots']).map(({ weekday, startTime }) => {
      const start = minutesOf(text(startTime));
      return { weekday, start, end: start + Number(group['durationMinutes'] ?? 60) };
    }),
  );
  return findFreeTimes(periods, taken, duration).map(({ weekday, start }) => {
    const startTime = minutesToTime(start);
    return { id: `${weekday}-${startTime.replace(':', '')}`, weekday, startTime };
  });
}
