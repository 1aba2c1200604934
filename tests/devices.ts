import { setTimeout as pause } from 'node:timers/promises';

import type { Browser, BrowserContext, BrowserContextOptions, CDPSession, Page } from '@playwright/test';

import { moveClockOf } from '../scripts/moved-clock.mjs';
import { movedButton, reportMovedButtons } from './moved-buttons';

/** A page of the same origin that does not start the app. */
export const blankPath = '/assets/brand/icon.svg';

type Storage = readonly { name: string; value: string }[];

/**
 * Playwright clicks before a person could see what has changed. The app would drop such a click as a second tap, but not
 * after a turn of the wheel. Taps of `page.touchscreen` are dropped.
 */
export function allowQuickClicks(): void {
  const turnWheel = ({ pointerType }: PointerEvent) => pointerType === 'mouse' && dispatchEvent(new Event('wheel'));
  addEventListener('pointerdown', turnWheel, { capture: true });
}

/** Whether this browser never requests a failed script again until the page is reloaded. Newer ones do. */
export const isOldBrowser = (browser: Browser | null): boolean => Number.parseInt(browser?.version() ?? '') <= 150;

/** A browser context with one page. */
class Device {
  /** What the content policy has blocked on this device, and lists in which the next row moved under a tap. */
  readonly problems: string[] = [];
  private isTainted = false;
  private readonly prepared: { dispose(): Promise<void> }[] = [];
  private readonly addInitScript: BrowserContext['addInitScript'];

  constructor(
    readonly kind: string,
    readonly page: Page,
    private readonly tools: CDPSession,
  ) {
    const context = page.context();
    context.on('console', (message) => {
      const text = message.text();
      if (text.includes('Content Security Policy') || text.startsWith(movedButton)) this.problems.push(text);
    });
    this.addInitScript = context.addInitScript.bind(context);
    if (isOldBrowser(context.browser())) {
      // Tests lose the connection sooner than people do. The app loads some scripts only seconds after its start.
      const setOffline = context.setOffline.bind(context);
      context.setOffline = async (isOffline) => {
        if (isOffline) await pause(8000);
        await setOffline(isOffline);
      };
    }
    // A reset can't undo these calls, so a device on which a test has used them is closed.
    this.watch(page, 'addInitScript', 'setViewportSize', 'emulateMedia');
    this.watch(context, 'addInitScript', 'newCDPSession', 'route');
    this.watch(context.clock, 'install', 'setFixedTime');
  }

  private watch<Owner extends object>(owner: Owner, ...names: (keyof Owner)[]): void {
    for (const name of names) {
      const own = owner[name] as (...given: unknown[]) => unknown;
      const watched = (...given: unknown[]): unknown => {
        this.isTainted = true;
        return own.apply(owner, given);
      };
      Object.assign(owner, { [name]: watched });
    }
  }

  /** Opens a path with these globals and localStorage entries. */
  async open(path: string, world: object, storage: Storage): Promise<void> {
    this.prepared.push(await this.addInitScript((names) => void Object.assign(globalThis, names), world));
    // Faster than Playwright's `storageState`, which opens an extra page.
    const store = (entries: Storage) => {
      for (const { name, value } of entries) localStorage.setItem(name, value);
    };
    const stored = storage.length > 0 && (await this.addInitScript(store, storage));
    await this.page.goto(path);
    if (stored) await stored.dispose();
  }

  /** Clears routes, storage, permissions and history. Returns false if the device can't be reused. */
  async reset(): Promise<boolean> {
    const context = this.page.context();
    if (this.isTainted || this.page.isClosed()) return false;
    const left = new URL(this.page.url()).origin;
    const others = context.pages().filter((page) => page !== this.page);
    await Promise.all([this.page.unrouteAll({ behavior: 'ignoreErrors' }), ...others.map((page) => page.close())]);
    await Promise.all([context.setOffline(false), context.clearPermissions()]);
    await Promise.all(this.prepared.splice(0).map((script) => script.dispose()));
    await this.page.goto(blankPath);
    const { origin } = new URL(this.page.url());
    if (left !== origin) return false;
    await this.page.mouse.move(0, 0);
    await this.page.evaluate(() => sessionStorage.clear());
    await this.tools.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' });
    await this.tools.send('Page.resetNavigationHistory');
    return true;
  }
}

/** A pool of browser contexts. A reused one starts the app with half the work, because the scripts are already compiled. */
export class Devices {
  private readonly idle: Device[] = [];

  constructor(private readonly browser: Browser) {}

  async take(options: BrowserContextOptions): Promise<Device> {
    const kind = JSON.stringify(options);
    const known = this.idle.findLastIndex((device) => device.kind === kind);
    const [device] = known < 0 ? [] : this.idle.splice(known, 1);
    if (device) return device;
    const context = await this.browser.newContext(options);
    await moveClockOf(context);
    await context.addInitScript(reportMovedButtons, movedButton);
    await context.addInitScript(allowQuickClicks);
    const page = await context.newPage();
    return new Device(kind, page, await context.newCDPSession(page));
  }

  async giveBack(device: Device, hasPassed: boolean): Promise<void> {
    if (!hasPassed || !(await device.reset())) return device.page.context().close();
    this.idle.push(device);
    // Each idle page keeps a browser process.
    if (this.idle.length > 5) await this.idle.shift()?.page.context().close();
  }
}
