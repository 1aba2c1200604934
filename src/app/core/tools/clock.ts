import { signal } from '@angular/core';

import { localDate } from './calendar.rules';

const minuteInMs = 60_000;
const minute = signal(0);
const day = signal('');

/** The current time as signals: what is computed from them stays right on a page that is open for days. */
export const clock = {
  /** Notifies each minute. */
  now(): Date {
    minute();
    return new Date();
  },
  /** The local date. Notifies only at midnight. */
  today(): string {
    day();
    return localDate(new Date());
  },
};

/** Starts the updates. They pause while the page is hidden, and timers stop while a phone sleeps. */
export function startClock(page: Document): void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const update = (): void => {
    clearTimeout(timer);
    if (page.hidden) return;
    const now = new Date();
    minute.set(Math.floor(now.getTime() / minuteInMs));
    day.set(localDate(now));
    timer = setTimeout(update, minuteInMs - (now.getTime() % minuteInMs));
  };
  page.addEventListener('visibilitychange', update);
  update();
}
