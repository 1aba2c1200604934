import { computed } from '@angular/core';

import { clockText } from '../language/date-format';
import { clock, startClock } from './clock';

it('updates what depends on the time each minute, and at once when a hidden page is visible again', () => {
  vi.useFakeTimers({ now: new Date(2027, 4, 12, 23, 58, 30) });
  onTestFinished(() => void vi.useRealTimers());
  const page = Object.assign(new EventTarget(), { hidden: false });
  const show = (isShown: boolean) => {
    page.hidden = !isShown;
    page.dispatchEvent(new Event('visibilitychange'));
  };
  startClock(page as unknown as Document);
  const shown = computed(() => `${clock.today()} ${clockText(clock.now())}`);
  expect(shown()).toBe('2027-05-12 23:58');
  vi.advanceTimersByTime(29_999);
  expect(shown()).toBe('2027-05-12 23:58');
  vi.advanceTimersByTime(1);
  expect(shown()).toBe('2027-05-12 23:59');
  show(false);
  vi.advanceTimersByTime(8 * 60 * 60_000);
  expect(shown()).toBe('2027-05-12 23:59');
  show(true);
  expect(shown()).toBe('2027-05-13 07:59');
});
