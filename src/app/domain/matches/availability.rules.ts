import type { PlayerAvailabilitySlot } from '../../core/data/competition/player-availability.record';
import { addMinutesToTime, timeToMinutes } from '../../core/tools/calendar.rules';
import { minutesOfMatch } from './match-time.rules';

export interface TimeRange {
  readonly startTime: string;
  readonly endTime: string;
}

type Slots = readonly PlayerAvailabilitySlot[];

export const activeSlotsOn = (slots: Slots, weekday: number): PlayerAvailabilitySlot[] =>
  slots
    .filter((slot) => slot.active && slot.dayOfWeek === weekday)
    .sort((a, b) => (a.startTime < b.startTime ? -1 : Number(a.startTime > b.startTime)));

/** When a player is free on a day. Undefined for the whole day. */
export type FreeHours = Slots | undefined;

/** Only a player without hours on any weekday is free all day. */
export const freeHoursOn = (slots: Slots, weekday: number): FreeHours =>
  slots.some(({ active }) => active) ? activeSlotsOn(slots, weekday) : undefined;

/** Whether a player is available for the whole time range. */
export const isPlayerAvailableForRange = (hours: FreeHours, { startTime, endTime }: TimeRange): boolean =>
  hours === undefined ||
  hours.some(
    (slot) =>
      timeToMinutes(slot.startTime) <= timeToMinutes(startTime) &&
      timeToMinutes(slot.endTime) >= minutesOfMatch(endTime),
  );

/**
 * The first time, from `earliestStart` on, at which all players are available. Only tries the starts of their available
 * times.
 */
export function findSharedTime(
  hoursOfPlayers: readonly FreeHours[],
  earliestStart: string,
  minutes: number,
): TimeRange | undefined {
  const starts = new Set(hoursOfPlayers.flatMap((hours = []) => hours.map(({ startTime }) => startTime)));
  return [...starts]
    .filter((startTime) => timeToMinutes(startTime) >= timeToMinutes(earliestStart))
    .sort((a, b) => timeToMinutes(a) - timeToMinutes(b))
    .map((startTime) => ({ startTime, endTime: addMinutesToTime(startTime, minutes) }))
    .find((range) => hoursOfPlayers.every((hours) => isPlayerAvailableForRange(hours, range)));
}
