import type { Page } from '@playwright/test';

import { enterLeague, expect, expectAccessible, finishLeague, signIn, slowAccounts, test } from './club';

const layer = 'dialog.app-dialog:visible';

test('creates a club with its owner, suspends and reactivates it, and deletes it only if it is empty', async ({
  club,
  visit,
}) => {
  const admin = await visit('/platform/clubs', { width: 1280 });
  await expect(admin).toHaveURL(/\/platform\/login$/);
  await signIn(admin, 'olga@clube.test');
  await expect(admin.getByText('Esta conta não tem acesso à administração da plataforma.')).toBeVisible();
  await admin.getByRole('button', { name: 'Terminar sessão' }).click();
  await expectAccessible(admin);
  const lost = { to: 'rui@clube.test', status: 'failed', cause: 'refused', reason: '550 no such mailbox' };
  await club.write('mails/lost', { ...lost, failedAt: new Date().toISOString() });
  await signIn(admin, 'plataforma@clube.test');
  await expect(admin.getByText('550 no such mailbox')).toBeVisible();

  await admin.getByRole('button', { name: '+ Criar clube' }).click();
  await admin.getByLabel('Nome do clube').fill('Ténis & Padel  Verdal');
  await expect(admin.getByLabel('Identificador')).toHaveValue('tenis-padel-verdal');
  await admin.getByLabel('Nome', { exact: true }).fill('Teresa Lobo');
  await admin.getByLabel('Email').fill(' Teresa@verdal.test ');
  await expectAccessible(admin);
  await admin.getByRole('button', { name: 'Criar clube', exact: true }).click();
  await expect(admin.getByText('Clube criado e convite enviado ao Club Owner.')).toBeVisible();
  await expectAccessible(admin);

  const owner = await visit(await club.mailedPath('teresa@verdal.test'));
  await owner.locator('input[type=password]').first().fill('Verdal2026!');
  await owner.locator('input[type=password]').last().fill('Verdal2026!');
  await owner.getByRole('button', { name: 'Guardar password' }).click();
  await expect(owner.getByRole('heading', { name: 'Password alterada' })).toBeVisible();
  await owner.getByRole('button', { name: 'Entrar na Tovalo' }).click();
  await signIn(owner, 'teresa@verdal.test', 'Verdal2026!');
  await owner.waitForURL('**/app/admin');

  const card = admin.locator('app-club-card', { hasText: 'tenis-padel-verdal' });
  await card.getByRole('button', { name: 'Suspender' }).click();
  await confirm(admin, 'Suspender');
  await expect(card.getByText('Suspenso')).toBeVisible();
  // The owner's open dashboard closes by itself and can't be opened again.
  await owner.waitForURL('**/select-league?discover=1');
  await owner.goto('/app/admin');
  await owner.waitForURL('**/select-league?discover=1');

  await card.getByRole('button', { name: 'Reativar' }).click();
  await confirm(admin, 'Reativar');
  await expect(card.getByText('Ativo')).toBeVisible();
  await owner.goto('/app/admin');
  await expect(owner).toHaveURL(/\/app\/admin$/);

  const marlume = admin.locator('app-club-card', { hasText: 'clube-marlume' });
  for (const [shown, emptied] of [
    [marlume, false],
    [card, true],
  ] as const) {
    await shown.getByRole('button', { name: 'Suspender' }).click();
    await confirm(admin, 'Suspender');
    await shown.getByRole('button', { name: 'Apagar definitivamente' }).click();
    const dialog = admin.locator(layer);
    const remove = dialog.getByRole('button', { name: 'Apagar definitivamente' });
    await expect(remove).toBeDisabled();
    if (emptied) {
      await dialog.getByRole('textbox').fill('tenis-padel-verdal');
      await remove.click();
    } else {
      await expect(dialog.getByText('A eliminação permanente está bloqueada')).toBeVisible();
      await dialog.getByRole('button', { name: 'Cancelar' }).click();
    }
    await expect(dialog).toHaveCount(0);
  }
  await expect(card).toHaveCount(0);
});

test('opens a support session in a new window by a single-use link, and leaves no access behind', async ({ visit }) => {
  const admin = await visit('/platform/login', { width: 1280 });
  await signIn(admin, 'plataforma@clube.test');
  const marlume = admin.locator('app-club-card', { hasText: 'clube-marlume' });
  await marlume.getByRole('button', { name: 'Abrir em suporte' }).click();
  await admin.getByLabel('Motivo do acesso').fill('Rever o calendário');
  const opening = admin.context().waitForEvent('page');
  const entering = admin.context().waitForEvent('request', (request) => /\/support\/[^/]+\/[^/]+$/.test(request.url()));
  await admin.locator(layer).getByRole('button', { name: 'Abrir em suporte' }).click();
  const inside = await opening;
  const link = (await entering).url();
  await inside.waitForURL('**/app/admin');
  await expect(inside.getByText('Modo de suporte · Clube Marlume')).toBeVisible();
  // A support session can open every section.
  await expect(inside.locator('app-admin-navigation button:enabled')).toHaveCount(10);
  expect(await inside.evaluate(() => [window.opener, localStorage.getItem('tovalo-selected-club-id')])).toEqual([
    null,
    null,
  ]);

  // The link can't be used again.
  const finder = await visit(new URL(link).pathname);
  await expect(finder.getByText('Esta ligação de suporte já foi utilizada')).toBeVisible();
  await expectAccessible(finder);

  // A slow connection does not end the session.
  await slowAccounts(inside, 5);
  await inside.reload();
  await expect(inside.getByText('Modo de suporte · Clube Marlume')).toBeVisible();
  await expect(inside).toHaveURL(/\/app\/admin$/);
  await inside.getByRole('button', { name: 'Terminar' }).click();
  await inside.waitForURL('**/platform/clubs');
  await inside.goto('/app/admin');
  await expect(inside).not.toHaveURL(/\/app\/admin$/);
});

async function confirm(page: Page, action: string): Promise<void> {
  await page.locator(layer).getByRole('button', { name: action }).click();
  await expect(page.locator(layer)).toHaveCount(0);
}

test('lets a support session create a league, but not change the club’s chats', async ({ club, visit }) => {
  const matchId = 'liga-de-verao-season-1-division-2-round-2-match-1';
  const channel = await club.document('chats/liga-de-verao__division__liga-de-verao-season-1-division-2');
  const id = `liga-de-verao__match__${matchId}`;
  await club.write(`chats/${id}`, { ...channel, id, type: 'match', accessMode: 'players', matchId, messageCount: 0 });
  const admin = await visit('/platform/login', { width: 1280 });
  await signIn(admin, 'plataforma@clube.test');
  await admin
    .locator('app-club-card', { hasText: 'clube-marlume' })
    .getByRole('button', { name: 'Abrir em suporte' })
    .click();
  await admin.getByLabel('Motivo do acesso').fill('Preparar uma liga');
  const opening = admin.context().waitForEvent('page');
  await admin.locator(layer).getByRole('button', { name: 'Abrir em suporte' }).click();
  const inside = await opening;
  const menu = inside.locator('app-admin-navigation');
  await expect(inside.locator('app-next-matches-panel app-match-row').first()).toBeVisible();
  await expect(inside.getByRole('button', { name: 'Publicar' })).toHaveCount(0);

  await menu.getByRole('button', { name: 'Chat & Canais' }).click();
  // Each league has a channel with this name.
  await inside
    .getByRole('button', { name: /Divisão 1/ })
    .first()
    .click();
  await expect(inside.locator(layer)).toContainText('Divisão 1');
  await expect(inside.getByRole('button', { name: /^(Editar|Criar canal)$/ })).toHaveCount(0);
  await inside.keyboard.press('Escape');

  // The app must not attempt writes that the access rules refuse, because the user would wait for the retries.
  const refused: string[] = [];
  inside.on('response', (response) => {
    if (response.status() === 403 && response.url().includes(':commit'))
      refused.push(String(response.request().postData()));
  });
  await menu.getByRole('button', { name: /^Jogos/ }).click();
  await inside.getByRole('button', { name: 'Confirmar já' }).click();
  await inside.getByRole('alertdialog').getByRole('button', { name: 'Validar e fechar' }).click();
  await expect(inside.getByText(/^Jogo validado e fechado/)).toBeVisible();
  expect(refused).toEqual([]);

  await menu.getByRole('button', { name: 'Configuração da Liga' }).click();
  const wizard = await enterLeague(inside, 'Liga da Foz');
  await finishLeague(wizard);
  await expect(wizard).toContainText('Liga preparada.');
});
