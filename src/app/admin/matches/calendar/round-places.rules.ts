import type { LeagueScheduling } from '../../../core/data/leagues/league-structure.record';
import { foldText } from '../../../core/names/text-keys';
import { addMinutesToTime, timeToMinutes } from '../../../core/tools/calendar.rules';
import { groupedBy } from '../../../core/tools/lists';
import { isAtOnce, type Engagement } from '../../../domain/matches/engagements.rules';

/** How many of them want a court or somebody at an hour at which another match has them, too. */
export function countClashes(own: readonly Engagement[], others: readonly Engagement[]): number {
  const days = groupedBy([...own, ...others], ({ date }) => date);
  return own.filter((one) =>
    days
      .get(one.date)
      ?.some(
        (other) =>
          other !== one &&
          isAtOnce(one, other) &&
          (one.court === other.court || one.people.some((person) => other.people.includes(person))),
      ),
  ).length;
}

interface Place {
  readonly date: string;
  readonly court: string;
  readonly start: number;
  readonly isCourtFree: boolean;
  readonly busyPeople: ReadonlySet<string>;
}

/** Whoever plays after the first division doesn't begin later than this. */
const lastStart = timeToMinutes('22:30');

/**
 * Where and when the matches of a round are played, whose `people` come in the order of the divisions. The first one
 * fills the courts, then hour after hour of the round's day. The others go on where the one before them stopped, over all
 * days until the next round, and so does whoever finds a court or a player taken by another league. When these are full,
 * courts are shared from the first hour on.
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
  // What the first division plays later than others may takes no room from them.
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
  const places = days.flatMap((date) => Array.from({ length: roomOnDay }, (_, place) => placeAt(date, place)));
  const usual = people.map((_, match) =>
    match < ofFirstDivision && match >= roomOnDay
      ? placeAt(days[0] ?? '', match)
      : places[match < ofFirstDivision ? match : (match - late) % places.length]!,
  );

  const suits = (match: number, place: Place): boolean =>
    !people[match]?.some((person) => place.busyPeople.has(person));
  const matchIn = new Map<Place, number>();
  /** Who was asked in vain to make room has none for anybody who comes later. */
  const asked = new Set<Place>();

  function findPlace(match: number): boolean {
    const isPossible = (place: Place) => place.isCourtFree && suits(match, place);
    const ownPlaces = [usual[match]!, ...places];
    const found =
      ownPlaces.find((place) => !matchIn.has(place) && isPossible(place)) ??
      ownPlaces.filter(isPossible).find((place) => {
        if (asked.has(place)) return false;
        asked.add(place);
        return findPlace(matchIn.get(place)!);
      });
    if (found) matchIn.set(found, match);
    return found !== undefined;
  }
  const crowded = [...people.keys()].filter((match) => {
    const isPlaced = findPlace(match);
    if (isPlaced) asked.clear();
    return !isPlaced;
  });

  const placeOf = new Map([...matchIn].map(([place, match]) => [match, place]));
  for (const match of crowded) {
    const possible = [usual[match]!, ...places];
    // Rather two matches on a court than somebody in both.
    const place =
      possible.find((one) => suits(match, one)) ?? possible.find((one) => one.isCourtFree && !matchIn.has(one));
    placeOf.set(match, place ?? usual[match]!);
    if (place) matchIn.set(place, match);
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
