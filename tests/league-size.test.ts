import type { Page } from '@playwright/test';

import { enterLeague, expect, finishLeague, test } from './club';

test.use({ seed: 'vazio' });

const names = ['Ana', 'Ben', 'Diego', 'Eva', 'Filipe', 'Gil', 'Lara', 'Nuno', 'Rita', 'Sara', 'Tiago'];
const placed = names.map((name, index) => `${name} Sol; ; ; na liga; ${index < 8 ? 1 : 2}`);
const players = [...placed, 'Mar, Xana 🎾'].join('\n');

async function openSection(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name: 'Navegação' }).click();
  await page.locator('app-admin-navigation').getByRole('button', { name }).click();
}

test('shrinks a league for eighty players to fit eleven', async ({ club, visitAs }) => {
  const olga = await visitAs('olga');
  const dialog = await enterLeague(olga, 'Liga Sol', players);
  const goOn = dialog.getByRole('button', { name: 'Continuar' });
  await goOn.click();
  await expect(dialog).toContainText('Diz primeiro como se leem os nomes da lista.');
  await dialog.getByRole('button', { name: 'Xana Mar', exact: true }).click();
  await goOn.click();
  await expect(dialog.getByText('falta 1 para 3 divisões de 4')).toBeVisible();
  await expect(dialog.getByRole('button', { name: 'Usar 3 divisões de 4, com 3 jornadas' })).toBeVisible();
  await expect(dialog).toContainText(/Jornadas por época\s*7/);
  await dialog.getByRole('button', { name: 'Concluir setup' }).click();
  await olga.getByRole('button', { name: 'Sim, continuar' }).click();
  await expect(olga.locator('app-league-row')).toBeVisible();

  await openSection(olga, 'Jogadores & Divisões');
  await expect(olga.locator('app-directory-pane')).toContainText('Ana Sol');
  await olga.getByRole('button', { name: /^Divisões/ }).click();
  await expect(olga.getByRole('button', { name: 'Confirmar plantéis e continuar' })).toBeDisabled();
  await olga.getByRole('button', { name: 'Ver quem está sem divisão' }).click();
  await expect(olga.locator('app-directory-pane')).toContainText('Xana Mar');
  await expect(olga.locator('app-directory-pane')).not.toContainText('Ana Sol');
  await expect(olga.getByRole('button', { name: 'Sem divisão 2', pressed: true })).toBeInViewport();
  await olga.getByRole('button', { name: /^Divisões/ }).click();
  await olga.getByRole('button', { name: 'Mudar o tamanho da liga' }).click();
  await olga.getByRole('button', { name: 'Usar 1 divisão de 8' }).click();
  await expect(olga.getByRole('button', { name: 'Usar 1 divisão de 8' })).toBeHidden();
  await expect(olga.getByRole('button', { name: 'Passar 3 jogadores a suplentes' })).toBeHidden();
  await olga.getByRole('button', { name: 'Guardar alterações' }).click();
  await expect(dialog).toContainText('A liga passa de 10 divisões de 8 para 1 divisão de 8.');
  await expect(dialog).toContainText('Cada divisão joga 7 jornadas.');
  await expect(dialog).toContainText('3 jogadores passam a suplentes: Rita Sol, Sara Sol e Tiago Sol.');
  await dialog.getByRole('button', { name: 'Aplicar já' }).click();
  await expect(olga.getByText('Regras aplicadas a esta época: 1 divisão de 8.')).toBeVisible();

  // The section now opens with the button for the next step.
  await openSection(olga, 'Jogadores & Divisões');
  await olga.getByRole('button', { name: 'Confirmar plantéis e continuar' }).click();
  await expect(olga.getByRole('alertdialog')).toContainText('Cada divisão joga 7 jornadas.');
  await olga.getByRole('alertdialog').getByRole('button', { name: 'Confirmar e continuar' }).click();
  await expect(dialog).toContainText('Cada divisão joga 7 jornadas.');
  await dialog.getByRole('button', { name: 'Gerar calendário e iniciar época' }).click();
  await expect(olga.locator('app-action-toast')).toContainText('14 jogos');
  const places = (await club.collection('divisionMembers')).map(({ data }) => data);
  const waiting = places.filter(({ leagueStatus }) => leagueStatus === 'substitute');
  expect(waiting.map(({ displayName }) => displayName).sort()).toEqual(['Rita Sol', 'Sara Sol', 'Tiago Sol']);
});

test('leads to the substitutes who can fill a larger league', async ({ visitAs }) => {
  const olga = await visitAs('olga');
  const eight = (surname: string) => [...'ABCDEFGH'].map((letter) => `${letter}na ${surname}`);
  const list = [...eight('Sol').map((name) => `${name};;;;1`), ...eight('Luz').map((name) => `${name};;;suplente`)];
  await finishLeague(await enterLeague(olga, 'Liga Sol', list.join('\n'), { 'Número de divisões': '1' }));
  await openSection(olga, 'Estrutura & Regras');
  await olga.getByLabel('Número de divisões').fill('3');
  await expect(olga.getByRole('button', { name: 'Usar 1 divisão de 8' })).toBeVisible();
  await olga.getByLabel('Número de divisões').fill('2');
  await expect(olga.getByRole('button', { name: 'Usar 1 divisão de 8' })).toBeHidden();
  await olga.getByRole('button', { name: 'Guardar alterações' }).click();
  await olga.getByRole('button', { name: 'Aplicar já' }).click();
  await expect(olga.getByText('Regras aplicadas a esta época: 2 divisões de 8.')).toBeVisible();
  await olga.getByRole('button', { name: 'Ver quem está sem divisão' }).click();
  await expect(olga.locator('app-directory-pane')).toContainText('Ana Luz');
  await expect(olga.locator('app-directory-pane')).not.toContainText('Ana Sol');
  await olga.getByRole('button', { name: /^Divisões/ }).click();
  await olga.getByRole('button', { name: 'Ver quem está sem divisão' }).click();
  await expect(olga.locator('app-directory-pane')).toContainText('Ana Luz');
});

test('leads from the rules to the form for a missing player', async ({ visitAs }) => {
  const olga = await visitAs('olga');
  const list = names.slice(0, 7).map((name) => `${name} Sol;;;;1`);
  await finishLeague(await enterLeague(olga, 'Liga Sol', list.join('\n'), { 'Número de divisões': '1' }));
  await openSection(olga, 'Estrutura & Regras');
  await olga.getByRole('button', { name: 'Adicionar jogador' }).click();
  const form = olga.getByRole('dialog', { name: 'Adicionar jogador' });
  await form.getByLabel('Nome', { exact: true }).fill('Zita Sol');
  await form.getByLabel('Divisão inicial').selectOption('Divisão 1');
  await form.getByRole('button', { name: 'Adicionar jogador' }).click();
  await expect(olga.getByRole('button', { name: 'Confirmar plantéis e continuar' })).toBeEnabled();
});
