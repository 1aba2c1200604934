import type { LeagueScheduling } from '../../../core/data/leagues/league-structure.record';
import { foldText } from '../../../core/names/text-keys';
import { addMinutesToTime, timeToMinutes } from '../../../core/tools/calendar.rules';
import { groupedBy } from '../../../core/tools/lists';
import { isAtOnce, type Engagement } from '../../../domain/matches/engagements.rules';

interface Place {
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
 * get the next places, also on later days before the next round. A match moves if another league has taken its court or
 * one of its players: to the earliest free hour on any of these days. When all places are full, the other matches get no
 * court. So the dashboard lists them until an admin chooses one.
 */
export function placesOfRound(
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
  // The first division may also play after `lastStart`. Such matches take no places from the other divisions.
  const late = Math.max(0, ofFirstDivision - roomOnDay);

  const takenOn = groupedBy(taken, ({ date }) => date);
  const placeAt = (date: string, placeOnDay: number): Place => {
    const start = firstStart + Math.floor(placeOnDay / courts.length) * matchDurationMinutes;
    const court = courts[placeOnDay % courts.length] ?? '';
    const atOnce = takenOn.get(date)?.filter((other) => isAtOnce({ start, end: start + matchDurationMinutes }, other));
    return {
      date,
      court,
      start,
      isCourtFree: !atOnce?.some((other) => other.court === foldText(court)),
      busyPeople: new Set(atOnce?.flatMap((other) => other.people)),
    };
  };
  const byDay = days.flatMap((date) => Array.from({ length: roomOnDay }, (_, place) => placeAt(date, place)));
  const ofOthers = byDay.splice(Math.min(ofFirstDivision, roomOnDay));
  const isLate = ({ start }: Place): boolean => start > lateStart;
  const places = [...byDay, ...ofOthers.filter((place) => !isLate(place)), ...ofOthers.filter(isLate)];
  const usual = people.map((_, match) =>
    match < ofFirstDivision && match >= roomOnDay
      ? placeAt(days[0] ?? '', match)
      : places[match < ofFirstDivision ? match : (match - late) % places.length]!,
  );

  const earliestFirst = [...places].sort((a, b) => a.start - b.start);
  const suits = (match: number, place: Place): boolean =>
    !people[match]?.some((person) => place.busyPeople.has(person));
  const matchIn = new Map<Place, number>();
  /** Places that `findPlace` has already tried to free. Trying again is useless until another match is placed. */
  const visited = new Set<Place>();

  function findPlace(match: number): boolean {
    const isPossible = (place: Place) => place.isCourtFree && suits(match, place);
    const ownPlaces = [usual[match]!, ...earliestFirst];
    const found =
      ownPlaces.find((place) => !matchIn.has(place) && isPossible(place)) ??
      ownPlaces.filter(isPossible).find((place) => {
        if (visited.has(place)) return false;
        visited.add(place);
        return findPlace(matchIn.get(place)!);
      });
    if (found) matchIn.set(found, match);
    return found !== undefined;
  }
  const crowded = [...people.keys()].filter((match) => {
    const isPlaced = findPlace(match);
    if (isPlaced) visited.clear();
    return !isPlaced;
  });

  const placeOf = new Map([...matchIn].map(([place, match]) => [match, place]));
  for (const match of crowded) {
    const place = [usual[match]!, ...earliestFirst].find((one) => suits(match, one)) ?? usual[match]!;
    placeOf.set(match, { ...place, court: '' });
  }
  return people.map((_, match) => {
    const { date, court, start } = placeOf.get(match)!;
    return {
      scheduledDate: date,
      courtName: court,
      scheduledStartTime: addMinutesToTime(defaultStartTime, start - firstStart),
      scheduledEndTime: addMinutesToTime(defaultStartTime, start - firstStart + matchDurationMinutes),
    };
  });
}
