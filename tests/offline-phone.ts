import type { BrowserContext, Page } from '@playwright/test';

export const backend = /^http:\/\/127\.0\.0\.1:/;

/** Cuts the connection of a phone. The app's scripts still load, because they are installed on the phone. */
export const disconnect = (phone: BrowserContext) =>
  phone.route(backend, (route) => route.abort('internetdisconnected'));

/** Starts the app on a phone that is offline. */
export async function startOffline(phone: BrowserContext, path: string): Promise<Page> {
  const page = await phone.newPage();
  await page.addInitScript(() =>
    Object.defineProperty(navigator, 'onLine', { get: () => 'isOnline' in globalThis, configurable: true }),
  );
  await page.goto(path);
  return page;
}

export async function reconnect(page: Page): Promise<void> {
  await page.context().unroute(backend);
  await page.evaluate(() => {
    Object.assign(globalThis, { isOnline: true });
    dispatchEvent(new Event('online'));
  });
}

/** Fills the storage of the device. What it has stored stays. */
export const fillStorage = (page: Page): Promise<void> =>
  page.evaluate(() => {
    const fill = (size: number): void => {
      try {
        for (;;) localStorage.setItem(`full-${localStorage.length}`, 'x'.repeat(size));
      } catch {
        if (size > 1) fill(Math.floor(size / 4));
      }
    };
    fill(1_000_000);
  });

/** Ends the app as a phone does: the page gets no event. Returns a new page on the same phone. */
export async function restartKilled(page: Page): Promise<Page> {
  const phone = page.context();
  const tools = await phone.newCDPSession(page);
  const crashed = page.waitForEvent('crash');
  void tools.send('Page.crash').catch(() => undefined);
  await crashed;
  const later = await phone.newPage();
  await page.close();
  await later.goto('/app/home');
  return later;
}

/** The number of files on the device that wait for their upload. */
export const keptFiles = (page: Page): Promise<number> =>
  page.evaluate(async () => {
    const answerTo = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)));
    const name = 'tovalo-waiting-files';
    const database = await answerTo(indexedDB.open(name));
    const count = await answerTo(database.transaction(name).objectStore(name).count());
    database.close();
    return count;
  });
