import { normalizeCalendarStartDate } from './calendar-draft.topic';

/** Half past midnight of 2 July in Portugal, where UTC still has the day before. */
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
])('a season that should begin on %s begins on %s', (typed, start) => {
  midsummerNight();
  expect(normalizeCalendarStartDate(typed)).toBe(start);
});
