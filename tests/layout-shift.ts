import { setTimeout as pause } from 'node:timers/promises';

import type { Page } from '@playwright/test';

import { expect, test } from './club';

/** A control that moved while the page loaded, or appeared where another control was before. */
interface Move {
  readonly after: number;
  readonly what: string;
}

declare global {
  var moves: Move[];
  var watched: () => readonly string[];
}

/** Runs in the page: checks the position of all visible controls in every frame, from the first one without the splash. */
function watchForMoves(): void {
  interface Seen {
    readonly name: string;
    readonly x: number;
    readonly y: number;
  }
  const pressable = 'button, a[href], input, select, textarea, summary, ion-tab-button';
  const seen = new Map<Element, Seen>();
  const places = new Map<string, string>();
  globalThis.moves = [];
  globalThis.watched = () => [...seen.values()].map(({ name }) => name);

  // Remove numbers from the names of controls, because counts may change.
  const nameOf = (element: Element) =>
    (element.getAttribute('aria-label') ?? element.textContent ?? '').replace(/[\d\s+–]+/g, ' ').trim() ||
    element.tagName;
  const note = (what: string) => globalThis.moves.push({ after: Math.round(performance.now()), what });

  function look(): void {
    requestAnimationFrame(look);
    if (!location.pathname.startsWith('/app/') || document.querySelector('.startup-splash')) return;
    for (const element of document.querySelectorAll(pressable)) {
      const { x, y, width, height } = element.getBoundingClientRect();
      const [middleX, middleY] = [x + width / 2, y + height / 2];
      const top = document.elementFromPoint(middleX, middleY);
      if (!top || !(element.contains(top) || top.contains(element))) continue;
      if (top !== element && top.contains(element)) continue;
      const name = nameOf(element);
      const before = seen.get(element);
      if (before && Math.hypot(before.x - x, before.y - y) > 1.5) {
        note(`${name}: from ${Math.round(before.x)}, ${Math.round(before.y)} to ${Math.round(x)}, ${Math.round(y)}`);
      }
      seen.set(element, { name, x, y });
      const place = `${Math.round(middleX / 4)}, ${Math.round(middleY / 4)}`;
      const held = places.get(place);
      if (held !== undefined && held !== name && !before) note(`${name} where ${held} was`);
      places.set(place, name);
    }
  }
  requestAnimationFrame(look);
}

/**
 * Opens a page without a cache, then with one, and expects no control to move while it loads. Backend responses are
 * delayed and arrive out of order.
 */
export async function expectNoLayoutShift(page: Page, path: string, complete: string): Promise<void> {
  await page.addInitScript(watchForMoves);
  let [asked, held, lastAnswer] = [0, 0, 0];
  await page.route(/^http:\/\/127\.0\.0\.1:/, async (route) => {
    asked += 1;
    held += 1;
    await pause(100 + ((asked * 317) % 700));
    await route.continue().catch(() => undefined);
    held -= 1;
    lastAnswer = Date.now();
  });
  for (const device of ['without a cache', 'with a cache']) {
    await test.step(device, async () => {
      await page.goto(path);
      await expect(page.locator(complete).first()).toBeVisible({ timeout: 120_000 });
      // Late responses may still move a control.
      for (const end = Date.now() + 6000; Date.now() < end && (held > 0 || Date.now() < lastAnswer + 2000);) {
        await pause(100);
      }
      expect(await page.evaluate(() => globalThis.watched().length)).toBeGreaterThan(6);
      expect(await page.evaluate(() => globalThis.moves)).toEqual([]);
    });
  }
}
