import { chooseFrom, expect as expectSoon, expectAccessible, test, type Club } from './club';

const expect = expectSoon.configure({ timeout: 40_000 });
const season = 'liga-noturna-season-1';
const division = `${season}-division-3`;
const names = ['Adão Rio', 'Bia Castro', 'Ema Prata', 'Ivo Cruz', 'Lia Sousa', 'Nuno Vale', 'Rui Pena', 'Zé Pinto'];

/** Adds an empty division and eight players: some are substitutes, some are outside the league, some have no place. */
async function addWaitingPlayers(club: Club): Promise<void> {
  const league = await club.document('leagues/liga-noturna');
  const structureSettings = { ...(league['structureSettings'] as object), divisionsCount: 3 };
  await club.write('leagues/liga-noturna', { ...league, structureSettings });
  const known = await club.document(`divisions/${season}-division-2`);
  await club.write(`divisions/${division}`, { ...known, id: division, name: 'Divisão 3', order: 3, maxPlayers: 8 });
  for (const [index, displayName] of names.entries()) {
    const clubPlayerId = `clube-marlume__player__${index}`;
    const card = { id: clubPlayerId, clubId: 'clube-marlume', displayName, accountStatus: 'local' };
    await club.write(`clubPlayers/${clubPlayerId}`, card);
    const leagueStatus = [undefined, 'substitute', 'inactive'][index % 3];
    const place = { divisionId: `${season}-player-pool`, clubPlayerId, userId: `local-player-${index}`, displayName };
    if (leagueStatus) await club.write(`divisionMembers/${season}__${index}`, { ...place, leagueStatus });
  }
}

for (const [language, words] of Object.entries({
  'pt-PT': { menu: 'Navegação', section: 'Jogadores & Divisões', waiting: 'Ver quem está sem divisão', move: 'Mover' },
  'en-GB': {
    menu: 'Navigation',
    section: 'Players & Divisions',
    waiting: 'Show players without a division',
    move: 'Move',
  },
  'es-ES': {
    menu: 'Navegación',
    section: 'Jugadores y Divisiones',
    waiting: 'Ver quién está sin división',
    move: 'Mover',
  },
} as const)) {
  test(`moves eight players who wait into a new division, with two taps each (${language})`, async ({
    club,
    visitAs,
  }) => {
    test.setTimeout(180_000);
    await addWaitingPlayers(club);
    await club.write('users/olga', { ...(await club.document('users/olga')), language });
    const olga = await visitAs('olga', { path: '/app/admin', width: 390, language: language as 'pt-PT' });
    await olga.getByRole('button', { name: words.menu }).click();
    await olga.getByRole('button', { name: words.section }).click();
    const views = olga.locator('.views button');
    await views.last().click();
    await olga.locator('app-league-choice').getByText('Liga Noturna').click();
    await olga.getByRole('button', { name: words.waiting }).click();

    await olga.locator('app-directory-pane .show-all button').click();
    const rows = olga.locator('app-directory-pane li:has(app-person) strong');
    await expect(rows.filter({ hasText: 'Zé Pinto' })).toBeVisible();
    const before = await rows.allTextContents();
    for (const name of names) {
      await chooseFrom(olga.getByLabel(`${words.move}: ${name}`), ' 3 · ');
      await expect(olga.locator('app-action-toast')).toContainText(name);
    }
    // Each row has stayed in its place, so that a second tap can't hit the next player.
    expect(await rows.allTextContents()).toEqual(before);
    await expectAccessible(olga);

    await views.last().click();
    const card = olga.locator('app-division-card').last();
    await card.locator('.toggle').click();
    await expect(card.locator('li')).toHaveCount(names.length);
    expect((await card.locator('li strong').allTextContents()).sort()).toEqual(names);
    const places = (await club.collection('divisionMembers')).map(({ data }) => data);
    const stored = places.filter(({ displayName }) => names.includes(String(displayName)));
    expect(stored.map((place) => [place['displayName'], place['divisionId'], place['leagueStatus']]).sort()).toEqual(
      names.map((name) => [name, division, 'active']),
    );
  });
}
