import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { openLeague } from '../../../testing/opened-league';
import { fieldNamed, openDialog, press, typeInto } from '../../../testing/touch';
import { openPlayer } from '../../../testing/player';
import { openWorld } from '../../../testing/open-world';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { withoutMark } from '../../core/names/alike-names.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { OpenContextService } from '../../core/selection/open-context.service';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { SeasonTransitionService } from '../../domain/season-changes/season-transition.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';
import { AdminSetupSectionComponent } from './admin-setup-section.component';

openWorld();

const leagueId = 'liga-de-verao';
const everything = () =>
  Promise.all(
    ['leagues', 'seasons', 'divisions', 'divisionMembers', 'matches', 'chats', 'messages'].map((collection) =>
      hook('GET', `collections/${collection}`),
    ),
  );

/** Returns the row of the league in the list that `userId` sees. */
async function openSetup(userId: string): Promise<Element> {
  await openLeague(leagueId, userId);
  const read = vi.spyOn(TestBed.inject(LeagueDataSyncService), 'ensureActiveSeasonOverviewFresh');
  const fixture = TestBed.createComponent(AdminSetupSectionComponent);
  await fixture.whenStable();
  // Waits until both leagues are loaded. Otherwise, the list would already contain the changes of the other admin.
  await vi.waitFor(() => expect(read).toHaveResolvedTimes(2));
  const rows = [...(fixture.nativeElement as Element).querySelectorAll('app-league-row')];
  return rows.find((row) => row.textContent?.includes('Liga de Verão'))!;
}

beforeEach(async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  for (const { id, data } of await hook<{ id: string; data: object }[]>('GET', 'collections/matches')) {
    const score = [6, 6].map((teamA) => ({ teamA, teamB: 2 }));
    await hook('PUT', `documents/matches/${id}`, { ...data, status: 'final', score });
  }
});

const steps = {
  'a new name': ['Editar detalhes', 'Novo nome da liga', 'Liga Nova', 'Guardar detalhes'],
  'closing a season': ['Fechar Época', '', '', 'Encerrar Época'],
  'a reset': ['Repor Época', 'Escreve REPOR para confirmar', 'repor', 'Repor Época'],
  'a deletion': ['Apagar liga', 'Escreve APAGAR para confirmar', 'apagar', 'Apagar Liga'],
} as const;

it.each(Object.entries(steps))(
  '%s without permission changes nothing, and shows the error in its dialog',
  async (_, [way, field, typed, send]) => {
    const row = await openSetup('rita');
    const before = await everything();
    await press(row, way);
    const dialog = await openDialog();
    if (field) await typeInto(dialog, field, typed);
    await press(dialog, send);
    const shownText = () => dialog.querySelector('[role=alert]')?.textContent;
    await expect.poll(shownText, { timeout: 30_000 }).toMatch(/permiss(ão|ões)/);
    if (field) expect(fieldNamed(dialog, field)?.value).toBe(typed);
    expect(await everything()).toEqual(before);
  },
);

it('a failed deletion changes nothing, shows an error, and succeeds on the next tap', async () => {
  const row = await openSetup('olga');
  const before = await everything();
  const [way, field, typed, send] = steps['a deletion'];
  await press(row, way);
  const dialog = await openDialog();
  await typeInto(dialog, field, typed);
  await hook('POST', 'fail', { call: 'deleteLeagueCascade', code: 'unavailable', times: 1 });
  await press(dialog, send);
  await expect.poll(() => dialog.querySelector('[role=alert]')?.textContent).toContain('A liga não foi apagada');
  expect(await everything()).toEqual(before);
  expect(row.isConnected).toBe(true);

  await press(dialog, send);
  await expect.poll(() => row.isConnected).toBe(false);
  const leagues = await hook<{ id: string }[]>('GET', 'collections/leagues');
  expect(leagues.map(({ id }) => id)).toEqual(['liga-noturna']);
});

it('shows a season as closed as soon as the next one appears', async () => {
  const row = await openSetup('olga');
  vi.spyOn(TestBed.inject(SeasonTransitionService), 'whenStored').mockReturnValue(new Promise(() => undefined));
  await press(row, 'Fechar Época');
  await press(await openDialog(), 'Encerrar Época');
  await expect.poll(() => row.textContent).not.toContain('Época em curso');
  expect(row.textContent).toContain('Época encerrada');
});

it('names the players who return with a reset', async () => {
  const left = `documents/divisionMembers/${leagueId}-season-1-division-2-gil`;
  const { data } = await hook<Stored>('GET', left);
  const seasonRosterExit = { status: 'withdrawn', destination: 'inactive', effectiveAt: '2026-01-01T10:00:00.000Z' };
  await hook('PUT', left, { ...data, leagueStatus: 'inactive', seasonRosterExit });
  await press(await openSetup('olga'), 'Repor Época');
  expect((await openDialog()).textContent).toContain('Voltam ao plantel os jogadores que tinham saído: Gil Nunes.');
});

interface Stored {
  readonly id: string;
  readonly data: Record<string, unknown>;
}

it('counts the players of a new season in a league that is not open', async () => {
  const list = (await openSetup('olga')).closest('section')!;
  const closed = 'documents/seasons/liga-noturna-season-1';
  const { data } = await hook<Stored>('GET', closed);
  await hook('PUT', closed, { ...data, status: 'closed' });
  await hook('PUT', 'documents/seasons/liga-noturna-season-2', { ...data, name: 'Época 2' });
  const divisionId = 'liga-noturna-season-2-player-pool';
  await hook('PUT', 'documents/divisionMembers/zita', { divisionId, displayName: 'Zita', leagueStatus: 'substitute' });
  const pills = () => {
    const row = [...list.querySelectorAll('app-league-row')].find(({ textContent }) => textContent.includes('Noturna'));
    return [...row!.querySelectorAll('.pill')].map(({ textContent }) => textContent);
  };
  await expect.poll(pills, { timeout: 10_000 }).toEqual(expect.arrayContaining(['Época 2', '1 jogador']));
});

let hear = () => undefined as void;
/** Changes by another admin while the dashboard is open. */
const changesByOthers = {
  'the players': async () => {
    const members = await hook<Stored[]>('GET', 'collections/divisionMembers');
    const ofSummer = members.filter(({ id }) => id.startsWith(leagueId));
    const [ana, eva] = ['ana', 'eva'].map((userId) => ofSummer.find(({ data }) => data['userId'] === userId)!);
    await hook('PUT', `documents/divisionMembers/${ana!.id}`, { ...ana!.data, divisionId: eva!.data['divisionId'] });
    await hook('PUT', `documents/divisionMembers/${eva!.id}`, { ...eva!.data, divisionId: ana!.data['divisionId'] });
  },
  'a result': async () => {
    const [match] = await hook<Stored[]>('GET', 'collections/matches');
    const score = [6, 6].map((teamB) => ({ teamA: 1, teamB }));
    await hook('PUT', `documents/matches/${match!.id}`, { ...match!.data, score });
  },
  'the rules of the next season': async () => {
    // This device hears of them late.
    const context = TestBed.inject(OpenContextService);
    const { take } = context;
    vi.spyOn(context, 'take').mockImplementation((access) => void (hear = () => take.call(context, access)));
    const { data } = await hook<Stored>('GET', `documents/leagues/${leagueId}`);
    const planned = { nextSeasonStructureSettings: data['structureSettings'] };
    const nextSeasonStructureSettingsUpdatedAt = new Date().toISOString();
    await hook('PUT', `documents/leagues/${leagueId}`, { ...data, ...planned, nextSeasonStructureSettingsUpdatedAt });
  },
};

it('does not close a season if the champions differ from those in the dialog', async () => {
  const row = await openSetup('olga');
  await press(row, 'Fechar Época');
  const dialog = await openDialog();
  const champions = () => dialog.querySelector('ul')?.textContent;
  const before = champions();
  await changesByOthers['a result']();
  await TestBed.inject(LeagueDataSyncService).ensureActiveSeasonOverviewFresh(leagueId, { force: true });
  expect(champions()).toBe(before);
  await press(dialog, 'Encerrar Época');
  await expect.poll(() => dialog.querySelector('[role=alert]')?.textContent).toMatch(/entretanto/);
  expect(champions()).not.toBe(before);
  await press(dialog, 'Encerrar Época');
  await expect.poll(() => row.textContent, { timeout: 30_000 }).toContain('Iniciar nova Época');
});

/** Closes the season like another admin whose standings have a different champion. */
async function closeElsewhere(champion: string): Promise<void> {
  const [fromSeasonId, toSeasonId] = [`${leagueId}-season-1`, `${leagueId}-season-2`];
  const { data } = await hook<Stored>('GET', `documents/seasons/${fromSeasonId}`);
  await hook('PUT', `documents/seasons/${toSeasonId}`, { ...data, name: 'Época 2' });
  await hook('PUT', `documents/seasons/${fromSeasonId}`, { ...data, status: 'closed' });
  const stayed = [{ playerId: 'x', playerName: champion, movement: 'stayed' }];
  const divisions = [{ divisionNumber: 1, promoted: [], stayed, relegated: [] }];
  await hook('PUT', `documents/seasonTransitions/${leagueId}`, { fromSeasonId, toSeasonId, divisions });
}

it.each([
  ['has loaded', () => TestBed.inject(SeasonContextService).refreshLeagueSeasons(leagueId)],
  ['has not loaded', async () => undefined],
])('shows the champions if another admin has already closed the season, which this device %s', async (_, read) => {
  const row = await openSetup('olga');
  await press(row, 'Fechar Época');
  const dialog = await openDialog();
  await closeElsewhere('Bruno Sá');
  await read();
  await press(dialog, 'Encerrar Época');
  const shownText = () => row.closest('section')?.textContent;
  await expect.poll(shownText, { timeout: 30_000 }).toContain('A época já tinha sido encerrada. Campeões: Bruno Sá.');
});

it('names the same champions in the dialog, the tables and the closed season if the best player has left', async () => {
  const members = await hook<Stored[]>('GET', 'collections/divisionMembers');
  const best = members.find(({ id, data }) => id.startsWith(leagueId) && data['userId'] === 'ana')!;
  const seasonRosterExit = { status: 'withdrawn', destination: 'inactive', effectiveAt: '2026-01-01T10:00:00.000Z' };
  await hook('PUT', `documents/divisionMembers/${best.id}`, {
    ...best.data,
    leagueStatus: 'inactive',
    seasonRosterExit,
  });
  for (const { id, data } of await hook<Stored[]>('GET', 'collections/clubPlayers')) {
    const namesake = { displayName: 'Rui Sá', nickname: data['displayName'] };
    await hook('PUT', `documents/clubPlayers/${id}`, { ...data, ...namesake });
  }

  const row = await openSetup('olga');
  await press(row, 'Fechar Época');
  const dialog = await openDialog();
  const champions = [...dialog.querySelector('ul')!.querySelectorAll('strong')].map((name) => name.textContent);
  expect(champions[0]).toMatch(/^Rui Sá \(.+\)$/);

  const other = await openPlayer('olga', 'second');
  other
    .get(LeagueContextService)
    .setAvailableLeagues(await other.get(FirebaseReadService).getAccessibleLeagues('olga'));
  await other.get(LeagueDataSyncService).ensureActiveSeasonOverviewFresh(leagueId);
  const transitions = other.get(SeasonTransitionService);
  const closed = transitions.closeSeasonAndCreateNextWithTransitions(leagueId)!;
  await transitions.whenStored(leagueId);
  const first = closed.divisions.map(({ promoted, stayed }) => [...promoted, ...stayed][0]?.playerName);
  expect(first).toEqual(champions.map((name) => withoutMark(name!)));

  // The second admin only hears of the champions if they differ from those in the dialog.
  await press(dialog, 'Encerrar Época');
  const shownText = () => row.closest('section')?.textContent;
  await expect.poll(shownText, { timeout: 30_000 }).toContain('Época encerrada. As subidas');
});

it('closes the dialog if the season can no longer be closed', async () => {
  const row = await openSetup('olga');
  await press(row, 'Fechar Época');
  const dialog = await openDialog();
  // Another admin has reset the season.
  for (const { id, data } of await hook<Stored[]>('GET', 'collections/matches')) {
    await hook('PUT', `documents/matches/${id}`, { ...data, divisionId: 'gone' });
  }
  await press(dialog, 'Encerrar Época');
  const shownText = () => row.closest('section')?.textContent;
  await expect.poll(shownText, { timeout: 30_000 }).toContain('Um resultado mudou entretanto.');
  expect(dialog.matches('[open]')).toBe(false);
});

it.each(Object.entries(changesByOthers))(
  'closes a season only on the second tap if another admin has changed %s',
  async (_, change) => {
    const row = await openSetup('olga');
    await press(row, 'Fechar Época');
    const dialog = await openDialog();
    await change();
    await press(dialog, 'Encerrar Época');
    const shownText = () => dialog.querySelector('[role=alert]')?.textContent;
    await expect.poll(shownText, { timeout: 30_000 }).toMatch(/entretanto/);
    hear();
    await press(dialog, 'Encerrar Época');
    await expect.poll(() => row.textContent, { timeout: 30_000 }).toContain('Iniciar nova Época');
  },
);
