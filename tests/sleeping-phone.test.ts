import { once } from 'node:events';
import { connect, createServer, type AddressInfo, type Socket } from 'node:net';

import { expect, test } from './club';
import { coming, matchPath } from './match-page';

const backendPort = Number(process.env['TOVALO_BACKEND_PORT'] ?? 8787);

/** A line to the backend whose open connections can die without a word, as those of a sleeping phone do. */
async function openLine() {
  const connections = new Set<readonly [phone: Socket, backend: Socket]>();
  const server = createServer((phone) => {
    const backend = connect(backendPort, '127.0.0.1');
    connections.add([phone, backend]);
    phone.pipe(backend);
    backend.pipe(phone);
    for (const socket of [phone, backend]) socket.on('error', () => undefined);
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  return {
    port: (server.address() as AddressInfo).port,
    die(): void {
      for (const [phone, backend] of connections) {
        backend.unpipe(phone).resume();
        phone.unpipe(backend).on('data', () => phone.destroy());
      }
      connections.clear();
    },
    close: () => server.close(),
  };
}

test('a phone that wakes up on dead connections shows within seconds what has changed', async ({ club, visitAs }) => {
  const line = await openLine();
  const ana = await visitAs('ana', { path: '/assets/brand/icon.svg' });
  await ana.addInitScript((port) => {
    Object.defineProperty(globalThis, 'TOVALO_BACKEND_PORT', { get: () => port, set: () => undefined });
  }, line.port);
  await ana.goto(matchPath(coming));
  await expect(ana.getByText('19:00 - 20:30')).toBeVisible({ timeout: 30_000 });
  const show = (isHidden: boolean) =>
    ana.evaluate((hidden) => {
      Object.defineProperty(document, 'hidden', { configurable: true, get: () => hidden });
      document.dispatchEvent(new Event('visibilitychange'));
    }, isHidden);

  await show(true);
  line.die();
  const match = await club.document(`matches/${coming}`);
  await club.write(`matches/${coming}`, { ...match, scheduledStartTime: '20:00', scheduledEndTime: '21:30' });
  await ana.waitForTimeout(6000);
  await expect(ana.getByText('19:00 - 20:30')).toBeVisible();
  await show(false);
  await expect(ana.getByText('20:00 - 21:30')).toBeVisible({ timeout: 5000 });
  line.close();
});
