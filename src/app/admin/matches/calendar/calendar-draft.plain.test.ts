import { signal } from '@angular/core';

import { getDefaultLeagueScheduling } from '../../../core/data/leagues/league-structure.record';
import {
  buildCalendarDraftScheduling,
  calendarDraftTopic,
  normalizeCalendarStartDate,
  type CalendarChoice,
} from './calendar-draft.topic';

/** Sets the clock to 00:30 on 2 July in Portugal, when it is still 1 July in UTC. */
function midsummerNight(): void {
  vi.useFakeTimers({ now: Date.parse('2026-07-01T23:30:00Z'), toFake: ['Date'] });
  vi.spyOn(Date.prototype, 'getFullYear').mockReturnValue(2026);
  vi.spyOn(Date.prototype, 'getMonth').mockReturnValue(6);
  vi.spyOn(Date.prototype, 'getDate').mockReturnValue(2);
}

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

it.each([
  ['2026-07-01', '2026-07-02'],
  ['2026-07-02', '2026-07-02'],
  ['2026-08-01', '2026-08-01'],
  ['2 de julho', '2026-07-02'],
])('a season with the start date %s begins on %s', (typed, start) => {
  midsummerNight();
  expect(normalizeCalendarStartDate(typed)).toBe(start);
});

it.each([
  ['18:59', '2026-12-24'],
  ['19:00', '2026-12-25'],
  ['20:45', '2026-12-25'],
])('a season with matches at 19:00 that is started on the 24th at %s begins on %s', (now, start) => {
  vi.useFakeTimers({ now: new Date(`2026-12-24T${now}:00`), toFake: ['Date'] });
  const league = getDefaultLeagueScheduling();
  const kept = signal<CalendarChoice | undefined>(undefined);
  const topic = calendarDraftTopic(() => kept);
  topic.startFrom({ ...league, startDate: '2026-12-24' }, undefined);
  expect(topic.calendarDraft().startDate).toBe(start);
  expect(buildCalendarDraftScheduling(league, topic.calendarDraft()).startDate).toBe(start);
  topic.updateCalendarDraftStartTime('22:30');
  expect(topic.calendarDraft().startDate).toBe('2026-12-24');
});

it('keeps the chosen settings until an admin saves others', () => {
  const league = getDefaultLeagueScheduling();
  const kept = signal<CalendarChoice | undefined>(undefined);
  const topic = calendarDraftTopic(() => kept);
  const startTimeAfter = (defaultStartTime: string) => {
    topic.startFrom({ ...league, defaultStartTime }, undefined);
    return topic.calendarDraft().startTime;
  };
  startTimeAfter('19:00');
  topic.updateCalendarDraftStartTime('21:15');
  expect(['19:00', '18:00', '19:00'].map(startTimeAfter)).toEqual(['21:15', '18:00', '19:00']);
});

it('keeps nothing once all changes are undone', () => {
  const kept = signal<CalendarChoice | undefined>(undefined);
  const topic = calendarDraftTopic(() => kept);
  topic.startFrom(getDefaultLeagueScheduling(), undefined);
  topic.toggleCalendarPreferredDay(6);
  expect(kept()).toBeDefined();
  topic.toggleCalendarPreferredDay(6);
  expect(kept()).toBeUndefined();
});

it.each([
  ['2026-12-27', '2026-12-27'],
  ['2026-12-24', '2026-12-25'],
])('has the settings on the next day that were chosen with the start date %s', (chosen, start) => {
  const league = { ...getDefaultLeagueScheduling(), startDate: '2026-12-01' };
  const kept = signal<CalendarChoice | undefined>(undefined);
  vi.useFakeTimers({ now: new Date('2026-12-24T10:00:00'), toFake: ['Date'] });
  const evening = calendarDraftTopic(() => kept);
  evening.startFrom(league, undefined);
  evening.updateCalendarDraftStartDate(chosen);
  evening.updateCalendarDraftStartTime('21:15');
  evening.toggleCalendarPreferredDay(6);
  const { preferredDays } = evening.calendarDraft();

  vi.setSystemTime(new Date('2026-12-25T10:00:00'));
  const nextDay = calendarDraftTopic(() => kept);
  nextDay.startFrom(league, undefined);
  expect(nextDay.calendarDraft()).toMatchObject({ startDate: start, startTime: '21:15', preferredDays });
});
