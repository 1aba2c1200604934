import type { Locator, Page } from '@playwright/test';

import { chooseFrom, dateIn, expect, expectAccessible, holdRequests, test, typeInto, type Club } from './club';
import {
  chatPath,
  choose,
  chooseAndConfirm,
  coming,
  matchPath,
  played,
  startChannel,
  submit,
  typeSets,
} from './match-page';

test.use({ actionTimeout: 20_000 });

const toast = (page: Page): Locator => page.locator('app-action-toast');
const dialog = (page: Page): Locator => page.locator('dialog.app-dialog:visible');
const alert = (page: Page): Locator => page.getByRole('alertdialog');

const league = 'liga-nova';
const divisionOf = (season: number, order: number) => `${league}-season-${season}-division-${order}`;

/** Adds a league of three divisions. All of its matches are final, and each table is in the order of the names. */
async function playSeason(club: Club, promotedPerDivision: number, relegatedPerDivision: number): Promise<void> {
  const { structureSettings, ...known } = await club.document('leagues/liga-noturna');
  const movement = { promotedPerDivision, relegatedPerDivision };
  const size = { divisionsCount: 3, playersPerDivision: 8 };
  await club.write(`leagues/${league}`, {
    ...known,
    ...{ id: league, slug: league, name: 'Liga Nova' },
    structureSettings: { ...(structureSettings as object), ...size, ...movement },
  });
  const seasonId = `${league}-season-1`;
  const rosterLockedAt = '2026-01-05T09:00:00.000Z';
  const season = await club.document('seasons/liga-noturna-season-1');
  await club.write(`seasons/${seasonId}`, { ...season, id: seasonId, leagueId: league, rosterLockedAt });
  const match = await club.document('matches/liga-de-verao-season-1-division-1-round-1-match-1');
  for (const order of [1, 2, 3]) {
    const divisionId = divisionOf(1, order);
    const names = [...'ABCDEFGH'].map((letter) => `${letter}${order}`);
    const [player1Name, player2Name, player3Name, player4Name] = names;
    for (const displayName of names) {
      const userId = `local-${displayName}`;
      await club.write(`divisionMembers/${divisionId}-${displayName}`, { divisionId, displayName, userId });
    }
    const id = `${divisionId}-round-1-match-1`;
    await club.write(`matches/${id}`, {
      ...match,
      ...{ id, seasonId, divisionId, roundId: `${divisionId}-round-1` },
      teamA: { player1Name, player2Name },
      teamB: { player1Name: player3Name, player2Name: player4Name },
    });
  }
}

/** Where the marks in the tables say that each player will play. */
async function markedDivisions(page: Page): Promise<Record<string, number>> {
  const marked: Record<string, number> = {};
  for (const order of [1, 2, 3]) {
    await page
      .getByRole('group', { name: 'Classificação' })
      .getByRole('button', { name: `Div ${order}` })
      .click();
    const rows = page.locator('app-standings-card tbody tr');
    await expect(rows.first()).toContainText(`A${order}`);
    for (const row of await rows.all()) {
      const name = /[A-H]\d/.exec(await row.locator('th').innerText())![0];
      const marks = (await row.getAttribute('class')) ?? '';
      marked[name] = order + (marks.includes('promote') ? -1 : marks.includes('relegate') ? 1 : 0);
    }
  }
  return marked;
}

for (const [up, down, most, least] of [
  [3, 2, 1, 3],
  [2, 3, 3, 1],
] as const) {
  test(`moves everyone whom the tables mark, with ${up} up and ${down} down`, async ({ club, visitAs }) => {
    await playSeason(club, up, down);
    const olga = await visitAs('olga', { path: '/app/league', width: 1280 });
    await olga
      .getByRole('button', { name: /^Liga / })
      .first()
      .click();
    await olga.getByRole('button', { name: 'Liga Nova' }).click();
    const marked = await markedDivisions(olga);
    expect(Object.keys(marked)).toHaveLength(24);

    await olga.getByRole('tab', { name: /^Admin\b/ }).click();
    await olga.getByRole('button', { name: 'Configuração da Liga' }).click();
    const row = olga.locator('app-league-row', { hasText: 'Liga Nova' });
    await row.getByRole('button', { name: 'Fechar Época' }).click();
    await expect(dialog(olga)).toContainText(`Divisão ${most} com 9 jogadores`);
    await expect(dialog(olga)).toContainText(/só a ordem alfabética decide:.*Divisão 1 · Campeão\s*A1 e B1/s);
    await expectAccessible(olga);
    await dialog(olga).getByRole('button', { name: 'Encerrar Época' }).click();
    await expect(olga.getByText('Época encerrada. As subidas')).toBeVisible();
    const places = await club.collection('divisionMembers');
    const opened = places.filter(({ data }) => String(data['divisionId']).startsWith(`${league}-season-2`));
    expect(
      Object.fromEntries(opened.map(({ data }) => [data['displayName'], Number(String(data['divisionId']).at(-1))])),
    ).toEqual(marked);

    await olga.getByRole('button', { name: 'Jogadores & Divisões' }).click();
    const card = (order: number) => olga.locator('app-division-card').nth(order - 1);
    await expect(card(most)).toContainText('9 / 8');
    await expect(card(least)).toContainText('7 / 8');
    const confirm = olga.getByRole('button', { name: 'Confirmar plantéis e continuar' });
    await expect(confirm).toBeDisabled();
    for (const [from, to] of [
      [2, least],
      [most, 2],
    ] as const) {
      await expect(olga.locator('app-divisions-pane')).toContainText(`1 jogador de Divisão ${from} para Divisão ${to}`);
      await chooseFrom(card(from).getByRole('button', { name: 'Mover' }).first(), `Divisão ${to} · 1 vaga`);
      await expect(toast(olga)).toContainText(`para Divisão ${to}.`);
    }
    await expect(confirm).toBeEnabled();
  });
}

test('foretells the divisions of a growing league, and moves everyone whom the tables mark', async ({
  club,
  visitAs,
}) => {
  await playSeason(club, 3, 2);
  const goneId = `divisionMembers/${divisionOf(1, 3)}-H3`;
  await club.write(goneId, { ...(await club.document(goneId)), accountStatus: 'inactive' });
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await olga.getByRole('button', { name: 'Estrutura & Regras' }).click({ timeout: 40_000 });
  await olga.getByRole('group', { name: 'Selecionar liga para estrutura' }).getByText('Liga Nova').click();
  const section = olga.locator('app-admin-structure-section');
  const divisions = section.getByLabel('Número de divisões');
  await expect(divisions).toHaveValue('3');
  await divisions.fill('4');
  const forecast = 'Divisão 1 com 9 jogadores, Divisão 3 com 6 jogadores e Divisão 4 sem jogadores.';
  await expect(section).toContainText(`A próxima época começa desigual: ${forecast}`);
  await section.getByRole('button', { name: 'Guardar para a próxima época' }).click();
  await dialog(olga).getByRole('button', { name: 'Guardar para próxima época' }).click();
  await expect(section.getByText('Configuração futura guardada')).toBeVisible();

  await olga.getByRole('button', { name: 'Configuração da Liga' }).click();
  await olga.locator('app-league-row', { hasText: 'Liga Nova' }).getByRole('button', { name: 'Fechar Época' }).click();
  await expect(dialog(olga)).toContainText('Jogadores desativados que saem das divisões: H3.');
  await expect(dialog(olga)).toContainText(forecast);
  await dialog(olga).getByRole('button', { name: 'Encerrar Época' }).click();
  await expect(olga.getByText('Época encerrada. As subidas')).toBeVisible();
  const places = await club.collection('divisionMembers');
  const playersOf = (order: number) =>
    places
      .filter(({ data }) => data['divisionId'] === divisionOf(2, order))
      .map(({ data }) => data['displayName'])
      .sort()
      .join(' ');
  expect([1, 2, 3, 4].map(playersOf)).toEqual([
    'A1 A2 B1 B2 C1 C2 D1 E1 F1',
    'A3 B3 C3 D2 E2 F2 G1 H1',
    'D3 E3 F3 G2 G3 H2',
    '',
  ]);
});

test('closes a season with matches that were not played, and asks for none of their results afterwards', async ({
  club,
  visitAs,
}) => {
  const bruno = await visitAs('bruno', { path: matchPath(coming) });
  await startChannel(bruno);
  await chooseAndConfirm(bruno, 'Pedir substituto', 'Carla Pinto escolhe quem joga por ti');
  await expect(bruno.getByText('A aguardar escolha de Carla Pinto')).toBeVisible();
  const matches = (await club.collection('matches')).filter(({ id }) => id.startsWith('liga-de-verao-season-1'));
  const change = (status: string, fields: Record<string, unknown>) =>
    Promise.all(
      matches
        .filter(({ data }) => data['status'] === status)
        .map(async ({ id }) => club.write(`matches/${id}`, { ...(await club.document(`matches/${id}`)), ...fields })),
    );
  await change('scheduled', { scheduledDate: dateIn(-1) });

  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await olga.getByRole('button', { name: 'Configuração da Liga' }).click();
  const row = olga.locator('app-league-row', { hasText: 'Liga de Verão' });
  const close = row.getByRole('button', { name: 'Fechar Época' });
  // A result waits for a decision.
  await expect(row).toContainText('1 jogo por finalizar.');
  await expect(close).toBeDisabled();
  await change('submitted', { status: 'final' });
  const rejected = {
    status: 'conflict',
    score: [
      { teamA: 6, teamB: 4 },
      { teamA: 6, teamB: 3 },
    ],
  };
  await club.write(`matches/${played}`, { ...(await club.document(`matches/${played}`)), ...rejected });
  await close.click();
  await expect(dialog(olga)).toContainText('Estes 3 jogos ficaram sem resultado e não contam para ninguém:');
  await expect(dialog(olga)).toContainText(/Divisão 1 · Jornada 3\s*Ana \/ Duarte vs Bruno \/ Carla/);
  await expectAccessible(olga);

  const ana = await visitAs('ana', { path: matchPath(coming) });
  await choose(ana, 'Submeter resultado');
  await typeSets(ana, '6-4', '6-3');
  const send = await holdRequests(ana, '**/documents:commit*');
  await submit(ana);
  await dialog(olga).getByRole('button', { name: 'Encerrar Época' }).click();
  await expect(olga.getByText('Época encerrada. As subidas')).toBeVisible();
  send();
  await expect(ana.getByText('A época deste jogo já foi encerrada.')).toBeVisible();
  expect(await club.document(`matches/${coming}`)).toMatchObject({ status: 'scheduled' });

  const rita = await visitAs('rita', { path: matchPath(played) });
  await expect(rita.getByText('Sem resultado')).toBeVisible();
  await expect(rita.getByRole('button', { name: 'Validar resultado' })).toHaveCount(0);
  await expect(rita.getByText('Impacto na classificação')).toHaveCount(0);

  const carla = await visitAs('carla', { path: matchPath(coming) });
  await expect(carla.getByText('Sem resultado')).toBeVisible();
  await carla.getByRole('button', { name: 'Ver histórico' }).click();
  await expect(carla.getByText('Pedido encerrado')).toBeVisible();
  await carla.getByRole('tab', { name: 'Home' }).click();
  await expect(carla.getByRole('region', { name: 'Atenção' })).toContainText('Mensagens novas');
  await expect(carla.getByRole('region', { name: 'Atenção' }).getByRole('link')).toHaveCount(1);
  await carla.getByRole('button', { name: 'Abrir notificações' }).click();
  await expect(carla.getByText('Sem notificações por ler')).toBeVisible();
});

test('names the last match that keeps a season open, and leads to it from another league', async ({
  club,
  visitAs,
}) => {
  await club.write(`matches/${coming}`, { ...(await club.document(`matches/${coming}`)), scheduledDate: dateIn(14) });
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await olga.getByRole('button', { name: 'Configuração da Liga' }).click();
  await olga.locator('app-league-row').getByRole('button', { name: 'Liga Noturna' }).click();
  await olga.getByRole('link', { name: /^Ana . Duarte vs Bruno . Carla · .+\d/ }).click();
  await expect(olga.getByRole('heading', { name: 'Jornada 3', exact: true })).toBeVisible();
  await expect(olga).toHaveURL(new RegExp(matchPath(coming)));
});

test('leaves no gap in any league when a player is disabled and deleted', async ({ club, visitAs }) => {
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await olga.getByRole('button', { name: 'Jogadores & Divisões' }).click();
  const choose = (name: string) => olga.getByRole('group', { name: 'Selecionar liga' }).getByText(name).click();
  const division = olga.locator('app-division-card').last();
  await choose('Liga Noturna');
  await expect(division).toContainText('4 / 4');

  // Liga Noturna is being prepared, so the place is free. In Liga de Verão, which runs, a substitute is needed.
  const helena = olga.locator('app-directory-pane li', { hasText: 'Helena Vaz' });
  await helena.getByRole('button', { name: 'Desativar' }).click();
  await alert(olga).getByRole('button', { name: 'Desativar' }).click();
  await expect(alert(olga)).toContainText('Helena Vaz continua no plantel de Divisão 2 (Liga de Verão)');
  await alert(olga).getByRole('button', { name: 'Cancelar' }).click();
  await expect(division).toContainText('3 / 4');
  await typeInto(olga.getByLabel('Pesquisar jogador'), 'helena');
  await expect(olga.locator('app-directory-pane')).toContainText('só encontra jogadores desativados: Helena Vaz.');
  await olga.getByRole('button', { name: 'Limpar pesquisa' }).first().click();
  await expect(olga.getByRole('button', { name: 'Confirmar plantéis e continuar' })).toBeDisabled();
  await olga.getByRole('tab', { name: 'Contas & Convites' }).click();
  await olga.getByRole('button', { name: 'Adicionar jogador' }).click();
  await expect(dialog(olga)).toContainText('Liga Noturna');
  await dialog(olga).getByLabel('Nome').fill('Zé Gomes');
  await dialog(olga).getByLabel('Divisão inicial').selectOption('Divisão 2');
  await dialog(olga).getByRole('button', { name: 'Adicionar jogador' }).click();
  await expect(toast(olga)).toContainText('Zé Gomes adicionado a Divisão 2.');
  await olga.getByRole('tab', { name: 'Roster' }).click();
  await olga.getByRole('button', { name: 'Confirmar plantéis e continuar' }).click();
  await expect(alert(olga)).toContainText('Liga Noturna');
  await alert(olga).getByRole('button', { name: 'Confirmar e continuar' }).click();
  await expect(dialog(olga)).toContainText('Liga Noturna');
  await dialog(olga).getByRole('button', { name: 'Gerar calendário e iniciar época' }).click();
  await expect(toast(olga)).toContainText('6 jogos');
  const matches = (await club.collection('matches')).filter(({ id }) => id.startsWith('liga-noturna'));
  expect(JSON.stringify(matches)).toContain('Zé Gomes');
  expect(JSON.stringify(matches)).not.toContain('Helena Vaz');

  await olga.getByRole('button', { name: 'Jogadores & Divisões' }).click();
  await choose('Liga de Verão');
  await olga.getByRole('button', { name: 'Desativados 1' }).click();
  await helena.getByRole('button', { name: 'Gerir' }).click();
  await dialog(olga).getByRole('button', { name: 'Apagar permanentemente' }).click();
  await expect(alert(olga)).toContainText('“Sub”');
  await alert(olga).getByRole('button', { name: 'Apagar permanentemente' }).click();
  await expect(toast(olga)).toContainText('Helena Vaz foi apagado permanentemente.');
  await expect(division).toContainText('4 / 4');
  await expect(division).toContainText('Sub');
  const next = await club.document('matches/liga-de-verao-season-1-division-2-round-3-match-1');
  expect(next['substitutions']).toMatchObject([{ status: 'requested', replacedPlayerName: 'Helena Vaz' }]);
  const eva = await visitAs('eva', { path: chatPath('liga-de-verao-season-1-division-2-round-3-match-1') });
  await eva.getByRole('button', { name: 'Adicionar substituto' }).click();
  await expect(dialog(eva)).toContainText('Convida alguém de fora da liga');

  await helena.getByRole('button', { name: 'Gerir' }).click();
  await dialog(olga).getByRole('button', { name: 'Reativar' }).click();
  await expect(toast(olga)).toContainText('“Volta: Helena Vaz”');
  await division.getByRole('button', { name: 'Volta: Helena Vaz' }).click();
  await alert(olga).getByRole('button', { name: 'Volta: Helena Vaz' }).click();
  await expect(toast(olga)).toContainText('Helena Vaz está de volta ao plantel.');
});
