import type { Page } from '@playwright/test';

/** Something that can be pressed changed its place, or gave it to something else, while the page loaded. */
interface Move {
  readonly after: number;
  readonly what: string;
}

declare global {
  var moves: Move[];
  var watched: () => readonly string[];
}

/** Looks at every frame for all that a thumb could press, from the moment when the page stands. */
export function watchForMoves(): void {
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

  // Counts change, and that is what they are for.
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

/** Whatever is asked of the backend takes its time, and not in the order in which it was asked. */
export async function slowDown(page: Page): Promise<void> {
  let asked = 0;
  await page.route(/^http:\/\/127\.0\.0\.1:/, async (route) => {
    asked += 1;
    await new Promise((resolve) => setTimeout(resolve, 200 + ((asked * 617) % 1400)));
    await route.continue().catch(() => undefined);
  });
}

/** Leaves nothing on the device but who has signed in. */
export async function forgetTheApp(page: Page): Promise<void> {
  await page.goto('/assets/brand/icon.svg');
  await page.evaluate(async () => {
    localStorage.clear();
    const databases = (await indexedDB.databases()).map(({ name = '' }) => name);
    for (const name of databases.filter((each) => !each.startsWith('firebaseLocal'))) {
      await new Promise((resolve) => {
        const removal = indexedDB.deleteDatabase(name);
        removal.onsuccess = removal.onerror = removal.onblocked = resolve;
      });
    }
  });
}
