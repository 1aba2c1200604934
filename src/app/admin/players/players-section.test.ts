import { untracked } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { CurrentUserService } from '../../core/session/current-user.service';
import { CodedError } from '../../core/connection/failure.rules';
import { mostImportedPlayers } from '../../core/data/leagues/league-settings';
import { FirebaseDataService } from '../../core/data/firebase-data.service';
import { hook } from '../../../testing/backend-hooks';
import { openPlayer } from '../../../testing/player';
import { openWorld } from '../../../testing/open-world';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { SeasonRosterService } from '../../domain/season-changes/season-roster.service';
import { DialogsService } from '../../shared/dialogs.service';
import { accountAccessTopic } from './detail/account-access.topic';
import { openPlayersSection } from './players-section.fixture';
import { seasonExitTopic } from './roster/season-exit.topic';

openWorld();

const season = 'liga-noturna-season-1';
interface Stored {
  readonly id: string;
  readonly data: Record<string, unknown>;
}
const collection = (path: string) => hook<Stored[]>('GET', `collections/${path}`);
const document = async (path: string) => (await hook<Stored>('GET', `documents/${path}`)).data;

beforeEach(() => hook('POST', 'reset', { seed: 'clube' }));

describe('two admins at once', () => {
  it('only change the fields that each of them has edited', async () => {
    const { detail, person, message } = await openPlayersSection();
    const card = person('Ana Reis').clubPlayerId!;
    detail.openPlayerDetails(person('Ana Reis'));
    detail.editPlayerFromDetails();

    const rita = await openPlayer('rita');
    const own = person('Ana Reis').currentLeagueMemberId!;
    await rita.get(FirebaseDataService).changeRecords(async (people) => {
      const [stored, place] = await Promise.all([people.card(card), people.place(own)]);
      people.changeCard(stored!, { nickname: 'Aninhas' });
      people.changePlace(place!, { divisionId: `${season}-division-2` });
    });
    detail.changeForm({ name: 'Ana Reis Lopes' });
    await detail.savePlayerDetailsFromModal();

    expect(message()).toBe('Jogador e associações às ligas atualizados.');
    expect(await document(`clubPlayers/${card}`)).toMatchObject({
      displayName: 'Ana Reis Lopes',
      nickname: 'Aninhas',
      userId: 'ana',
    });
    expect(await document(`divisionMembers/${own}`)).toMatchObject({
      displayName: 'Ana Reis Lopes',
      formerNames: ['Ana Reis'],
      divisionId: `${season}-division-2`,
    });
  });

  it('see an error if the other one has already changed the roster', async () => {
    const { moves, place, error, lists } = await openPlayersSection();
    const bruno = place('Bruno Sá');
    await hook('PUT', `documents/divisionMembers/${bruno.id}`, {
      ...(await document(`divisionMembers/${bruno.id}`)),
      divisionId: `${season}-player-pool`,
      leagueStatus: 'substitute',
    });
    await moves.movePlayerToDivision(bruno, `${season}-division-2`);
    expect(error()).toContain('Entretanto, outra pessoa passou Bruno Sá para suplente.');
    expect(lists.divisionRosterCards().map(({ playerCount }) => playerCount)).toEqual([3, 4]);

    await hook('PUT', `documents/seasons/${season}`, {
      ...(await document(`seasons/${season}`)),
      rosterLockedAt: '2026-01-05T09:00:00.000Z',
    });
    await moves.movePlayerToDivision(place('Ana Reis'), `${season}-division-2`);
    expect(error()).toContain('Os plantéis desta época estão bloqueados.');
    expect(place('Ana Reis').divisionId).toBe(`${season}-division-1`);
  });
});

it('does not add a player to a league after another admin has disabled them', async () => {
  const { detail, person, error } = await openPlayersSection();
  const card = `clubPlayers/${person('Gil Nunes').clubPlayerId}`;
  detail.openPlayerDetails(person('Gil Nunes'));
  detail.editPlayerFromDetails();
  detail.changeLeagueParticipation('liga-noturna', 'substitute');
  await hook('PUT', `documents/${card}`, { ...(await document(card)), accountStatus: 'disabled' });
  await detail.savePlayerDetailsFromModal();
  expect(error()).toBe('Gil Nunes foi desativado entretanto. Reativa primeiro o jogador.');
  const places = (await collection('divisionMembers')).filter(({ data }) => data['userId'] === 'gil');
  expect(places.map(({ data }) => data['leagueStatus'])).toEqual(['active', 'active']);
});

it('does not move a player after another admin has removed them from the league', async () => {
  const { detail, person, error, club } = await openPlayersSection('liga-de-verao');
  detail.openPlayerDetails(person('Gil Nunes'));
  detail.editPlayerFromDetails();
  detail.changeLeagueParticipation('liga-noturna', 'substitute');
  const rita = await openPlayer('rita');
  const placeId = club.places().find(({ userId, divisionId }) => userId === 'gil' && divisionId.startsWith(season))!.id;
  await rita
    .get(FirebaseDataService)
    .changeRecords(async (records) => records.removePlace((await records.place(placeId))!));
  await detail.savePlayerDetailsFromModal();
  expect(error()).toBe('Gil Nunes já não está nesta época.');
  // The data of a league that isn't selected is updated as well.
  await expect.poll(() => club.places().some(({ id }) => id === placeId)).toBe(false);
  expect((await collection('divisionMembers')).some(({ id }) => id === placeId)).toBe(false);
});

it.each([
  ['substitute', 'Suplente'],
  ['inactive', 'Sem ligas'],
] as const)('labels a player without a division by their status: %s', async (leagueStatus, label) => {
  const { creation, directory, person } = await openPlayersSection();
  creation.openPlayerCreateModal();
  creation.changeForm({ name: 'Rui Sá', leagueStatus });
  await creation.createPlayerInDivision();
  expect(directory.getPlayerDirectoryPlacementTag(person('Rui Sá'))).toBe(label);
});

it('only accepts divisions of the selected league for a new player', async () => {
  const { creation } = await openPlayersSection();
  creation.openPlayerCreateModal();
  creation.changeForm({ name: 'Rui Sá', divisionId: 'liga-de-verao-season-1-division-1' });
  expect([creation.form().divisionId, creation.canCreatePlayer()]).toEqual(['', false]);
  creation.changeForm({ divisionId: `${season}-division-2` });
  expect(creation.canCreatePlayer()).toBe(true);
});

describe('when the backend refuses', () => {
  const named = async (path: string, name: string) =>
    (await collection(path)).filter(({ data }) => String(data['displayName']).startsWith(name));

  it('stores nothing of a new player, and succeeds at the next attempt', async () => {
    const { creation, directory, message, error } = await openPlayersSection();
    creation.openPlayerCreateModal();
    creation.changeForm({ name: 'Rui Sá', divisionId: `${season}-division-1` });
    await hook('POST', 'fail', { call: 'commit', code: 'permission-denied', times: 1 });
    await creation.createPlayerInDivision();
    expect(error()).toContain('não tem permissão para gerir jogadores');
    expect(directory.items().filter(({ displayName }) => displayName === 'Rui Sá')).toEqual([]);
    expect(creation.form().name).toBe('Rui Sá');

    await creation.createPlayerInDivision();
    expect(message()).toBe('Rui Sá adicionado a Divisão 1.');
    expect([(await named('clubPlayers', 'Rui Sá')).length, (await named('divisionMembers', 'Rui Sá')).length]).toEqual([
      1, 1,
    ]);
  });

  it('stores a list as a whole or not at all', async () => {
    const { bulkImport, message, error } = await openPlayersSection();
    bulkImport.openPlayerBulkImportModal();
    const lines = Array.from(
      { length: 120 },
      (_, index) => `Novo ${index};;${index % 2 ? `n${index}@a.pt` : ''};suplente`,
    );
    bulkImport.changeText(lines.join('\n'));
    await hook('POST', 'fail', { call: 'importPlayers', code: 'permission-denied', times: 1 });
    await bulkImport.importPlayerBulkItems();
    expect(error()).toContain('não tem permissão para gerir jogadores');
    expect(await named('clubPlayers', 'Novo')).toEqual([]);

    await bulkImport.importPlayerBulkItems();
    expect(message()).toBe('120 jogadores importados.');
    const [cards, places] = await Promise.all([named('clubPlayers', 'Novo'), named('divisionMembers', 'Novo')]);
    expect([cards.length, places.length]).toEqual([120, 120]);
    expect(cards[0]!.data['gender']).toBe('unspecified');
    expect(new Set(places.map(({ data: place }) => place['clubPlayerId']))).toEqual(new Set(cards.map(({ id }) => id)));
  });
});

it('takes as many players of a list as the server does', async () => {
  const { bulkImport } = await openPlayersSection();
  bulkImport.openPlayerBulkImportModal();
  const lines = Array.from({ length: mostImportedPlayers + 1 }, (_, index) => `Novo ${index};;;suplente`);
  bulkImport.changeText(lines.join('\n'));
  expect([bulkImport.canRun(), bulkImport.readyNote()]).toEqual([false, expect.stringContaining('até 500 jogadores')]);
  bulkImport.changeText(lines.slice(1).join('\n'));
  expect(bulkImport.canRun()).toBe(true);
});

it('asks before it sends a list again whose answer got lost, or deletes it', async () => {
  const first = await openPlayersSection();
  const data = TestBed.inject(FirebaseDataService);
  const { importPlayers } = data;
  const send = vi.spyOn(data, 'importPlayers').mockImplementationOnce(async (list) => {
    await importPlayers(list);
    throw new CodedError('functions/unavailable');
  });
  first.bulkImport.openPlayerBulkImportModal();
  first.bulkImport.changeText('Rui Sá;;;suplente');
  await first.bulkImport.importPlayerBulkItems();
  expect([first.error(), first.bulkImport.isUnanswered()]).toEqual([expect.stringContaining('ligação'), true]);

  const later = await openPlayersSection();
  expect([later.bulkImport.isOpen(), send.mock.calls.length]).toEqual([true, 1]);
  const confirm = vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValueOnce(false);
  await later.bulkImport.cancelPlayerBulkImport();
  expect([confirm.mock.calls.length, later.bulkImport.isUnanswered()]).toEqual([1, true]);
  confirm.mockImplementationOnce(async () => {
    await later.bulkImport.importPlayerBulkItems();
    return true;
  });
  await later.bulkImport.cancelPlayerBulkImport();
  expect([later.message(), later.bulkImport.isOpen()]).toEqual(['1 jogador importado.', false]);
  const cards = await collection('clubPlayers');
  expect(cards.filter((card) => card.data['displayName'] === 'Rui Sá')).toHaveLength(1);
});

it('adds email addresses from a list with divisions while the season is under way', async () => {
  const zita = { clubId: 'clube-marlume', displayName: 'Zita Vale', accountStatus: 'local', activeLeagueIds: [] };
  await hook('PUT', 'documents/clubPlayers/clube-marlume__player__zita', zita);
  const { bulkImport, message } = await openPlayersSection('liga-de-verao');
  bulkImport.openPlayerBulkImportModal();
  bulkImport.changeText('Nome;Email;Divisão\nZita Vale;zita@x.test;Divisão 1');
  expect([bulkImport.hasLockedPlacementItems(), bulkImport.canRun()]).toEqual([false, true]);
  await bulkImport.importPlayerBulkItems();
  expect(message()).toBe('1 jogador com email novo.');
  expect(await document('clubPlayers/clube-marlume__player__zita')).toMatchObject({ email: 'zita@x.test' });
});

it('rejects changes of players on the server if the club does not allow them', async () => {
  const player = 'liga-noturna-season-1-division-1-ana';
  await hook('PUT', 'documents/clubAccounts/clube-marlume/settings/adminDashboard', {
    sections: {},
    actions: {
      createPlayers: false,
      importPlayers: false,
      editPlayers: false,
      movePlayers: false,
      disablePlayers: false,
      deletePlayersPermanently: false,
    },
  });
  const [place] = (await collection('divisionMembers')).filter(({ data }) => data['userId'] === 'ana');
  const card = String(place?.data['clubPlayerId'] ?? player);
  const rita = (await openPlayer('rita')).get(FirebaseDataService);
  const refused = { code: 'permission-denied' };
  await expect(
    rita.changeRecords(async (people) =>
      people.changePlace((await people.place(place!.id))!, { leagueStatus: 'inactive' }),
    ),
  ).rejects.toMatchObject(refused);
  await expect(
    rita.changeRecords(async (people) => people.changeCard((await people.card(card))!, { accountStatus: 'disabled' })),
  ).rejects.toMatchObject(refused);
  expect(await document(`divisionMembers/${place!.id}`)).toEqual(place!.data);
});

it('updates places while the details are open, and keeps the edited ones', async () => {
  const { detail, person } = await openPlayersSection();
  detail.openPlayerDetails(person('Gil Nunes'));
  detail.editPlayerFromDetails();
  detail.changeLeagueParticipation('liga-noturna', 'substitute');

  const [summer] = (await collection('divisionMembers')).filter(
    ({ data }) => data['userId'] === 'gil' && String(data['divisionId']).startsWith('liga-de-verao'),
  );
  const divisionId = 'liga-de-verao-season-1-division-1';
  await hook('PUT', `documents/divisionMembers/${summer?.id}`, { ...summer?.data, divisionId });
  await expect
    .poll(() => untracked(() => detail.visibleDrafts()))
    .toMatchObject([
      { leagueId: 'liga-de-verao', divisionId, isKnown: true },
      { leagueId: 'liga-noturna', status: 'substitute', isKnown: true },
    ]);
});

it('moves a player between leagues in the details, without changing other leagues', async () => {
  const { detail, person, error, moves } = await openPlayersSection();
  const card = person('Gil Nunes').clubPlayerId!;
  detail.openPlayerDetails(person('Gil Nunes'));
  detail.editPlayerFromDetails();
  detail.changeLeagueParticipation('liga-de-verao', 'removed');
  expect(error()).toContain('O plantel desta época está bloqueado.');
  detail.changeLeagueParticipation('liga-noturna', 'removed');
  await detail.savePlayerDetailsFromModal();
  const leagues = async () =>
    (await collection('divisionMembers'))
      .filter(({ data }) => data['clubPlayerId'] === card)
      .map(({ data }) => data['divisionId']);
  expect(await leagues()).toEqual(['liga-de-verao-season-1-division-2']);
  expect(await document(`clubPlayers/${card}`)).toMatchObject({ activeLeagueIds: ['liga-de-verao'] });

  // "Mover" doesn't take him out of his league.
  const confirm = vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValue(false);
  const places = () => moves.placesForPlayer(person('Gil Nunes'))!;
  await places()[0]!.run();
  expect(confirm.mock.lastCall?.[0]).toMatchObject({
    heading: 'Gil Nunes: jogar também em Liga Noturna?',
    message: expect.stringContaining('Divisão 2 (Liga de Verão)'),
  });
  expect(await leagues()).toEqual(['liga-de-verao-season-1-division-2']);
  // Substitutes don't play in this league yet.
  await places()
    .find(({ id }) => id === 'substitute')!
    .run();
  await places()[0]!.run();
  expect(confirm).toHaveBeenCalledTimes(2);

  detail.editPlayerFromDetails();
  detail.changeLeagueParticipation('liga-noturna', 'division');
  await detail.savePlayerDetailsFromModal();
  expect((await leagues()).sort()).toEqual(['liga-de-verao-season-1-division-2', `${season}-division-1`]);
  expect(untracked(() => detail.visibleDrafts()).map(({ status }) => status)).toEqual(['division', 'division']);
});

it('places an owner who only has an account in a league', async () => {
  const { detail, person, message } = await openPlayersSection();
  detail.openPlayerDetails(person('Olga Dias'));
  expect(person('Olga Dias').clubPlayerId).toBeUndefined();
  detail.editPlayerFromDetails();
  detail.changeLeagueParticipation('liga-noturna', 'substitute');
  await detail.savePlayerDetailsFromModal();
  expect(message()).toBe('Jogador e associações às ligas atualizados.');
  const places = (await collection('divisionMembers')).filter(({ data }) => data['displayName'] === 'Olga Dias');
  expect(places.map(({ data }) => data)).toMatchObject([
    { userId: 'olga', leagueStatus: 'substitute', clubPlayerId: person('Olga Dias').clubPlayerId },
  ]);
});

it('names divisions in the language of the user', async () => {
  const { directory, person } = await openPlayersSection();
  await TestBed.inject(CurrentUserService).updateProfileFields({ language: 'es-ES' });
  const where = directory.placesOf(person('Gil Nunes')).map(directory.whereOf);
  expect(where.sort()).toEqual(['División 2 (Liga Noturna)', 'División 2 (Liga de Verão)']);
});

it('leaves no gap for a disabled player in any league, and tells what they get back', async () => {
  const { host, club, directory, detail, person, message } = await openPlayersSection();
  const around = { host, club, directory, closeDetails: detail.closePlayerDetails };
  const access = TestBed.runInInjectionContext(() => accountAccessTopic(around));
  const running = 'liga-de-verao-season-1-division-2';
  const gil = () => person('Gil Nunes');
  expect(await access.removeDirectoryPlayer(gil())).toBe(true);
  // Liga Noturna is still being prepared, so another player can take that place.
  await expect.poll(() => access.fixedPlacesOf(gil()).map(({ divisionId }) => divisionId)).toEqual([running]);
  await access.reactivateDisabledPlayer(gil());
  expect(message()).toContain('mantém o lugar em Divisão 2 (Liga de Verão) e Divisão 2 (Liga Noturna).');

  await access.removeDirectoryPlayer(gil());
  const newcomer = { divisionId: `${season}-division-2`, displayName: 'Zé', userId: 'local-ze' };
  await hook('PUT', 'documents/divisionMembers/ze', newcomer);
  const [place] = access.fixedPlacesOf(gil());
  await TestBed.inject(SeasonRosterService).withdrawPlayer(place!, 'inactive');
  await expect.poll(() => access.fixedPlacesOf(gil())).toEqual([]);
  await expect.poll(() => directory.places().some(({ id }) => id === 'ze')).toBe(true);
  await access.reactivateDisabledPlayer(gil());
  expect(message()).toBe(
    'Gil Nunes foi reativado e mantém o lugar em Divisão 2 (Liga Noturna). Há agora jogadores a mais em Divisão 2 (Liga Noturna): muda um antes de confirmares os plantéis. O lugar em Divisão 2 (Liga de Verão) está com um Sub: para o devolver, usa “Volta: Gil Nunes” nas divisões.',
  );
  const divisions = (await collection('divisionMembers')).filter(({ data }) => data['userId'] === 'gil');
  expect(divisions.map(({ data }) => data['divisionId'])).toEqual([running, `${season}-division-2`]);
});

it('warns that a relative with the same account loses access too, unless the account is separated first', async () => {
  const son = 'clubPlayers/clube-marlume__player__gil';
  await hook('PUT', `documents/${son}`, { ...(await document(son)), userId: 'ana', email: 'ana@clube.test' });
  const { host, club, directory, detail, person, message } = await openPlayersSection();
  const around = { host, club, directory, closeDetails: detail.closePlayerDetails };
  const access = TestBed.runInInjectionContext(() => accountAccessTopic(around));
  const confirm = vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValueOnce(false);
  await access.removeDirectoryPlayer(person('Gil Nunes'));
  expect(confirm.mock.lastCall?.[0].message).toContain('porque usa a mesma conta: Ana Reis.');

  confirm.mockResolvedValue(true);
  await access.separateAccount(person('Gil Nunes'));
  expect(message()).toBe('Gil Nunes já não tem esta conta. A conta continua com Ana Reis.');
  await expect.poll(() => access.canSeparateAccount(person('Gil Nunes'))).toBe(false);
  expect(await access.removeDirectoryPlayer(person('Gil Nunes'))).toBe(true);
  expect(confirm.mock.lastCall?.[0].message).not.toContain('mesma conta');
  expect(await document('userClubAccess/ana/clubs/clube-marlume')).toMatchObject({ status: 'active' });
});

it('links a mother to her account again, which was separated from her and stays with her child', async () => {
  const [mother, son] = ['ana', 'gil'].map((uid) => `clubPlayers/clube-marlume__player__${uid}`) as [string, string];
  await hook('PUT', `documents/${son}`, { ...(await document(son)), userId: 'ana', email: 'ana@clube.test' });
  const { host, club, directory, detail, person, message } = await openPlayersSection();
  const around = { host, club, directory, closeDetails: detail.closePlayerDetails };
  const access = TestBed.runInInjectionContext(() => accountAccessTopic(around));
  await access.separateAccount(person('Ana Reis'));
  await expect.poll(() => access.lostAccountOf(person('Ana Reis'))?.id).toBe('ana');
  expect(['Gil Nunes', 'Bruno Sá'].map((name) => access.lostAccountOf(person(name)))).toEqual([undefined, undefined]);
  await access.linkAccount(person('Ana Reis'));
  expect(message()).toBe('Ana Reis voltou a ter conta.');
  expect(await document(mother)).toMatchObject({ userId: 'ana', accountStatus: 'active', email: 'ana@clube.test' });
  expect(await document('leagueMembers/liga-noturna__ana')).toMatchObject({ status: 'active' });
});

it('names the divisions in the language of the admin', async () => {
  await hook('PUT', 'documents/users/olga', { ...(await document('users/olga')), language: 'en-GB' });
  const { host, club, directory, detail, creation, moves, person, place, message, error } = await openPlayersSection();
  creation.openPlayerCreateModal();
  creation.changeForm({ name: 'Rui Sá', divisionId: `${season}-division-1` });
  await creation.createPlayerInDivision();
  expect(message()).toBe('Rui Sá added to Division 1.');
  await moves.movePlayerToDivision(place('Gil Nunes'), `${season}-division-1`);
  expect(message()).toBe('Gil Nunes moved from Division 2 to Division 1.');
  const ana = place('Ana Reis');
  await hook('PUT', `documents/divisionMembers/${ana.id}`, { ...ana, divisionId: `${season}-division-2` });
  await moves.moveDivisionPlayerToPlayerPoolStatus(ana, 'substitute');
  expect(error()).toContain('Ana Reis to Division 2.');
  const around = { host, club, directory, closeDetails: detail.closePlayerDetails };
  const access = TestBed.runInInjectionContext(() => accountAccessTopic(around));
  await access.removeDirectoryPlayer(person('Helena Vaz'));
  await access.reactivateDisabledPlayer(person('Helena Vaz'));
  expect(message()).toContain('Division 2 (Liga de Verão) and Division 2 (Liga Noturna).');
});

it('does not delete a player whom another admin has reactivated', async () => {
  const { host, club, directory, detail, person, error } = await openPlayersSection('liga-de-verao');
  const around = { host, club, directory, closeDetails: detail.closePlayerDetails };
  const access = TestBed.runInInjectionContext(() => accountAccessTopic(around));
  const gil = () => person('Gil Nunes');
  await access.removeDirectoryPlayer(gil());
  await expect.poll(() => gil().isGloballyDisabled).toBe(true);
  vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockImplementation(async () => {
    const card = `documents/clubPlayers/${gil().clubPlayerId}`;
    await hook('PUT', card, { ...(await hook<Stored>('GET', card)).data, accountStatus: 'active' });
    await expect.poll(() => gil().isGloballyDisabled).toBe(false);
    return true;
  });
  await access.deleteDisabledPlayerPermanently(gil());
  expect(error()).toContain('Gil Nunes foi reativado entretanto.');
  const places = (await collection('divisionMembers')).filter(({ data }) => data['userId'] === 'gil');
  expect(places.map(({ data }) => data['leagueStatus'])).toEqual(['active', 'active']);
});

it('warns before a deletion that a past match of the player has no result', async () => {
  const { host, club, directory, detail, person } = await openPlayersSection('liga-de-verao');
  const around = { host, club, directory, closeDetails: detail.closePlayerDetails };
  const access = TestBed.runInInjectionContext(() => accountAccessTopic(around));
  await access.removeDirectoryPlayer(person('Ana Reis'));
  const confirm = vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValue(false);
  await access.deleteDisabledPlayerPermanently(person('Ana Reis'));
  expect(confirm.mock.lastCall?.[0].message).toContain('Jogos já passados sem resultado: 1. Se Ana Reis jogou');
});

it('removes a player from the rosters of several leagues, and asks for substitutes in each', async () => {
  const locked = { ...(await document(`seasons/${season}`)), rosterLockedAt: '2026-01-05T09:00:00.000Z' };
  await hook('PUT', `documents/seasons/${season}`, locked);
  const { host, directory, person } = await openPlayersSection();
  const exit = TestBed.runInInjectionContext(() => seasonExitTopic(host));
  await exit.openSeasonExits(directory.placesOf(person('Gil Nunes')), 'inactive');
  const remaining: (number | undefined)[] = [];
  while (exit.exit()) {
    remaining.push(exit.analysis()?.remainingMatches.length);
    await exit.confirmSeasonExit();
  }
  expect(remaining.sort()).toEqual([0, 1]);
  const subs = (await collection('divisionMembers')).filter(({ data }) => data['displayName'] === 'Sub');
  expect(subs.map(({ id }) => id).sort()).toEqual(
    ['liga-de-verao', 'liga-noturna'].map((league) => `${league}-season-1-division-2-gil__season-sub`),
  );
  expect(await document('matches/liga-de-verao-season-1-division-2-round-3-match-1')).toMatchObject({
    substitutions: [{ status: 'requested', replacedPlayerName: 'Gil Nunes' }],
  });
});

it('asks for the results of past matches before a player leaves the roster', async () => {
  const match = 'documents/matches/liga-de-verao-season-1-division-2-round-3-match-1';
  // The calendar may have found no court.
  const past = { scheduledDate: '2027-05-11', courtName: '' };
  await hook('PUT', match, { ...(await hook<Stored>('GET', match)).data, ...past });
  const { host, directory, person } = await openPlayersSection();
  const exit = TestBed.runInInjectionContext(() => seasonExitTopic(host));
  const [place] = directory.placesOf(person('Gil Nunes')).filter(({ id }) => id.startsWith('liga-de-verao'));
  await exit.openSeasonExits([place!], 'inactive');
  await expect.poll(exit.withoutResult).toContain('sem resultado: 1. Se Gil Nunes jogou, regista primeiro');
});

it('offers no calendar to an admin who may not open it', async () => {
  const { host, lock, message, error, calendarWanted } = await openPlayersSection();
  vi.spyOn(host.rights, 'canAccessAdminSection').mockReturnValue(false);
  expect(lock.card()).toMatchObject({ action: 'Confirmar plantéis', isReady: true });
  await lock.lockSeasonRoster();
  expect([message(), error()]).toEqual([
    'Plantéis confirmados. Falta o calendário: inicia-o quem gere os jogos.',
    null,
  ]);
  expect(calendarWanted).not.toHaveBeenCalled();
  expect(lock.card()).toMatchObject({ action: '', locked: true });
});

it('opens no calendar of another league that was selected meanwhile', async () => {
  const { lock, calendarWanted } = await openPlayersSection();
  const leagues = TestBed.inject(LeagueContextService);
  vi.spyOn(TestBed.inject(SeasonRosterService), 'lockRoster').mockImplementation(async (season) => {
    leagues.selectLeague(leagues.getLeagueById('liga-de-verao')!);
    return season;
  });
  await lock.lockSeasonRoster();
  expect(calendarWanted).not.toHaveBeenCalled();
});

it('says before the rosters are confirmed that the league has no substitutes', async () => {
  const { host, lock } = await openPlayersSection();
  const warning = 'Ainda não há suplentes';
  const confirm = vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValue(false);
  const asked = async () => {
    await lock.lockSeasonRoster();
    return confirm.mock.lastCall?.[0].message;
  };
  expect(await asked()).toContain(warning);
  const waiting = { divisionId: `${season}-player-pool`, displayName: 'Zé Luz', leagueStatus: 'substitute' };
  await hook('PUT', 'documents/divisionMembers/ze', { ...waiting, accountStatus: 'local' });
  await vi.waitFor(() => expect(host.substituteCount()).toBe(1));
  expect(await asked()).not.toContain(warning);
});

it('lists everyone without a division in the selected league, also players of other leagues', async () => {
  const { lists, place, directory } = await openPlayersSection();
  const path = `divisionMembers/${place('Ana Reis').id}`;
  const outside = { divisionId: `${season}-player-pool`, leagueStatus: 'inactive' };
  await hook('PUT', `documents/${path}`, { ...(await document(path)), ...outside });
  await vi.waitFor(() => expect(place('Ana Reis').leagueStatus).toBe('inactive'));
  lists.showWaitingPlayers();
  const names = lists.filteredPlayerDirectoryItems().map(({ displayName }) => displayName);
  const placed = lists.divisionRosterCards().flatMap(({ members }) => members.map(({ displayName }) => displayName));
  expect(names).toContain('Ana Reis');
  expect([...names, ...placed].sort()).toEqual(
    directory
      .items()
      .map(({ displayName }) => displayName)
      .sort(),
  );
});

describe('players without a division', () => {
  const [first, second] = [`${season}-division-1`, `${season}-division-2`];
  async function openWithWaiting() {
    for (const [id, displayName, accountStatus] of [
      ['rui', 'Rui Sá', 'local'],
      ['ze', 'Zé Gil', 'disabled'],
    ] as const) {
      const card = { clubId: 'clube-marlume', displayName, accountStatus };
      await hook('PUT', `documents/clubPlayers/clube-marlume__player__${id}`, card);
    }
    const section = await openPlayersSection();
    const placesFor = (name: string) => section.moves.placesForPlayer(section.person(name));
    return {
      ...section,
      offered: (name: string) => placesFor(name)?.map(({ id }) => id),
      move: async (name: string, to: string) =>
        placesFor(name)!
          .find(({ id }) => id === to)!
          .run(),
      stored: async (name: string) =>
        (await collection('divisionMembers'))
          .filter(({ data }) => data['displayName'] === name)
          .filter(({ data }) => String(data['divisionId']).startsWith(season))
          .map(({ data }) => [data['divisionId'], data['leagueStatus']]),
    };
  }

  it('can be moved as long as the rosters are open, and stay in the list', async () => {
    const { offered, move, stored, lists, host } = await openWithWaiting();
    expect(['Rui Sá', 'Zé Gil', 'Ana Reis'].map(offered)).toEqual([
      [first, second, 'substitute'],
      undefined,
      undefined,
    ]);
    lists.showWaitingPlayers();
    const names = () => lists.filteredPlayerDirectoryItems().map(({ displayName }) => displayName);
    const before = names();
    expect(before).toEqual(['Olga Dias', 'Rui Sá']);
    // The owner has no card yet.
    const mayCreate = vi.spyOn(host.rights, 'canCreatePlayers').mockReturnValue(false);
    expect(before.map((name) => offered(name) !== undefined)).toEqual([false, true]);
    mayCreate.mockRestore();

    await move('Rui Sá', 'substitute');
    expect(await stored('Rui Sá')).toEqual([[`${season}-player-pool`, 'substitute']]);
    await move('Rui Sá', 'inactive');
    expect(await stored('Rui Sá')).toEqual([]);
    for (const name of before) await move(name, second);
    expect([await stored('Olga Dias'), await stored('Rui Sá')]).toEqual([[[second, 'active']], [[second, 'active']]]);
    expect(names()).toEqual(before);

    expect(offered('Rui Sá')).toEqual([first, 'substitute', 'inactive']);
    const mayMove = vi.spyOn(host.rights, 'canMovePlayers').mockReturnValue(false);
    expect(offered('Rui Sá')).toBeUndefined();
    mayMove.mockRestore();
    const path = `documents/seasons/${season}`;
    await hook('PUT', path, { ...(await document(`seasons/${season}`)), rosterLockedAt: '2026-01-05T09:00:00.000Z' });
    await vi.waitFor(() => expect(offered('Rui Sá')).toBeUndefined());

    lists.selectPlayerDirectoryFilter('substitute');
    expect(names()).toEqual([]);
  });

  it.each([undefined, 'ana@clube.test'])(
    'can only be moved once it is clear that they have no place yet',
    async (email) => {
      const card = { clubId: 'clube-marlume', displayName: 'Ana Reis', email, accountStatus: 'local' };
      await hook('PUT', 'documents/clubPlayers/clube-marlume__player__ana2', card);
      const { lists, moves, directory } = await openWithWaiting();
      lists.showWaitingPlayers();
      const ana = lists.filteredPlayerDirectoryItems().find(({ displayName }) => displayName === 'Ana Reis')!;
      expect(moves.placesForPlayer(ana)).toBeUndefined();
      directory.markPlayerIdentityAsReviewed(ana);
      await moves.placesForPlayer(ana)![0]!.run();
      // The move can be undone.
      const moved = lists.filteredPlayerDirectoryItems().find(({ displayName }) => displayName === 'Ana Reis')!;
      expect(moves.placesForPlayer(moved)).toBeDefined();
    },
  );

  it('keep the place that another admin has just given them', async () => {
    const { move, stored, place, error } = await openWithWaiting();
    // The division is full, so the app asks. Meanwhile, the other admin places the player.
    vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockImplementation(async () => {
      const card = 'clube-marlume__player__rui';
      const other = { divisionId: first, clubPlayerId: card, displayName: 'Rui Sá', leagueStatus: 'active' };
      await hook('PUT', `documents/divisionMembers/${season}__${card}`, { ...other, userId: `local-player-${card}` });
      await vi.waitFor(() => expect(place('Rui Sá')).toBeDefined());
      return true;
    });
    await move('Rui Sá', second);
    expect(error()).toContain('passou Rui Sá para Divisão 1');
    expect(await stored('Rui Sá')).toEqual([[first, 'active']]);
  });
});

it('names the new players of a list before it is imported', async () => {
  const rui = { clubId: 'clube-marlume', displayName: 'Rui Sá', accountStatus: 'local' };
  await hook('PUT', 'documents/clubPlayers/clube-marlume__player__rui', rui);
  const { bulkImport } = await openPlayersSection();
  const confirm = vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValue(false);
  bulkImport.openPlayerBulkImportModal();
  bulkImport.changeText('Novos\nAna Reis\nRui Sá\nIvo Cruz;;;;Divisão 2');
  await bulkImport.importPlayerBulkItems();
  expect(confirm.mock.lastCall?.[0].message).toContain('Jogadores novos: Ivo Cruz.\nAinda fora desta liga: Rui Sá.');
});

it('imports no list that only names people of the club, unless one of them gets an address', async () => {
  const rui = { clubId: 'clube-marlume', displayName: 'Rui Sá', accountStatus: 'local' };
  await hook('PUT', 'documents/clubPlayers/clube-marlume__player__rui', rui);
  const { bulkImport } = await openPlayersSection();
  bulkImport.openPlayerBulkImportModal();
  const check = (text: string) => {
    bulkImport.changeText(text);
    return [bulkImport.validItems().length, bulkImport.canRun(), bulkImport.readyNote().includes('já estão no clube')];
  };
  expect(check('Divisão 2\nAna Reis\nRui Sá')).toEqual([2, false, true]);
  expect(check('Ana Reis\nRui Sá;;rui@casa.test;fora da liga')).toEqual([2, true, false]);
});

it('shows no divisions in a league without a season', async () => {
  const { host, lock, lists } = await openPlayersSection();
  await hook('PUT', `documents/seasons/${season}`, { ...(await document(`seasons/${season}`)), status: 'closed' });
  await vi.waitFor(() => expect(host.activeSeason()).toBeUndefined());
  expect(lock.card().body).toContain('Neste momento: sem divisões configuradas.');
  expect([lock.sizeAdvice(), lock.unevenAdvice(), lists.divisionRosterCards()]).toEqual([undefined, '', []]);
});

it('does not change the gender of an admin whose child plays with the same account', async () => {
  const [gender] = [(await document('users/olga'))['gender']];
  const child = { clubId: 'clube-marlume', displayName: 'Tomás Dias', userId: 'olga', accountStatus: 'active' };
  await hook('PUT', 'documents/clubPlayers/clube-marlume__player__tomas', { ...child, gender: 'male' });
  const { detail, person, message } = await openPlayersSection();
  for (const next of ['unspecified', 'male'] as const) {
    detail.openPlayerDetails(person('Tomás Dias'));
    detail.editPlayerFromDetails();
    detail.changeGender(next);
    await detail.savePlayerDetailsFromModal();
    expect(message()).toBe('Jogador e associações às ligas atualizados.');
    expect(await document('clubPlayers/clube-marlume__player__tomas')).toMatchObject({ gender: next });
    expect((await document('users/olga'))['gender']).toBe(gender);
    expect(TestBed.inject(CurrentUserService).currentUser()?.gender).toBe(gender);
  }
});

it('deletes the address of a player everywhere, and shows no address for a "Sub"', async () => {
  const sub = {
    divisionId: `${season}-division-1`,
    displayName: 'Sub',
    userId: 'season-sub:x',
    leagueStatus: 'active',
  };
  await hook('PUT', 'documents/divisionMembers/sub', { ...sub, seasonPlaceholder: { kind: 'sub' } });
  const { detail, person, invites, lists } = await openPlayersSection();
  const path = `clubPlayers/${person('Gil Nunes').clubPlayerId}`;
  await hook('PUT', `documents/${path}`, { ...(await document(path)), earlierEmail: 'casa@fora.test' });
  detail.openPlayerDetails(person('Gil Nunes'));
  detail.editPlayerFromDetails();
  detail.changeForm({ email: '' });
  await detail.savePlayerDetailsFromModal();
  expect(person('Gil Nunes').email).toBe('');
  expect(invites.items().find(({ displayName }) => displayName === 'Gil Nunes')?.email).toBe('');
  const card = await document(path);
  for (const field of ['email', 'normalizedEmail', 'emailHash', 'earlierEmail']) expect(card).not.toHaveProperty(field);
  const shown = () => lists.divisionRosterCards()[0]?.members.find(({ displayName }) => displayName === 'Sub');
  await expect.poll(shown).toBeDefined();
  expect(shown()?.email).toBeFalsy();
});

it('asks before adding a player with the address of an existing one', async () => {
  const { creation, directory } = await openPlayersSection();
  const confirm = vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValue(false);
  const count = directory.items().length;
  creation.openPlayerCreateModal();
  creation.changeForm({ name: 'Gil N.', accountMode: 'invite', email: 'GIL@clube.test', leagueStatus: 'inactive' });
  // Only the address is the same, so there is no conflict of names.
  expect(creation.identityConflict()).toBeUndefined();
  expect(creation.emailConflict()?.displayName).toBe('Gil Nunes');
  await creation.createPlayerInDivision();
  expect(confirm).toHaveBeenCalledWith(expect.objectContaining({ heading: 'Gil Nunes já está no clube' }));
  expect(directory.items()).toHaveLength(count);
});
