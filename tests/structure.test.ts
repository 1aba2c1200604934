/*
 * Drives the admin page's rules section in a browser and checks the stored league, season and
 * division documents afterwards. A test first writes any special state through `club`, then opens
 * a page with `visitAs`, so the page loads with that state in place. Changes are made through
 * visible controls, and a stored document is read once the page has confirmed the save, because an
 * earlier read could still find the old rules. The last test saves nothing and checks that typed
 * values outlive a change of section but do not reach the league document.
 */
import { readFile } from 'node:fs/promises';

import { expect, expectAccessible, test } from './club';

/**
 * Passed to clicks and expectations alike, for steps that may have to wait for the page to load or
 * a server to answer.
 */
const patient = { timeout: 40_000 };

test('applies new rules from the next season on, and exports the ranking as CSV and PDF', async ({ club, visitAs }) => {
  for (const { id, data } of await club.collection('matches')) {
    // Gives two sets of 6–2, so team A wins each match by two sets to none.
    const score = [6, 6].map((teamA) => ({ teamA, teamB: 2 }));
    await club.write(`matches/${id}`, { ...data, status: 'final', score });
  }
  const [card] = (await club.collection('clubPlayers')).filter(({ data }) => data['displayName'] === 'Ana Reis');
  // The name tries three things at once: a leading `=` is a formula in a spreadsheet, `;` is the
  // separator of the CSV file, and `<b>` is markup if a page inserts it unescaped.
  await club.write(`clubPlayers/${card!.id}`, { ...card!.data, displayName: '=1+1;<b>Ana</b>' });

  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  const open = (section: string) => olga.getByRole('button', { name: section }).click(patient);
  await open('Estrutura & Regras');
  const section = olga.locator('app-admin-structure-section');
  // Locators are looked up again at each use, so this one constant stands for whichever dialog is
  // open at that moment.
  const dialog = olga.locator('dialog.app-dialog:visible');
  await expect(section.getByText('Configuração da próxima época')).toBeVisible(patient);
  await section.getByLabel('Sets por jogo').selectOption('5');
  await section.getByLabel('Número de divisões').fill('3');
  await section.getByRole('tab', { name: 'Ajustes' }).click();
  await section.getByRole('button', { name: 'Adicionar regra' }).click();
  await section.getByLabel('Descrição').focus();
  // The text goes to the focused element, hence the focus call before it. At 560 characters it
  // exceeds the limit by 60, and the stored description below must be cut to 500.
  await olga.keyboard.insertText('x'.repeat(560));
  await expect(section.getByText('Até 500 caracteres.')).toBeVisible();
  await section.getByLabel('Trigger').selectOption('Penalização por derrota');
  // A penalty for a defeat is expected to be negative. A positive 1 would reward the loser, so the
  // page has to point that out.
  await section.getByLabel('Pontos a somar ou a tirar').fill('1');
  await expect(section.getByText('Com este número, quem perde recebe pontos.')).toBeVisible();
  await section.getByRole('tab', { name: 'Tabela e Ranking' }).click();
  await section.getByRole('switch', { name: 'Ativar ranking da liga' }).click();
  await expectAccessible(olga);

  await section.getByRole('button', { name: 'Ver ranking da Liga' }).click();
  // Rows count from zero and row 0 is the header, so this is the player in first place.
  await expect(dialog.getByRole('row').nth(1)).toContainText('10 000');
  // Starts listening before the click and is awaited after it. Awaiting it here would block,
  // because nothing has triggered the download yet.
  const download = olga.waitForEvent('download');
  await dialog.getByRole('button', { name: 'Exportar folha de cálculo' }).click();
  const file = await readFile(await (await download).path(), 'utf8');
  // The file starts with a byte order mark. The name is quoted because it contains the separator,
  // and an apostrophe before `=` keeps it text. `\s` also matches a no-break space between the
  // thousands. The pattern is tied to the start but not the end, so more rows may follow.
  expect(file).toMatch(/^\uFEFFRanking;Nome;Pontos\n1;"'=1\+1;<b>Ana<\/b>";10\s000\n2;Bruno Sá;8750\n/);
  const paper = olga.context().waitForEvent('page');
  await dialog.getByRole('button', { name: 'Exportar PDF' }).click();
  // The export opens a new page. Finding the tags in the cell's name shows that they were printed
  // as text and not turned into bold type.
  await expect((await paper).getByRole('cell', { name: '=1+1;<b>Ana</b>' })).toBeVisible();
  await (await paper).close();
  await dialog.getByRole('button', { name: 'Fechar' }).last().click();

  await section.getByRole('button', { name: 'Guardar para a próxima época' }).click();
  await expect(dialog.getByText('são a única exceção')).toBeVisible();
  await expectAccessible(olga);
  await dialog.getByRole('button', { name: 'Guardar para próxima época' }).click();
  await expect(section.getByText('Alterações guardadas. Tabela e Ranking foram aplicados')).toBeVisible(patient);
  // The two kinds of settings part here: the ranking switch applies to the running season, while
  // sets and divisions stay at 3 and 2 and their new values wait for the next one. Other fields
  // may be present, but the array must hold exactly one rule.
  expect(await club.document('leagues/liga-de-verao')).toMatchObject({
    structureSettings: {
      setsPerMatch: 3,
      divisionsCount: 2,
      tableRankingSettings: { leagueRanking: { enabled: true } },
    },
    nextSeasonStructureSettings: {
      setsPerMatch: 5,
      divisionsCount: 3,
      adjustmentRules: [{ description: 'x'.repeat(500) }],
    },
  });
  // After the reload, the page first shows the cached league with its old rules.
  await olga.reload();

  await open('Configuração da Liga');
  const summer = olga.locator('app-league-row', { hasText: 'Liga de Verão' });
  await summer.getByRole('button', { name: 'Fechar Época' }).click(patient);
  await dialog.getByRole('button', { name: 'Encerrar Época' }).click();
  await expect(olga.getByText('Época encerrada.')).toBeVisible(patient);
  await open('Estrutura & Regras');
  // The check repeats until the value is 5, so it tolerates the old 3 being shown for a while
  // after the season has closed.
  await expect(section.getByLabel('Sets por jogo')).toHaveValue('5', patient);
  await expect(section.getByRole('definition').first()).toHaveText('3');
  expect((await club.document('leagues/liga-de-verao'))['structureSettings']).toMatchObject({ setsPerMatch: 5 });
});

test('creates a season with the saved rules for a league without an active one', async ({ club, visitAs }) => {
  for (const path of ['leagues/liga-noturna']) {
    await club.write(path, { ...(await club.document(path)), setupStatus: 'setup_required' });
  }
  const season = 'seasons/liga-noturna-season-1';
  // With season 1 closed, saving has to create season 2 instead of changing a running season.
  await club.write(season, { ...(await club.document(season)), status: 'closed' });
  const olga = await visitAs('olga', { path: '/app/admin' });
  // No width is passed in this test, and the section buttons are reached through the navigation
  // button, unlike at 1280 pixels.
  await olga.getByRole('button', { name: 'Navegação' }).click(patient);
  await olga.getByRole('button', { name: 'Estrutura & Regras' }).click();
  const section = olga.locator('app-admin-structure-section');
  await section.getByRole('button', { name: 'Liga Noturna' }).click(patient);
  // An exact match is needed because a plain one would also accept longer texts that contain these
  // letters. The same answer must read "Não" after the save.
  await expect(section.getByText('Sim', { exact: true })).toBeVisible(patient);
  await section.getByLabel('Número de divisões').fill('3');
  await section.getByRole('button', { name: 'Guardar alterações' }).click();
  await expect(section.getByText('Foi criada uma época ativa com 3 divisões.')).toBeVisible(patient);
  await expect(section.getByText('Não', { exact: true })).toBeVisible();
  expect(await club.document('seasons/liga-noturna-season-2')).toMatchObject({ status: 'active' });
  expect(await club.document('leagues/liga-noturna')).toMatchObject({ setupStatus: 'divisions_ready' });
  // The id ends with the division's number, so this is the last of the three divisions requested.
  expect(await club.document('divisions/liga-noturna-season-2-division-3')).toMatchObject({ maxPlayers: 4 });
});

test('shows and names the league whose rules change', async ({ club, visitAs }) => {
  const summer = await club.document('leagues/liga-de-verao');
  await club.write('leagues/liga-de-verao', { ...summer, name: 'Liga de Verão dos Veteranos de Marlume' });
  const olga = await visitAs('olga', { path: '/app/admin' });
  const night = olga.getByRole('button', { name: 'Liga Noturna' });
  await night.click(patient);
  await olga.getByRole('button', { name: 'Navegação' }).click();
  await olga.getByRole('button', { name: 'Estrutura & Regras' }).click();
  const section = olga.locator('app-admin-structure-section');
  // A ratio of 1 asks for the whole button, so one pushed even partly out of view by the other
  // league's long name fails.
  await expect(section.getByRole('button', { name: 'Liga Noturna', pressed: true })).toBeInViewport({ ratio: 1 });

  await section.getByLabel('Jornadas por época').fill('5');
  await section.getByRole('button', { name: 'Guardar alterações' }).click();
  const dialog = olga.locator('dialog.app-dialog:visible');
  await expect(dialog).toContainText('Liga Noturna');
  await dialog.getByRole('button', { name: 'Aplicar já' }).click();
  await expect(section.getByRole('status').filter({ hasText: 'Regras aplicadas' })).toContainText('Liga Noturna');
  expect(await club.document('leagues/liga-noturna')).toMatchObject({ structureSettings: { roundsPerSeason: 5 } });
  // The other league must keep its 3 rounds, which shows that the change went to the selected
  // league alone.
  expect(await club.document('leagues/liga-de-verao')).toMatchObject({ structureSettings: { roundsPerSeason: 3 } });
});

test('keeps typed settings while the dashboard shows other sections, until they are saved or discarded', async ({
  club,
  visitAs,
}) => {
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  const open = (name: string) => olga.getByRole('button', { name }).first().click(patient);
  const discard = olga.getByRole('button', { name: 'Descartar' });
  await open('Estrutura & Regras');
  const sets = olga.getByLabel('Sets por jogo');
  await expect(sets).toHaveValue('3', patient);
  await sets.selectOption('5');
  const choose = (league: string) =>
    olga.getByRole('group', { name: 'Selecionar liga para estrutura' }).getByText(league).click();
  await choose('Liga Noturna');
  // Typed values belong to one league: the 5 entered for the first must not appear in the second.
  await expect(sets).toHaveValue('3');
  await open('Roles & Permissões');
  await olga.getByRole('tab', { name: 'Permissões' }).click(patient);
  const permission = olga.locator('app-permission-matrix').getByRole('switch').first();
  // The starting state is read instead of assumed, so the later checks hold whichever way the
  // switch was set.
  const before = await permission.isChecked();
  await permission.click();
  await open('Auditoria');
  await open('Estrutura & Regras');
  await choose('Liga de Verão');
  await expect(sets).toHaveValue('5');
  await discard.click();
  await expect(sets).toHaveValue('3');
  await expect(discard).toBeHidden();

  await open('Roles & Permissões');
  await olga.getByRole('tab', { name: 'Permissões' }).click();
  await expect(permission).toBeChecked({ checked: !before });
  await discard.click();
  await expect(permission).toBeChecked({ checked: before });
  await open('Estrutura & Regras');
  await expect(sets).toHaveValue('3');
  // Neither typing nor discarding may leave pending rules in the stored league.
  expect(await club.document('leagues/liga-de-verao')).not.toHaveProperty('nextSeasonStructureSettings');
});
