/*
 * Drives two browser clients against one backend in this process, and checks that writes reach the
 * other client, outlast a lost backend and leave no trace when a batch is rejected. The tests
 * share `world`, `backend` and both players, and depend on their order. The restart test replaces
 * the world and the server, so later tests and `afterAll` work with the latest ones.
 */
import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';

import type { Browser } from 'playwright';
import { afterAll, beforeAll, expect, test } from 'vitest';

import { createBackend, openAppWorld } from '../backend';
import { openBrowser, openPlayer, type Player } from '../testing/browsers';
import { Usage, type World } from '../world';

const seasonId = 'liga-de-verao-season-1';
const round = 'rounds/liga-de-verao-season-1-division-1-round-3';

let world: World;
let backend: Server;
let port: number;
let browser: Browser;
let olga: Player;
let rita: Player;

/**
 * Port 0 lets the system pick a free port. The promise gives the port really in use, which the
 * restart test passes back in.
 */
const listen = (server: Server, wanted = 0) =>
  new Promise<number>((resolve) =>
    server.listen(wanted, '127.0.0.1', () => resolve((server.address() as AddressInfo).port)),
  );

/** Simulates a crash: all connections break. */
async function stop(server: Server): Promise<void> {
  // `close` comes first so that no new connection gets in, but its callback waits for the open
  // ones. Awaiting it before `closeAllConnections` could hang on a client that stays connected.
  const stopped = new Promise((resolve) => server.close(resolve));
  server.closeAllConnections();
  await stopped;
}

beforeAll(async () => {
  world = openAppWorld();
  backend = createBackend(world);
  port = await listen(backend);
  browser = await openBrowser();
  [olga, rita] = await Promise.all([openPlayer(browser, port, 'olga'), openPlayer(browser, port, 'rita')]);
  for (const player of [olga, rita]) await player.do('follow', round);
});

afterAll(async () => {
  await browser.close();
  await stop(backend);
});

test('shows a write to another client immediately', async () => {
  await olga.do('post', round, { name: 'Jornada 2' });
  await expect.poll(() => rita.seen(round), { timeout: 1000 }).toMatchObject({ name: 'Jornada 2' });
});

test('counts correctly when two clients increment a counter concurrently', async () => {
  await Promise.all([olga.do('count', round, 50), rita.do('count', round, 50)]);
  // This holds if the number was 3 before: 3 + 50 + 50 = 103. A lost increment would leave less.
  expect(world.documents.get(round)?.fields['number']).toBe(103);
});

test.each([
  ['the connection is lost', () => world],
  // The new backend has only seed data and the writes that the clients had queued.
  ['the backend restarts without its data', openAppWorld],
])('queues writes while %s, and sends them afterwards', async (_what, next) => {
  for (const player of [olga, rita]) await expect.poll(() => player.seen(round)).toMatchObject({ seasonId });
  await stop(backend);
  await olga.do('post', round, { olga: '1' });
  await olga.do('post', round, { olga: '2' });
  await rita.do('post', round, { rita: '1' });
  // Olga sees her own queued write although no backend is running.
  await expect.poll(() => olga.seen(round)).toMatchObject({ seasonId, olga: '2' });

  world = next();
  world.usage = new Usage();
  backend = createBackend(world);
  // The browsers were opened with this port, so the new server must listen on the same one.
  await listen(backend, port);
  for (const player of [olga, rita]) await player.do('reconnect');
  for (const player of [olga, rita]) {
    await expect.poll(() => player.seen(round), { timeout: 30_000 }).toMatchObject({ olga: '2', rita: '1' });
  }
  await expect.poll(() => world.documents.get(round)?.fields).toMatchObject({ olga: '2', rita: '1' });
});

test('stores nothing of a rejected batch', async () => {
  // Olga may write the round, as the first test shows, so its unchanged name proves that the
  // second write makes the whole batch fail.
  const batch = [
    [round, { name: 'Jornada 4' }],
    ['userClubAccess/olga/clubs/clube-selvane', { role: 'club_owner' }],
  ];
  expect(await olga.do('commit', batch)).toEqual({
    code: 'permission-denied',
    message: 'Missing or insufficient permissions.',
  });
  expect(await olga.do('read', round)).not.toMatchObject({ name: 'Jornada 4' });
});
