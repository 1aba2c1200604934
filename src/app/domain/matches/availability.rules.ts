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

/** Whether a player is available for the whole time range. A player without `slots` on that day is always available. */
export const isPlayerAvailableForRange = (slots: Slots, { startTime, endTime }: TimeRange): boolean =>
  slots.length === 0 ||
  slots.some(
    (slot) =>
      timeToMinutes(slot.startTime) <= timeToMinutes(startTime) &&
      timeToMinutes(slot.endTime) >= minutesOfMatch(endTime),
  );

/**
 * The first time, from `earliestStart` on, at which all players are available. Only tries the starts of their available
 * times.
 */
export function findSharedTime(
  slotsOfPlayers: readonly Slots[],
  earliestStart: string,
  minutes: number,
): TimeRange | undefined {
  const starts = new Set(slotsOfPlayers.flat().map(({ startTime }) => startTime));
  return [...starts]
    .filter((startTime) => timeToMinutes(startTime) >= timeToMinutes(earliestStart))
    .sort((a, b) => timeToMinutes(a) - timeToMinutes(b))
    .map((startTime) => ({ startTime, endTime: addMinutesToTime(startTime, minutes) }))
    .find((range) => slotsOfPlayers.every((slots) => isPlayerAvailableForRange(slots, range)));
}
