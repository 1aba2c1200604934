import { beforeEach, describe, expect, it } from 'vitest';

import { mapLeague } from '../../src/app/core/data/leagues/league.record';
import { buildLeagueStructureSettingsPayload } from '../../src/app/core/data/leagues/league.writes';
import { parsePushNotificationTarget } from '../../src/app/domain/push/push-target.rules';
import { Draft } from '../documents/documents';
import { storedRecord, withoutFields, type Fields } from '../documents/values';
import { messageOf } from '../hosted/push-message';
import { seeds } from '../seeds/seeds';
import { World } from '../world';
import { keepRecords } from './records';
import { passNames } from './rebuild-rows';
import { rebuildRows } from './rebuild-rows.fixture';
import { forgetDevice } from './pushes';

const division = 'liga-de-verao-season-1-division-1';
const divisionChannel = `liga-de-verao__division__${division}`;
const cardOf = (uid: string) => `clubPlayers/clube-marlume__player__${uid}`;
const idOf = (uid: string) => `clube-marlume__player__${uid}`;
const placeOf = (uid: string) => `clubPlayerLeagueMemberships/clube-marlume__player__${uid}__liga-de-verao`;

let world: World;
beforeEach(() => {
  world = new World('records');
  seeds.clube(world, new Date());
});

const read = (path: string): Fields | undefined => world.documents.get(path)?.fields;
const merge = (path: string, fields: Fields): void => world.serve((draft) => draft.merge(path, fields));
const remove = (path: string): void => world.serve((draft) => draft.remove(path));
const readersOf = (channelId: string): string[] =>
  world.documents
    .list('chatChannelMemberships')
    .filter(({ fields }) => fields['channelId'] === channelId)
    .map(({ fields }) => String(fields['userId']));

it('accepts new rules from an app that has read the same court twice', () => {
  const path = 'leagues/liga-de-verao';
  const { structureSettings } = read(path)!;
  const [court] = (structureSettings as Fields)['courts'] as Fields[];
  const draft = new Draft(world.documents);
  draft.merge(path, { structureSettings: { ...(structureSettings as Fields), courts: [court!, court!] } });
  world.documents.apply(draft);
  const settings = { ...mapLeague('liga-de-verao', read(path)!).structureSettings, roundsPerSeason: 5 };
  merge(path, { structureSettings: storedRecord(buildLeagueStructureSettingsPayload(settings)) });
  expect(read(path)).toMatchObject({ structureSettings: { roundsPerSeason: 5, courts: [court] } });
});

describe('the club access of a user', () => {
  const access = 'userClubAccess/ana/clubs/clube-marlume';

  it('lists each club with the highest role there', () => {
    expect(read(access)).toMatchObject({ role: 'member', status: 'active', clubName: 'Clube Marlume' });
    expect(read('userClubAccess/olga/clubs/clube-marlume')).toMatchObject({ role: 'club_owner' });

    merge('clubAccounts/clube-marlume/members/ana', { role: 'club_admin', status: 'active' });
    expect(read(access)).toMatchObject({ role: 'club_admin' });
    remove('clubAccounts/clube-marlume/members/ana');
    expect(read(access)).toMatchObject({ role: 'member' });
    merge(cardOf('ana'), { accountStatus: 'disabled' });
    expect(read(access)).toMatchObject({ role: 'member', status: 'disabled', ownerName: 'Olga Dias' });
    // Even a disabled card of their own doesn't lock out the owner.
    merge(cardOf('olga'), { clubId: 'clube-marlume', userId: 'olga', accountStatus: 'disabled' });
    expect(read('userClubAccess/olga/clubs/clube-marlume')).toMatchObject({ role: 'club_owner', status: 'active' });
  });

  it('suspends the role of an admin while the account is disabled', () => {
    merge('clubAccounts/clube-marlume/members/ana', { role: 'club_admin', status: 'active' });
    const mayRun = () => read('rights/ana')?.['runsClubIds'];
    expect(mayRun()).toEqual(['clube-marlume']);
    merge(cardOf('ana'), { accountStatus: 'disabled' });
    expect(mayRun()).toEqual([]);
    expect(read(access)).toMatchObject({ role: 'member', status: 'disabled' });
    merge(cardOf('ana'), { accountStatus: 'active' });
    expect(mayRun()).toEqual(['clube-marlume']);
  });

  it('removes a disabled admin from all leagues and channels, despite a second card', () => {
    expect(read('rights/rita')).toMatchObject({ runsLeagueIds: expect.arrayContaining(['liga-de-verao']) });
    expect(readersOf(divisionChannel)).toContain('rita');
    const card = { clubId: 'clube-marlume', userId: 'rita', accountStatus: 'active' };
    merge('chats/grupo', { leagueId: 'liga-de-verao', type: 'custom', status: 'active', allowedUserIds: ['rita'] });
    for (const channel of ['clube-marlume__global', 'grupo']) expect(readersOf(channel)).toContain('rita');
    merge(cardOf('rita'), card);
    merge(cardOf('rita'), { accountStatus: 'disabled' });
    merge('clubPlayers/outro-cartao', card);
    expect(read('rights/rita')).toMatchObject({ runsClubIds: [], runsLeagueIds: [], leagueIds: [] });
    for (const channel of [divisionChannel, 'clube-marlume__global', 'grupo']) {
      expect(readersOf(channel)).not.toContain('rita');
    }
    merge(cardOf('rita'), { accountStatus: 'active' });
    expect(read('rights/rita')).toMatchObject({ runsClubIds: ['clube-marlume'] });
    expect(readersOf(divisionChannel)).toContain('rita');
  });

  it('ends with the role of an admin, except in leagues in which the person plays', () => {
    merge('clubAccounts/clube-marlume/members/ana', { role: 'club_admin', status: 'active' });
    for (const uid of ['ana', 'rita']) {
      // The app stores former admins as players of all leagues.
      for (const leagueId of ['liga-de-verao', 'liga-noturna']) {
        const row = { leagueId, userId: uid, role: 'player', status: 'active' };
        merge(`leagueMembers/${leagueId}__${uid}`, row);
        merge(`leagueMemberAccess/${leagueId}/members/${uid}`, row);
      }
      remove(`clubAccounts/clube-marlume/members/${uid}`);
    }
    expect(read('rights/rita')).toMatchObject({ clubIds: [], leagueIds: [] });
    expect(read('leagueMemberAccess/liga-de-verao/members/rita')).toBeUndefined();
    for (const channel of [divisionChannel, 'clube-marlume__global']) {
      expect(readersOf(channel)).not.toContain('rita');
      expect(readersOf(channel)).toContain('ana');
    }
  });

  it('changes when the club is renamed or suspended', () => {
    merge('clubAccounts/clube-marlume', { name: 'Marlume Padel', status: 'suspended' });
    for (const uid of ['ana', 'rita', 'olga']) {
      expect(read(`userClubAccess/${uid}/clubs/clube-marlume`)).toMatchObject({
        clubName: 'Marlume Padel',
        status: 'suspended',
      });
    }
  });
});

describe('the league membership of a player', () => {
  it('follows the place in the active season', () => {
    expect(read(placeOf('ana'))).toMatchObject({ status: 'active', placement: 'division', divisionId: division });

    merge(`divisionMembers/${division}-ana`, { leagueStatus: 'substitute' });
    expect(read(placeOf('ana'))).toMatchObject({ status: 'active', placement: 'substitute' });
    expect(read(placeOf('ana'))).not.toHaveProperty('divisionId');

    remove(`divisionMembers/${division}-ana`);
    expect(read(placeOf('ana'))).toMatchObject({ status: 'removed' });
  });

  it('stays active between two seasons', () => {
    merge('seasons/liga-de-verao-season-1', { status: 'closed' });
    merge(`divisionMembers/${division}-ana`, { userId: 'ana', leagueStatus: 'inactive' });
    expect(read(placeOf('ana'))).toMatchObject({ status: 'active' });

    const next = 'liga-de-verao-season-2';
    merge(`seasons/${next}`, { leagueId: 'liga-de-verao', status: 'active' });
    merge(`divisionMembers/${next}-ana`, { divisionId: `${next}-division-2`, userId: 'ana', leagueStatus: 'active' });
    expect(read(placeOf('ana'))).toMatchObject({ status: 'active', divisionId: `${next}-division-2` });
    // If two seasons are active, the later one counts.
    merge('seasons/liga-de-verao-season-1', { status: 'active' });
    merge(`divisionMembers/${division}-ana`, { leagueStatus: 'active' });
    expect(read(placeOf('ana'))).toMatchObject({ status: 'active', divisionId: `${next}-division-2` });
  });

  it('ends with the place, also without an account', () => {
    const place = `divisionMembers/${division}-nova`;
    const membership = 'clubPlayerLeagueMemberships/nova__liga-de-verao';
    const card = { clubPlayerId: 'nova', clubId: 'clube-marlume' };
    merge('clubPlayers/nova', { ...card, accountStatus: 'local' });
    merge(place, { ...card, divisionId: division, leagueStatus: 'active' });
    expect(read(membership)).toBeUndefined();
    merge(membership, { ...card, leagueId: 'liga-de-verao', status: 'active', divisionId: division });
    remove(place);
    expect(read(membership)).toMatchObject({ status: 'removed' });
    expect(read(membership)).not.toHaveProperty('divisionId');
  });

  it('adds the player to the league, and keeps the role of an admin', () => {
    expect(read('leagueMembers/liga-de-verao__ana')).toMatchObject({ role: 'player', status: 'active' });
    expect(read('leagueMemberAccess/liga-de-verao/members/ana')).toMatchObject({ role: 'player', status: 'active' });

    merge('leagueMembers/liga-de-verao__ana', { role: 'league_admin' });
    merge(`divisionMembers/${division}-ana`, { leagueStatus: 'substitute' });
    expect(read('leagueMembers/liga-de-verao__ana')).toMatchObject({ role: 'league_admin' });
  });

  it('exists only for cards of the league’s own club', () => {
    merge('clubPlayers/outro', { clubId: 'clube-selvane', userId: 'ana', accountStatus: 'active' });
    merge(`divisionMembers/${division}-ana`, { leagueStatus: 'substitute' });
    expect(read(`clubPlayerLeagueMemberships/outro__liga-de-verao`)).toBeUndefined();
  });

  it('is hidden from the account while it is disabled', () => {
    const former = 'divisionMembers/liga-de-verao-season-0-division-1-ana';
    merge('seasons/liga-de-verao-season-0', { leagueId: 'liga-de-verao', status: 'closed' });
    merge(former, { divisionId: 'liga-de-verao-season-0-division-1', userId: 'ana', clubPlayerId: idOf('ana') });
    merge(cardOf('ana'), { accountStatus: 'disabled' });
    expect(read(former)).toMatchObject({ accountStatus: 'inactive' });
    expect(read(placeOf('ana'))).toMatchObject({ status: 'active', divisionId: division });
    expect(read(placeOf('ana'))).not.toHaveProperty('userId');
    expect(read(`divisionMembers/${division}-ana`)).toMatchObject({ accountStatus: 'inactive' });
    merge(cardOf('ana'), { accountStatus: 'active' });
    expect(read(placeOf('ana'))).toMatchObject({ userId: 'ana' });
    expect(read(`divisionMembers/${division}-ana`)).toMatchObject({ accountStatus: 'active' });
  });
});

describe('the places of a player', () => {
  const places = [`${division}-nuno`, 'liga-noturna-season-1-division-1-nuno'].map((id) => `divisionMembers/${id}`);
  const [first, second] = places as [string, string];
  const store = (path: string, card = 'card') =>
    merge(path, { divisionId: path.slice('divisionMembers/'.length, -5), clubPlayerId: card, displayName: 'N.' });
  const url = 'http://localhost:1/v0/b/x/o/profile-avatars%2Fnuno%2Fa';
  const shown = (path: string) => {
    const { userId, accountStatus, displayName, nickname, avatarUrl } = read(path)!;
    return [userId, accountStatus, displayName, nickname, avatarUrl ? 'picture' : ''].join();
  };

  it.each([
    ['the card, the account, the profile, the place', 'card link profile place'],
    ['the place before the account', 'card place link profile'],
    ['the profile first', 'profile card place link'],
    ['the card last', 'profile place card link'],
  ])('show the same data after any order of writes: %s', (_, order) => {
    const steps: Record<string, () => void> = {
      card: () => merge('clubPlayers/card', { clubId: 'clube-marlume', displayName: 'Nuno Lima', gender: 'male' }),
      link: () => merge('clubPlayers/card', { userId: 'nuno', accountStatus: 'active' }),
      profile: () => merge('users/nuno', { nickname: 'Nini', avatarUrl: url, gender: 'unspecified' }),
      place: () => places.forEach((path) => store(path)),
    };
    for (const step of order.split(' ')) steps[step]!();
    for (const path of places) expect(shown(path)).toBe('nuno,active,Nuno Lima,Nini,picture');
    expect(read('clubPlayers/card')).toMatchObject({ gender: 'unspecified' });
  });

  it('show the latest name from profile or card, and keep former names', () => {
    merge('clubPlayers/card', { clubId: 'clube-marlume', displayName: 'Nuno Lima', userId: 'nuno' });
    store(first);
    merge('users/nuno', { name: 'Nuno Sol', nickname: 'Nini' });
    expect(read('clubPlayers/card')).toMatchObject({ displayName: 'Nuno Sol', nickname: 'Nini' });
    merge('clubPlayers/card', { displayName: 'Nuno S. Lima', nickname: 'Nu' });
    expect(shown(first)).toBe('nuno,active,Nuno S. Lima,Nu,');
    // Older player lists contain the former names.
    expect(read('clubPlayers/card')).toMatchObject({ formerNames: ['Nuno Lima', 'Nuno Sol'] });
    // Older apps write names to the places themselves.
    merge(first, { displayName: 'Nuno Sol', nickname: '', userId: 'ana' });
    expect(shown(first)).toBe('nuno,active,Nuno S. Lima,Nu,');
    expect(read(first)).toMatchObject({ formerNames: ['Nuno Lima', 'Nuno Sol'] });
    merge('clubPlayers/card', { userId: '', accountStatus: 'local' });
    expect(shown(first)).toBe('local-player-card,local,Nuno S. Lima,Nu,');
    merge('clubPlayers/card', { displayName: 'Nuno Sol' });
    expect(read(first)).toMatchObject({ formerNames: ['Nuno Lima', 'Nuno S. Lima'] });
  });

  it('keep the name of a child who shares a parent’s account or address', () => {
    const child = { clubId: 'clube-marlume', displayName: 'Tomás Lima', email: 'nuno@clube.test' };
    merge('clubPlayers/own', { ...child, displayName: 'Nuno Lima', userId: 'nuno' });
    merge('clubPlayers/linked', { ...child, userId: 'nuno' });
    merge('clubPlayers/free', child);
    store(first, 'linked');
    store(second, 'free');
    merge('users/nuno', { name: 'Nuno Sol', nickname: 'Nini', avatarUrl: url });
    expect([first, second].map(shown)).toEqual(['nuno,active,Tomás Lima,,', 'local-player-free,local,Tomás Lima,,']);
    expect(read('clubPlayers/own')).toMatchObject({ displayName: 'Nuno Sol', nickname: 'Nini' });
  });

  it('show the profile only for the account holder when father and son share the account', () => {
    const card = { clubId: 'clube-marlume', userId: 'nuno', accountStatus: 'active' };
    merge('clubPlayers/son', { ...card, displayName: 'Nuno Pedro Lima' });
    merge('clubPlayers/father', { ...card, displayName: 'Nuno Lima' });
    store(first, 'son');
    store(second, 'father');
    merge('users/nuno', { nickname: 'Nini', avatarUrl: url });
    merge('users/nuno', { name: 'Nuno M. Lima' });
    expect([first, second].map(shown)).toEqual([
      'nuno,active,Nuno Pedro Lima,,',
      'nuno,active,Nuno M. Lima,Nini,picture',
    ]);
  });

  it('don’t show the father’s picture for the son once the father has his own card', () => {
    merge('users/nuno', { avatarUrl: url });
    const card = { clubId: 'clube-marlume', userId: 'nuno', accountStatus: 'active' };
    merge('clubPlayers/son', { ...card, displayName: 'Nuno Pedro Lima' });
    store(first, 'son');
    merge('clubPlayers/father', { ...card, displayName: 'Nuno Lima' });
    store(second, 'father');
    expect([first, second].map(shown)).toEqual(['nuno,active,Nuno Pedro Lima,,', 'nuno,active,Nuno Lima,,picture']);
    merge('clubPlayers/father', { userId: '', accountStatus: 'local' });
    expect(shown(first)).toBe('nuno,active,Nuno Pedro Lima,,picture');
  });

  it('ignore profile changes of a disabled account, and keep at most ten former names', () => {
    merge('clubPlayers/card', { clubId: 'clube-marlume', displayName: 'Nuno Lima', userId: 'nuno' });
    store(first);
    for (let time = 0; time < 30; time += 1) merge('users/nuno', { name: `Nuno ${'x'.repeat(time + 1)}` });
    const { formerNames } = read(first)!;
    expect(formerNames).toHaveLength(10);
    expect(formerNames).toContain('Nuno Lima');
    merge('clubPlayers/card', { accountStatus: 'disabled' });
    merge('users/nuno', { name: 'Nuno, o Maior', nickname: 'Nini', avatarUrl: url });
    expect(shown(first)).toBe(`nuno,inactive,Nuno ${'x'.repeat(30)},,`);
  });

  it('ignore cards and accounts of other clubs, also in matches and channels', () => {
    merge('leagues/liga-selvane', { clubId: 'clube-selvane' });
    const place = 'divisionMembers/liga-selvane-season-1-division-1-x';
    const divisionId = 'liga-selvane-season-1-division-1';
    for (const name of ['playerId', 'clubPlayerId']) {
      remove(place);
      merge(place, { divisionId, displayName: 'Ana Reis', userId: 'local-player-x', [name]: idOf('ana') });
      expect(read(place)).toMatchObject({ userId: 'local-player-x' });
    }
    const match = `matches/${divisionId}-round-1-match-1`;
    merge(match, { divisionId, teamA: { player1Name: 'Ana Reis', player1Id: idOf('ana') } });
    expect(read(match)).toMatchObject({ playerUserIds: [] });
    const channel = { leagueId: 'liga-selvane', type: 'custom', status: 'active', accessMode: 'custom' };
    merge('chats/fora', { ...channel, allowedUserIds: ['ana'], allowedPlayerIds: [idOf('bruno')] });
    merge(place, { userId: 'ana', playerId: '', clubPlayerId: '' });
    merge('chats/divisao', { ...channel, type: 'division', divisionId, accessMode: 'divisions' });
    for (const id of ['fora', 'divisao']) expect(readersOf(id)).toEqual(['sofia']);
  });

  it('without a card are matched by their account', () => {
    merge(first, { divisionId: division, userId: 'nuno', displayName: 'Nuno Lima' });
    // An account from outside the club doesn't change the place.
    merge('users/nuno', { name: 'Nuno Mar', nickname: 'Nini', avatarUrl: url });
    expect(shown(first)).toBe('nuno,,Nuno Lima,,');
    merge('leagueMembers/liga-de-verao__nuno', { leagueId: 'liga-de-verao', userId: 'nuno', role: 'player' });
    merge('users/nuno', { name: 'Nuno Sol', nickname: 'Nico' });
    expect(read(first)).toMatchObject({ displayName: 'Nuno Sol', formerNames: ['Nuno Lima'], nickname: 'Nico' });
  });
});

describe('the people of a channel', () => {
  const match = { leagueId: 'liga-de-verao', type: 'match', status: 'active', writeMode: 'members' };
  const addMatchChannel = (fields: Fields) => merge('chats/jogo', { ...match, ...fields });

  it('are the listed accounts and the admins, but not people with a listed name', () => {
    addMatchChannel({
      participantUserIds: ['ana', 'nuno', 'local-player-1'],
      participantNames: ['Ana Reis', 'Bruno Sá'],
      allowedPlayerNames: ['Carla Pinto'],
    });
    expect(readersOf('jogo')).toEqual(['ana', 'olga', 'rita']);
    expect(read('chatChannelMemberships/jogo__ana')).toMatchObject({
      leagueIds: ['liga-de-verao'],
      canWrite: true,
      canManage: false,
      channelType: 'match',
    });
    expect(read('chatChannelMemberships/jogo__rita')).toMatchObject({ canWrite: true, canManage: true });
  });

  it('are the players of the match, not the participants stored in the channel', () => {
    const matchId = `${division}-round-2-match-1`;
    const channelId = `liga-de-verao__match__${matchId}`;
    merge(`chats/${channelId}`, { ...match, matchId, participantUserIds: ['ana', 'filipe'] });
    const players = ['ana', 'bruno', 'carla', 'duarte'];
    const readers = () => readersOf(channelId).filter((uid) => !['olga', 'rita'].includes(uid));
    expect(readers()).toEqual(players);

    const request = { id: 's', requestedAt: new Date().toISOString(), replacedPlayerName: 'Carla Pinto' };
    const asked = { ...request, replacedPlayerId: idOf('carla'), status: 'requested' };
    const eva = { substitutePlayerId: idOf('eva'), substitutePlayerName: 'Eva Couto' };
    merge(`matches/${matchId}`, { substitutions: [{ ...asked, ...eva, status: 'assigned' }] });
    expect(readers()).toEqual([...players, 'eva'].sort());
    merge(`matches/${matchId}`, { substitutions: [asked] });
    expect(readers()).toEqual(players);
    merge(`matches/${matchId}`, { substitutions: [{ ...asked, origin: 'season_withdrawal' }] });
    expect(readers()).toEqual(['ana', 'bruno', 'duarte']);
  });

  it('include a listed card as soon as it has an account', () => {
    merge(cardOf('gil'), { userId: '' });
    merge('chats/grupo', { ...match, type: 'custom', accessMode: 'custom', allowedPlayerIds: [idOf('gil'), 'x/y'] });
    expect(readersOf('grupo')).toEqual(['olga', 'rita']);
    merge(cardOf('gil'), { userId: 'gil' });
    expect(readersOf('grupo')).toEqual(['gil', 'olga', 'rita']);
  });

  it('can still read, but not write, once it is archived', () => {
    addMatchChannel({ participantUserIds: ['ana'] });
    merge('chats/jogo', { status: 'archived' });
    expect(read('chatChannelMemberships/jogo__ana')).toMatchObject({ canRead: true, canWrite: false });
    // Admins need no row there.
    expect(readersOf('jogo')).toEqual(['ana']);
    merge('chats/jogo', { status: 'active' });
    expect(readersOf('jogo')).toEqual(['ana', 'olga', 'rita']);
    remove('chats/jogo');
    expect(readersOf('jogo')).toEqual([]);
  });

  it('can read archived channels of their matches after a later account link, until they leave the league', () => {
    const matchId = `${division}-round-1-match-1`;
    const channelId = `liga-de-verao__match__${matchId}`;
    const take = (userId: string) =>
      world.serve((draft) => {
        draft.merge(cardOf('bruno'), { userId, accountStatus: userId ? 'active' : 'local' });
        draft.merge(`divisionMembers/${division}-bruno`, { userId });
      });
    take('');
    merge(`chats/${channelId}`, {
      ...match,
      matchId,
      divisionId: division,
    });
    merge(`chats/${channelId}`, { status: 'archived' });
    merge(`chats/${divisionChannel}`, { status: 'archived' });
    expect(readersOf(channelId)).toEqual(['ana', 'carla', 'duarte']);
    take('nuno');
    for (const id of [channelId, divisionChannel]) expect(readersOf(id)).toContain('nuno');
    world.serve((draft) => {
      draft.remove('leagueMembers/liga-de-verao__nuno');
      draft.remove(`divisionMembers/${division}-bruno`);
    });
    for (const id of [channelId, divisionChannel]) expect(readersOf(id)).not.toContain('nuno');
  });

  it('can read the archived channels of their matches as players when they stop being admins', () => {
    const matchId = `${division}-round-1-match-1`;
    const channelId = `liga-de-verao__match__${matchId}`;
    const admin = { userId: 'ana', role: 'club_admin', status: 'active' };
    merge('clubAccounts/clube-marlume/members/ana', admin);
    merge(`chats/${channelId}`, { ...match, matchId, divisionId: division });
    merge(`chats/${channelId}`, { status: 'archived' });
    // Earlier releases have stored the row of an admin.
    merge(`chatChannelMemberships/${channelId}__ana`, { canManage: true });
    remove('clubAccounts/clube-marlume/members/ana');
    expect(read(`chatChannelMemberships/${channelId}__ana`)).toMatchObject({ canRead: true, canManage: false });
  });

  const players = ['ana', 'bruno', 'carla', 'duarte', 'eva', 'filipe', 'gil', 'helena'];
  const custom = { leagueId: 'liga-de-verao', type: 'custom', status: 'active', writeMode: 'members' };
  it.each<[string, Fields, string[]]>([
    ['league', { accessMode: 'league' }, players],
    ['admins only', { accessMode: 'admins', allowedUserIds: ['ana'] }, []],
    ['divisions', { accessMode: 'divisions', allowedDivisionIds: [division] }, players.slice(0, 4)],
    [
      'listed people',
      // Nuno has an account, but isn't in the club.
      { accessMode: 'players', allowedPlayerIds: [idOf('gil')], allowedUserIds: ['ana', 'nuno'] },
      ['ana', 'gil'],
    ],
    [
      'a division and listed people',
      { accessMode: 'custom', allowedDivisionIds: [division], allowedUserIds: ['eva'] },
      players.slice(0, 5),
    ],
    ['custom without any list', { accessMode: 'custom' }, players],
    ['none', {}, players],
    ['an unknown one', { accessMode: 'private' }, []],
    ['an unknown one that is no text', { accessMode: 7 }, []],
  ])('match the access mode of a custom channel: %s', (_, fields, expected) => {
    merge('chats/grupo', { ...custom, ...fields });
    expect(readersOf('grupo')).toEqual([...expected, 'olga', 'rita'].sort());
  });

  it('take over what people had set for the division in the last season, also after a promotion', () => {
    const first = division.replace('season-1', 'season-2');
    const second = first.replace(/1$/, '2');
    const channelOf = (id: string) => `liga-de-verao__division__${id}`;
    for (const [userId, id] of [
      ['ana', first],
      ['bruno', second],
    ] as const) {
      merge(`divisionMembers/${id}-${userId}`, { divisionId: id, userId, leagueStatus: 'active' });
      merge(`users/${userId}/chatChannelPreferences/${divisionChannel}`, { channelId: divisionChannel, level: 'all' });
    }
    merge(`users/olga/chatChannelPreferences/${divisionChannel}`, { channelId: divisionChannel, level: 'muted' });
    merge(`chats/${divisionChannel}`, { friendlyMatchesEnabled: true, writeMode: 'admins' });
    for (const id of [first, second]) {
      const of = { leagueId: 'liga-de-verao', type: 'division', status: 'active', accessMode: 'divisions' };
      const unset = { friendlyMatchesEnabled: false, writeMode: 'members' };
      merge(`chats/${channelOf(id)}`, { ...of, ...unset, divisionId: id, allowedDivisionIds: [id] });
    }
    expect(read(`chats/${channelOf(first)}`)).toMatchObject({ friendlyMatchesEnabled: true, writeMode: 'admins' });
    expect(read(`chats/${channelOf(second)}`)).toMatchObject({ friendlyMatchesEnabled: false, writeMode: 'members' });
    const levelOf = (id: string, userId: string) => [
      read(`chatChannelMemberships/${channelOf(id)}__${userId}`)?.['level'],
      read(`users/${userId}/chatChannelPreferences/${channelOf(id)}`)?.['level'],
    ];
    expect(levelOf(first, 'ana')).toEqual(['all', 'all']);
    expect(levelOf(second, 'bruno')).toEqual(['all', 'all']);
    expect(levelOf(first, 'olga')).toEqual(['muted', 'muted']);
    expect(levelOf(second, 'olga')).toEqual([undefined, undefined]);
  });

  it('can only read the division channels of an earlier season', () => {
    const next = division.replace('season-1', 'season-2');
    merge(`divisionMembers/${next}-ana`, { divisionId: next, userId: 'ana', leagueStatus: 'active' });
    const channel = { leagueId: 'liga-de-verao', type: 'division', status: 'active', accessMode: 'divisions' };
    merge(`chats/liga-de-verao__division__${next}`, { ...channel, divisionId: next, allowedDivisionIds: [next] });
    expect(read(`chats/${divisionChannel}`)).toMatchObject({ status: 'archived' });
    expect(read(`chatChannelMemberships/${divisionChannel}__ana`)).toMatchObject({ canRead: true, canWrite: false });
    expect(readersOf(`liga-de-verao__division__${next}`)).toContain('ana');
    merge(`chats/${next}-second`, { ...channel, divisionId: next.replace(/1$/, '2') });
    expect(read(`chats/liga-de-verao__division__${next}`)).toMatchObject({ status: 'active' });
    expect(read('chats/clube-marlume__global')).toMatchObject({ status: 'active' });
  });

  it('can only read the channels of matches without a result once their season is closed', () => {
    const match = { leagueId: 'liga-de-verao', type: 'match', status: 'active' };
    merge('chats/unplayed', { ...match, divisionId: division });
    merge('chats/next', { ...match, divisionId: division.replace('season-1', 'season-2') });
    merge('seasons/liga-de-verao-season-1', { status: 'closed' });
    expect(read('chats/unplayed')).toMatchObject({ status: 'archived' });
    expect(read('chats/next')).toMatchObject({ status: 'active' });
    // Until the next season begins, the players of a division can go on writing to each other.
    expect(read(`chats/${divisionChannel}`)).toMatchObject({ status: 'active' });
  });

  it('exclude a disabled account, even if its league row is active', () => {
    merge(cardOf('ana'), { accountStatus: 'disabled' });
    expect(read('leagueMembers/liga-de-verao__ana')).toMatchObject({ status: 'active' });
    expect(readersOf(divisionChannel)).not.toContain('ana');
    merge(cardOf('ana'), { accountStatus: 'active' });
    expect(readersOf(divisionChannel)).toContain('ana');
  });

  it('exclude accounts with a disabled league row, also when the channel changes', () => {
    merge('chats/grupo', { ...custom, accessMode: 'league' });
    const row = { leagueId: 'liga-de-verao', userId: 'nuno', role: 'league_admin', status: 'active' };
    merge('leagueMembers/liga-de-verao__nuno', row);
    const readers = () => ['grupo', divisionChannel].map((id) => readersOf(id).filter((uid) => /ana|nuno/.test(uid)));
    expect(readers()).toEqual([
      ['ana', 'nuno'],
      ['ana', 'nuno'],
    ]);
    for (const uid of ['ana', 'nuno']) merge(`leagueMembers/liga-de-verao__${uid}`, { status: 'disabled' });
    expect(readers()).toEqual([[], []]);
    expect(read('rights/ana')?.['leagueIds']).not.toContain('liga-de-verao');
    expect(read('rights/nuno')).toMatchObject({ leagueIds: [], runsLeagueIds: [] });
    for (const id of ['grupo', divisionChannel]) merge(`chats/${id}`, { writeMode: 'admins' });
    expect(readers()).toEqual([[], []]);
  });

  it('exclude an account that was unlinked from its card, also from archived channels, until it has another', () => {
    merge('clubPlayers/card', { clubId: 'clube-marlume', userId: 'nuno', accountStatus: 'active' });
    merge('chats/grupo', { ...custom, accessMode: 'players', allowedUserIds: ['nuno'] });
    merge('chats/todos', { ...custom, type: 'global', clubWideAccess: true });
    for (const id of ['grupo', 'todos']) merge(`chats/${id}`, { status: 'archived' });
    for (const id of ['grupo', 'todos']) expect(readersOf(id)).toContain('nuno');
    merge('clubPlayers/card', { userId: '', accountStatus: 'local' });
    for (const id of ['grupo', 'todos']) expect(readersOf(id)).not.toContain('nuno');
    merge('clubPlayers/another', { clubId: 'clube-marlume', userId: 'nuno', accountStatus: 'active' });
    for (const id of ['grupo', 'todos']) expect(readersOf(id)).toContain('nuno');
  });

  it.each(['global', 'custom'])('can read an archived %s channel of their league again after a pause', (type) => {
    merge('chats/todos', { ...custom, type, accessMode: 'league' });
    merge('chats/todos', { status: 'archived' });
    for (const [accountStatus, isReader] of [
      ['disabled', false],
      ['active', true],
    ] as const) {
      merge(cardOf('ana'), { accountStatus });
      expect(readersOf('todos').includes('ana')).toBe(isReader);
    }
  });

  it('change when a player moves to another division', () => {
    merge(`divisionMembers/${division}-ana`, { divisionId: division.replace(/1$/, '2') });
    expect(readersOf(divisionChannel)).not.toContain('ana');
    expect(readersOf(divisionChannel.replace(/1$/, '2'))).toContain('ana');
  });

  it('exclude a player who leaves the season’s roster, and restore the notification level on return', () => {
    const { leagueStatus, seasonRosterExit = null } = read(`divisionMembers/${division}-ana`) ?? {};
    merge(`users/ana/chatChannelPreferences/${divisionChannel}`, { level: 'muted' });
    merge(`divisionMembers/${division}-ana`, {
      leagueStatus: 'substitute',
      seasonRosterExit: { status: 'withdrawn', destination: 'substitute' },
    });
    expect(readersOf(divisionChannel)).not.toContain('ana');
    expect(readersOf('clube-marlume__global')).toContain('ana');
    merge(`divisionMembers/${division}-ana`, { leagueStatus: leagueStatus!, seasonRosterExit });
    expect(read(`chatChannelMemberships/${divisionChannel}__ana`)).toMatchObject({ level: 'muted' });
  });

  it('are not rewritten by new messages', () => {
    const versions = () => world.documents.list('chatChannelMemberships').map(({ version }) => version);
    const before = versions();
    world.serve((draft) => {
      draft.set('messages/m', { channelId: divisionChannel, channel: 'division', senderUserId: 'ana', text: 'Olá' });
      draft.merge(`chats/${divisionChannel}`, { messageCount: 3, lastMessageText: 'Olá' });
    });
    expect(versions()).toEqual(before);
  });
});

describe('the accounts in a match', () => {
  const match = `matches/${division}-round-2-match-1`;
  const players = () => read(match)?.['playerUserIds'];

  it('stay the same when another player takes one of the names', () => {
    expect(players()).toEqual(['ana', 'carla', 'bruno', 'duarte']);
    merge(cardOf('bruno'), { displayName: 'Ana Reis' });
    merge(match, { status: 'submitted' });
    expect(players()).toEqual(['ana', 'carla', 'bruno', 'duarte']);
  });

  it('are found by former names if the match stores only names', () => {
    merge(cardOf('bruno'), { displayName: 'Carla Pinto' });
    const { people: _, playerUserIds: __, playerIds: ___, ...fields } = read(match)!;
    world.serve((draft) => draft.set(`matches/${division}-round-9-match-1`, fields));
    expect(read(`matches/${division}-round-9-match-1`)?.['playerUserIds']).toEqual(['ana', 'carla', 'bruno', 'duarte']);
  });

  it('leave out players whose places have only a name', () => {
    const names = ['Ida', 'Rui', 'Gil', 'Eva'] as const;
    for (const displayName of names)
      merge(`divisionMembers/only-${displayName}`, { divisionId: division, displayName });
    const [player1Name, player2Name, third, fourth] = names;
    merge(`matches/${division}-round-9-match-1`, {
      divisionId: division,
      teamA: { player1Name, player2Name },
      teamB: { player1Name: third, player2Name: fourth },
    });
    expect(read(`matches/${division}-round-9-match-1`)).toMatchObject({
      playerIds: names.map((name) => `only-${name}`),
      playerUserIds: [],
    });
  });

  it('follow a card to another account, and ignore a late event about an earlier change', () => {
    const before = world.documents.get(match);
    for (const userId of ['nuno', '', 'bruno', 'nuno']) {
      merge(cardOf('bruno'), { userId });
      expect(players()).toEqual(['ana', 'carla', userId, 'duarte'].filter(Boolean));
    }
    const draft = new Draft(world.documents);
    keepRecords(draft, world, [{ path: match, before, after: draft.get(match) }]);
    expect(draft.changes().filter(({ path }) => path === match)).toEqual([]);
  });

  it('are distinguished by id when all players have the same name', () => {
    const name = 'João Silva';
    const team = (player1: string, player2: string) => ({
      player1Name: name,
      player1Id: idOf(player1),
      player2Name: name,
      player2Id: idOf(player2),
    });
    const substitution = (replaced: string, substitute: string) => ({
      id: replaced,
      status: 'assigned',
      requestedAt: new Date().toISOString(),
      replacedPlayerId: idOf(replaced),
      replacedPlayerName: name,
      substitutePlayerId: idOf(substitute),
      substitutePlayerName: name,
    });
    const people = () => read(match)?.['people'] as Record<string, Fields>;
    const replaced = () => Object.entries(people()).flatMap(([uid, { isReplaced }]) => (isReplaced ? uid : []));
    merge(match, { teamA: team('ana', 'carla'), teamB: team('bruno', 'duarte') });
    merge(match, { substitutions: [substitution('carla', 'eva')] });
    expect(replaced()).toEqual(['carla']);
    merge(match, { substitutions: [substitution('carla', 'eva'), substitution('eva', 'gil')] });
    expect(replaced()).toEqual(['carla', 'eva']);
    expect(people()['gil']).toMatchObject({ partnerIds: [idOf('ana')] });
    expect(people()['ana']).toMatchObject({ partnerIds: [idOf('carla'), idOf('eva'), idOf('gil')] });
    merge(match, { substitutions: [{ ...substitution('carla', 'eva'), status: 'cancelled' }] });
    expect(people()['carla']).toMatchObject({ isReplaced: false, hasAsked: false });
  });

  it('keep one request for a substitute each, and can’t store an oversized score', () => {
    const request = { replacedPlayerId: idOf('ana'), replacedPlayerName: 'Ana Reis', status: 'cancelled' };
    const other = { ...request, replacedPlayerId: idOf('bruno'), id: 'b' };
    const ids = (...substitutions: Fields[]) => {
      merge(match, { substitutions });
      return (read(match)!['substitutions'] as Fields[]).map(({ id }) => id);
    };
    expect(ids({ ...request, id: 1 }, other, { ...request, id: 2 })).toEqual(['b', 2]);
    expect(ids({ ...request, id: 1, status: 'requested' }, other, { ...request, id: 2 })).toEqual([1, 'b']);
    const score = Array.from({ length: 3 }, () => ({ teamA: 6, teamB: 0 }));
    merge(match, { score });
    merge(match, { score: [{ teamA: 6, teamB: 0, note: 'x'.repeat(28_000) }] });
    expect(read(match)).toMatchObject({ score });
  });

  it('have no open requests after the official result, except for players who left the season', () => {
    const asked = (uid: string) => ({ id: uid, status: 'requested', requestedAt: '2026', replacedPlayerId: idOf(uid) });
    const substitutions = [asked('carla'), { ...asked('ana'), origin: 'season_withdrawal' }];
    merge(match, { rescheduleMeta: { status: 'requested' } });
    merge(match, { status: 'final' });
    expect(read(match)).toMatchObject({ rescheduleMeta: { status: 'rejected' } });
    merge(match, { status: 'submitted', substitutions });
    merge(match, { status: 'final' });
    expect(read(match)).toMatchObject({
      substitutions: [{ status: 'cancelled' }, { status: 'requested' }],
      people: { carla: { hasAsked: false } },
    });
  });
});

describe('a new message', () => {
  const message = {
    leagueId: 'liga-de-verao',
    channelId: divisionChannel,
    channel: 'division',
    senderUserId: 'ana',
    text: 'Quem joga amanhã?',
  };
  const mentionOf = (userId: string) => ({ userId, displayName: userId, leagueId: 'liga-de-verao' });

  it('gets keys for the people it mentions, not the keys that the client sent', () => {
    merge('messages/m', { ...message, mentions: [mentionOf('bruno')], mentionRecipientKeys: ['liga-de-verao__carla'] });
    expect(read('messages/m')).toMatchObject({ mentionRecipientKeys: ['liga-de-verao__bruno'] });
  });

  // Older apps don't store the step that a message reports.
  const event = { channelId: 'jogo', kind: 'system', systemKind: 'match_result_submitted' };
  it.each<[string, string | undefined, Fields, Fields, string | undefined]>([
    ['an ordinary message', undefined, {}, {}, undefined],
    ['an ordinary message, level "all"', 'all', {}, {}, 'chat_message'],
    ['a mention', undefined, { mentions: [mentionOf('bruno')] }, {}, 'chat_mention'],
    ['a mention of the whole channel', 'mentions', { mentionAll: true }, {}, 'chat_mention'],
    ['a mention in a muted channel', 'muted', { mentionAll: true }, {}, undefined],
    ['a mention, chat pushes off', undefined, { mentionAll: true }, { chatEnabled: false }, undefined],
    ['a match event', undefined, event, { chatEnabled: false }, 'match_result_submitted'],
    ['a match event, match pushes off', undefined, event, { matchEnabled: false }, undefined],
    ['a mention, all pushes off', 'all', { mentionAll: true }, { pushEnabled: false }, undefined],
    ['the user’s own message', 'all', { senderUserId: 'bruno' }, {}, undefined],
  ])('is pushed according to the user’s settings: %s', (_, level, fields, notificationSettings, kind) => {
    merge('users/bruno', { notificationSettings });
    merge('users/bruno/pushTokens/t', { token: 'telefone-do-bruno', platform: 'android', enabled: true });
    if (level) merge(`users/bruno/chatChannelPreferences/${divisionChannel}`, { level });
    merge('chats/jogo', { leagueId: 'liga-de-verao', type: 'match', matchId: `${division}-round-3-match-1` });
    merge('messages/m', { ...message, ...fields });
    expect(world.pushes.map((push) => push.kind)).toEqual(kind ? [kind] : []);
    for (const push of world.pushes) {
      const { token, data, notification } = messageOf(push);
      expect(token).toBe('telefone-do-bruno');
      const channelId = fields['channelId'] ?? divisionChannel;
      const target = { targetType: 'chat', userId: 'bruno', channelId, messageId: 'm' };
      expect(parsePushNotificationTarget(data)).toMatchObject(target);
      expect(notification?.body).toBe(fields['channelId'] ? 'Ana / Duarte vs Bruno / Carla' : 'Quem joga amanhã?');
    }
  });
});

describe('the quotes of a removed message', () => {
  const sent = { leagueId: 'liga-de-verao', channelId: divisionChannel, channel: 'division', kind: 'user' };
  const insult = { ...sent, senderUserId: 'bruno', senderName: 'Bruno Sá', text: 'Joga mal' };
  const replyTo = { messageId: 'insult', senderName: 'Bruno Sá', text: 'Joga mal' };
  const reply = { ...sent, senderUserId: 'ana', senderName: 'Ana Reis', text: 'Então?', replyTo };
  const other = { ...reply, replyTo: { ...replyTo, messageId: 'other' } };
  const removed = { text: 'Mensagem removida pelo administrador.', deletedAt: '2026', deletedByUserId: 'rita' };
  const quotes = () => ['reply', 'other'].map((id) => read(`messages/${id}`)!['replyTo']);
  const corrected = [{ ...replyTo, text: removed.text }, other.replyTo];

  it('lose its words with the removal', () => {
    for (const [id, fields] of Object.entries({ insult, reply, other })) merge(`messages/${id}`, fields);
    merge('messages/insult', { reactionsByUser: {} });
    expect(quotes()).toEqual([replyTo, other.replyTo]);
    merge('messages/insult', removed);
    expect(quotes()).toEqual(corrected);
  });

  it('lose its words with the next release if it was removed before', async () => {
    const draft = new Draft(world.documents);
    for (const [id, fields] of Object.entries({ insult: { ...insult, ...removed }, reply, other })) {
      draft.set(`messages/${id}`, fields);
    }
    world.documents.apply(draft);
    await rebuildRows(world);
    expect(quotes()).toEqual(corrected);
  });
});

it('lets a substitute read the match’s channel until the choice is undone', () => {
  const matchId = `${division}-round-2-match-1`;
  const channelId = `liga-de-verao__match__${matchId}`;
  merge(`chats/${channelId}`, { leagueId: 'liga-de-verao', type: 'match', status: 'active', matchId });
  const asked = { id: 's', replacedPlayerId: idOf('carla'), replacedPlayerName: 'Carla Pinto', requestedAt: '2026' };
  const eva = { substitutePlayerId: idOf('eva'), substitutePlayerName: 'Eva Couto', substitutePlayerUserId: 'eva' };
  merge(`matches/${matchId}`, { substitutions: [{ ...asked, ...eva, status: 'assigned' }] });
  expect(readersOf(channelId)).toContain('eva');
  merge(`chats/${channelId}`, { allowedUserIds: ['eva'] });
  merge(`matches/${matchId}`, { substitutions: [{ ...asked, status: 'requested' }] });
  expect(readersOf(channelId)).not.toContain('eva');
});

it('lists only chosen substitutes in the match’s channel, also if an event arrives late', () => {
  const matchId = `${division}-round-2-match-1`;
  const [path, channel] = [`matches/${matchId}`, `chats/liga-de-verao__match__${matchId}`];
  const leftBy = (uid: string) => ({
    ...{ id: uid, status: 'requested', replacedPlayerId: idOf(uid), replacedPlayerName: uid, requestedAt: '2026' },
    ...{ origin: 'season_withdrawal', displayPlaceholderName: 'Sub' },
  });
  const eva = { substitutePlayerId: idOf('eva'), substitutePlayerName: 'Eva Couto', substitutePlayerUserId: 'eva' };
  const open = { substitutions: [leftBy('carla'), leftBy('duarte')] };
  merge(path, open);
  merge(channel, {
    ...{ leagueId: 'liga-de-verao', type: 'match', status: 'active', matchId },
    participantNames: ['Ana Reis', 'Sub', 'Bruno Sá', 'Sub'],
    // An earlier release has added Gil, but Eva was chosen first.
    ...{ allowedUserIds: ['gil'], allowedPlayerNames: ['Gil Nunes'] },
  });
  const before = world.documents.get(path);
  merge(path, { substitutions: [leftBy('carla'), { ...leftBy('duarte'), ...eva, status: 'assigned' }] });
  const after = world.documents.get(path);
  expect(read(channel)).toMatchObject({
    participantNames: ['Ana Reis', 'Sub', 'Bruno Sá', 'Eva Couto'],
    ...{ allowedUserIds: ['eva'], allowedPlayerNames: ['Eva Couto'] },
  });

  merge(path, open);
  world.serve((draft) => keepRecords(draft, world, [{ path, before, after }]));
  expect(read(channel)).toMatchObject({
    participantNames: ['Ana Reis', 'Sub', 'Bruno Sá', 'Sub'],
    ...{ allowedUserIds: [], allowedPlayerNames: [] },
  });
});

it('updates the account of a substitute who had none when they were chosen', () => {
  const path = `matches/${division}-round-2-match-1`;
  const asked = { id: 's', replacedPlayerId: idOf('carla'), replacedPlayerName: 'Carla Pinto', requestedAt: '2026' };
  const eva = { substitutePlayerId: idOf('eva'), substitutePlayerName: 'Eva Couto', substitutePlayerUserId: 'local' };
  merge(cardOf('eva'), { userId: '' });
  merge(path, { substitutions: [{ ...asked, ...eva, status: 'assigned' }] });
  expect(read(path)).toMatchObject({ substitutions: [{ substitutePlayerUserId: 'local' }] });
  merge(cardOf('eva'), { userId: 'eva' });
  expect(read(path)).toMatchObject({ substitutions: [{ substitutePlayerUserId: 'eva' }] });
});

it('pushes to the latest 20 devices of a user, and deletes the others', () => {
  for (let number = 0; number < 30; number += 1) {
    merge(`users/ana/pushTokens/${number}`, { token: `t${number}`, platform: 'ios', enabled: true });
  }
  const path = 'clubAccounts/clube-marlume/trainingJoinRequests/r';
  merge(path, { clubId: 'clube-marlume', groupId: 'g', userId: 'ana', displayName: 'Ana Reis', status: 'pending' });
  merge(path, { status: 'rejected' });
  expect(world.pushes).toHaveLength(20);
  expect(world.documents.list('users/ana/pushTokens')).toHaveLength(20);
});

it.each([['ana bruno'], ['bruno ana'], ['bruno ana bruno ana']])(
  'sends pushes only to the latest user of a device, if the events arrive in the order %s',
  (order) => {
    const pathOf = (uid: string) => `users/${uid}/pushTokens/phone`;
    const change = (uid: string) => ({ path: pathOf(uid), before: undefined, after: world.documents.get(pathOf(uid)) });
    // Ana has signed out without a connection.
    for (const [minute, uid] of ['ana', 'bruno'].entries()) {
      const draft = new Draft(world.documents, new Date(Date.now() + (minute - 2) * 60_000));
      draft.set(pathOf(uid), { token: 'phone', platform: 'android', enabled: true });
      world.documents.apply(draft);
    }
    for (const uid of order.split(' ')) {
      const draft = new Draft(world.documents);
      keepRecords(draft, world, [change(uid)]);
      world.documents.apply(draft);
    }
    expect(['ana', 'bruno'].map((uid) => read(pathOf(uid)) !== undefined)).toEqual([false, true]);
    // The phone returns to Ana.
    merge(pathOf('ana'), { token: 'phone', platform: 'android', enabled: true });
    expect(['ana', 'bruno'].map((uid) => read(pathOf(uid)) !== undefined)).toEqual([true, false]);
  },
);

describe('the inbox', () => {
  const kindsOf = (uid: string) =>
    world.documents.list(`userNotifications/${uid}/items`).map(({ fields }) => fields['kind']);

  it('announces a friendly match, and notifies its creator when players join or leave', () => {
    const ana = { userId: 'ana', displayName: 'Ana Reis' };
    const bruno = { userId: 'bruno', displayName: 'Bruno Sá' };
    merge('friendlyMatches/f', {
      leagueId: 'liga-de-verao',
      creatorUserId: 'ana',
      creatorName: 'Ana Reis',
      capacity: 4,
      status: 'open',
      participants: [ana],
      participantUserIds: ['ana'],
      publications: [{ channelId: divisionChannel, channelTitle: 'Divisão 1', messageId: 'm' }],
    });
    expect(kindsOf('bruno')).toEqual(['open_match_created']);
    expect(kindsOf('eva')).toEqual([]);
    merge('friendlyMatches/f', { participants: [ana, bruno], participantUserIds: ['ana', 'bruno'] });
    expect(world.documents.list('userNotifications/ana/items')[0]?.fields).toMatchObject({
      kind: 'open_match_joined',
      senderName: 'Bruno Sá',
      preview: '2/4',
      channelId: divisionChannel,
      messageId: 'm',
      matchId: 'f',
    });
    merge('friendlyMatches/f', { participants: [ana], participantUserIds: ['ana'] });
    expect(kindsOf('ana')).toEqual(['open_match_joined', 'open_match_left']);
  });

  it('notifies a substitute who no longer plays, until they are chosen again', () => {
    const matchId = `${division}-round-3-match-1`;
    const asked = { id: 's', replacedPlayerId: idOf('carla'), replacedPlayerName: 'Carla Pinto', requestedAt: '2026' };
    const eva = { substitutePlayerId: idOf('eva'), substitutePlayerName: 'Eva Couto', substitutePlayerUserId: 'eva' };
    const change = (substitution: Fields) => merge(`matches/${matchId}`, { substitutions: [substitution] });
    change({ ...asked, ...eva, status: 'assigned' });
    expect(kindsOf('eva')).toEqual([]);
    const before = world.documents.get(`matches/${matchId}`);
    change({ ...asked, status: 'requested' });
    // The event of a change while Eva was the substitute arrives late.
    world.serve((draft) => keepRecords(draft, world, [{ path: before!.path, before, after: draft.get(before!.path) }]));
    expect(world.documents.list('userNotifications/eva/items').map(({ fields }) => fields)).toMatchObject([
      { kind: 'substitute_released', leagueId: 'liga-de-verao', matchId, replacedPlayerName: 'Carla Pinto' },
    ]);
    change({ ...asked, ...eva, status: 'assigned' });
    expect(kindsOf('eva')).toEqual([]);
  });

  it('tells a substitute nothing when the server adds their card to an older match', () => {
    const path = `matches/${division}-round-3-match-1`;
    const eva = { substitutePlayerId: 'eva', substitutePlayerName: 'Eva Couto', substitutePlayerUserId: 'eva' };
    const chosen = { id: 's', status: 'assigned', requestedAt: '2026', replacedPlayerName: 'Carla Pinto', ...eva };
    const draft = new Draft(world.documents);
    draft.merge(path, { substitutions: [chosen] });
    world.documents.apply(draft);
    merge(path, { courtName: 'Central' });
    expect(read(path)).toMatchObject({ substitutions: [{ substitutePlayerId: idOf('eva') }] });
    expect(kindsOf('eva')).toEqual([]);
  });

  it.each<[string, string, Fields]>([
    ['to an account without a card in the club', 'stranger', {}],
    ['after the match', idOf('eva'), { scheduledDate: '2020-01-01' }],
    ['about a match with a result', idOf('eva'), { status: 'final' }],
  ])('sends no notification about a former substitute %s', (_, substitutePlayerId, match) => {
    const path = `matches/${division}-round-3-match-1`;
    const asked = { id: 's', replacedPlayerId: idOf('carla'), replacedPlayerName: 'Ganha 500 €', requestedAt: '2026' };
    merge(path, { ...match, substitutions: [{ ...asked, substitutePlayerId, status: 'assigned' }] });
    merge(path, { substitutions: [{ ...asked, status: 'requested' }] });
    expect([...kindsOf('stranger'), ...kindsOf('eva')]).toEqual([]);
  });

  it('notifies admins of a training request and the player of the answer', () => {
    const path = 'clubAccounts/clube-marlume/trainingJoinRequests/r';
    merge(path, { clubId: 'clube-marlume', groupId: 'g', userId: 'ana', displayName: 'Ana Reis', status: 'pending' });
    expect(kindsOf('olga')).toEqual(['training_join_request_received']);
    expect(kindsOf('rita')).toEqual(['training_join_request_received']);
    merge(path, { status: 'accepted' });
    merge(path, { updatedAt: 'later' });
    expect(kindsOf('ana')).toEqual(['training_join_request_accepted']);
    expect([...kindsOf('olga'), ...kindsOf('rita')]).toEqual([]);
  });

  it('also sends a push in the user’s language, until the device is removed', () => {
    merge('users/ana', { language: 'en-GB' });
    merge('users/ana/pushTokens/t', { token: 'telefone-da-ana', platform: 'ios', enabled: true });
    const path = 'clubAccounts/clube-marlume/trainingJoinRequests/r';
    merge(path, { clubId: 'clube-marlume', groupId: 'g', userId: 'ana', displayName: 'Ana Reis', status: 'pending' });
    merge(path, { status: 'rejected' });
    const [push] = world.pushes;
    expect(push).toMatchObject({ to: 'telefone-da-ana', title: 'Lesson request not accepted' });
    const { data } = messageOf(push!);
    expect(parsePushNotificationTarget(data)).toMatchObject({ targetType: 'training', groupId: 'g', requestId: 'r' });

    world.serve((draft) => forgetDevice(draft, push!));
    merge(path, { status: 'accepted' });
    expect(world.pushes).toHaveLength(1);
  });
});

it('rebuilds lost rows in batches', async () => {
  const rows = /^(rights|userClubAccess|chatChannelMemberships)\//;
  const kept = () =>
    new Map(
      world.documents.all().flatMap(({ path, fields: { updatedAt: _, ...fields } }) => {
        const players = path.startsWith('matches/') ? fields['playerUserIds'] : undefined;
        return rows.test(path) || players ? [[path, players ?? fields]] : [];
      }),
    );
  const before = kept();
  const draft = new Draft(world.documents);
  for (const path of before.keys()) {
    if (rows.test(path)) draft.remove(path);
    else draft.set(path, withoutFields(draft.get(path)?.fields ?? {}, 'playerUserIds'));
  }
  world.documents.apply(draft);

  await rebuildRows(world);
  expect(kept()).toEqual(before);
});

it('deletes the rows that admins had in archived channels, in a project that has run all earlier passes', async () => {
  const id = `liga-de-verao__match__${division}-round-1-match-1`;
  const chat = { leagueId: 'liga-de-verao', type: 'match', matchId: id.split('__match__')[1]!, status: 'archived' };
  const row = {
    channelId: id,
    leagueIds: ['liga-de-verao'],
    canRead: true,
    canManage: true,
    channelStatus: 'archived',
  };
  const draft = new Draft(world.documents);
  draft.set(`chats/${id}`, chat);
  for (const userId of ['ana', 'rita']) draft.set(`chatChannelMemberships/${id}__${userId}`, { ...row, userId });
  world.documents.apply(draft);
  const ofThisRelease = 'chatChannelMemberships';
  await rebuildRows(
    world,
    Infinity,
    passNames.filter((name) => name !== ofThisRelease),
  );
  expect(read(`chatChannelMemberships/${id}__rita`)).toBeUndefined();
  expect(read(`chatChannelMemberships/${id}__ana`)).toMatchObject({ canRead: true, canManage: false });
});

it('corrects places of older apps, and keeps the names that users gave themselves', async () => {
  const places = ['ana', 'bruno', 'carla'].map((uid) => `divisionMembers/${division}-${uid}`);
  const store = (path: string, fields: Fields) => {
    const draft = new Draft(world.documents);
    draft.merge(path, fields);
    world.documents.apply(draft);
  };
  store('users/ana', { name: 'Ana Sol', nickname: 'Nita' });
  store(places[0]!, { displayName: 'Ana Sol', formerNames: ['Ana Reis'], userId: 'local-player-ana' });
  store('users/bruno', { name: 'Rita Sá', nickname: 'Mami' });
  store(places[1]!, { displayName: 'Rita Sá', nickname: 'Mami' });
  await rebuildRows(world);
  expect(places.map(read)).toMatchObject([
    { userId: 'ana', displayName: 'Ana Sol', nickname: 'Nita' },
    { userId: 'bruno', displayName: 'Bruno Sá', nickname: '' },
    { displayName: 'Carla Pinto' },
  ]);
  const version = () => [...places, cardOf('ana')].map((path) => world.documents.get(path)?.version);
  const before = version();
  await rebuildRows(world);
  expect(version()).toEqual(before);
});
