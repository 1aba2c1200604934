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

/** The first round is on the first preferred weekday of the season, the others follow at equal intervals. */
export function buildScheduledDateForRound(number: number, calendar: RoundCalendar): string {
  const { startDate, preferredDaysOfWeek, gapBetweenRoundsDays } = calendar;
  const firstDay = week
    .map((days) => addDays(startDate, days))
    .find((date) => preferredDaysOfWeek.includes(weekdayOf(date) ?? NaN));
  return addDays(firstDay ?? startDate, (number - 1) * gapBetweenRoundsDays);
}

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
