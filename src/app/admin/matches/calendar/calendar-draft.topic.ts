import { computed, signal } from '@angular/core';

import { shortestMatch } from '../../../core/data/leagues/league-settings';
import type { LeagueScheduling } from '../../../core/data/leagues/league-structure.record';
import type { KeptInput } from '../../../core/session/kept-input';
import { clock } from '../../../core/tools/clock';
import { sameContent } from '../../../core/tools/lists';
import { numberIn } from '../../../core/tools/typed-number';
import { addDays, isCalendarDate, localDate, timeToMinutes } from '../../../core/tools/calendar.rules';
import { toggledDay } from '../../shared/weekdays';

/** The settings in the calendar dialog. */
export interface CalendarDraft {
  /** Weekdays, from 0 for Sunday to 6 for Saturday. */
  readonly preferredDays: readonly number[];
  readonly startDate: string;
  readonly startTime: string;
  readonly matchDurationMinutes: number;
  readonly gapBetweenRoundsDays: number;
  readonly keepDivisionSameSlot: boolean;
  readonly usePlayerAvailability: boolean;
}

const usualDays = [2, 4];
const usualTime = '19:00';

const minutesFrom = (value: number): number => Math.max(shortestMatch, Math.round(value));
const daysFrom = (value: number): number => Math.max(1, Math.round(value));
const numberOr = (usual: number, typed: string): number => {
  const number = numberIn(typed);
  return Number.isNaN(number) ? usual : number;
};

/** Replaces a missing, invalid or past date by today. */
export const normalizeCalendarStartDate = (date: string | undefined): string =>
  date && isCalendarDate(date) && date >= clock.today() ? date : clock.today();

/**
 * Returns the first possible day. Skips today if the start time has passed, because the first matches would be missed.
 */
function firstDayWith(startTime: string, wanted: string): string {
  const [now, startDate] = [clock.now(), normalizeCalendarStartDate(wanted)];
  const hasBegun = timeToMinutes(startTime) <= now.getHours() * 60 + now.getMinutes();
  return startDate === localDate(now) && hasBegun ? addDays(startDate, 1) : startDate;
}

/** The league's settings with those of the draft. Without selected days, the league's days remain. */
export function buildCalendarDraftScheduling(league: LeagueScheduling, draft: CalendarDraft): LeagueScheduling {
  const startTime = draft.startTime || league.defaultStartTime || usualTime;
  return {
    ...league,
    preferredDaysOfWeek: draft.preferredDays.length > 0 ? draft.preferredDays : league.preferredDaysOfWeek,
    startDate: firstDayWith(startTime, draft.startDate),
    defaultStartTime: startTime,
    matchDurationMinutes: minutesFrom(draft.matchDurationMinutes),
    gapBetweenRoundsDays: daysFrom(draft.gapBetweenRoundsDays),
    keepDivisionSameSlot: draft.keepDivisionSameSlot,
    usePlayerAvailability: draft.usePlayerAvailability,
  };
}

export const usualDraft = (): CalendarDraft => ({
  preferredDays: [],
  startDate: clock.today(),
  startTime: usualTime,
  matchDurationMinutes: 90,
  gapBetweenRoundsDays: 7,
  keepDivisionSameSlot: true,
  usePlayerAvailability: true,
});

/** What the admin has chosen, and the settings of the league then. */
export interface CalendarChoice {
  readonly loaded: CalendarDraft;
  readonly chosen: CalendarDraft;
}

export function calendarDraftTopic(kept: () => KeptInput<CalendarChoice>) {
  const loaded = signal(usualDraft());
  const draft = computed((): CalendarDraft => kept()()?.chosen ?? loaded());
  const change = (fields: Partial<CalendarDraft>): void => {
    const chosen = { ...draft(), ...fields };
    kept().set(sameContent(chosen, loaded()) ? undefined : { loaded: loaded(), chosen });
  };
  /**
   * The settings with a possible start date. `draft` keeps the selected date, which another start time may make
   * possible.
   */
  const calendarDraft = computed((): CalendarDraft => ({
    ...draft(),
    startDate: firstDayWith(draft().startTime, draft().startDate),
  }));

  return {
    calendarDraft,
    /** The settings as chosen. Unlike `calendarDraft`, they do not change with the time. */
    chosen: draft,
    startFrom(scheduling: LeagueScheduling, seasonStart: string | undefined): void {
      const { preferredDaysOfWeek } = scheduling;
      loaded.set({
        preferredDays: preferredDaysOfWeek.length > 0 ? preferredDaysOfWeek : usualDays,
        startDate: normalizeCalendarStartDate(scheduling.startDate || seasonStart),
        startTime: scheduling.defaultStartTime || usualTime,
        matchDurationMinutes: minutesFrom(scheduling.matchDurationMinutes || 90),
        gapBetweenRoundsDays: daysFrom(scheduling.gapBetweenRoundsDays || 7),
        keepDivisionSameSlot: scheduling.keepDivisionSameSlot,
        usePlayerAvailability: scheduling.usePlayerAvailability,
      });
      const before = kept()()?.loaded ?? loaded();
      // `loaded` has today in place of a past date, so a later day alone would look like another setting.
      const startDate = normalizeCalendarStartDate(before.startDate);
      // An admin has saved other settings since.
      if (!sameContent({ ...before, startDate }, loaded())) kept().set(undefined);
    },
    updateCalendarDraftStartDate: (typed: string) => change({ startDate: normalizeCalendarStartDate(typed.trim()) }),
    updateCalendarDraftStartTime: (typed: string) => change({ startTime: typed.trim() || usualTime }),
    updateCalendarDraftDuration: (typed: string) => change({ matchDurationMinutes: minutesFrom(numberOr(90, typed)) }),
    updateCalendarDraftGap: (typed: string) => change({ gapBetweenRoundsDays: daysFrom(numberOr(7, typed)) }),
    toggleCalendarPreferredDay: (day: number) => change({ preferredDays: toggledDay(draft().preferredDays, day) }),
    toggleCalendarDraftFlag: (flag: 'keepDivisionSameSlot' | 'usePlayerAvailability') =>
      change({ [flag]: !draft()[flag] }),
  };
}
