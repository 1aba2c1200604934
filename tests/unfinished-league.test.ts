import { enterLeague, expect, expectAccessible, finishLeague, test } from './club';
import { restartKilled } from './offline-phone';

test.use({ seed: 'vazio' });

test('leads an admin back to a league whose creation the phone has interrupted', async ({ club, visitAs }) => {
  const page = await visitAs('olga', { path: '/app/admin' });
  const phone = page.context();
  await phone.route('**/documents:commit*', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1000));
    await route.continue().catch(() => undefined);
  });
  const players = Array.from({ length: 30 }, (_, index) => `Jogador ${index + 1};;;;1`).join('\n');
  await finishLeague(await enterLeague(page, 'Liga Verão', players));
  await expect.poll(async () => (await club.collection('leagues')).length).toBe(1);

  const later = await restartKilled(page);
  await phone.unroute('**/documents:commit*');
  const title = 'Preparação por concluir';
  const task = later.getByRole('region', { name: 'Atenção' });
  await expect(task).toContainText(title);
  await expect(task).toContainText('Liga Verão');
  await expect(task).not.toContainText('Tudo controlado');
  await expectAccessible(later);
  await task.getByRole('link', { name: /Liga Verão/ }).click();
  const wizard = later.locator('dialog.app-dialog:visible');
  await expect(wizard.getByRole('textbox', { name: 'Importar jogadores' })).toHaveValue(players);
  await wizard.getByRole('button', { name: 'Fechar assistente' }).click();
  const league = later.locator('app-league-row');
  await expect(league).toContainText('A gravação desta liga ficou a meio.');
  await expect(league.getByRole('button', { name: 'Concluir preparação' })).toBeEnabled();
  for (const section of ['Jogadores & Divisões', 'Estrutura & Regras']) {
    await later.getByRole('button', { name: 'Navegação' }).click();
    await later.getByRole('button', { name: section }).click();
    await expect(later.locator('app-unfinished-league')).toContainText(title);
    await expect(later.locator('app-division-card')).toHaveCount(0);
  }
  await expectAccessible(later);
  await later.getByRole('button', { name: 'Concluir preparação' }).click();
  await finishLeague(wizard);
  await later.getByRole('button', { name: 'Ir para Jogadores & Divisões' }).click();
  await expect(later.locator('app-directory-pane')).toContainText('Jogador 1');
  await expect(later.locator('app-unfinished-league')).toHaveCount(0);
  await later.getByRole('tab', { name: 'Home' }).click();
  await expect(task).toContainText('Tudo controlado');
});
