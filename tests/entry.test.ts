import type { Page, Request } from '@playwright/test';

import { blankPath, expect, expectAccessible, dropResponse, signIn, test } from './club';

const field = 'input[type=password]';

test('signs up a new player and verifies the email address', async ({ club, visit }) => {
  const page = await visit('/auth/login', { language: 'en-GB' });
  await page.getByRole('button', { name: 'Create account' }).first().click();
  await page.getByLabel('Name', { exact: true }).fill('Tovalo');
  await page.getByLabel('Nickname').fill('@Nê');
  await page.getByLabel('Email').fill('ines@clube.test');
  await page.locator(field).first().fill('Padel2026');
  await page.locator(field).last().fill('Padel2027');
  await expect(page.getByText('Passwords do not match.')).toBeVisible();
  await page.locator(field).last().fill('Padel2026');
  await expectAccessible(page);
  await page.locator('form button[type=submit]').first().click();
  await expect(page.getByText('“Tovalo” is reserved for the app’s own messages. Enter your own name.')).toBeVisible();
  await page.getByLabel('Name', { exact: true }).fill('Inês Prata');
  await page.locator('form button[type=submit]').first().click();

  await page.waitForURL('**/auth/verify-email**');
  await expect(page.getByText('ines@clube.test')).toBeVisible();
  const profiles = (await club.collection('users')).map(({ data }) => data);
  expect(profiles).toContainEqual(expect.objectContaining({ name: 'Inês Prata', nickname: 'Nê' }));
  await expectAccessible(page);
  await page.getByRole('button', { name: 'I have confirmed my email' }).click();
  await expect(page.getByRole('alert')).toContainText('This email is not confirmed yet.');
  const mailed = await club.mailedPath('ines@clube.test');
  await page.goto(mailed);
  await expect(page.getByRole('heading', { name: 'Email verified' })).toBeVisible();
  // A second tap on the link, here and on a device without the account.
  await page.goto(mailed);
  await expect(page.getByText('You are signed in with ines@clube.test, which is confirmed.')).toBeVisible();
  const other = await visit(mailed, { language: 'en-GB' });
  await expect(other.getByRole('heading', { name: 'Link already used' })).toBeVisible();
  await expectAccessible(other);
  await page.getByRole('button', { name: 'Sign in to Tovalo' }).click();
  await page.waitForURL('**/select-league?discover=1');
});

test('rejects an invite code for another email address before creating an account', async ({ club, visit }) => {
  const playerId = 'clube-marlume__player__zita';
  await club.write(`clubPlayers/${playerId}`, { clubId: 'clube-marlume', displayName: 'Zita Rocha' });
  const invite = { clubId: 'clube-marlume', playerId, email: 'zita@trabalho.test', shortCode: 'TVO-AB12C' };
  await club.write('clubInvites/clube-marlume-0123456789abcdef', { ...invite, status: 'pending' });
  await club.write('clubInviteCodes/TVO-AB12C', { clubInviteId: 'clube-marlume-0123456789abcdef' });
  const page = await visit('/auth/login?code=TVO-AB12C', { width: 390 });
  await page.getByRole('button', { name: 'Criar conta' }).first().click();
  await page.getByLabel('Nome', { exact: true }).fill('Zita Rocha');
  await page.getByLabel('Email').fill('zita@casa.test');
  for (const password of await page.locator(field).all()) await password.fill('Padel2026');
  await page.locator('form button[type=submit]').first().click();
  const answer = 'Este convite é para outro email. Usa o que o recebeu, ou pede a Clube Marlume um convite para este.';
  await expect(page.getByText(answer)).toBeInViewport({ ratio: 1 });
  await page.getByLabel('Email').fill('Zita@trabalho.test');
  await page.locator('form button[type=submit]').first().click();
  await page.waitForURL('**/auth/verify-email**');
});

test('asks for a new link after an expired one: to confirm an address, or to set a password', async ({ visit }) => {
  const page = await visit(blankPath);
  const expired = { status: 400, json: { error: { code: 400, message: 'EXPIRED_OOB_CODE' } } };
  await page.route('**/accounts:resetPassword*', (route) => route.fulfill(expired));
  await page.goto('/auth/action?mode=verifyEmail&oobCode=x');
  await expect(page.getByText('Esta ligação expirou. Entra com a tua conta para pedires uma nova.')).toBeVisible();
  await page.goto('/auth/action?mode=resetPassword&oobCode=x');
  await expect(page.getByText('Pede um novo email de recuperação de password.')).toBeVisible();
});

test('resets a forgotten password by a link that works only once', async ({ club, visit }) => {
  const page = await visit('/auth/login');
  // Playwright waits for a button with `aria-disabled`, but a tap on it says what is missing.
  await page.getByRole('button', { name: 'Recuperar password' }).click({ force: true });
  await expect(page.getByText('Escreve o teu email para recuperar a password.')).toBeVisible();
  await page.getByLabel('Email').fill('ana@clube.test');
  await page.getByRole('button', { name: 'Recuperar password' }).click();
  await expect(page.getByText('Enviámos um email de recuperação de password, se a conta existir.')).toBeVisible();

  const link = await club.mailedPath('ana@clube.test');
  await page.goto(link);
  await page.locator(field).first().fill('NovaBola7');
  await page.locator(field).last().fill('NovaBola7');
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Guardar password' }).click();
  await expect(page.getByRole('heading', { name: 'Password alterada' })).toBeVisible();

  await page.goto(link);
  await expect(page.getByText('Esta ligação já foi utilizada ou não é válida. Pede um novo email.')).toBeVisible();
  await page.getByRole('button', { name: 'Voltar à entrada' }).click();
  await signIn(page, 'ana@clube.test', 'NovaBola7');
  await page.waitForURL('**/app/home');
});

test('explains a failed sign-in and keeps the typed text', async ({ visit }) => {
  const page = await visit('/auth/login');
  await expectAccessible(page);
  await signIn(page, 'ana@clube.test', 'errada');
  await expect(page.getByText('Email ou password incorretos.')).toBeInViewport({ ratio: 1 });
  await expect(page.getByLabel('Email')).toHaveValue('ana@clube.test');
  await page.context().setOffline(true);
  await page.locator('form button[type=submit]').first().click();
  await expect(page.getByText('Não foi possível ligar ao servidor neste momento.')).toBeVisible();
  await page.context().setOffline(false);
  await page.locator(field).first().fill('Padel2026');
  await page.locator('form button[type=submit]').first().click();
  await page.waitForURL('**/app/home');
});

const inviteTo = (email: string, changes: Record<string, unknown> = {}) => ({
  id: 'convite',
  clubId: 'clube-marlume',
  playerId: 'cartao-ines',
  email,
  normalizedEmail: email,
  status: 'pending',
  shortCode: 'TVO-8K4M2',
  token: 'segredo',
  createdAt: new Date().toISOString(),
  ...changes,
});

test('shows a sign-in error below the fold as a floating message until the next key press', async ({ visit }) => {
  const page = await visit('/auth/login');
  await page.setViewportSize({ width: 390, height: 260 });
  await page.locator('input[type=password]').first().fill('errada');
  await page.locator('input[type=email]').first().fill('ana@clube.test');
  await page.locator('input[type=email]').first().press('Enter');
  await expect(page.getByText('Email ou password incorretos.')).toBeInViewport({ ratio: 1 });
  await expect(page.locator('.afloat')).toHaveCount(1);
  await page.locator(field).first().press('End');
  await expect(page.locator('.afloat')).toHaveCount(0);
});

test('enables the submit button in the same frame as the last keystroke', async ({ visit }) => {
  const page = await visit('/auth/login');
  await page.locator('input[type=password]').first().waitFor();
  const isOpen = await page.evaluate(() => {
    for (const [kind, text] of Object.entries({ email: 'ana@clube.test', password: 'Padel2026' })) {
      const input = document.querySelector<HTMLInputElement>(`input[type=${kind}]`)!;
      input.value = text;
      input.dispatchEvent(new Event('input', { bubbles: true }));
      input.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
    }
    return !document.querySelector<HTMLButtonElement>('button[type=submit]')!.disabled;
  });
  expect(isOpen).toBe(true);
});

test('shows no sign-in form for an unknown invite', async ({ visit }) => {
  const page = await visit('/auth/login?invite=nada&clubInviteId=nada');
  await expect(page.getByText('Convite não encontrado.')).toBeInViewport({ ratio: 1 });
  await expect(page.locator('input[type=email]')).toHaveCount(0);
  await page.getByRole('button', { name: 'Continuar sem o convite' }).click();
  await expect(page.locator('input[type=email]').first()).toBeVisible();
});

test.describe('an invite', () => {
  test.beforeEach(async ({ club }) => {
    const code = { clubInviteId: 'convite', clubId: 'clube-marlume', normalizedEmail: 'nuno@clube.test' };
    const card = { id: 'cartao-ines', clubId: 'clube-marlume', displayName: 'Nuno Lima', activeLeagueIds: [] };
    await club.write('clubInviteCodes/TVO-8K4M2', code);
    await club.write('clubPlayers/cartao-ines', { ...card, accountStatus: 'invited' });
  });

  test('is found by its typed code and accepted at sign-in', async ({ club, visit }) => {
    await club.write('clubInvites/convite', inviteTo('nuno@clube.test'));
    const page = await visit('/auth/login');
    await page.getByLabel('Tenho código de convite').fill('tvo 8k4m2');
    await page.getByRole('button', { name: 'Usar' }).click();
    await expect(page.getByText('Convite para Nuno: Clube Marlume.')).toBeVisible();
    await expect(page.getByText('nuno@clube.test')).toHaveCount(0);
    await expectAccessible(page);
    await signIn(page, 'nuno@clube.test');
    await page.waitForURL('**/app/home');
    expect(await club.document('clubPlayers/cartao-ines')).toMatchObject({ userId: 'nuno', accountStatus: 'active' });
    expect(await club.document('clubInvites/convite')).toMatchObject({ status: 'accepted' });
  });

  for (const [way, open] of Object.entries({
    'by its link': (page: Page) => page.goto('/auth/login?invite=segredo&clubInviteId=convite'),
    'by its code': (page: Page) => page.goto('/auth/login?code=TVO-8K4M2'),
  })) {
    test(`opened ${way} leads into the club, even if the response to the acceptance is lost`, async ({
      club,
      visitAs,
    }) => {
      await club.write('clubInvites/convite', inviteTo('nuno@clube.test'));
      const page = await visitAs('nuno', { path: blankPath });
      const isAnswer = (request: Request) => request.postData()?.includes('"accepted"') === true;
      await dropResponse(page, '**/documents:commit*', isAnswer);
      await open(page);
      await page.waitForURL('**/app/home');
      expect(await club.document('clubInvites/convite')).toMatchObject({ status: 'accepted' });
    });
  }

  for (const [way, path] of [
    ['by its link', '/auth/login?invite=segredo&clubInviteId=convite'],
    ['by its code', '/auth/login?code=TVO-8K4M2'],
  ]) {
    test(`opened ${way} by an older account lets it verify its address first`, async ({ club, visitAs }) => {
      await club.hook('PATCH', 'accounts/nuno', { emailVerified: false });
      await club.write('clubInvites/convite', inviteTo('nuno@clube.test'));
      const page = await visitAs('nuno', { path });
      await expect(page.getByText('Enviámos uma nova ligação de confirmação.')).toBeVisible();
      await page.goto(await club.mailedPath('nuno@clube.test'));
      await page.getByRole('button', { name: 'Entrar na Tovalo' }).click();
      await page.waitForURL('**/app/home');
      expect(await club.document('clubInvites/convite')).toMatchObject({ status: 'accepted' });
    });
  }

  test('accepted in the club search is no longer offered, even if the response is lost', async ({ club, visitAs }) => {
    await club.write('clubInvites/convite', inviteTo('nuno@clube.test'));
    const page = await visitAs('nuno', { path: '/select-league?discover=1' });
    await dropResponse(page, '**/acceptDirectClubInvite');
    await page.locator('.row', { hasText: 'Clube Marlume' }).getByRole('button').click();
    await page.getByRole('alertdialog').getByRole('button', { name: 'Aceitar convite' }).click();
    await expect.poll(async () => (await club.document('clubPlayers/cartao-ines'))['userId']).toBe('nuno');
    await expect(page.getByRole('button', { name: 'Aceitar convite' })).toHaveCount(0);
    await expect(page.getByRole('alert')).toHaveCount(0);
  });

  test('accepted in the club search leads into the club', async ({ club, visitAs }) => {
    await club.write('clubInvites/convite', inviteTo('nuno@clube.test'));
    const page = await visitAs('nuno', { path: '/select-league?discover=1' });
    await page.locator('.row', { hasText: 'Clube Marlume' }).getByRole('button').click();
    await page.getByRole('alertdialog').getByRole('button', { name: 'Aceitar convite' }).click();
    await page.getByRole('button', { name: 'Entrar em Clube Marlume' }).click();
    await page.waitForURL('**/app/home');
  });

  test('for another address can be dropped or replaced by another code', async ({ club, visit }) => {
    await club.write('clubInvites/convite', inviteTo('ines@clube.test'));
    const ofNuno = { ...inviteTo('nuno@clube.test'), id: 'outro', shortCode: 'TVO-9K4M2', token: 'outro' };
    await club.write('clubInvites/outro', { ...ofNuno, playerId: 'cartao-nuno' });
    await club.write('clubPlayers/cartao-nuno', {
      clubId: 'clube-marlume',
      displayName: 'Nuno',
      accountStatus: 'invited',
    });
    await club.write('clubInviteCodes/TVO-9K4M2', { clubInviteId: 'outro', normalizedEmail: 'nuno@clube.test' });
    const page = await visit('/auth/login');
    const use = async (code: string) => {
      await page.getByLabel('Tenho código de convite').fill(code);
      await page.getByRole('button', { name: 'Usar' }).click();
    };
    const goOn = page.getByRole('button', { name: 'Continuar sem o convite' });
    await use('TVO-8K4M2');
    await page.locator('input[type=email]').first().fill('nuno@clube.test');
    await goOn.click();
    await expect(page.locator('input[type=email]').first()).toHaveValue('nuno@clube.test');
    await expect(page.getByLabel('Tenho código de convite')).toHaveValue('');

    await use('TVO-8K4M2');
    await signIn(page, 'nuno@clube.test');
    await expect(page.getByText('Este convite é para outro email.')).toBeInViewport();
    await expect(goOn).toBeVisible();
    await expectAccessible(page);
    await use('TVO-9K4M2');
    await page.waitForURL('**/app/home');
    expect(await club.document('clubInvites/outro')).toMatchObject({ status: 'accepted' });
    expect(await club.document('clubInvites/convite')).toMatchObject({ status: 'pending' });
  });

  test('shows no form after the email address is confirmed, also on a broken connection', async ({ club, visit }) => {
    await club.write('clubInvites/convite', inviteTo('ines@clube.test'));
    const page = await visit('/auth/login?invite=segredo&clubInviteId=convite');
    await expect(page.getByText('Este convite só pode ser aceite com ines@clube.test.')).toBeVisible();
    await page.getByLabel('Nome', { exact: true }).fill('Inês Prata');
    for (const password of await page.locator(field).all()) await password.fill('Padel2026');
    await page.locator('form button[type=submit]').first().click();
    await page.waitForURL('**/auth/verify-email**');
    await page.goto(await club.mailedPath('ines@clube.test'));
    let goOn = (): void => undefined;
    const seen = new Promise<void>((resolve) => (goOn = resolve));
    const address = '**/readClubInvite';
    let lost = 0;
    await page.route(address, (route) => ++lost && route.abort('internetdisconnected'));
    await page.getByRole('button', { name: 'Entrar na Tovalo' }).click();
    // The app keeps retrying while the connection fails.
    await expect.poll(() => lost, { timeout: 40_000 }).toBeGreaterThan(6);
    await page.unroute(address);
    await page.route(address, (route) => seen.then(() => route.continue()));
    await expect(page.getByText('A aceitar o convite...')).toBeVisible();
    await expect(page.locator(field)).toHaveCount(0);
    await expectAccessible(page);
    goOn();
    await page.waitForURL('**/app/home');
  });

  test('that has expired says so on each page and names the admin who can send a new one', async ({ club, visit }) => {
    const ended = { expiresAt: '2020-01-01T00:00:00.000Z', invitedByName: 'Olga Matos', clubName: 'Clube Marlume' };
    await club.write('clubInvites/convite', inviteTo('nuno@clube.test', ended));
    const page = await visit('/invite/TVO-8K4M2?invite=segredo&clubInviteId=convite');
    const reason = page.getByText('Este convite expirou.').first();
    await expect(reason).toContainText('Quem te convidou: Olga Matos, Clube Marlume.');
    await expect(page.getByRole('link', { name: 'Continuar no browser' })).toHaveCount(0);
    await expectAccessible(page);
    await page.getByRole('link', { name: 'Continuar sem o convite' }).click();
    await expect(page.locator(field).first()).toBeVisible();
    await page.goto('/auth/login?invite=segredo&clubInviteId=convite');
    await expect(reason).toContainText('Quem te convidou: Olga Matos, Clube Marlume.');
    await expect(page.locator(field)).toHaveCount(0);
  });

  test('into a suspended club says so on each page, and works once the club is open again', async ({ club, visit }) => {
    const open = await club.document('clubAccounts/clube-marlume');
    await club.write('clubAccounts/clube-marlume', { ...open, status: 'suspended' });
    await club.write('clubInvites/convite', inviteTo('nuno@clube.test'));
    const page = await visit('/invite/TVO-8K4M2?invite=segredo&clubInviteId=convite');
    const reason = page.getByText('Este clube está suspenso.').first();
    await expect(reason).toBeVisible();
    await page.goto('/auth/login?code=TVO-8K4M2');
    await expect(reason).toBeVisible();
    const older = { leagueId: 'liga-de-verao', email: 'nuno@clube.test', expiresAt: '2999-01-01T00:00:00.000Z' };
    await club.write('playerInvites/antigo', { ...older, status: 'pending' });
    await page.goto('/auth/login?invite=antigo');
    await expect(reason).toBeVisible();
    await page.goto('/auth/login');
    await page.getByLabel('Tenho código de convite').fill('TVO-8K4M2');
    await page.getByRole('button', { name: 'Usar' }).click();
    await expect(reason).toBeVisible();
    await page.goto('/auth/login?invite=segredo&clubInviteId=convite');
    await expect(reason).toBeVisible();
    await expect(page.locator(field)).toHaveCount(0);
    await expectAccessible(page);
    await club.write('clubAccounts/clube-marlume', open);
    await page.reload();
    await expect(page.locator(field).first()).toBeVisible();
  });

  test('that could not be loaded appears once the connection is back', async ({ club, visit }) => {
    await club.write('clubInvites/convite', inviteTo('nuno@clube.test'));
    const page = await visit('/auth/login');
    const address = '**/readClubInvite';
    await page.route(address, (route) => route.abort('internetdisconnected'));
    await page.goto('/auth/login?invite=segredo&clubInviteId=convite');
    await expect(page.getByText('Verifica a internet e tenta de novo.').first()).toBeVisible();
    await page.unroute(address);
    await expect(page.locator('input[type=email]')).toHaveValue('nuno@clube.test');
    await expect(page.getByText('Verifica a internet')).toHaveCount(0);
  });

  test('that was already accepted says so instead of showing the form', async ({ club, visit }) => {
    await club.write('clubInvites/convite', inviteTo('nuno@clube.test', { status: 'accepted' }));
    const page = await visit('/auth/login?invite=segredo&clubInviteId=convite');
    await expect(page.getByText('Convite já aceite')).toBeVisible();
    await expect(page.locator(field)).toHaveCount(0);
    await expectAccessible(page);
  });

  test('for another address says so, and lets a signed-in user continue without it', async ({ club, visitAs }) => {
    await club.write('clubInvites/convite', inviteTo('nuno@clube.test'));
    const path = '/auth/login?invite=segredo&clubInviteId=convite';
    const page = await visitAs('sofia', { path });
    await expect(page.getByText('Este convite foi enviado para nuno@clube.test.').first()).toBeVisible();
    const goOn = page.getByRole('button', { name: 'Continuar sem o convite' });
    await goOn.click();
    await page.waitForURL('**/app/**');

    const code = { clubInviteId: 'convite', clubId: 'clube-marlume', normalizedEmail: 'nuno@clube.test' };
    await club.write('clubInviteCodes/TVO-8K4M2', code);
    await page.goto('/auth/login?code=TVO-8K4M2');
    await expect(page.getByText('Este convite é para outro email.').first()).toBeVisible();
    await goOn.click();
    await page.waitForURL('**/app/**');
    expect(await club.document('clubInvites/convite')).toMatchObject({ status: 'pending' });
  });
});

test('passes the code from the landing page of an invite to the sign-in', async ({ visit }) => {
  const page = await visit('/invite/tvo8k4m2?invite=segredo');
  await expect(page.getByText('TVO-8K4M2')).toBeVisible();
  await expectAccessible(page);
  await page.getByRole('link', { name: 'Continuar no browser' }).click();
  await page.waitForURL('**/auth/login?invite=segredo&code=TVO-8K4M2');
});
