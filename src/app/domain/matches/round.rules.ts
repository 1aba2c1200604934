import {
  buildRoundId,
  getLeagueIdFromDivisionId,
  getSeasonIdFromDivisionId,
} from '../../core/names/competition-id.rules';
import type { Round } from '../../core/data/competition/round.record';
import { addDays, weekdayOf } from '../../core/tools/calendar.rules';
import { numberedName } from '../../core/names/competition-names';

/** When the rounds of a division are played. */
export interface RoundCalendar {
  readonly startDate: string;
  readonly preferredDaysOfWeek: readonly number[];
  readonly gapBetweenRoundsDays: number;
}

const week = [0, 1, 2, 3, 4, 5, 6];

/** The first round falls on the first preferred weekday of the season, the others at equal distances. */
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
