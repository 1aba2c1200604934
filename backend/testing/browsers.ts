import { readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';

import { chromium, type Browser, type Page } from 'playwright';

import { moveClockOf } from '../../scripts/moved-clock.mjs';

/** The script of a page that only contains the SDK. Tests control it through `player`. */
const script = (port: number) => `
  import { initializeApp } from './firebase-app.js';
  import { connectAuthEmulator, getAuth, signInWithEmailAndPassword } from './firebase-auth.js';
  import {
    connectFirestoreEmulator, doc, getDoc, getFirestore, onSnapshot, runTransaction, setDoc, writeBatch,
  } from './firebase-firestore.js';

  const app = initializeApp({ projectId: 'tovalo-local', apiKey: 'local', appId: 'local' });
  const auth = getAuth(app);
  connectAuthEmulator(auth, 'http://127.0.0.1:${port}', { disableWarnings: true });
  const database = getFirestore(app);
  connectFirestoreEmulator(database, '127.0.0.1', ${port});

  const failure = (error) => ({ code: error.code, message: error.message });
  globalThis.seen = {};
  globalThis.player = {
    signIn: (email, password) => signInWithEmailAndPassword(auth, email, password).then(() => undefined),
    follow: (path) => void onSnapshot(doc(database, path), (found) => (seen[path] = found.data() ?? null)),
    read: (path) => getDoc(doc(database, path)).then((found) => found.data() ?? null),
    /** Returns at once. The SDK keeps the write until the backend accepts it. */
    post: (path, fields) => void setDoc(doc(database, path), fields, { merge: true }),
    /** Simulates a restored connection: the SDK's own next retry can take half a minute. */
    reconnect: () => void dispatchEvent(new Event('online')),
    /** Increments a counter, each time in a separate transaction. */
    async count(path, times) {
      for (let time = 0; time < times; time += 1) {
        await runTransaction(database, async (transaction) => {
          const found = await transaction.get(doc(database, path));
          transaction.update(doc(database, path), { number: found.data().number + 1 });
        });
      }
    },
    commit(writes) {
      const batch = writeBatch(database);
      for (const [path, fields] of writes) batch.set(doc(database, path), fields, { merge: true });
      return batch.commit().then(() => 'stored', failure);
    },
  };
`;

interface PlayerPage {
  readonly player: Readonly<Record<string, (...values: readonly unknown[]) => unknown>>;
  readonly seen: Readonly<Record<string, unknown>>;
}

export class Player {
  constructor(private readonly page: Page) {}

  do(what: string, ...values: readonly unknown[]): Promise<unknown> {
    return this.page.evaluate(([name, args]) => (globalThis as unknown as PlayerPage).player[name]?.(...args), [
      what,
      values,
    ] as const);
  }

  /** The latest snapshot of a document that this player listens to. */
  seen(path: string): Promise<unknown> {
    return this.page.evaluate((followed) => (globalThis as unknown as PlayerPage).seen[followed], path);
  }
}

/** Serves the page and the SDK's files, with their imports changed to this server. */
const pages = createServer((request, response) => {
  const [, part] = /^\/(firebase-\w+\.js)$/.exec(request.url ?? '') ?? [];
  if (!part) {
    const port = new URL(request.url ?? '', 'http://localhost').searchParams.get('backend');
    response.setHeader('Content-Type', 'text/html').end(`<script type="module">${script(Number(port))}</script>`);
    return;
  }
  const source = readFileSync(new URL(`../../node_modules/firebase/${part}`, import.meta.url), 'utf8');
  response
    .setHeader('Content-Type', 'text/javascript')
    .end(source.replace(/"https:[^"]+\/(?=firebase-\w+\.js")/g, '"./'));
});

export async function openBrowser(): Promise<Browser> {
  const browser = await chromium.launch({ executablePath: process.env['CHROME_BIN'], args: ['--no-sandbox'] });
  await new Promise<void>((resolve) => pages.listen(0, '127.0.0.1', resolve));
  browser.on('disconnected', () => pages.close());
  return browser;
}

/** Opens a separate browser context, signed in as a seeded account. */
export async function openPlayer(browser: Browser, port: number, uid: string): Promise<Player> {
  const context = await browser.newContext();
  await moveClockOf(context);
  const page = await context.newPage();
  await page.goto(`http://127.0.0.1:${(pages.address() as AddressInfo).port}/?backend=${port}`);
  const player = new Player(page);
  await player.do('signIn', `${uid}@clube.test`, process.env['TOVALO_SEED_PASSWORD'] ?? 'Padel2026');
  return player;
}
