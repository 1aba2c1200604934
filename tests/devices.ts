import type { Browser, BrowserContext, BrowserContextOptions, CDPSession, Page } from '@playwright/test';

import { moveClockOf } from '../scripts/moved-clock.mjs';

/** Where a device goes that does not open the app yet: each start costs more than most of what a road does in it. */
export const asleep = '/assets/brand/icon.svg';

type Storage = readonly { name: string; value: string }[];

/** One browser of its own, in which somebody opens the app. */
class Device {
  private isSpoilt = false;
  private readonly prepared: { dispose(): Promise<void> }[] = [];
  private readonly addInitScript: BrowserContext['addInitScript'];

  constructor(
    readonly kind: string,
    readonly page: Page,
    private readonly tools: CDPSession,
  ) {
    const context = page.context();
    this.addInitScript = context.addInitScript.bind(context);
    // What a road can't take back.
    this.watch(page, 'addInitScript', 'setViewportSize', 'emulateMedia');
    this.watch(context, 'addInitScript', 'newCDPSession', 'route');
    this.watch(context.clock, 'install', 'setFixedTime');
  }

  private watch<Owner extends object>(owner: Owner, ...names: (keyof Owner)[]): void {
    for (const name of names) {
      const own = owner[name] as (...given: unknown[]) => unknown;
      const watched = (...given: unknown[]): unknown => {
        this.isSpoilt = true;
        return own.apply(owner, given);
      };
      Object.assign(owner, { [name]: watched });
    }
  }

  /** Opens the app at a path, in this world and with this in its storage. */
  async open(path: string, world: object, storage: Storage): Promise<void> {
    this.prepared.push(await this.addInitScript((names) => void Object.assign(globalThis, names), world));
    // The browser's own way to fill a storage opens a page for it, which costs half a start of the app.
    const store = (entries: Storage) => {
      for (const { name, value } of entries) localStorage.setItem(name, value);
    };
    const stored = storage.length > 0 && (await this.addInitScript(store, storage));
    await this.page.goto(path);
    if (stored) await stored.dispose();
  }

  /** Leaves nothing of what was done with it: no page, storage or right, and no way back. False where that can't be. */
  async wipe(): Promise<boolean> {
    const context = this.page.context();
    if (this.isSpoilt || this.page.isClosed()) return false;
    const left = new URL(this.page.url()).origin;
    const others = context.pages().filter((page) => page !== this.page);
    await Promise.all([this.page.unrouteAll({ behavior: 'ignoreErrors' }), ...others.map((page) => page.close())]);
    await Promise.all([context.setOffline(false), context.clearPermissions()]);
    await Promise.all(this.prepared.splice(0).map((script) => script.dispose()));
    await this.page.goto(asleep);
    const { origin } = new URL(this.page.url());
    if (left !== origin) return false;
    await this.page.mouse.move(0, 0);
    await this.page.evaluate(() => sessionStorage.clear());
    await this.tools.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' });
    await this.tools.send('Page.resetNavigationHistory');
    return true;
  }
}

/**
 * All that roads open the app with. Wiped, a device serves the next road like a new one and starts the app with half the
 * work: it has compiled the scripts before.
 */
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
    const page = await context.newPage();
    return new Device(kind, page, await context.newCDPSession(page));
  }

  async giveBack(device: Device, isSound: boolean): Promise<void> {
    if (!isSound || !(await device.wipe())) return device.page.context().close();
    this.idle.push(device);
    // Each keeps a process.
    if (this.idle.length > 5) await this.idle.shift()?.page.context().close();
  }
}
