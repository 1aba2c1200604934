import type { Page } from '@playwright/test';

import { expect, expectAccessible, test } from './club';

const patient = { timeout: 40_000 };
const section = (page: Page, name: string) => page.locator('app-admin-navigation').getByRole('button', { name });

test('applies an admin’s promotion, permissions and removal at once, in the open app and in the access rules', async ({
  club,
  visitAs,
}) => {
  const [olga, bruno] = await Promise.all([
    visitAs('olga', { path: '/app/admin', width: 1280 }),
    visitAs('bruno', { width: 1280 }),
  ]);
  const adminTab = bruno.getByRole('tab', { name: 'Admin' });
  await expect(bruno.getByRole('tab', { name: 'Liga' })).toBeVisible(patient);
  await expect(adminTab).toBeHidden();

  await section(olga, 'Roles & Permissões').click(patient);
  const roles = olga.locator('app-admin-roles-section');
  const dialog = olga.locator('dialog.app-dialog:visible');
  await roles.getByRole('button', { name: 'Promover a Administrador da Liga' }).click(patient);
  await dialog.getByRole('radio', { name: 'Bruno Sá' }).check();
  await expectAccessible(olga);
  const promote = dialog.getByRole('button', { name: 'Promover' });
  const allow = await club.refuse('commit');
  await promote.click();
  await expect(dialog.getByRole('alert')).toBeVisible();
  await allow();
  await promote.click();
  const row = roles.locator('[data-admin-user-id=bruno]');
  await expect(row).toContainText('Liga Admin', patient);

  // The admin tab appears without a restart.
  await adminTab.click(patient);
  await section(bruno, 'Jogos').click(patient);
  const result = bruno.locator('app-result-card', { hasText: 'Eva' });
  await expect(result).toBeVisible(patient);

  await roles.getByRole('tab', { name: 'Matriz de permissões' }).click();
  // Both sections let admins validate results.
  await roles.getByRole('switch', { name: 'Resumo' }).click();
  await roles.getByRole('switch', { name: 'Jogos & Validação' }).click();
  await roles.getByRole('switch', { name: 'Apagar jogadores permanentemente' }).click();
  const alert = olga.getByRole('alertdialog');
  await expect(alert).toContainText('Requer permissão para desativar / reativar jogadores.');
  await alert.getByRole('button', { name: 'Entendi' }).click();
  await expect(alert).toBeHidden();
  await expectAccessible(olga);
  await roles.getByRole('button', { name: 'Guardar permissões' }).click();
  await expect
    .poll(async () => (await club.collection('adminAuditLogs')).map(({ data }) => data['action']).sort())
    .toEqual(['admin_permissions.updated', 'league_admin.promoted']);

  // The section disappears from the open dashboard, and the access rules refuse it.
  await expect(bruno.getByText('Não tens permissão para aceder a esta secção.')).toBeVisible(patient);
  await expect(result).toBeHidden(patient);
  await expect(section(bruno, 'Jogadores & Divisões')).toBeEnabled();
  await expect(bruno.locator('app-admin-navigation button:enabled', { hasText: 'Validação e ações' })).toHaveCount(0);
  const rights = () =>
    club.document('rights/bruno') as Promise<{ may: Record<string, string[]>; runsLeagueIds: string[] }>;
  await expect.poll(async () => (await rights()).may['clube-marlume']).not.toContain('matches');
  expect((await rights()).may['clube-marlume']).toContain('players');

  // Bruno also created this league, which made him its admin.
  const inLeague = await club.document('leagueMembers/liga-de-verao__bruno');
  await club.write('leagueMembers/liga-de-verao__bruno', { ...inLeague, role: 'league_admin' });
  await roles.getByRole('tab', { name: 'Admins da liga' }).click();
  await row.getByRole('button', { name: 'Remover Liga Admin' }).click();
  await expect(alert).toContainText('Bruno Sá continuará como jogador');
  await alert.getByRole('button', { name: 'Remover Liga Admin' }).click();
  await expect(row).toBeHidden(patient);
  await expect(adminTab).toBeHidden(patient);
  await bruno.goto('/app/home');
  await expect(bruno.getByRole('tab', { name: 'Liga' })).toBeVisible(patient);
  await expect(adminTab).toBeHidden();
  await expect.poll(async () => (await rights()).runsLeagueIds).toEqual([]);
});
