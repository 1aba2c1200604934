import { once } from 'node:events';
import { connect, createServer, type AddressInfo, type Socket } from 'node:net';

import { blankPath, expect, test, withAnimations } from './club';
import { coming, matchPath } from './match-page';

const backendPort = Number(process.env['TOVALO_BACKEND_PORT'] ?? 8787);

/** A TCP proxy to the backend whose open connections can go dead without closing, as when a phone sleeps. */
async function openProxy() {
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
    killConnections(): void {
      for (const [phone, backend] of connections) {
        backend.unpipe(phone).resume();
        phone.unpipe(backend).on('data', () => phone.destroy());
      }
      connections.clear();
    },
    close: () => server.close(),
  };
}

test('shows changes within seconds when a phone wakes up with dead connections', async ({ club, visitAs }) => {
  const proxy = await openProxy();
  const ana = await visitAs('ana', { path: blankPath });
  await ana.addInitScript((port) => {
    Object.defineProperty(globalThis, 'TOVALO_BACKEND_PORT', { get: () => port, set: () => undefined });
  }, proxy.port);
  await ana.goto(matchPath(coming));
  await expect(ana.getByText('19:00 - 20:30')).toBeVisible({ timeout: 30_000 });
  const show = (isHidden: boolean) =>
    ana.evaluate((hidden) => {
      Object.defineProperty(document, 'hidden', { configurable: true, get: () => hidden });
      document.dispatchEvent(new Event('visibilitychange'));
    }, isHidden);

  await show(true);
  proxy.killConnections();
  const match = await club.document(`matches/${coming}`);
  await club.write(`matches/${coming}`, { ...match, scheduledStartTime: '20:00', scheduledEndTime: '21:30' });
  await ana.waitForTimeout(6000);
  await expect(ana.getByText('19:00 - 20:30')).toBeVisible();
  await show(false);
  await expect(ana.getByText('20:00 - 21:30')).toBeVisible({ timeout: 5000 });
  proxy.close();
});

test('says that the data are old if no request is answered', async ({ visitAs }) => {
  const ana = await visitAs('ana');
  await expect(ana.locator('app-home [data-ready]')).toBeVisible();
  // The app writes its cache shortly after reading.
  await ana.waitForTimeout(2000);
  await ana.route(/^http:\/\/127\.0\.0\.1:/, () => undefined);
  await ana.reload();
  await expect(ana.getByText('Sem ligação. Estás a ver os últimos dados guardados.')).toBeVisible({ timeout: 90_000 });
});

test('opens a match from the league if no request is answered', async ({ visitAs }) => {
  const ana = await visitAs('ana', { path: blankPath });
  await ana.emulateMedia(withAnimations);
  const prepared = ana.waitForResponse(/match-detail\.page/, { timeout: 45_000 });
  await ana.goto('/app/league');
  await prepared;
  // The scripts that the page shares with others arrive at the same time.
  await ana.waitForTimeout(2000);
  await ana.route('**/*', () => undefined);
  await ana.locator('app-games-card .matches button').first().click();
  await expect(ana.locator('app-match-detail')).toHaveCSS('opacity', '1');
});

test('unlocks the dialog of a picture if no request is answered', async ({ visitAs }) => {
  const ana = await visitAs('ana', { path: blankPath });
  await ana.clock.install();
  await ana.goto('/app/profile');
  await ana.getByRole('button', { name: 'Editar dados' }).click();
  await ana.locator('input[type=file]').setInputFiles('public/assets/brand/tovalo-login-logo.png');
  await ana.route('**/*', () => undefined);
  const form = ana.locator('dialog:modal');
  await form.getByRole('button', { name: 'Guardar' }).click();
  await expect(async () => {
    await ana.clock.fastForward(20_000);
    await expect(form.getByRole('alert')).toContainText('O servidor não respondeu a tempo.', { timeout: 500 });
  }).toPass({ timeout: 15_000 });
  await expect(form.getByRole('button', { name: 'Guardar' })).toBeEnabled();
});
