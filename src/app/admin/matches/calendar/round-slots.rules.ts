import type { LeagueScheduling } from '../../../core/data/leagues/league-structure.record';
import { foldText } from '../../../core/names/text-keys';
import { addMinutesToTime, timeToMinutes } from '../../../core/tools/calendar.rules';
import { groupedBy } from '../../../core/tools/lists';
import { isAtOnce, type Engagement } from '../../../domain/matches/engagements.rules';

interface Slot {
  readonly date: string;
  readonly court: string;
  readonly start: number;
  readonly isCourtFree: boolean;
  readonly busyPeople: ReadonlySet<string>;
}

/** The latest start of matches, except for the first division. */
const lastStart = timeToMinutes('22:30');
/** Before matches start later than this, they use the round's other days, except for the first division. */
const lateStart = timeToMinutes('21:00');

/**
 * Finds a date, time and court for each match of a round. `people` has the players of each match, in the order of the
 * divisions.
 *
 * The first division plays on the round's day, and fills all courts before it uses a later time. The other divisions
 * get the next slots, also on later days before the next round. A match moves if another league has taken its court or
 * one of its players: to the earliest free hour on any of these days. When all slots are full, the other matches get no
 * court. So the dashboard lists them until an admin chooses one.
 */
export function slotsOfRound(
  people: readonly (readonly string[])[],
  ofFirstDivision: number,
  days: readonly string[],
  courts: readonly string[],
  { defaultStartTime, matchDurationMinutes }: LeagueScheduling,
  taken: readonly Engagement[],
) {
  const firstStart = timeToMinutes(defaultStartTime);
  const evening = Math.max(0, lastStart - firstStart);
  const roomOnDay = courts.length * (Math.floor(evening / matchDurationMinutes) + 1);
  // The first division may also play after `lastStart`. Such matches take no slots from the other divisions.
  const late = Math.max(0, ofFirstDivision - roomOnDay);

  const takenOn = groupedBy(taken, ({ date }) => date);
  const slotAt = (date: string, slotOnDay: number): Slot => {
    const start = firstStart + Math.floor(slotOnDay / courts.length) * matchDurationMinutes;
    const court = courts[slotOnDay % courts.length] ?? '';
    const atOnce = takenOn.get(date)?.filter((other) => isAtOnce({ start, end: start + matchDurationMinutes }, other));
    return {
      date,
      court,
      start,
      isCourtFree: !atOnce?.some((other) => other.court === foldText(court)),
      busyPeople: new Set(atOnce?.flatMap((other) => other.people)),
    };
  };
  const byDay = days.flatMap((date) => Array.from({ length: roomOnDay }, (_, slot) => slotAt(date, slot)));
  const ofOthers = byDay.splice(Math.min(ofFirstDivision, roomOnDay));
  const isLate = ({ start }: Slot): boolean => start > lateStart;
  const slots = [...byDay, ...ofOthers.filter((slot) => !isLate(slot)), ...ofOthers.filter(isLate)];
  const usual = people.map((_, match) =>
    match < ofFirstDivision && match >= roomOnDay
      ? slotAt(days[0] ?? '', match)
      : slots[match < ofFirstDivision ? match : (match - late) % slots.length]!,
  );

  const earliestFirst = [...slots].sort((a, b) => a.start - b.start);
  const suits = (match: number, slot: Slot): boolean => !people[match]?.some((person) => slot.busyPeople.has(person));
  const matchIn = new Map<Slot, number>();
  /** Slots that `findSlot` has already tried to free. Trying again is useless until another match is placed. */
  const visited = new Set<Slot>();

  function findSlot(match: number): boolean {
    const isPossible = (slot: Slot) => slot.isCourtFree && suits(match, slot);
    const ownSlots = [usual[match]!, ...earliestFirst];
    const found =
      ownSlots.find((slot) => !matchIn.has(slot) && isPossible(slot)) ??
      ownSlots.filter(isPossible).find((slot) => {
        if (visited.has(slot)) return false;
        visited.add(slot);
        return findSlot(matchIn.get(slot)!);
      });
    if (found) matchIn.set(found, match);
    return found !== undefined;
  }
  const crowded = [...people.keys()].filter((match) => {
    const isPlaced = findSlot(match);
    if (isPlaced) visited.clear();
    return !isPlaced;
  });

  const slotOf = new Map([...matchIn].map(([slot, match]) => [match, slot]));
  for (const match of crowded) {
    const slot = [usual[match]!, ...earliestFirst].find((one) => suits(match, one)) ?? usual[match]!;
    slotOf.set(match, { ...slot, court: '' });
  }
  return people.map((_, match) => {
    const { date, court, start } = slotOf.get(match)!;
    return {
      scheduledDate: date,
      courtName: court,
      scheduledStartTime: addMinutesToTime(defaultStartTime, start - firstStart),
      scheduledEndTime: addMinutesToTime(defaultStartTime, start - firstStart + matchDurationMinutes),
    };
  });
}
