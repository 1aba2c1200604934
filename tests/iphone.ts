import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';

import { ahead, moveClock } from '../scripts/moved-clock.mjs';
import { expect, isAtRest, test as base } from './club';
import { allowQuickClicks } from './devices';

const app = `http://127.0.0.1:${process.env['TOVALO_APP_PORT']}`;
const driver = `http://127.0.0.1:${process.env['TOVALO_WEBKIT_PORT']}/session`;
const userAgent =
  'Mozilla/5.0 (iPhone; CPU iPhone OS 18_6 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/26.0 Mobile/15E148 Safari/604.1';
const browsers = [
  { 'webkitgtk:browserOptions': { args: ['--automation', '--full-screen', `--user-agent=${userAgent}`] } },
  { browserName: 'safari' },
];

async function ask<T>(method: string, path: string, body?: object, signal?: AbortSignal): Promise<T> {
  const response = await fetch(driver + path, { method, body: body && JSON.stringify(body), signal });
  const { value } = (await response.json()) as { value: T & { error: string; message: string } };
  if (!response.ok) throw new Error(`${value.error}: ${value.message}`);
  return value;
}

/** Opens a browser. On a busy machine, the driver sometimes never answers, but then it answers the next request. */
async function openBrowser(tries = 3): Promise<string> {
  const soon = AbortSignal.timeout(45_000);
  let session = '';
  try {
    const wanted = { capabilities: { firstMatch: browsers } };
    session = `/${(await ask<{ sessionId: string }>('POST', '', wanted, soon)).sessionId}`;
    await ask('POST', `${session}/window/rect`, { x: 0, y: 0, width: 390, height: 844 }, soon);
    return session;
  } catch (error) {
    if (tries === 1) throw error;
    if (session) await ask('DELETE', session, undefined, AbortSignal.timeout(10_000)).catch(() => undefined);
    return openBrowser(tries - 1);
  }
}

/** Finds a visible element with this text or label. Runs in the page. */
function find(selector: string, name: string): Element | undefined {
  const hasName = (element: Element) => [element.ariaLabel, element.textContent].some((text) => text?.includes(name));
  return [...document.querySelectorAll(selector)].find((element) => element.checkVisibility() && hasName(element));
}

/**
 * The app in WebKit, the engine of every browser on an iPhone. Playwright can't drive the WebKit of Debian or macOS, so this
 * speaks the W3C's WebDriver. It clicks and types like a person: `fill` would hide what WebKit does with the focus.
 */
export class Iphone {
  constructor(
    private readonly session: string,
    readonly open: (path: string, uid?: string) => Promise<void>,
  ) {}

  evaluate = <T, Given extends unknown[]>(inPage: (...given: Given) => T, ...args: Given): Promise<T> =>
    ask('POST', `${this.session}/execute/sync`, { script: `return (${inPage})(...arguments)`, args });

  /** Clicks in the middle of an element, when it is there and nothing moves any more. */
  async tap(selector: string, name = ''): Promise<void> {
    await expect(async () => {
      expect(await this.evaluate(isAtRest)).toBe(true);
      const found = await this.evaluate(find, selector, name);
      expect(found, `${selector} "${name}"`).toBeTruthy();
      await ask('POST', `${this.session}/element/${Object.values(found!)[0]}/click`, {});
    }).toPass({ timeout: 45_000 });
  }

  /** Presses these keys, wherever the focus is. */
  async type(text: string): Promise<void> {
    const actions = [...text].flatMap((value) => ['keyDown', 'keyUp'].map((type) => ({ type, value })));
    await ask('POST', `${this.session}/actions`, { actions: [{ type: 'key', id: 'keyboard', actions }] });
  }

  async expectText(text: string): Promise<void> {
    await expect.poll(() => this.evaluate(() => document.body.innerText), { timeout: 45_000 }).toContain(text);
  }
}

export const test = base.extend<{ iphone: Iphone }>({
  iphone: async ({ club }, use, testInfo) => {
    let first = '';
    // WebDriver has no `addInitScript`, so this server adds a script to the app.
    const server = createServer(async ({ url = '' }, response) => {
      if (url === '/first.js') {
        response.setHeader('Content-Type', 'text/javascript').end(first);
        return;
      }
      const answer = await fetch(app + url);
      for (const name of ['content-type', 'content-security-policy']) {
        response.setHeader(name, answer.headers.get(name) ?? '');
      }
      const body = Buffer.from(await answer.arrayBuffer());
      const isPage = answer.headers.get('content-type')?.startsWith('text/html');
      response.end(isPage ? `${body}`.replace('<head>', '<head><script src="/first.js"></script>') : body);
    }).listen(0, '127.0.0.1');
    const session = await openBrowser();
    try {
      const open = async (path: string, uid?: string) => {
        const stored = [
          { name: 'tovalo-preferred-language', value: 'pt-PT' },
          ...(uid ? await club.signedIn(uid) : []),
        ];
        first = `(${moveClock})(${ahead});
          (${allowQuickClicks})();
          Object.assign(globalThis, ${JSON.stringify(club.world)});
          for (const { name, value } of ${JSON.stringify(stored)}) localStorage.setItem(name, value);`;
        await ask('POST', `${session}/url`, {
          url: `http://localhost:${(server.address() as AddressInfo).port}${path}`,
        });
      };
      await use(new Iphone(session, open));
      if (testInfo.status === testInfo.expectedStatus) return;
      const body = Buffer.from(await ask<string>('GET', `${session}/screenshot`), 'base64');
      await testInfo.attach('screen', { body, contentType: 'image/png' });
    } finally {
      await ask('DELETE', session);
      server.close();
    }
  },
});

export { expect };
