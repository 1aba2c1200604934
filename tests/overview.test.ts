import { blankPath, expect, expectAccessible, slowAccounts, test, type Club } from './club';

const patient = { timeout: 40_000 };

/** Copies "Liga de Verão" with all its data to a new league. */
async function addLeagueLike(club: Club, id: string, name: string): Promise<void> {
  for (const collection of ['leagues', 'seasons', 'divisions', 'divisionMembers', 'rounds', 'matches']) {
    for (const document of await club.collection(collection)) {
      const written = JSON.stringify(document);
      if (!written.includes('liga-de-verao')) continue;
      const copy = JSON.parse(written.replaceAll('liga-de-verao', id)) as typeof document;
      await club.write(`${collection}/${copy.id}`, collection === 'leagues' ? { ...copy.data, name } : copy.data);
    }
  }
}

test('lets the owner of four leagues validate a result and publish a match from the overview', async ({
  club,
  visitAs,
}) => {
  await addLeagueLike(club, 'liga-mista', 'Liga Mista');
  await addLeagueLike(club, 'liga-jovem', 'Liga Jovem');
  const conflict = 'matches/liga-mista-season-1-division-1-round-2-match-1';
  await club.write(conflict, { ...(await club.document(conflict)), status: 'conflict' });
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });

  const cards = olga.locator('app-health-card');
  await expect(cards).toHaveCount(4, patient);
  await expect(cards.filter({ hasText: 'Liga Noturna' })).toContainText('Calendário por gerar');
  await expectAccessible(olga);

  const review = olga.locator('app-review-panel');
  await review.getByRole('button', { name: 'Validar' }).click();
  await olga.getByRole('alertdialog').getByRole('button', { name: 'Validar e fechar' }).click();
  await expect(review).toContainText('Não há jogos em fila de validação.', patient);
  const settled = 'matches/liga-de-verao-season-1-division-2-round-2-match-1';
  await expect.poll(async () => (await club.document(settled))['status']).toBe('final');
  await expect(cards.filter({ hasText: 'Liga de Verão' }).getByRole('button', { name: '0 Submeter' })).toBeVisible();

  const coming = olga.locator('app-next-matches-panel app-match-row', { hasText: 'Divisão 1' });
  await coming.getByRole('button', { name: 'Publicar' }).click();
  const dialog = olga.locator('dialog.app-dialog:visible');
  await expect(dialog.getByRole('checkbox', { checked: true })).toHaveCount(2);
  await expect(dialog).toContainText(/Ana Reis.* vs /);
  await expect(dialog).toContainText('A mensagem vai para 2 chats.');
  await dialog.getByRole('checkbox', { name: 'Divisão 2' }).click();
  await expect(dialog).toContainText('A mensagem vai para 1 chat.');
  await dialog.getByRole('button', { name: 'Publicar' }).click();
  await expect(coming).toContainText('Publicado', patient);
  const posts = (await club.collection('messages')).map(({ data }) => String(data['text']));
  expect(posts.filter((text) => text.startsWith('Próximo jogo: Divisão 1 · Jornada 3. '))).toHaveLength(1);

  await cards.filter({ hasText: 'Liga Mista' }).getByRole('button', { name: 'Conflitos' }).click();
  await expect(olga.getByRole('tab', { name: /^Conflitos/ })).toHaveAttribute('aria-selected', 'true', patient);
  await expect(olga.locator('app-result-card')).toHaveCount(1);
  await expect(olga.getByRole('button', { name: 'Liga Mista' })).toHaveAttribute('aria-pressed', 'true');
});

test('shows cached data first, and then the changes in all leagues and their rules', async ({ club, visitAs }) => {
  await addLeagueLike(club, 'liga-mista', 'Liga Mista');
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  /** Leaves the app after it has written its cache. */
  const leave = async () => {
    await olga.waitForTimeout(2000);
    await olga.goto(blankPath);
  };
  const conflicts = olga
    .locator('app-health-card', { hasText: 'Liga Mista' })
    .getByRole('button', { name: 'Conflitos' });
  await expect(conflicts).toHaveText(/0/, patient);
  await leave();

  const conflict = 'matches/liga-mista-season-1-division-1-round-2-match-1';
  await club.write(conflict, { ...(await club.document(conflict)), status: 'conflict' });
  await club.call('nuno', 'requestClubJoin', { clubId: 'clube-marlume' });
  await slowAccounts(olga, 1);
  await olga.goto('/app/admin');
  await expect(conflicts).toHaveText(/1/, patient);
  await expect(olga.getByRole('button', { name: 'Jogadores & Divisões' }).locator('.count')).toHaveText('1');
  await leave();

  const league = await club.document('leagues/liga-de-verao');
  await club.write('leagues/liga-de-verao', {
    ...league,
    nextSeasonStructureSettings: { ...(league['structureSettings'] as object), roundsPerSeason: 9 },
    nextSeasonStructureSettingsUpdatedAt: new Date().toISOString(),
  });
  await olga.goto('/app/admin?section=structure');
  await expect(olga.getByLabel('Jornadas por época')).toHaveValue('9', patient);
});

test('leads from the overview to each pending request with one tap, on a phone', async ({ club, visitAs }) => {
  const clubId = 'clube-marlume';
  await club.call('nuno', 'requestClubJoin', { clubId });
  const [lesson] = await club.collection('trainingGroups');
  const asked = { clubId, userId: 'gil', displayName: 'Gil Nunes', status: 'pending', requestedAt: '2026-01-05T09:00' };
  const path = `clubAccounts/${clubId}/trainingJoinRequests/gil`;
  await club.write(path, { ...asked, groupId: lesson?.id, coachId: lesson?.data['coachId'] });
  const message = { messageId: 'said', messageTextPreview: 'Que vergonha!', messageSenderName: 'Bruno Sá' };
  const report = { ...message, leagueId: 'liga-de-verao', channelId: 'liga-de-verao-global', status: 'open' };
  await club.write('chatMessageReports/said__eva', {
    ...report,
    reportedByUserId: 'eva',
    createdAt: asked.requestedAt,
  });
  const coming = 'matches/liga-de-verao-season-1-division-1-round-3-match-1';
  const absent = { replacedPlayerId: `${clubId}__player__bruno`, replacedPlayerName: 'Bruno Sá' };
  const substitution = { id: 'asked', status: 'requested', requestedAt: asked.requestedAt, ...absent };
  await club.write(coming, { ...(await club.document(coming)), substitutions: [substitution] });

  const olga = await visitAs('olga', { path: '/app/admin' });
  for (const [tile, section, found] of [
    ['1 Entrada', 'Jogadores & Divisões', 'Nuno Lima'],
    ['1 Aula', 'Treinadores', 'Gil Nunes'],
    ['1 Denúncia', 'Chat & Canais', 'Que vergonha!'],
  ] as const) {
    await olga.getByRole('button', { name: tile }).click(patient);
    await expect(olga.getByRole('heading', { name: section, level: 1 })).toBeVisible();
    await expect(olga.locator('app-section-host')).toContainText(found, patient);
    await olga.getByRole('button', { name: 'Navegação' }).click();
    await expect(olga.locator('dialog app-admin-navigation').getByRole('button', { name: section })).toContainText('1');
    await olga.getByRole('button', { name: 'Resumo' }).click();
  }
  await expectAccessible(olga);

  const absence = olga.locator('app-review-panel app-match-row', { hasText: 'Substituto' });
  await expect(absence).toContainText('Bruno Sá precisa de substituto. Carla Pinto ainda não escolheu.');
  // One has a submitted result, and one is late. Substitutes are the partners' task, so the menu doesn't count them.
  await expect(olga.getByRole('button', { name: '2 Jogos' })).toBeVisible();
  await absence.getByRole('link', { name: 'Escolher substituto' }).click();
  await expect(olga).toHaveURL(/__match__.*round-3-match-1&messageId=/, patient);
});

test.describe('in a large club', () => {
  test.use({ seed: 'grande' });

  test('shows only the first rows of a long list on a phone until the admin expands it', async ({ visitAs }) => {
    const olga = await visitAs('olga', { path: '/app/admin' });
    await olga.getByRole('button', { name: /^\d+ Jogos$/ }).click(patient);
    const queue = olga.locator('app-queue-panel');
    const rows = queue.locator('.rows > :not(.show-all):visible');
    const all = queue.getByRole('button', { name: /^Ver todos \(\d+\)$/ });
    await expect(all).toBeVisible(patient);
    await expect(rows).toHaveCount(5);
    await all.click();
    await expect(all).toHaveCount(0);
    await expect.poll(() => rows.count()).toBeGreaterThan(5);
    await queue.getByRole('tab', { name: /^Pendentes/ }).click();
    await expect(rows).toHaveCount(5);
  });
});

test('shows the result of an action that ended while another page was open', async ({ club, visitAs }) => {
  const olga = await visitAs('olga', { path: '/app/admin' });
  const validate = olga.locator('app-review-panel').getByRole('button', { name: 'Validar' });
  await expect(validate).toBeVisible(patient);
  await olga.route('**/documents:commit*', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 500));
    await route.continue();
  });
  await validate.click();
  await olga.getByRole('alertdialog').getByRole('button', { name: 'Validar e fechar' }).click();
  await olga.getByRole('tab', { name: 'Liga' }).click();
  const match = 'matches/liga-de-verao-season-1-division-2-round-2-match-1';
  await expect.poll(async () => (await club.document(match))['status']).toBe('final');
  // On an open dashboard, the message would disappear in this time.
  await olga.waitForTimeout(8000);
  await olga.getByRole('tab', { name: 'Admin' }).click();
  await expect(olga.locator('app-action-toast')).toContainText('Jogo validado e fechado');
});
