import { beforeEach, describe, expect, it } from 'vitest';

import { Draft } from '../documents/documents';
import type { Fields } from '../documents/values';
import { seeds } from '../seeds/seeds';
import type { Caller } from '../accounts/account-world';
import { World } from '../world';
import { checkWrites, mayFindNone, mayGet, mayList } from './rules';

const league = 'liga-de-verao';
const season = `${league}-season-1`;
const division = `${season}-division-1`;
const divisionChannel = `${league}__division__${division}`;
const card = 'clube-marlume__player__nuno';
const everybody = ['ana', 'eva', 'rita', 'olga', 'sofia', 'nuno'];
const members = ['ana', 'eva', 'rita', 'olga'];
const admins = ['rita', 'olga'];

let world: World;
beforeEach(() => {
  world = new World('rules');
  seeds.clube(world, new Date());
});

function callerOf(uid: string): Caller | undefined {
  const account = world.accounts.get(uid);
  return account && { uid, email: account.email, emailVerified: account.emailVerified, claims: account.claims };
}

function isAllowed(uid: string, work: (draft: Draft) => void): boolean {
  try {
    world.write(callerOf(uid), work);
    return true;
  } catch (error) {
    expect(error).toMatchObject({ code: 'permission-denied', message: 'Missing or insufficient permissions.' });
    return false;
  }
}

/** Who of all may do it; nothing is stored. */
const whoMay = (work: (uid: string) => (draft: Draft) => void): string[] =>
  ['', ...everybody].filter((uid) => {
    const draft = new Draft(world.documents);
    work(uid)(draft);
    try {
      checkWrites(callerOf(uid), draft);
      return true;
    } catch {
      return false;
    }
  });

const lay = (path: string, fields: Fields): void => world.serve((draft) => draft.merge(path, fields));
const whoReads = (path: string): string[] =>
  ['', ...everybody].filter((uid) => mayGet(callerOf(uid), world.documents, path));

describe('reading', () => {
  it.each<[string, readonly string[]]>([
    ['users/ana', everybody],
    ['users/ana/chatChannelPreferences/x', ['ana']],
    ['userClubAccess/ana/clubs/clube-marlume', ['ana']],
    ['userNotifications/ana/items/x', ['ana']],
    [`chatChannelMemberships/${divisionChannel}__ana`, ['ana']],
    ['clubAccounts/clube-marlume', members],
    ['clubAccounts/clube-marlume/members/olga', members],
    ['clubAccounts/clube-marlume/settings/adminDashboard', members],
    ['clubPlayers/clube-marlume__player__ana', members],
    [`clubPlayerLeagueMemberships/clube-marlume__player__ana__${league}`, members],
    [`leagues/${league}`, members],
    [`seasons/${season}`, members],
    [`divisions/${division}`, members],
    [`divisionMembers/${division}-ana`, members],
    [`rounds/${division}-round-1`, members],
    [`matches/${division}-round-1-match-1`, members],
    [`leagueMembers/${league}__ana`, members],
    [`leagueMemberAccess/${league}/members/ana`, members],
    ['chats/clube-marlume__global', members],
    [`chats/${divisionChannel}`, ['ana', 'rita', 'olga']],
    ['trainingCoaches/clube-marlume-rui-lobo', members],
    ['clubYouTubeChannels/clube-marlume', members],
    ['platformSupportSessions/x', []],
  ])('%s', (path, readers) => {
    expect(whoReads(path)).toEqual(readers);
  });

  it('finds what is not there yet, such as a new profile or channel', () => {
    for (const path of [
      'users/novo',
      'chats/novo',
      `playerAvailabilities/${season}__ana`,
      `seasonTransitions/${league}`,
    ]) {
      expect(whoReads(path)).toEqual(everybody);
    }
  });

  it('keeps the lessons and broadcasts of a club from outsiders, even while there are none', () => {
    const find = (uid: string, collection: string) =>
      mayFindNone(callerOf(uid), world.documents, collection, { clubId: 'clube-selvane' });
    for (const collection of ['trainingCoaches', 'trainingGroups', 'clubYouTubeVideos']) {
      expect(find('sofia', collection)).toBe(true);
      expect(find('ana', collection)).toBe(false);
    }
  });

  it('shows drafts of videos to admins alone', () => {
    lay('clubYouTubeVideos/v', { clubId: 'clube-marlume', visibility: 'draft' });
    expect(whoReads('clubYouTubeVideos/v')).toEqual(admins);
    lay('clubYouTubeVideos/v', { visibility: 'published' });
    expect(whoReads('clubYouTubeVideos/v')).toEqual(members);
  });

  it('gives an invite to whoever has its id, and the list of them to admins', () => {
    lay('clubInvites/i', { clubId: 'clube-marlume', email: 'nuno@clube.test', status: 'pending' });
    expect(whoReads('clubInvites/i')).toEqual(['', ...everybody]);
    const invite = world.documents.get('clubInvites/i')!;
    expect(everybody.filter((uid) => mayList(callerOf(uid), world.documents, invite))).toEqual(admins);
  });

  it('stays open to the members of a suspended club', () => {
    lay('clubAccounts/clube-marlume', { status: 'suspended' });
    expect(whoReads(`leagues/${league}`)).toEqual(members);
  });
});

describe('writing', () => {
  const merge = (path: string, fields: Fields) => () => (draft: Draft) => draft.merge(path, fields);
  const mergeOwn =
    (path: (uid: string) => string, fields: (uid: string) => Fields) => (uid: string) => (draft: Draft) =>
      draft.merge(path(uid || 'ana'), fields(uid || 'ana'));

  it.each<[string, (uid: string) => (draft: Draft) => void, readonly string[]]>([
    ['somebody’s profile', merge('users/ana', { nickname: 'x' }), ['ana']],
    [
      'the own admin role',
      mergeOwn(
        (uid) => `users/${uid}`,
        () => ({ adminRole: 'league_admin' }),
      ),
      [],
    ],
    ['a club’s name', merge('clubAccounts/clube-marlume', { name: 'x' }), admins],
    ['a club’s status', merge('clubAccounts/clube-marlume', { status: 'x' }), []],
    ['a club’s admins', merge('clubAccounts/clube-marlume/members/ana', { role: 'club_admin' }), ['olga']],
    ['what admins may do', merge('clubAccounts/clube-marlume/settings/adminDashboard', { sections: {} }), ['olga']],
    ['a player card', merge('clubPlayers/novo', { clubId: 'clube-marlume', displayName: 'x' }), admins],
    ['a league', merge(`leagues/${league}`, { name: 'x' }), admins],
    ['a new league', merge('leagues/nova', { clubId: 'clube-marlume' }), admins],
    ['a league for another club', merge(`leagues/${league}`, { clubAccountId: 'clube-selvane' }), []],
    ['a season', merge(`seasons/${season}`, { status: 'closed' }), admins],
    ['a season in another league’s place', merge('seasons/liga-x-season-1', { leagueId: league }), []],
    ['a round', merge(`rounds/${division}-round-1`, { name: 'x' }), admins],
    ['a place in a division', merge(`divisionMembers/${division}-ana`, { leagueStatus: 'inactive' }), admins],
    ['a league role', merge(`leagueMembers/${league}__ana`, { role: 'league_admin' }), admins],
    ['a final match', merge(`matches/${division}-round-1-match-1`, { score: [] }), admins],
    ['a door code', merge(`matches/${division}-round-2-match-1`, { entryCode: '1' }), admins],
    ['an open result', merge(`matches/${division}-round-2-match-1`, { score: [] }), admins],
    ['a date request', merge(`matches/${division}-round-2-match-1`, { rescheduleMeta: {} }), ['ana', ...admins]],
    [
      'club access',
      mergeOwn(
        (uid) => `userClubAccess/${uid}/clubs/x`,
        () => ({ role: 'club_owner' }),
      ),
      [],
    ],
    [
      'channel access',
      mergeOwn(
        (uid) => `chatChannelMemberships/x__${uid}`,
        (userId) => ({ userId }),
      ),
      [],
    ],
    ['a friendly match', merge('friendlyMatches/f', { leagueId: league }), []],
    ['a lesson', merge('trainingGroups/g', { clubId: 'clube-marlume' }), []],
  ])('%s', (_, work, writers) => {
    expect(whoMay(work)).toEqual(writers);
  });

  it('lets nobody in with the rest of a refused batch', () => {
    expect(
      isAllowed('ana', (draft) => {
        draft.merge('users/ana', { nickname: 'Aninhas' });
        draft.merge(`leagues/${league}`, { name: 'x' });
      }),
    ).toBe(false);
    expect(world.documents.get('users/ana')?.fields['nickname']).toBe('');
  });

  it('keeps everybody’s own marks apart', () => {
    const state = (id: string, userId: string) => (draft: Draft) => draft.merge(`chatReadStates/${id}`, { userId });
    expect(isAllowed('ana', state('canal__ana', 'ana'))).toBe(true);
    expect(isAllowed('ana', state('canal__bruno', 'ana'))).toBe(false);
    expect(isAllowed('ana', state('canal__bruno', 'bruno'))).toBe(false);
  });

  it('lets a player submit the own match under the own id, and agree to the result', () => {
    const path = `matches/${division}-round-2-match-1`;
    const submit = (uid: string, submittedByUserId: string) =>
      isAllowed(uid, (draft) =>
        draft.merge(path, { status: 'submitted', score: [], workflowMeta: { submittedByUserId } }),
      );
    expect(submit('eva', 'eva')).toBe(false);
    expect(submit('ana', 'bruno')).toBe(false);
    expect(submit('ana', 'ana')).toBe(true);
    expect(submit('bruno', 'bruno')).toBe(false);
    expect(isAllowed('carla', (draft) => draft.merge(path, { status: 'final' }))).toBe(true);
    expect(isAllowed('ana', (draft) => draft.merge(path, { status: 'submitted' }))).toBe(false);
  });

  it('lets the other players agree to a result, each for themselves', () => {
    const path = `matches/${division}-round-2-match-1`;
    lay(path, { status: 'submitted', workflowMeta: { submittedByUserId: 'ana' } });
    const approve = (uid: string, approvedByUserIds: string[], more: Fields = {}) =>
      isAllowed(uid, (draft) => draft.merge(path, { workflowMeta: { approvedByUserIds, ...more } }));
    expect(approve('ana', ['ana'])).toBe(false);
    expect(approve('eva', ['eva'])).toBe(false);
    expect(approve('bruno', ['carla', 'bruno'])).toBe(false);
    expect(approve('bruno', ['bruno'], { submittedByUserId: 'bruno' })).toBe(false);
    expect(approve('bruno', ['bruno'])).toBe(true);
    expect(approve('carla', ['carla'])).toBe(false);
    expect(approve('carla', ['bruno', 'carla'])).toBe(true);
  });

  it('lets players rename themselves, but not take over somebody’s results', () => {
    const rename = (fields: Fields) =>
      isAllowed('ana', (draft) => draft.merge(`divisionMembers/${division}-ana`, fields));
    expect(rename({ displayName: 'Ana Sol', formerNames: ['Bruno Sá'] })).toBe(false);
    expect(rename({ displayName: 'Ana Sol', email: 'bruno@clube.test' })).toBe(false);
    expect(rename({ displayName: 'Ana Sol', formerNames: ['Ana Reis'] })).toBe(true);
    expect(rename({ displayName: 'Ana Mar', formerNames: ['Ana Reis', 'Ana Sol'] })).toBe(true);
  });

  it('lets those whom the server calls league admins become so in leagues of their clubs', () => {
    const row = { leagueId: league, userId: 'ana', role: 'league_admin', status: 'active' };
    const promote = () =>
      isAllowed('ana', (draft) => {
        draft.merge(`leagueMembers/${league}__ana`, row);
        draft.merge(`leagueMemberAccess/${league}/members/ana`, row);
      });
    expect(promote()).toBe(false);
    lay('users/ana', { adminRole: 'league_admin' });
    expect(promote()).toBe(true);
  });
});

describe('an invite', () => {
  const invite = { clubId: 'clube-marlume', playerId: card, email: 'nuno@clube.test', status: 'pending' };
  const link = { userId: 'nuno', email: 'nuno@clube.test', accountStatus: 'active', acceptedClubInviteId: 'i' };
  const row = { leagueId: league, userId: 'nuno', role: 'player', status: 'active', acceptedClubInviteId: 'i' };

  beforeEach(() => {
    lay('clubInvites/i', invite);
    lay(`clubPlayers/${card}`, { clubId: 'clube-marlume', accountStatus: 'invited', activeLeagueIds: [league] });
    lay(`divisionMembers/${division}-nuno`, { divisionId: division, clubPlayerId: card, userId: 'email-nuno' });
  });

  const accept = (uid = 'nuno', changes: Readonly<Record<string, Fields>> = {}) =>
    isAllowed(uid, (draft) => {
      draft.merge('clubInvites/i', { status: 'accepted', acceptedByUserId: uid, ...changes['invite'] });
      draft.merge(`clubPlayers/${card}`, { ...link, ...changes['card'] });
      draft.merge(`divisionMembers/${division}-nuno`, {
        ...link,
        clubPlayerId: card,
        playerId: card,
        ...changes['place'],
      });
      draft.merge(`leagueMembers/${league}__nuno`, { ...row, ...changes['member'] });
      draft.merge(`leagueMemberAccess/${league}/members/nuno`, row);
    });

  it('takes its addressee into the club and the league in one batch', () => {
    expect(accept()).toBe(true);
    expect(world.documents.get('userClubAccess/nuno/clubs/clube-marlume')?.fields).toMatchObject({ role: 'member' });
    expect(accept()).toBe(false);
  });

  it.each<[string, () => boolean]>([
    ['to somebody else', () => accept('sofia')],
    [
      'to an unverified address',
      () => {
        world.accounts.get('nuno')!.emailVerified = false;
        return accept();
      },
    ],
    [
      'after its time',
      () => {
        lay('clubInvites/i', { expiresAt: new Date(Date.now() - 1000).toISOString() });
        return accept();
      },
    ],
    ['with more rights', () => accept('nuno', { member: { role: 'super_admin' } })],
    ['with another league', () => accept('nuno', { member: { leagueId: 'liga-noturna' } })],
    ['with another place', () => accept('nuno', { place: { divisionId: `${season}-division-2` } })],
    [
      'for a card that has an owner',
      () => {
        lay(`clubPlayers/${card}`, { userId: 'ana' });
        return accept();
      },
    ],
  ])('opens nothing %s', (_, attempt) => {
    expect(attempt()).toBe(false);
  });

  it('is needed to take over a card', () => {
    expect(isAllowed('nuno', (draft) => draft.merge(`clubPlayers/${card}`, link))).toBe(false);
  });
});

describe('chat', () => {
  const send = (uid: string, message: Fields = {}, channel: Fields = {}) =>
    isAllowed(uid, (draft) => {
      const sequence = Number(draft.get(`chats/${divisionChannel}`)?.fields['messageCount']) + 1;
      draft.set('messages/m', { channelId: divisionChannel, senderUserId: uid, sequence, text: 'Olá', ...message });
      draft.merge(`chats/${divisionChannel}`, { messageCount: sequence, lastMessageId: 'm', ...channel });
    });

  it('takes numbered messages of people of the channel, under their own id', () => {
    expect(send('eva')).toBe(false);
    expect(send('ana', { senderUserId: 'bruno' })).toBe(false);
    expect(send('ana', { sequence: 9 }, { messageCount: 9 })).toBe(false);
    expect(send('ana', {}, { title: 'x' })).toBe(false);
    expect(send('ana', { mentionAll: true })).toBe(false);
    expect(send('ana')).toBe(true);
  });

  it('counts nothing but messages', () => {
    const change = (uid: string, fields: Fields) =>
      isAllowed(uid, (draft) => draft.merge(`chats/${divisionChannel}`, fields));
    expect(change('rita', { messageCount: 0 })).toBe(false);
    expect(change('rita', { messageCount: 3 })).toBe(false);
    expect(change('rita', { counterEpoch: 'x' })).toBe(false);
    expect(change('rita', { lastMessageText: 'x' })).toBe(false);
    expect(change('ana', { title: 'x' })).toBe(false);
    expect(change('rita', { title: 'x' })).toBe(true);
  });

  it('lets people react for themselves and take back their own words', () => {
    send('ana');
    const change = (uid: string, fields: Fields) => isAllowed(uid, (draft) => draft.update('messages/m', fields));
    const reaction = (userId: string) => ({ userId, emoji: '👍' });
    expect(change('bruno', { reactionsByUser: { bruno: reaction('carla') } })).toBe(false);
    expect(change('eva', { reactionsByUser: { eva: reaction('eva') } })).toBe(false);
    expect(change('bruno', { reactionsByUser: { bruno: reaction('bruno') } })).toBe(true);
    expect(change('carla', { reactionsByUser: { carla: reaction('carla') } })).toBe(false);
    expect(change('ana', { text: 'Adeus' })).toBe(false);

    const remove = (uid: string) =>
      isAllowed(uid, (draft) => {
        draft.update('messages/m', { text: 'Mensagem removida', deletedAt: 'agora', deletedByUserId: uid });
        draft.update(`chats/${divisionChannel}`, { lastMessageText: 'Mensagem removida' });
      });
    expect(remove('bruno')).toBe(false);
    expect(remove('ana')).toBe(true);
    expect(remove('rita')).toBe(true);
  });

  const matchId = `${division}-round-2-match-1`;
  const channelId = `${league}__match__${matchId}`;
  const matchChannel = {
    leagueId: league,
    type: 'match',
    accessMode: 'players',
    matchId,
    participantNames: ['Ana Reis', 'Bruno Sá', 'Carla Pinto', 'Duarte Luz'],
    chatSchemaVersion: 2,
    counterEpoch: 'a',
    messageCount: 0,
  };
  const create = (uid: string, fields: Fields = {}) =>
    isAllowed(uid, (draft) => draft.merge(`chats/${channelId}`, { ...matchChannel, ...fields }));

  it('opens a channel only when it can count, and to a match only for its people', () => {
    const { chatSchemaVersion: _, counterEpoch: __, messageCount: ___, ...metadata } = matchChannel;
    expect(isAllowed('rita', (draft) => draft.merge(`chats/${channelId}`, metadata))).toBe(false);
    expect(create('rita', { counterEpoch: '' })).toBe(false);
    expect(create('eva')).toBe(false);
    expect(create('ana', { accessMode: 'league' })).toBe(false);
    expect(create('ana')).toBe(true);
  });

  it('lets the players of a match look after its channel until it is archived', () => {
    create('ana');
    const change = (uid: string, fields: Fields) =>
      isAllowed(uid, (draft) => draft.merge(`chats/${channelId}`, fields));
    expect(change('bruno', { allowedPlayerNames: ['Eva Couto'] })).toBe(true);
    expect(change('eva', { writeMode: 'admins' })).toBe(false);
    expect(change('eva', { status: 'archived', archivedByUserId: 'automatic-player-approvals' })).toBe(true);
    expect(change('ana', { status: 'active' })).toBe(false);
    expect(change('rita', { status: 'active' })).toBe(true);
  });

  it('is closed by the last message of its match, in one moment', () => {
    create('ana');
    const say = (uid: string, id: string, sequence: number, fields: Fields) =>
      isAllowed(uid, (draft) => {
        draft.merge(`messages/${id}`, { channelId, senderUserId: uid, sequence, text: 'Fim' });
        draft.merge(`chats/${channelId}`, { messageCount: sequence, lastMessageId: id, ...fields });
      });
    expect(say('bruno', 'a', 1, { status: 'archived', title: 'x' })).toBe(false);
    expect(say('bruno', 'a', 1, { status: 'archived', archivedByUserId: 'bruno' })).toBe(true);
  });

  it('does not carry a channel into another club', () => {
    lay('leagues/liga-selvane', { clubId: 'clube-selvane' });
    expect(create('rita', { sharedLeagueIds: [league, 'liga-selvane'] })).toBe(false);
    expect(create('rita', { sharedGroupId: 'club:clube-selvane' })).toBe(false);
  });
});

it('lets a support session look after the club, but not speak in it', () => {
  const session = { clubId: 'clube-marlume', actorUserId: 'plataforma', status: 'active' };
  const season1 = (draft: Draft) => draft.merge(`seasons/${season}`, { name: 'x' });
  expect(isAllowed('plataforma', season1)).toBe(false);
  lay('platformSupportSessions/s', { ...session, expiresAt: new Date(Date.now() + 60_000).toISOString() });
  expect(isAllowed('plataforma', season1)).toBe(true);
  expect(mayGet(callerOf('plataforma'), world.documents, `chats/${divisionChannel}`)).toBe(true);
  expect(isAllowed('plataforma', (draft) => draft.merge(`chats/${divisionChannel}`, { title: 'x' }))).toBe(false);
});
