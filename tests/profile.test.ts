import type { Locator, Page } from '@playwright/test';

import { expect, expectAccessible, signIn, test } from './club';
import { coming, matchPath } from './match-page';

const openProfile = async (page: Page) => {
  await page.locator('#tab-button-profile').click();
  await expect(page.locator('app-profile [data-ready]')).toBeVisible();
};

const layer = (page: Page): Locator => page.locator('dialog.app-dialog:visible');

const picture = (page: Page, color: string) =>
  page.evaluate(async (fill) => {
    const surface = new OffscreenCanvas(640, 480);
    const context = surface.getContext('2d') as OffscreenCanvasRenderingContext2D;
    context.fillStyle = fill;
    context.fillRect(0, 0, 640, 480);
    const bytes = new Uint8Array(await (await surface.convertToBlob({ type: 'image/png' })).arrayBuffer());
    return [...bytes];
  }, color);

test('saves a new name and picture, and updates the player’s places', async ({ club, visitAs }) => {
  const page = await visitAs('ana');
  await openProfile(page);
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Editar dados' }).click();
  await expectAccessible(page);

  await page
    .locator('input[type=file]')
    .setInputFiles({ name: 'cv.pdf', mimeType: 'application/pdf', buffer: Buffer.from('') });
  await expect(layer(page).getByRole('alert')).toHaveText('Escolhe um ficheiro de imagem válido.');
  const photo = { name: 'eu.png', mimeType: 'image/png', buffer: Buffer.from(await picture(page, 'green')) };
  await page.locator('input[type=file]').setInputFiles(photo);
  await layer(page).getByLabel('Nome').fill(' ');
  await layer(page).getByRole('button', { name: 'Guardar' }).click();
  await expect(layer(page).getByRole('alert')).toHaveText('O nome não pode ficar vazio.');
  await layer(page).getByLabel('Nome').fill('Ana Reis Prata');
  await layer(page).getByLabel('Alcunha').fill('@@Nita');
  await layer(page).getByLabel('Alcunha').press('Enter');

  await expect(page.getByText('Perfil guardado com sucesso.')).toBeInViewport({ ratio: 1 });
  await expect(page.locator('.me').getByRole('heading')).toHaveText('Ana Reis Prata (Nita)');
  const saved = await club.document('users/ana');
  expect(saved).toMatchObject({ name: 'Ana Reis Prata', nickname: 'Nita' });
  expect(saved['avatarUrl']).toContain('profile-avatars%2Fana%2Favatar-');
  // The server updates the places a moment later.
  await expect
    .poll(async () => {
      const members = (await club.collection('divisionMembers')).filter(({ data }) => data['userId'] === 'ana');
      return [...new Set(members.map(({ data }) => data['displayName']))];
    })
    .toEqual(['Ana Reis Prata']);

  await page.getByRole('button', { name: 'Editar dados' }).click();
  await layer(page).getByRole('button', { name: 'Purple' }).click();
  await layer(page).getByRole('button', { name: 'Guardar' }).click();
  await expect(layer(page)).toBeHidden();
  const preset = (await club.document('users/ana'))['avatarUrl'];
  expect(preset).toContain('profile-avatars%2Fana%2Favatar-');
  expect(preset).not.toBe(saved['avatarUrl']);

  await page.getByRole('button', { name: 'Editar dados' }).click();
  await layer(page).getByRole('button', { name: 'Remover fotografia' }).click();
  await layer(page).getByRole('button', { name: 'Guardar' }).click();
  await expect(layer(page)).toBeHidden();
  expect(await club.document('users/ana')).toMatchObject({ avatarUrl: '' });
  await expect(page.getByRole('button', { name: 'Fotografia de perfil' })).toContainText('AR');

  // Existing matches also show the new name.
  await page.goto(matchPath(coming));
  await expect(page.getByText(/^Equipa A: .*Ana Reis Prata/)).toBeAttached();
});

test('changes the password, after which the old one is refused', async ({ visitAs }) => {
  const page = await visitAs('bruno');
  await openProfile(page);
  await page.getByRole('button', { name: 'Alterar password' }).click();
  const [current, fresh, repeated] = ['Password atual', 'Nova password', 'Repetir nova password'].map((label) =>
    layer(page).getByLabel(label, { exact: true }),
  ) as [Locator, Locator, Locator];
  const save = layer(page).getByRole('button', { name: 'Guardar alteração' });
  await current.fill('errada');
  await fresh.fill('NovaBola7');
  await repeated.fill('NovaBola');
  await expect(layer(page).getByText('As passwords não coincidem.')).toBeVisible();
  await expect(save).toBeDisabled();
  await expectAccessible(page);
  await repeated.fill('NovaBola7');
  await save.click();
  await expect(layer(page).getByRole('alert')).toHaveText('A password atual não está correta.');
  await expect(fresh).toHaveValue('NovaBola7');
  await current.fill('Padel2026');
  await save.click();
  await expect(layer(page).getByText('A password foi alterada com sucesso.')).toBeVisible();
  await expect(fresh).toHaveValue('');

  await layer(page).getByRole('button', { name: 'Fechar' }).click();
  await page.getByRole('button', { name: 'Terminar sessão' }).click();
  await page.waitForURL('**/auth/login');
  await signIn(page, 'bruno@clube.test');
  await expect(page.getByText('Email ou password incorretos.')).toBeVisible();
  await signIn(page, 'bruno@clube.test', 'NovaBola7');
  await page.waitForURL('**/app/home');
});

test('changes the email address only after its mailed link is opened, and tells other devices why they are signed out', async ({
  club,
  visit,
  visitAs,
}) => {
  const [page, laptop] = [await visitAs('carla'), await visitAs('carla')];
  await openProfile(page);
  await page.getByRole('button', { name: 'Alterar email' }).click();
  const email = layer(page).getByLabel('Novo email');
  const save = layer(page).getByRole('button', { name: 'Guardar alteração' });
  await layer(page).getByLabel('Password atual').fill('Padel2026');
  await email.fill(' CARLA@clube.test ');
  await expect(save).toBeDisabled();
  await email.fill('bruno@clube.test');
  await save.click();
  await expect(layer(page).getByRole('alert')).toHaveText('Esse email já está associado a outra conta.');
  await email.fill('carla.pinto@clube.test');
  await save.click();
  await expect(layer(page).getByText('Enviámos uma confirmação para o novo email.')).toBeVisible();
  await expectAccessible(page);

  const elsewhere = await visit(await club.mailedPath('carla.pinto@clube.test'));
  await expect(elsewhere.getByRole('heading', { name: 'Novo email confirmado' })).toBeVisible();
  await elsewhere.getByRole('button', { name: 'Entrar na Tovalo' }).click();
  await signIn(elsewhere, 'carla.pinto@clube.test');
  await elsewhere.waitForURL('**/app/home');
  await openProfile(elsewhere);
  await expect(elsewhere.locator('app-profile [data-ready]')).toContainText('carla.pinto@clube.test');
  const cards = async () => (await club.collection('clubPlayers')).map(({ data }) => data['email']);
  await expect.poll(cards).toContain('carla.pinto@clube.test');

  // The Firebase emulators keep the other devices signed in.
  if ('TOVALO_PROJECT' in process.env) return;
  await page.goto('/');
  await laptop.goto('/auth/login');
  for (const device of [page, laptop]) {
    await expect(device.getByText('A tua sessão terminou. Se mudaste o email')).toBeVisible();
    await signIn(device, 'carla.pinto@clube.test');
    await device.waitForURL('**/app/home');
  }
});

test('applies language and notification settings at once, and keeps them after a reload', async ({ club, visitAs }) => {
  const page = await visitAs('duarte');
  await openProfile(page);
  await page.getByRole('button', { name: 'English' }).click();
  await expect(page.getByRole('heading', { name: 'Preferences' })).toBeVisible();
  await expect(page.locator('#tab-button-profile')).toHaveText('Profile');
  await page.getByRole('switch', { name: 'Chat' }).click();
  await page.getByRole('switch', { name: 'Push notifications' }).click();
  await expect(page.getByText('You can enable it in device settings.')).toBeVisible();
  await expect(page.getByText('Changes saved')).toBeVisible();
  await expect(page.getByRole('switch', { name: 'Push notifications' })).not.toBeChecked();
  const settings = { chatEnabled: false, matchEnabled: true };
  await expect
    .poll(() => club.document('users/duarte'))
    .toMatchObject({ language: 'en-GB', notificationSettings: settings });
  await page.reload();
  await expect(page.getByRole('switch', { name: 'Chat' })).not.toBeChecked();

  await club.refuse('commit');
  await page.getByRole('button', { name: 'Español' }).click();
  await expect(page.getByText('Could not save automatically')).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Preferences' })).toBeVisible();
});

test.describe('the availability calendar', () => {
  const cell = (page: Page, day: number, time: string) =>
    page.locator(`[data-availability-day="${day}"][data-availability-time="${time}"]`);
  const openWeek = async (page: Page) => {
    await openProfile(page);
    await page.getByRole('button', { name: 'Definir horários' }).click();
    await expect(cell(page, 1, '08:00')).toBeVisible();
  };
  const storedSlots = async (club: { collection: (path: string) => Promise<{ data: Record<string, unknown> }[]> }) =>
    ((await club.collection('playerAvailabilities'))[0]?.data['slots'] as { id: string }[]).map(({ id }) => id);

  test('is edited by mouse and keyboard', async ({ club, visitAs }) => {
    const page = await visitAs('eva', { width: 1280 });
    await openWeek(page);
    await cell(page, 1, '08:00').hover();
    await page.mouse.down();
    await cell(page, 1, '10:00').hover();
    await cell(page, 2, '10:00').hover();
    await page.mouse.up();
    await cell(page, 2, '09:30').click();
    await cell(page, 1, '09:00').click();
    await expectAccessible(page);

    await cell(page, 1, '08:00').focus();
    for (const key of ['ArrowRight', 'ArrowRight', 'ArrowDown', 'Space']) await page.keyboard.press(key);
    await expect(layer(page).getByText('7 períodos de 30 min selecionados')).toBeVisible();
    await layer(page).getByRole('button', { name: 'Guardar horários' }).click();
    await expect(page.getByText('Disponibilidade guardada com sucesso.')).toBeVisible();
    expect(await storedSlots(club)).toEqual([
      'availability-1-0800-0900',
      'availability-1-0930-1030',
      'availability-2-0930-1030',
      'availability-3-0830-0900',
    ]);
  });

  test('selects on tap and scrolls on swipe', async ({ club, visitAs }) => {
    const page = await visitAs('filipe');
    await openWeek(page);
    await cell(page, 1, '09:00').tap();
    await cell(page, 3, '09:00').tap();
    await cell(page, 3, '09:00').tap();
    await expect(cell(page, 1, '09:00')).toHaveAttribute('aria-pressed', 'true');

    const box = await cell(page, 5, '11:00').boundingBox();
    const finger = await page.context().newCDPSession(page);
    const touch = (type: 'touchStart' | 'touchMove', up: number) =>
      finger.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: [{ x: (box?.x ?? 0) + 10, y: (box?.y ?? 0) + 10 - up }],
      });
    await touch('touchStart', 0);
    for (let up = 20; up <= 200; up += 20) await touch('touchMove', up);
    // Pause before lifting the finger: momentum scrolling would swallow the next tap.
    await page.waitForTimeout(200);
    await touch('touchMove', 200);
    await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    await expect(cell(page, 1, '08:00')).not.toBeInViewport();
    await expect(layer(page).getByText('1 período de 30 min selecionado')).toBeVisible();

    await layer(page).getByRole('button', { name: 'Guardar horários' }).tap();
    await expect(layer(page)).toBeHidden();
    expect(await storedSlots(club)).toEqual(['availability-1-0900-0930']);
  });
});

test('keeps typed data when offline, and saves it only once on a slow connection', async ({ club, visitAs }) => {
  const page = await visitAs('gil');
  await openProfile(page);
  await page.getByRole('button', { name: 'Editar dados' }).click();
  await layer(page).getByLabel('Alcunha').fill('Gigi');
  await layer(page).getByRole('button', { name: 'Género' }).click();
  await page.keyboard.press('Escape');
  await layer(page).getByRole('button', { name: 'Género' }).click();
  await page.getByText('Feminino').click();
  const save = layer(page).getByRole('button', { name: 'Guardar' });
  await page.context().setOffline(true);
  await save.click();
  await expect(layer(page).getByRole('alert')).toContainText('Verifica a internet e tenta de novo.');
  await expect(layer(page).getByLabel('Alcunha')).toHaveValue('Gigi');
  await page.context().setOffline(false);

  let writes = 0;
  await page.route('**/documents:commit*', async (route) => {
    if (route.request().postData()?.includes('Gigi')) writes++;
    await new Promise((resolve) => setTimeout(resolve, 1500));
    await route.continue();
  });
  await save.dblclick();
  await expect(layer(page).getByRole('button', { name: 'A guardar...' })).toBeDisabled();
  await expect(page.getByText('Perfil guardado com sucesso.')).toBeVisible();
  expect(writes).toBe(1);
  expect(await club.document('users/gil')).toMatchObject({ nickname: 'Gigi', gender: 'female' });
});

test('switches to the club of a selected league', async ({ club, visitAs }) => {
  const league = await club.document('leagues/liga-noturna');
  await club.write('leagues/liga-selvane', {
    ...league,
    id: 'liga-selvane',
    name: 'Liga Selvane',
    clubId: 'clube-selvane',
    clubAccountId: 'clube-selvane',
    accountId: 'clube-selvane',
  });
  await club.write('clubAccounts/clube-selvane/members/olga', {
    id: 'clube-selvane__olga',
    clubId: 'clube-selvane',
    userId: 'olga',
    role: 'club_admin',
    status: 'active',
  });
  const page = await visitAs('olga');
  await openProfile(page);
  // The same initials as on all other pages.
  await expect(page.getByRole('button', { name: 'Liga Selvane' })).toContainText('LS');
  await page.getByRole('button', { name: 'Liga Selvane' }).click();
  await expect(page.getByRole('button', { name: 'Liga Selvane' })).toBeDisabled();
  await page.locator('#tab-button-home').click();
  await expect(page.locator('app-league-topbar').getByText('Liga Selvane')).toBeVisible();
  expect(await page.evaluate(() => localStorage.getItem('tovalo-selected-club-id'))).toBe('clube-selvane');
});
