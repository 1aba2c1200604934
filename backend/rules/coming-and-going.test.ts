import { describe, expect, it } from 'vitest';

import { Timestamp, type Fields } from '../documents/values';
import {
  find,
  get,
  groups,
  ids,
  me,
  merge,
  openRules,
  remove,
  store,
  type Person,
  type Question,
  type Work,
} from './rules.fixture';

// Tests of changes that give rights or remove them.

const rules = openRules();
const { prepare, whoMay, does } = rules;
const { club, league, season, division, channel, card, waiting } = ids;
const { members, admins, owners } = groups;

const removing: Work = (draft, uid) =>
  draft.merge('messages/m', {
    text: 'Mensagem removida',
    deletedAt: 'x',
    deletedByUserId: uid,
    deletedByName: String(draft.get(`users/${uid}`)?.fields['name']),
    updatedAt: Timestamp.at(draft.now),
  });

describe('an invite', () => {
  const offered = `${club}__player__nuno`;
  const link = { userId: 'nuno', email: 'nuno@clube.test', accountStatus: 'active' };
  const row = { leagueId: league, userId: 'nuno', role: 'player', status: 'active' };
  const place = `divisionMembers/${division}-nuno`;

  const offer = (changes: Readonly<Record<string, Fields>> = {}) => {
    prepare(`clubPlayers/${offered}`, {
      clubId: club,
      accountStatus: 'invited',
      activeLeagueIds: [league],
      ...changes['card'],
    });
    prepare(place, {
      divisionId: division,
      clubPlayerId: offered,
      userId: 'local-player-nuno',
      accountStatus: 'invited',
    });
    const invite = { clubId: club, playerId: offered, email: 'nuno@clube.test', status: 'pending' };
    prepare('clubInvites/i', { ...invite, ...changes['invite'] });
  };
  const accepting =
    (changes: Readonly<Record<string, Fields>> = {}): Work =>
    (draft, uid) => {
      const by = { acceptedClubInviteId: 'i' };
      store(draft, 'clubInvites/i', { status: 'accepted', acceptedByUserId: uid, ...changes['answer'] });
      store(draft, `clubPlayers/${offered}`, { ...link, ...by, ...changes['card'] });
      store(draft, place, { ...link, ...by, clubPlayerId: offered, playerId: offered, ...changes['place'] });
      store(draft, `leagueMembers/${league}__nuno`, { ...row, ...by, ...changes['member'] });
      store(draft, `leagueMemberAccess/${league}/members/nuno`, { ...row, ...by });
    };

  it('gives the invited person access to the card and places, and accepts them with one batch', async () => {
    offer();
    expect(await whoMay(get(`clubPlayers/${offered}`))).toBe('rita olga nuno plataforma');
    expect(await whoMay(find('divisionMembers', { clubPlayerId: offered }))).toBe('nuno');
    expect(await does('nuno', accepting())).toBe(true);
    expect(await whoMay(get(`leagues/${league}`))).toBe('ana eva rita olga nuno plataforma');
    expect(await does('nuno', accepting())).toBe(false);
  });

  it('without a time of expiry can be accepted', async () => {
    offer({ invite: { expiresAt: '' } });
    expect(await does('nuno', accepting())).toBe(true);
  });

  const past = new Date(Date.now() - 1000).toISOString();
  it.each<[string, Readonly<Record<string, Fields>>, Readonly<Record<string, Fields>>]>([
    ['for another address', { invite: { email: 'sofia@clube.test' } }, {}],
    ['after it has expired', { invite: { expiresAt: past } }, {}],
    ['with more rights', {}, { member: { role: 'super_admin' } }],
    ['with another league', {}, { member: { leagueId: 'liga-noturna' } }],
    ['with another place', {}, { place: { divisionId: `${season}-division-2` } }],
    ['for a card with another account', { card: { userId: 'ana' } }, {}],
    ['for a disabled card', { card: { accountStatus: 'disabled' } }, {}],
  ])('is rejected %s', async (_, offered, accepted) => {
    offer(offered);
    expect(await does('nuno', accepting(accepted))).toBe(false);
  });

  it('gives access to one card with its places and leagues, and only once', async () => {
    offer();
    const by = { acceptedClubInviteId: 'i' };
    const other = `${club}__player__livre`;
    prepare(`clubPlayers/${other}`, { clubId: club, accountStatus: 'invited', activeLeagueIds: [] });
    prepare(`divisionMembers/${division}-livre`, { divisionId: division, clubPlayerId: other, userId: 'x' });
    const taking =
      (path: string, fields: Fields, isAnswered = true): Work =>
      (draft) => {
        if (isAnswered) store(draft, 'clubInvites/i', { status: 'accepted', acceptedByUserId: 'nuno' });
        store(draft, path, { ...fields, ...by });
      };
    const may = (...what: Parameters<typeof taking>) => rules.may('nuno', { write: taking(...what) });
    const here = { ...link, clubPlayerId: offered, playerId: offered };
    expect(await may(`clubPlayers/${offered}`, link)).toBe(true);
    expect(await may(place, here)).toBe(true);
    expect(await may(`clubPlayers/${other}`, link)).toBe(false);
    expect(await may(`divisionMembers/${division}-livre`, here)).toBe(false);
    expect(await may('leagueMembers/liga-noturna__nuno', { ...row, leagueId: 'liga-noturna' })).toBe(false);
    // An invite can't be used without accepting it: otherwise a removed player could return with an old invite.
    expect(await may(`clubPlayers/${offered}`, link, false)).toBe(false);
    prepare('clubInvites/i', { status: 'accepted' });
    expect(await may(`clubPlayers/${offered}`, link, false)).toBe(false);
    prepare('clubInvites/i', { status: 'pending' });
    prepare(`clubPlayers/${offered}`, { userId: 'ana' });
    expect(await may(place, here)).toBe(false);
  });

  it('can be accepted by a new account without a rights row, but not in a suspended club', async () => {
    offer();
    rules.removeWithoutTriggers('rights/nuno');
    expect(await rules.may('nuno', { write: accepting() })).toBe(true);
    prepare(`clubAccounts/${club}`, { status: 'suspended' });
    expect(await rules.may('nuno', { write: accepting() })).toBe(false);
  });

  it('can’t be moved to another card', async () => {
    offer();
    const answering =
      (playerId: string): Work =>
      (draft, uid) =>
        store(draft, 'clubInvites/i', { status: 'accepted', acceptedByUserId: uid, playerId });
    expect(await rules.may('nuno', { write: answering(offered) })).toBe(true);
    expect(await rules.may('nuno', { write: answering(card) })).toBe(false);
  });

  it('can’t be reopened after it was revoked', async () => {
    offer({ invite: { status: 'revoked' } });
    const opening: Work = (draft, uid) => store(draft, 'clubInvites/i', { status: 'pending', acceptedByUserId: uid });
    expect(await rules.may('nuno', { write: opening })).toBe(false);
  });

  it('can’t be accepted with an unverified address', async () => {
    offer();
    rules.accounts().get('nuno')!.emailVerified = false;
    expect(await does('nuno', accepting())).toBe(false);
  });

  it('can’t be created for a card of another club', async () => {
    offer();
    const foreign = { clubId: 'clube-selvane', playerId: offered, email: 'nuno@clube.test', status: 'pending' };
    expect(await whoMay(merge('clubInvites/clube-selvane-0123456789abcdef', foreign))).toBe('');
  });

  it('of the older kind gives access to its league and place only', async () => {
    offer();
    prepare('playerInvites/p', { leagueId: league, divisionMemberId: `${division}-nuno`, email: 'nuno@clube.test' });
    prepare('playerInvites/x', {
      leagueId: 'liga-noturna',
      divisionMemberId: `${division}-nuno`,
      email: 'nuno@clube.test',
    });
    const accepting =
      (id: string): Work =>
      (draft, uid) => {
        store(draft, `playerInvites/${id}`, { status: 'accepted', acceptedByUserId: uid });
        store(draft, place, { ...link, leagueStatus: 'active', acceptedInviteId: id });
        store(draft, `leagueMembers/${league}__nuno`, { ...row, acceptedInviteId: id });
      };
    expect(await whoMay(merge('playerInvites/p', { status: 'accepted', acceptedByUserId: me }))).toBe('nuno');
    expect(await does('nuno', accepting('x'))).toBe(false);
    prepare(`clubPlayers/${offered}`, { accountStatus: 'disabled' });
    expect(await rules.may('nuno', { write: accepting('p') })).toBe(false);
    prepare(`clubPlayers/${offered}`, { accountStatus: 'invited' });
    expect(await does('nuno', accepting('p'))).toBe(true);
  });
});

describe('a player with a disabled account', () => {
  const admins = ['rita', 'olga'] as const;
  const row = { leagueId: league, userId: 'ana', role: 'player', status: 'active' };
  const invite = { clubId: club, email: 'ana@clube.test', status: 'pending' };
  const inviteId = `${club}-00000000000000aa`;
  const answer = { status: 'accepted', acceptedByUserId: 'ana' };
  const away = {
    status: 'requested',
    replacedPlayerId: `${club}__player__duarte`,
    replacedPlayerName: 'Duarte Luz',
    replacedPlayerUserId: 'duarte',
  };

  /**
   * Direct writes that would give Ana access again. `who` can do each of them while her account is enabled, and `then`
   * while it is disabled.
   */
  it.each<[string, Work, who: readonly Person[], then: readonly Person[]]>([
    ['is added to a league', (draft) => store(draft, `leagueMembers/${league}__ana`, row), admins, ['olga']],
    [
      'is added to the copy of the league members',
      (draft) => store(draft, `leagueMemberAccess/${league}/members/ana`, row),
      admins,
      ['olga'],
    ],
    [
      'gets a second card',
      (draft) => store(draft, `clubPlayers/${club}__player__outra`, { clubId: club, userId: 'ana' }),
      admins,
      ['olga'],
    ],
    ['is removed from the card', (draft) => store(draft, `clubPlayers/${card}`, { userId: '' }), admins, ['olga']],
    [
      'gets another address on the card',
      (draft) => store(draft, `clubPlayers/${card}`, { email: 'x@clube.test', normalizedEmail: 'x@clube.test' }),
      admins,
      ['olga'],
    ],
    [
      'becomes an admin of the club',
      (draft) =>
        store(draft, `clubAccounts/${club}/members/ana`, { userId: 'ana', role: 'club_admin', status: 'active' }),
      ['olga'],
      [],
    ],
    [
      'accepts an invite for a second card',
      (draft) => {
        const by = { acceptedClubInviteId: inviteId };
        store(draft, `clubInvites/${inviteId}`, answer);
        store(draft, `leagueMembers/${league}__ana`, { ...row, ...by });
      },
      ['ana'],
      ['olga'],
    ],
    [
      'accepts an invite of the older kind',
      (draft) => {
        store(draft, 'playerInvites/p', answer);
        store(draft, `leagueMembers/${league}__ana`, { ...row, acceptedInviteId: 'p' });
      },
      ['ana'],
      [],
    ],
    [
      'enters a result',
      (draft) =>
        store(draft, `matches/${waiting}`, {
          status: 'submitted',
          score: [{ teamA: 6, teamB: 1 }],
          workflowMeta: { submittedByUserId: 'ana', submittedByName: 'Ana Reis', submittedAt: 'x' },
        }),
      ['ana', ...admins],
      admins,
    ],
    [
      'creates the channel of a match',
      (draft) =>
        store(draft, `chats/${league}__match__${waiting}`, {
          ...{ leagueId: league, type: 'match', accessMode: 'players', matchId: waiting },
          ...{ chatSchemaVersion: 2, counterEpoch: 'a', messageCount: 0 },
        }),
      ['ana', 'bruno', ...admins],
      ['bruno', ...admins],
    ],
    [
      'becomes a substitute',
      (draft) =>
        store(draft, `matches/${waiting}`, {
          substitutions: [
            {
              ...away,
              status: 'assigned',
              substitutePlayerId: `${club}__player__eva`,
              substitutePlayerName: 'Eva Couto',
              substitutePlayerUserId: 'eva',
              substituteDivisionMemberId: `${season}-division-2-eva`,
            },
          ],
        }),
      ['bruno'],
      admins,
    ],
  ])('%s only by an admin who could also enable the account', async (_, write, who, then) => {
    prepare(`clubPlayers/${club}__player__segunda`, {
      clubId: club,
      accountStatus: 'invited',
      activeLeagueIds: [league],
    });
    prepare(`clubInvites/${inviteId}`, { ...invite, playerId: `${club}__player__segunda` });
    prepare('playerInvites/p', { ...invite, leagueId: league, divisionMemberId: `${division}-ana` });
    prepare(`matches/${waiting}`, { substitutions: [away] });
    const people = ['ana', 'bruno', 'rita', 'olga'] as const;
    const allowed = async () => {
      const answers: Person[] = [];
      for (const uid of people) if (await rules.may(uid, { write })) answers.push(uid);
      return answers;
    };
    expect(await allowed()).toEqual(expect.arrayContaining([...who]));
    for (const uid of ['ana', 'eva']) prepare(`clubPlayers/${club}__player__${uid}`, { accountStatus: 'disabled' });
    expect(await allowed()).toEqual(then);
  });
});

it('limits the size of an account over many writes', async () => {
  const before = rules.documents().get('users/ana')!.fields;
  const heap = (number: number) =>
    does('ana', (draft) => store(draft, 'users/ana', { [`b${number}`]: `${number} `.repeat(1200) }));
  for (let number = 10; number < 30; number += 1) expect(await heap(number)).toBe(true);
  const after = rules.documents().get('users/ana')!.fields;
  expect(JSON.stringify(after).length).toBeLessThan(20_000);
  expect(after).toMatchObject(before);
});

it('lets accounts with the admin role become league admins in their clubs', async () => {
  const row = { leagueId: league, userId: 'ana', role: 'league_admin', status: 'active' };
  const promoting: Work = (draft) => {
    store(draft, `leagueMembers/${league}__ana`, row);
    store(draft, `leagueMemberAccess/${league}/members/ana`, row);
  };
  expect(await does('ana', promoting)).toBe(false);
  prepare('users/ana', { adminRole: 'league_admin' });
  const becoming = (leagueId: string, role: string) =>
    rules.may('ana', merge(`leagueMembers/${leagueId}__ana`, { ...row, leagueId, role }));
  prepare('leagues/liga-selvane', { clubId: 'clube-selvane' });
  expect(await becoming('liga-selvane', 'league_admin')).toBe(false);
  expect(await becoming(league, 'super_admin')).toBe(false);
  expect(await does('ana', promoting)).toBe(true);
});

it('lets only the owner demote or remove league admins', async () => {
  const row = { leagueId: league, userId: 'eva', role: 'league_admin', status: 'active' };
  const change = (fields: Fields) => merge(`leagueMembers/${league}__eva`, { ...row, ...fields });
  prepare(`leagueMembers/${league}__eva`, row);
  expect(await whoMay(change({ role: 'player' }))).toBe(owners);
  expect(await whoMay(change({ status: 'disabled' }))).toBe(owners);
  expect(await whoMay(remove(`leagueMembers/${league}__eva`))).toBe(owners);
});

it('gives league admins without a role in the club no access to the dashboard', async () => {
  prepare(`leagueMembers/${league}__eva`, { leagueId: league, userId: 'eva', role: 'league_admin', status: 'active' });
  expect(await whoMay(merge(`clubPlayers/${card}`, { displayName: 'x' }))).toBe(admins);
  expect(await whoMay(merge(`matches/${waiting}`, { entryCode: '1' }))).toBe(admins);
  const trail = { leagueId: league, actorUserId: me, action: 'player.updated' };
  expect(await whoMay(merge('adminAuditLogs/x', trail))).toBe(admins);
  const general = { leagueId: league, type: 'global', chatSchemaVersion: 2, counterEpoch: 'a', messageCount: 0 };
  expect(await whoMay(merge(`chats/${league}__global`, general))).toBe('rita olga');
});

describe('removing a permission', () => {
  it('prevents admins who can move players from editing their names and accounts', async () => {
    prepare(`clubAccounts/${club}/settings/adminDashboard`, { actions: { editPlayers: false } });
    const place = `divisionMembers/${division}-ana`;
    expect(await whoMay(merge(`clubPlayers/${card}`, { displayName: 'x' }))).toBe(owners);
    expect(await whoMay(merge(`clubPlayers/${card}`, { userId: '' }))).toBe(owners);
    expect(await whoMay(merge(place, { displayName: 'x' }))).toBe(owners);
    expect(await whoMay(merge(place, { leagueStatus: 'substitute' }))).toBe(admins);
    expect(await whoMay(merge(place, { clubPlayerId: `${club}__player__eva` }))).toBe(owners);
    const free = `${club}__player__livre`;
    prepare(`clubPlayers/${free}`, { clubId: club, accountStatus: 'local' });
    expect(await whoMay(merge(`clubPlayers/${free}`, { accountStatus: 'invited', email: 'x@clube.test' }))).toBe(
      admins,
    );
    expect(await whoMay(merge(`clubPlayers/${free}`, { accountStatus: 'active', userId: 'rita' }))).toBe(owners);
    expect(await whoMay(merge(`clubPlayers/${free}`, { accountStatus: 'invited', displayName: 'x' }))).toBe(owners);
    prepare(`clubPlayers/${free}`, { email: 'livre@clube.test' });
    expect(await whoMay(merge(`clubPlayers/${free}`, { accountStatus: 'invited', email: 'x@clube.test' }))).toBe(
      owners,
    );
    // The first person can be added to an empty place without the permission to edit players.
    prepare(`divisionMembers/${division}-livre`, { divisionId: division });
    expect(await whoMay(merge(`divisionMembers/${division}-livre`, { clubPlayerId: free }))).toBe(admins);
    expect(await whoMay(merge(`clubPlayers/${card}`, { activeLeagueIds: [] }))).toBe(admins);
  });

  it('prevents removing a disabled account from its card', async () => {
    const leaves = merge(`clubPlayers/${card}`, { userId: '' });
    expect(await whoMay(leaves)).toBe(admins);
    prepare(`clubPlayers/${card}`, { clubId: club, accountStatus: 'disabled', userId: 'ana' });
    expect(await whoMay(leaves)).toBe(owners);
    expect(await whoMay(merge(`clubPlayers/${card}`, { displayName: 'x' }))).toBe(admins);
  });

  it('prevents renaming the club and removing messages', async () => {
    prepare('messages/m', { channelId: channel, leagueId: league, senderUserId: 'ana', text: 'Olá', kind: 'user' });
    const renamings = [merge(`clubAccounts/${club}`, { name: 'x' }), merge(`leagues/${league}`, { clubName: 'x' })];
    for (const renaming of renamings) expect(await whoMay(renaming)).toBe(admins);
    expect(await whoMay({ write: removing })).toBe('ana rita olga');
    const closed = ['overview', 'players', 'training', 'broadcasts', 'matches', 'chat'].map((name) => [name, false]);
    prepare(`clubAccounts/${club}/settings/adminDashboard`, { sections: Object.fromEntries(closed) as Fields });
    for (const renaming of renamings) expect(await whoMay(renaming)).toBe(owners);
    expect(await whoMay({ write: removing })).toBe('ana olga');
  });

  it('prevents admins who can move players from changing the teams of a finished match', async () => {
    prepare(`clubAccounts/${club}/settings/adminDashboard`, { sections: { matches: false, overview: false } });
    const swap = (id: string) => merge(`matches/${id}`, { teamA: { player1Name: 'x' } });
    expect(await whoMay(swap(waiting))).toBe(admins);
    expect(await whoMay(swap(ids.played))).toBe(owners);
  });

  it('lets admins who can delete players ask for substitutes, but not choose them or change the teams', async () => {
    prepare(`clubAccounts/${club}/settings/adminDashboard`, {
      sections: { matches: false, overview: false },
      actions: { movePlayers: false, disablePlayers: true, deletePlayersPermanently: true },
    });
    const substitutions = (id: string, ...wanted: Fields[]) => merge(`matches/${id}`, { substitutions: wanted });
    const asked = { id: 's', replacedPlayerId: 'ana', status: 'requested', origin: 'season_withdrawal' };
    const chosen = { ...asked, status: 'assigned', substitutePlayerId: 'eva' };
    expect(await whoMay(substitutions(waiting, asked))).toBe(admins);
    expect(await whoMay(substitutions(ids.played, asked))).toBe(owners);
    expect(await whoMay(substitutions(waiting, chosen))).toBe(owners);
    prepare(`matches/${waiting}`, { substitutions: [asked] });
    expect(await whoMay(substitutions(waiting, { ...asked, sourceChannelId: 'c' }))).toBe(admins);
    expect(await whoMay(substitutions(waiting, chosen))).toBe(owners);
    expect(await whoMay(substitutions(waiting))).toBe(owners);
    prepare(`matches/${waiting}`, { substitutions: [{ ...chosen, origin: 'player_request' }] });
    expect(await whoMay(substitutions(waiting, chosen))).toBe(admins);
    expect(await whoMay(substitutions(waiting, { ...chosen, substitutePlayerId: 'gil' }))).toBe(owners);
    expect(await whoMay(merge(`matches/${waiting}`, { teamA: { player1Name: 'x' } }))).toBe(owners);
  });

  it('lets admins who can only start a season take out its disabled players', async () => {
    prepare(`clubAccounts/${club}/settings/adminDashboard`, { sections: { players: false, overview: false } });
    const open = 'liga-noturna-season-1';
    const place = `divisionMembers/${open}-division-1-ana`;
    const leave: Work = (draft) => draft.merge(place, { divisionId: `${open}-player-pool`, leagueStatus: 'inactive' });
    const start: Work = (draft, uid) => {
      leave(draft, uid);
      draft.merge(`seasons/${open}`, { rosterLockedAt: 'x' });
    };
    expect(await whoMay({ write: start })).toBe(owners);
    prepare(`clubPlayers/${card}`, { accountStatus: 'disabled' });
    expect(rules.documents().get(place)?.fields).toMatchObject({ accountStatus: 'inactive', leagueStatus: 'active' });
    expect(await whoMay({ write: start })).toBe(admins);
    expect(await whoMay({ write: leave })).toBe(owners);
    prepare(`seasons/${open}`, { rosterLockedAt: 'x' });
    expect(await whoMay({ write: start })).toBe(owners);
  });

  it('lets a season begin with many disabled players on older cards', async () => {
    const open = 'liga-noturna-season-1';
    const places = Array.from({ length: 30 }, (_, index) => `divisionMembers/${open}-division-1-old-${index}`);
    for (const [index, path] of places.entries()) {
      prepare(`clubPlayers/old-${index}`, { clubId: club, accountStatus: 'disabled' });
      prepare(path, { divisionId: `${open}-division-1`, clubPlayerId: `old-${index}`, playerId: `old-${index}` });
    }
    const start: Work = (draft) => {
      for (const path of places) draft.merge(path, { divisionId: `${open}-player-pool`, leagueStatus: 'inactive' });
      draft.merge(`seasons/${open}`, { rosterLockedAt: 'x' });
    };
    expect(await whoMay({ write: start })).toBe(admins);
  });

  it('prevents admins who can add players from removing them', async () => {
    prepare(`clubAccounts/${club}/settings/adminDashboard`, { actions: { editPlayers: false, movePlayers: false } });
    const place = `divisionMembers/${division}-ana`;
    expect(await whoMay(merge(`divisionMembers/${division}-nova`, { divisionId: division }))).toBe(admins);
    expect(await whoMay(merge(place, { accountStatus: 'invited' }))).toBe(admins);
    expect(await whoMay(merge(place, { leagueStatus: 'inactive' }))).toBe(owners);
    expect(await whoMay(merge(place, { divisionId: `${season}-player-pool` }))).toBe(owners);
    expect(await whoMay(remove(place))).toBe(owners);
    expect(await whoMay(remove(`leagueMembers/${league}__ana`))).toBe(owners);
    expect(await whoMay(remove(`clubPlayerLeagueMemberships/${card}__${league}`))).toBe(owners);
    // Players can move from the pool to a division.
    prepare(place, { leagueStatus: 'substitute', divisionId: `${season}-player-pool` });
    expect(await whoMay(merge(place, { leagueStatus: 'active', divisionId: division }))).toBe(admins);
  });

  it.each<[string, Fields, Question]>([
    ['the players', { sections: { players: false } }, merge(`clubPlayers/${card}`, { displayName: 'x' })],
    [
      'the places',
      { sections: { players: false } },
      merge(`divisionMembers/${division}-ana`, { leagueStatus: 'inactive' }),
    ],
    ['the matches', { sections: { matches: false } }, merge(`matches/${waiting}`, { entryCode: '1' })],
    ['the chat', { sections: { chat: false } }, merge(`chats/${channel}`, { title: 'x' })],
    [
      'new cards',
      { actions: { createPlayers: false, importPlayers: false } },
      merge(`clubPlayers/${club}__player__n`, { clubId: club }),
    ],
    [
      'new channels',
      { actions: { createChatChannels: false } },
      merge(`chats/${league}__custom__x`, { leagueId: league, type: 'custom', counterEpoch: 'a' }),
    ],
    ['reports', { sections: { chat: false } }, merge('chatMessageReports/m__ana', { status: 'dismissed' })],
    ['editing channels', { actions: { editChatChannels: false } }, merge(`chats/${channel}`, { title: 'x' })],
    [
      'the right to write in a channel',
      { actions: { manageChatWritePermissions: false } },
      merge(`chats/${channel}`, { writeMode: 'admins' }),
    ],
    [
      'the right to write in the channel of a match',
      { actions: { editChatChannels: false, manageChatWritePermissions: false } },
      merge(`chats/${league}__match__${waiting}`, { writeMode: 'admins' }),
    ],
    [
      'archiving channels',
      { actions: { archiveChatChannels: false } },
      merge(`chats/${channel}`, { status: 'archived' }),
    ],
    [
      'archiving the channel of a match',
      { actions: { archiveChatChannels: false } },
      merge(`chats/${league}__match__${waiting}`, { status: 'archived' }),
    ],
  ])('affects %s', async (_, settings, question) => {
    prepare(`chats/${league}__match__${waiting}`, {
      leagueId: league,
      type: 'match',
      status: 'active',
      matchId: waiting,
    });
    prepare('chatMessageReports/m__ana', { leagueId: league, reportedByUserId: 'ana', status: 'open' });
    expect(await whoMay(question)).toMatch(/^rita olga/);
    prepare(`clubAccounts/${club}/settings/adminDashboard`, settings);
    expect(await whoMay(question)).toMatch(/^olga/);
  });
});

it('lets admins who can only add players update the time of the season, but no other field', async () => {
  prepare(`clubAccounts/${club}/settings/adminDashboard`, {
    sections: { matches: false },
    actions: { movePlayers: false },
  });
  const change = (fields: Fields) => merge(`seasons/${league}-season-1`, fields);
  expect(await whoMay(change({ updatedAt: 'x' }))).toMatch(/^rita olga/);
  expect(await whoMay(change({ updatedAt: 'x', rosterLockedAt: 'x' }))).toMatch(/^olga/);
});

it('lets editors of a channel change who can write together with the audience, except in channels for admins', async () => {
  prepare(`clubAccounts/${club}/settings/adminDashboard`, { actions: { manageChatWritePermissions: false } });
  const opened = merge(`chats/${channel}`, { accessMode: 'league', writeMode: 'all' });
  expect(await whoMay(opened)).toBe('rita olga');
  prepare(`chats/${channel}`, { writeMode: 'admins' });
  expect(await whoMay(opened)).toBe('olga');
});

it('lets an admin set up the first league of a club', async () => {
  prepare('clubAccounts/clube-selvane/members/nuno', { role: 'club_admin', status: 'active' });
  const making: Work = (draft, createdBy) =>
    store(draft, 'leagues/clube-selvane--nova', { clubId: 'clube-selvane', createdBy, setupStatus: 'divisions_ready' });
  const dividing = merge('divisions/clube-selvane--nova-season-1-division-1', {
    seasonId: 'clube-selvane--nova-season-1',
  });
  expect(await whoMay({ write: making })).toBe('sofia nuno');
  expect(await does('nuno', making)).toBe(true);
  expect(await whoMay(dividing)).toBe('sofia nuno');
  prepare('leagues/clube-selvane--nova', { setupStatus: 'active' });
  expect(await whoMay(dividing)).toBe('sofia');
});

describe('a suspended club', () => {
  it.each<[string, Question, string]>([
    ['hides its leagues', get(`leagues/${league}`), 'plataforma'],
    ['hides its matches', get(`matches/${waiting}`), 'plataforma'],
    ['hides its channels', get(`chats/${channel}`), 'plataforma'],
    ['hides its players', get(`clubPlayers/${card}`), 'ana plataforma'],
    ['rejects changes of matches', merge(`matches/${waiting}`, { rescheduleMeta: { reason: 'x' } }), 'plataforma'],
    ['rejects changes of leagues', merge(`leagues/${league}`, { name: 'x' }), 'plataforma'],
    ['rejects changes of its name', merge(`clubAccounts/${club}`, { name: 'x' }), 'plataforma'],
    ['rejects changes of players', merge(`clubPlayers/${card}`, { displayName: 'x' }), 'plataforma'],
    ['rejects changes of channels', merge(`chats/${channel}`, { title: 'x' }), ''],
    [
      'rejects the removal of messages',
      {
        write: (draft) =>
          draft.merge('messages/m', {
            text: 'Mensagem removida',
            deletedAt: 'x',
            deletedByUserId: 'ana',
            deletedByName: 'Ana Reis',
            updatedAt: Timestamp.at(draft.now),
          }),
      },
      '',
    ],
    ['rejects changes of places', merge(`divisionMembers/${division}-ana`, { nickname: 'x' }), 'plataforma'],
  ])('%s', async (_, question, who) => {
    prepare('messages/m', { channelId: channel, leagueId: league, senderUserId: 'ana', text: 'Olá' });
    prepare(`clubAccounts/${club}`, { status: 'suspended' });
    expect(await whoMay(question)).toBe(who);
  });

  it('also denies access to guests of a group', async () => {
    const group = `${league}__custom__grupo`;
    const people = { accessMode: 'players', allowedUserIds: ['sofia', 'nuno', 'ana'] };
    // Nuno has a card of the club but plays in no league. Sofia has no connection to it.
    prepare(`clubPlayers/${club}__player__nuno`, { clubId: club, userId: 'nuno', accountStatus: 'active' });
    prepare(`chats/${group}`, { leagueId: league, type: 'custom', status: 'active', ...people });
    expect(await whoMay(find('messages', { channelId: group }))).toBe(`ana rita olga nuno plataforma`);
    prepare(`clubAccounts/${club}`, { status: 'suspended' });
    expect(await whoMay(find('messages', { channelId: group }))).toBe('plataforma');
  });

  it('restores all rights when it reopens', async () => {
    prepare(`clubAccounts/${club}`, { status: 'suspended' });
    prepare(`clubAccounts/${club}`, { status: 'active' });
    expect(await whoMay(get(`leagues/${league}`))).toBe(members);
    expect(await whoMay(merge(`leagues/${league}`, { name: 'x' }))).toBe(owners);
  });
});

it('ends the access of support staff with their session', async () => {
  expect(await whoMay(merge(`seasons/${season}`, { name: 'x' }))).toBe(owners);
  prepare('platformSupportSessions/s', { status: 'ended' });
  expect(await whoMay(merge(`seasons/${season}`, { name: 'x' }))).toBe('olga');
  expect(await whoMay(get(`chats/${channel}`))).toBe('ana rita olga');
});

it('ends the access of support staff on time, and limits it to one club', async () => {
  const shared = find('chats', { 'sharedLeagueIds has': league });
  const news = find('messages', { channelId: channel });
  const questions = [get('users/eva'), get(`leagues/${league}`), shared, news];
  for (const question of questions) expect(await whoMay(question)).toMatch(/plataforma$/);
  expect(await whoMay(get('users/sofia'))).toBe('sofia');
  const over = Timestamp.at(new Date(Date.now() - 1000));
  const row = rules.documents().get('rights/plataforma')!.fields;
  rules.setWithoutTriggers('rights/plataforma', { ...row, supports: { [club]: over }, supportsUntil: over });
  for (const question of questions) expect(await whoMay(question)).not.toMatch(/plataforma/);
});

it.each(['olga', 'plataforma'] as const)('lets %s disable a player in any number of leagues', async (uid) => {
  const leagueIds = Array.from({ length: 25 }, (_, index) => `liga-${index}`);
  for (const id of leagueIds) {
    prepare(`leagues/${id}`, { clubAccountId: club });
    prepare(`leagueMembers/${id}__ana`, { leagueId: id, userId: 'ana', role: 'player', status: 'active' });
  }
  const disabling: Work = (draft) => {
    draft.merge(`clubPlayers/${card}`, { accountStatus: 'disabled' });
    for (const leagueId of leagueIds) {
      const row = { leagueId, userId: 'ana', role: 'player', status: 'disabled' };
      draft.merge(`leagueMembers/${leagueId}__ana`, { status: 'disabled' });
      draft.merge(`leagueMemberAccess/${leagueId}/members/ana`, row);
      draft.merge(`clubPlayerLeagueMemberships/${card}__${leagueId}`, { ...row, clubId: club, clubPlayerId: card });
    }
  };
  expect(await rules.may(uid, { write: disabling })).toBe(true);
});

const cardOf = (uid: string) => `clubPlayers/${club}__player__${uid}`;

it.each<[string, Work, Person]>([
  ['an admin is removed', (draft) => draft.remove(`clubAccounts/${club}/members/rita`), 'rita'],
  ['an admin is disabled', (draft) => draft.merge(cardOf('rita'), { accountStatus: 'disabled' }), 'rita'],
  ['a player is disabled', (draft) => draft.merge(cardOf('ana'), { accountStatus: 'disabled' }), 'ana'],
])('closes archived channels at once when %s, although their rows are still there', async (_, change, uid) => {
  const old = `${league}__match__${season}-division-9-round-1-match-1`;
  const row = { channelId: old, userId: uid, leagueIds: [league], canRead: true, canWrite: false };
  rules.setWithoutTriggers(`chats/${old}`, { leagueId: league, type: 'match', status: 'archived' });
  const questions = [
    get(`chats/${old}`),
    find('messages', { channelId: old }),
    ...(uid === 'rita' ? [merge(`chats/${old}`, { title: 'Novo' }), { write: removing }] : []),
  ];
  const message = { channelId: old, leagueId: league, senderUserId: 'eva', text: 'Olá', kind: 'user' };
  rules.setWithoutTriggers('messages/m', message);
  prepare(cardOf(uid), { clubId: club, userId: uid, accountStatus: 'active' });
  rules.setWithoutTriggers(`chatChannelMemberships/${old}__${uid}`, { ...row, canManage: uid === 'rita' });
  for (const question of questions) expect(await rules.may(uid, question)).toBe(true);
  // Only the first commit runs. The clearing that would follow it fails.
  rules.applyFirstCommit(change);
  rules.setWithoutTriggers(`chatChannelMemberships/${old}__${uid}`, { ...row, canManage: uid === 'rita' });
  for (const question of questions) expect(await rules.may(uid, question)).toBe(false);
});

it('lets admins run an archived channel without a row until they are removed', async () => {
  const old = `${league}__match__${season}-division-9-round-1-match-1`;
  const message = { channelId: old, leagueId: league, senderUserId: 'eva', text: 'Olá', kind: 'user' };
  rules.setWithoutTriggers(`chats/${old}`, { leagueId: league, type: 'custom', status: 'archived' });
  rules.setWithoutTriggers('messages/m', message);
  const deletedByName = String(rules.documents().get('users/rita')?.fields['name']);
  const log = { messageId: 'm', channelId: old, leagueId: league, deletedByUserId: 'rita', deletedByName };
  const questions = [
    get(`chats/${old}`),
    find('chats', { leagueId: league, status: 'archived' }),
    find('messages', { channelId: old }),
    merge(`chats/${old}`, { title: 'Novo' }),
    merge(`chats/${old}`, { status: 'active' }),
    { write: removing },
    merge('chatModerationLogs/l', log),
  ];
  for (const question of questions) expect(await rules.may('rita', question)).toBe(true);
  expect(await rules.may('olga', remove(`chats/${old}`))).toBe(true);
  rules.applyFirstCommit((draft) => draft.remove(`clubAccounts/${club}/members/rita`));
  for (const question of questions) expect(await rules.may('rita', question)).toBe(false);
});

it('ignores rows in channels that are left from an admin, or from a player who was removed', async () => {
  const old = `${league}__match__${season}-division-9-round-1-match-1`;
  const leave = (uid: string, canManage: boolean) =>
    rules.setWithoutTriggers(`chatChannelMemberships/${old}__${uid}`, {
      ...{ channelId: old, userId: uid, leagueIds: [league], canRead: true, canWrite: false, canManage },
    });
  rules.setWithoutTriggers(`chats/${old}`, { leagueId: league, type: 'match', status: 'archived' });
  leave('ana', true);
  leave('rita', true);
  leave('sofia', false);
  leave('eva', false);
  for (const question of [get(`chats/${old}`), find('messages', { channelId: old })]) {
    expect(await whoMay(question)).toMatch(/^eva rita (olga )?plataforma$/);
  }
});
