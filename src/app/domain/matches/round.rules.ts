import {
  buildRoundId,
  getLeagueIdFromDivisionId,
  getSeasonIdFromDivisionId,
} from '../../core/names/competition-id.rules';
import type { Division } from '../../core/data/competition/division.record';
import type { Round } from '../../core/data/competition/round.record';
import type { Season } from '../../core/data/competition/season.record';
import type { LeagueScheduling } from '../../core/data/leagues/league-structure.record';
import { clock } from '../../core/tools/clock';
import { addDays, weekdayOf } from '../../core/tools/calendar.rules';
import { numberedName } from '../../core/names/competition-names';

/** When the rounds of a division are played. */
export interface RoundCalendar {
  readonly startDate: string;
  readonly preferredDaysOfWeek: readonly number[];
  readonly gapBetweenRoundsDays: number;
}

/** When a division plays its rounds. Its own preferred days have priority over those of the league. */
export function roundCalendarOf(
  season: Season | undefined,
  division: Division | undefined,
  scheduling: LeagueScheduling | undefined,
): RoundCalendar {
  const preferences = [division?.preferredDaysOfWeek, scheduling?.preferredDaysOfWeek, [2, 4]];
  return {
    startDate: season?.startDate || clock.today(),
    preferredDaysOfWeek: preferences.find((days) => days !== undefined && days.length > 0) ?? [],
    gapBetweenRoundsDays: scheduling?.gapBetweenRoundsDays ?? 7,
  };
}

const week = [0, 1, 2, 3, 4, 5, 6];

/** The first preferred weekday from a date on. The date itself without preferred weekdays. */
function nextPreferredDay(date: string, preferredDaysOfWeek: readonly number[]): string {
  const days = week.map((count) => addDays(date, count));
  return days.find((day) => preferredDaysOfWeek.includes(weekdayOf(day) ?? NaN)) ?? date;
}

/** The dates of the first `count` rounds. Each is on the next preferred weekday after the interval. */
export function datesOfRounds(count: number, calendar: RoundCalendar): readonly string[] {
  const { startDate, preferredDaysOfWeek, gapBetweenRoundsDays } = calendar;
  const dates = [nextPreferredDay(startDate, preferredDaysOfWeek)];
  while (dates.length < count) {
    dates.push(nextPreferredDay(addDays(dates.at(-1)!, gapBetweenRoundsDays), preferredDaysOfWeek));
  }
  return dates;
}

export const buildScheduledDateForRound = (number: number, calendar: RoundCalendar): string =>
  datesOfRounds(number, calendar).at(-1)!;

export function buildRound(divisionId: string, number: number, calendar: RoundCalendar): Round {
  return {
    id: buildRoundId(divisionId, number),
    seasonId: getSeasonIdFromDivisionId(divisionId),
    divisionId,
    number,
    name: numberedName(getLeagueIdFromDivisionId(divisionId), 'round', number),
    scheduledDate: buildScheduledDateForRound(number, calendar),
  };
}
