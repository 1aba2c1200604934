import { TestBed } from '@angular/core/testing';
import { signInWithEmailAndPassword } from 'firebase/auth';
import { beforeEach, expect, it, vi } from 'vitest';

import { hook } from '../../../../testing/backend-hooks';
import { openWorld } from '../../../../testing/open-world';
import { requireAuth } from '../../../core/connection/accounts';
import { aSeason } from '../../../core/data/competition/season.fixture';
import { FirebaseDataService } from '../../../core/data/firebase-data.service';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { mapLeague } from '../../../core/data/leagues/league.record';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { signOfLifeMs } from '../../../core/selection/league-setup';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { SeasonRosterService } from '../../../domain/season-changes/season-roster.service';
import { parseImportPlayers } from './import-players.rules';
import { injectLeagueCreation } from './league-creation';
import { defaultWizardFields } from './wizard-fields';

openWorld();

type Stored = Readonly<Record<string, unknown>>;
const stored = async (path: string) => (await hook<{ data: Stored }>('GET', `documents/${path}`)).data;
const placesOf = async (leagueId: string) =>
  (await hook<{ id: string; data: Stored }[]>('GET', 'collections/divisionMembers'))
    .filter(({ id }) => id.startsWith(`${leagueId}-season-`))
    .map(({ data }) => `${data['displayName']} ${String(data['divisionId']).slice(`${leagueId}-season-1-`.length)}`)
    .sort();

async function create(
  userId: string,
  clubId: string,
  leagueName: string,
  players: string,
  run: { runId: string; unfinishedId?: string } = { runId: 'run' },
) {
  const { user } = await signInWithEmailAndPassword(requireAuth(), `${userId}@clube.test`, 'Padel2026');
  TestBed.inject(CurrentUserService).setCurrentUserFromFirebaseUser(user);
  const fields = { ...defaultWizardFields, leagueName, divisionsCount: 2, playersPerDivision: 1 };
  return TestBed.runInInjectionContext(injectLeagueCreation)({
    ...run,
    fields,
    players: parseImportPlayers(players, 2, await TestBed.inject(FirebaseReadService).getKnownPeople(clubId)),
    club: { id: clubId, name: 'Clube' },
    createdBy: userId,
    now: '2026-03-10T18:00:00.000Z',
  });
}

beforeEach(() => hook('POST', 'reset', { seed: 'clube' }));

/** Fails the last write, which marks the league as ready. */
function failLastWrite(): void {
  const data = TestBed.inject(FirebaseDataService);
  const store = data.changeRecords;
  vi.spyOn(data, 'changeRecords').mockImplementationOnce(store).mockRejectedValueOnce(new Error('offline'));
}

it('allows equal league names in different clubs, and does not change existing leagues', async () => {
  let runs = 0;
  const idOf = async (userId: string, clubId: string, name = 'Liga Noturna') =>
    (await create(userId, clubId, name, 'Rui;;;;1', { runId: `run ${++runs}` })).id;
  expect(await idOf('olga', 'clube-marlume')).toBe('clube-marlume--liga-noturna');
  const before = await stored('leagues/clube-marlume--liga-noturna');
  await expect(idOf('olga', 'clube-marlume')).rejects.toThrow('Já existe uma liga com o nome Liga Noturna.');
  expect(await idOf('olga', 'clube-marlume', 'Liga Noturna!')).toBe('clube-marlume--liga-noturna-2');
  expect(await idOf('sofia', 'clube-selvane')).toBe('clube-selvane--liga-noturna');
  expect(await stored('leagues/clube-marlume--liga-noturna')).toEqual(before);
});

it('refuses a player whom the club has disabled', async () => {
  const card = 'clubPlayers/clube-marlume__player__gil';
  await hook('PUT', `documents/${card}`, { ...(await stored(card)), accountStatus: 'disabled' });
  const before = await hook('GET', 'collections/leagues');
  const league = create('olga', 'clube-marlume', 'Liga Nova', 'Rui;;;;1\nGil N.;;Gil@clube.test;;2');
  await expect(league).rejects.toThrow('O clube desativou Gil Nunes.');
  expect(await hook('GET', 'collections/leagues')).toEqual(before);
});

it('continues after a failed attempt, and removes players who are no longer on the list', async () => {
  failLastWrite();
  const first = create('olga', 'clube-marlume', 'Liga Nova', 'Rui;;;;1\nEva Sol;;eva.sol@x.test;;2\nZé;;;;1');
  await expect(first).rejects.toThrow('offline');
  expect(await stored('leagues/clube-marlume--liga-nova')).toMatchObject({
    active: false,
    setupStatus: 'season_draft',
  });

  // Another admin changes a setting, which must remain. The rosters can't be locked before the league is complete.
  const path = 'leagues/clube-marlume--liga-nova';
  const chatSettings = { attachmentsEnabled: false };
  await hook('PUT', `documents/${path}`, { ...(await stored(path)), chatSettings });
  TestBed.inject(LeagueContextService).updateLeague(mapLeague('clube-marlume--liga-nova', await stored(path)));
  const season = aSeason({ id: 'clube-marlume--liga-nova-season-1', leagueId: 'clube-marlume--liga-nova' });
  await expect(TestBed.inject(SeasonRosterService).lockRoster(season)).rejects.toThrow('ainda não está concluída');

  const league = await create('olga', 'clube-marlume', 'liga nova', 'Rui;;;;2\nEva Sol;;eva.sol@x.test;;1');
  expect(league.id).toBe('clube-marlume--liga-nova');
  expect(await stored(path)).toMatchObject({ chatSettings });
  expect(await stored('leagues/clube-marlume--liga-nova')).toMatchObject({
    active: true,
    setupStatus: 'divisions_ready',
  });
  expect(await placesOf('clube-marlume--liga-nova')).toEqual(['Eva Sol division-1', 'Rui division-2']);
});

it('an unfinished league can only be continued by the same run, or by an admin who completes it', async () => {
  failLastWrite();
  await expect(create('olga', 'clube-marlume', 'Liga Nova', 'Rui;;;;1')).rejects.toThrow('offline');
  const another = { runId: 'another device' };
  const second = create('olga', 'clube-marlume', 'Liga Nova', 'Zita;;;;1', another);
  await expect(second).rejects.toThrow('já começou a ser preparada');
  const { id } = (await hook<{ id: string; data: Stored }[]>('GET', 'collections/leagues')).find(
    ({ data }) => data['name'] === 'Liga Nova',
  )!;
  expect(await placesOf(id)).toEqual(['Rui division-1']);

  await create('olga', 'clube-marlume', 'Liga Nova', 'Rui;;;;1\nZita;;;;2', { ...another, unfinishedId: id });
  expect(await stored(`leagues/${id}`)).toMatchObject({ active: true, setupStatus: 'divisions_ready' });
  expect(await placesOf(id)).toEqual(['Rui division-1', 'Zita division-2']);
});

it('shows other devices that it is still storing the league', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const data = TestBed.inject(FirebaseDataService);
  const { upsertSeason } = data;
  let goOn: () => void = () => undefined;
  const held = new Promise<void>((resolve) => (goOn = resolve));
  const storing = vi
    .spyOn(data, 'upsertSeason')
    .mockImplementationOnce((season) => held.then(() => upsertSeason(season)));
  const creating = create('olga', 'clube-marlume', 'Liga Nova', 'Rui;;;;1');
  await vi.waitFor(() => expect(storing).toHaveBeenCalled(), 10_000);
  const path = 'leagues/clube-marlume--liga-nova';
  const { setupUpdatedAt } = await stored(path);
  vi.advanceTimersByTime(signOfLifeMs);
  await vi.waitFor(async () => expect((await stored(path))['setupUpdatedAt']).not.toBe(setupUpdatedAt), 10_000);
  vi.useRealTimers();
  goOn();
  await creating;
  expect(await stored(path)).toMatchObject({ active: true });
});

it('finds existing people by their email address, and keeps their account and other leagues', async () => {
  const { activeLeagueIds } = await stored('clubPlayers/clube-marlume__player__ana');
  await create('olga', 'clube-marlume', 'Liga Nova', 'Ana R.;;ANA@clube.test;;1\nAna R.;;ana@clube.test;;2');
  const card = await stored('clubPlayers/clube-marlume__player__ana');
  expect(card).toMatchObject({ displayName: 'Ana Reis', userId: 'ana', accountStatus: 'active' });
  expect(card['activeLeagueIds']).toEqual([...(activeLeagueIds as string[]), 'clube-marlume--liga-nova']);
  expect(await placesOf('clube-marlume--liga-nova')).toEqual(['Ana R. division-2', 'Ana Reis division-1']);
});

it('accepts the address of a disabled player for another one, and adds an address to an existing card', async () => {
  const [gil, rui] = ['gil', 'rui'].map((id) => `clubPlayers/clube-marlume__player__${id}`) as [string, string];
  await hook('PUT', `documents/${gil}`, { ...(await stored(gil)), accountStatus: 'disabled' });
  await hook('PUT', `documents/${rui}`, { clubId: 'clube-marlume', displayName: 'Rui Mar', accountStatus: 'local' });
  await create('olga', 'clube-marlume', 'Liga Nova', 'Marta Nunes;;gil@clube.test;;1\nRui Mar;;rui@x.test;;2');
  expect(await placesOf('clube-marlume--liga-nova')).toEqual(['Marta Nunes division-1', 'Rui Mar division-2']);
  expect(await stored(rui)).toMatchObject({ normalizedEmail: 'rui@x.test' });
});
