import { describe, expect, it } from 'vitest';

import { Timestamp, type Fields } from '../documents/values';
import {
  find,
  get,
  groups,
  ids,
  me,
  merge,
  openJudges,
  remove,
  store,
  type Person,
  type Question,
  type Work,
} from './rules.fixture';

// What opens rights to people, and what takes them away again.

const judges = openJudges();
const { lay, whoMay, does } = judges;
const { club, league, season, division, channel, card, waiting } = ids;
const { members, admins, owners } = groups;

describe('an invite', () => {
  const offered = `${club}__player__nuno`;
  const link = { userId: 'nuno', email: 'nuno@clube.test', accountStatus: 'active' };
  const row = { leagueId: league, userId: 'nuno', role: 'player', status: 'active' };
  const place = `divisionMembers/${division}-nuno`;

  const offer = (changes: Readonly<Record<string, Fields>> = {}) => {
    lay(`clubPlayers/${offered}`, {
      clubId: club,
      accountStatus: 'invited',
      activeLeagueIds: [league],
      ...changes['card'],
    });
    lay(place, { divisionId: division, clubPlayerId: offered, userId: 'local-player-nuno', accountStatus: 'invited' });
    const invite = { clubId: club, playerId: offered, email: 'nuno@clube.test', status: 'pending' };
    lay('clubInvites/i', { ...invite, ...changes['invite'] });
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

  it('shows its card and places to its addressee, who comes in with one batch', async () => {
    offer();
    expect(await whoMay(get(`clubPlayers/${offered}`))).toBe('rita olga nuno plataforma');
    expect(await whoMay(find('divisionMembers', { clubPlayerId: offered }))).toBe('nuno');
    expect(await does('nuno', accepting())).toBe(true);
    expect(await whoMay(get(`leagues/${league}`))).toBe('ana eva rita olga nuno plataforma');
    expect(await does('nuno', accepting())).toBe(false);
  });

  const past = new Date(Date.now() - 1000).toISOString();
  it.each<[string, Readonly<Record<string, Fields>>, Readonly<Record<string, Fields>>]>([
    ['to somebody else', { invite: { email: 'sofia@clube.test' } }, {}],
    ['after its time', { invite: { expiresAt: past } }, {}],
    ['with more rights', {}, { member: { role: 'super_admin' } }],
    ['with another league', {}, { member: { leagueId: 'liga-noturna' } }],
    ['with another place', {}, { place: { divisionId: `${season}-division-2` } }],
    ['for a card that has an owner', { card: { userId: 'ana' } }, {}],
    ['for a card that is disabled', { card: { accountStatus: 'disabled' } }, {}],
  ])('opens nothing %s', async (_, offered, accepted) => {
    offer(offered);
    expect(await does('nuno', accepting(accepted))).toBe(false);
  });

  it('opens one card, its places and its leagues, and only once', async () => {
    offer();
    const by = { acceptedClubInviteId: 'i' };
    const other = `${club}__player__livre`;
    lay(`clubPlayers/${other}`, { clubId: club, accountStatus: 'invited', activeLeagueIds: [] });
    lay(`divisionMembers/${division}-livre`, { divisionId: division, clubPlayerId: other, userId: 'x' });
    const taking =
      (path: string, fields: Fields, isAnswered = true): Work =>
      (draft) => {
        if (isAnswered) store(draft, 'clubInvites/i', { status: 'accepted', acceptedByUserId: 'nuno' });
        store(draft, path, { ...fields, ...by });
      };
    const may = (...what: Parameters<typeof taking>) => judges.may('nuno', { write: taking(...what) });
    const here = { ...link, clubPlayerId: offered, playerId: offered };
    expect(await may(`clubPlayers/${offered}`, link)).toBe(true);
    expect(await may(place, here)).toBe(true);
    expect(await may(`clubPlayers/${other}`, link)).toBe(false);
    expect(await may(`divisionMembers/${division}-livre`, here)).toBe(false);
    expect(await may('leagueMembers/liga-noturna__nuno', { ...row, leagueId: 'liga-noturna' })).toBe(false);
    // Else it would open the club again to whoever was taken out.
    expect(await may(`clubPlayers/${offered}`, link, false)).toBe(false);
    lay('clubInvites/i', { status: 'accepted' });
    expect(await may(`clubPlayers/${offered}`, link, false)).toBe(false);
    lay('clubInvites/i', { status: 'pending' });
    lay(`clubPlayers/${offered}`, { userId: 'ana' });
    expect(await may(place, here)).toBe(false);
  });

  it('can be accepted before the server has heard of its addressee, and not in a suspended club', async () => {
    offer();
    judges.drop('rights/nuno');
    expect(await judges.may('nuno', { write: accepting() })).toBe(true);
    lay(`clubAccounts/${club}`, { status: 'suspended' });
    expect(await judges.may('nuno', { write: accepting() })).toBe(false);
  });

  it('stays for whom it was written', async () => {
    offer();
    const answering =
      (playerId: string): Work =>
      (draft, uid) =>
        store(draft, 'clubInvites/i', { status: 'accepted', acceptedByUserId: uid, playerId });
    expect(await judges.may('nuno', { write: answering(offered) })).toBe(true);
    expect(await judges.may('nuno', { write: answering(card) })).toBe(false);
  });

  it('stays taken back', async () => {
    offer({ invite: { status: 'revoked' } });
    const opening: Work = (draft, uid) => store(draft, 'clubInvites/i', { status: 'pending', acceptedByUserId: uid });
    expect(await judges.may('nuno', { write: opening })).toBe(false);
  });

  it('opens nothing to an unverified address', async () => {
    offer();
    judges.accounts().get('nuno')!.emailVerified = false;
    expect(await does('nuno', accepting())).toBe(false);
  });

  it('cannot be written for the card of another club', async () => {
    offer();
    const foreign = { clubId: 'clube-selvane', playerId: offered, email: 'nuno@clube.test', status: 'pending' };
    expect(await whoMay(merge('clubInvites/clube-selvane-0123456789abcdef', foreign))).toBe('');
  });

  it('of the older kind opens its own league and place', async () => {
    offer();
    lay('playerInvites/p', { leagueId: league, divisionMemberId: `${division}-nuno`, email: 'nuno@clube.test' });
    lay('playerInvites/x', {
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
    lay(`clubPlayers/${offered}`, { accountStatus: 'disabled' });
    expect(await judges.may('nuno', { write: accepting('p') })).toBe(false);
    lay(`clubPlayers/${offered}`, { accountStatus: 'invited' });
    expect(await does('nuno', accepting('p'))).toBe(true);
  });
});

describe('somebody whom the club has disabled', () => {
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

  /** Every write past the app that would bring Ana back, who may do it as long as she is not disabled, and who then. */
  it.each<[string, Work, who: readonly Person[], then: readonly Person[]]>([
    ['is in a league by a row', (draft) => store(draft, `leagueMembers/${league}__ana`, row), admins, ['olga']],
    [
      'is in a league by its mirror',
      (draft) => store(draft, `leagueMemberAccess/${league}/members/ana`, row),
      admins,
      ['olga'],
    ],
    [
      'has a second card',
      (draft) => store(draft, `clubPlayers/${club}__player__outra`, { clubId: club, userId: 'ana' }),
      admins,
      ['olga'],
    ],
    ['leaves the card', (draft) => store(draft, `clubPlayers/${card}`, { userId: '' }), admins, ['olga']],
    [
      'has a card with another address',
      (draft) => store(draft, `clubPlayers/${card}`, { email: 'x@clube.test', normalizedEmail: 'x@clube.test' }),
      admins,
      ['olga'],
    ],
    [
      'runs the club',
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
      'opens the channel of a match',
      (draft) =>
        store(draft, `chats/${league}__match__${waiting}`, {
          ...{ leagueId: league, type: 'match', accessMode: 'players', matchId: waiting },
          ...{ chatSchemaVersion: 2, counterEpoch: 'a', messageCount: 0 },
        }),
      ['ana', 'bruno', ...admins],
      ['bruno', ...admins],
    ],
    [
      'stands in for somebody',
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
  ])('%s only if those want it who may do so anyway', async (_, write, who, then) => {
    lay(`clubPlayers/${club}__player__segunda`, { clubId: club, accountStatus: 'invited', activeLeagueIds: [league] });
    lay(`clubInvites/${inviteId}`, { ...invite, playerId: `${club}__player__segunda` });
    lay('playerInvites/p', { ...invite, leagueId: league, divisionMemberId: `${division}-ana` });
    lay(`matches/${waiting}`, { substitutions: [away] });
    const people = ['ana', 'bruno', 'rita', 'olga'] as const;
    const allowed = async () => {
      const answers: Person[] = [];
      for (const uid of people) if (await judges.may(uid, { write })) answers.push(uid);
      return answers;
    };
    expect(await allowed()).toEqual(expect.arrayContaining([...who]));
    for (const uid of ['ana', 'eva']) lay(`clubPlayers/${club}__player__${uid}`, { accountStatus: 'disabled' });
    expect(await allowed()).toEqual(then);
  });
});

it('lets players keep their profile up to date, and heap up nothing there, write by write', async () => {
  const before = judges.documents().get('users/ana')!.fields;
  const heap = (number: number) =>
    does('ana', (draft) => store(draft, 'users/ana', { [`b${number}`]: `${number} `.repeat(1200) }));
  for (let number = 10; number < 30; number += 1) expect(await heap(number)).toBe(true);
  const after = judges.documents().get('users/ana')!.fields;
  expect(JSON.stringify(after).length).toBeLessThan(20_000);
  expect(after).toMatchObject(before);
});

it('lets those whom the server calls league admins become so in leagues of their clubs', async () => {
  const row = { leagueId: league, userId: 'ana', role: 'league_admin', status: 'active' };
  const promoting: Work = (draft) => {
    store(draft, `leagueMembers/${league}__ana`, row);
    store(draft, `leagueMemberAccess/${league}/members/ana`, row);
  };
  expect(await does('ana', promoting)).toBe(false);
  lay('users/ana', { adminRole: 'league_admin' });
  const becoming = (leagueId: string, role: string) =>
    judges.may('ana', merge(`leagueMembers/${leagueId}__ana`, { ...row, leagueId, role }));
  lay('leagues/liga-selvane', { clubId: 'clube-selvane' });
  expect(await becoming('liga-selvane', 'league_admin')).toBe(false);
  expect(await becoming(league, 'super_admin')).toBe(false);
  expect(await does('ana', promoting)).toBe(true);
});

it('lets nobody but the owner demote or close out those who run a league', async () => {
  const row = { leagueId: league, userId: 'eva', role: 'league_admin', status: 'active' };
  const change = (fields: Fields) => merge(`leagueMembers/${league}__eva`, { ...row, ...fields });
  lay(`leagueMembers/${league}__eva`, row);
  expect(await whoMay(change({ role: 'player' }))).toBe(owners);
  expect(await whoMay(change({ status: 'disabled' }))).toBe(owners);
  expect(await whoMay(remove(`leagueMembers/${league}__eva`))).toBe(owners);
});

it('lets whoever runs a league by its own row alone change nothing that no section shows them', async () => {
  lay(`leagueMembers/${league}__eva`, { leagueId: league, userId: 'eva', role: 'league_admin', status: 'active' });
  expect(await whoMay(merge(`clubPlayers/${card}`, { displayName: 'x' }))).toBe(admins);
  expect(await whoMay(merge(`matches/${waiting}`, { entryCode: '1' }))).toBe(admins);
  const trail = { leagueId: league, actorUserId: me, action: 'player.updated' };
  expect(await whoMay(merge('adminAuditLogs/x', trail))).toBe(admins);
  const general = { leagueId: league, type: 'global', chatSchemaVersion: 2, counterEpoch: 'a', messageCount: 0 };
  expect(await whoMay(merge(`chats/${league}__global`, general))).toBe('rita olga');
});

describe('what the owner switches off', () => {
  it('keeps the names and accounts of players from whoever may still move them', async () => {
    lay(`clubAccounts/${club}/settings/adminDashboard`, { actions: { editPlayers: false } });
    const place = `divisionMembers/${division}-ana`;
    expect(await whoMay(merge(`clubPlayers/${card}`, { displayName: 'x' }))).toBe(owners);
    expect(await whoMay(merge(`clubPlayers/${card}`, { userId: '' }))).toBe(owners);
    expect(await whoMay(merge(place, { displayName: 'x' }))).toBe(owners);
    expect(await whoMay(merge(place, { leagueStatus: 'substitute' }))).toBe(admins);
    expect(await whoMay(merge(place, { clubPlayerId: `${club}__player__eva` }))).toBe(owners);
    const free = `${club}__player__livre`;
    lay(`clubPlayers/${free}`, { clubId: club, accountStatus: 'local' });
    expect(await whoMay(merge(`clubPlayers/${free}`, { accountStatus: 'invited', email: 'x@clube.test' }))).toBe(
      admins,
    );
    expect(await whoMay(merge(`clubPlayers/${free}`, { accountStatus: 'active', userId: 'rita' }))).toBe(owners);
    expect(await whoMay(merge(`clubPlayers/${free}`, { accountStatus: 'invited', displayName: 'x' }))).toBe(owners);
    lay(`clubPlayers/${free}`, { email: 'livre@clube.test' });
    expect(await whoMay(merge(`clubPlayers/${free}`, { accountStatus: 'invited', email: 'x@clube.test' }))).toBe(
      owners,
    );
    // A place that is nobody's yet is for whoever plays there.
    lay(`divisionMembers/${division}-livre`, { divisionId: division });
    expect(await whoMay(merge(`divisionMembers/${division}-livre`, { clubPlayerId: free }))).toBe(admins);
    expect(await whoMay(merge(`clubPlayers/${card}`, { activeLeagueIds: [] }))).toBe(admins);
  });

  it('keeps people on the card on which their account is disabled', async () => {
    const leaves = merge(`clubPlayers/${card}`, { userId: '' });
    expect(await whoMay(leaves)).toBe(admins);
    lay(`clubPlayers/${card}`, { clubId: club, accountStatus: 'disabled', userId: 'ana' });
    expect(await whoMay(leaves)).toBe(owners);
    expect(await whoMay(merge(`clubPlayers/${card}`, { displayName: 'x' }))).toBe(admins);
  });

  it('leaves an admin to whom everything is closed neither the name of the club nor the words of others', async () => {
    lay('messages/m', { channelId: channel, leagueId: league, senderUserId: 'ana', text: 'Olá', kind: 'user' });
    const removing: Work = (draft, uid) =>
      draft.merge('messages/m', {
        text: 'Mensagem removida',
        deletedAt: 'x',
        deletedByUserId: uid,
        deletedByName: String(draft.get(`users/${uid}`)?.fields['name']),
        updatedAt: Timestamp.at(draft.now),
      });
    const renamings = [merge(`clubAccounts/${club}`, { name: 'x' }), merge(`leagues/${league}`, { clubName: 'x' })];
    for (const renaming of renamings) expect(await whoMay(renaming)).toBe(admins);
    expect(await whoMay({ write: removing })).toBe('ana rita olga');
    const closed = ['overview', 'players', 'training', 'broadcasts', 'matches', 'chat'].map((name) => [name, false]);
    lay(`clubAccounts/${club}/settings/adminDashboard`, { sections: Object.fromEntries(closed) as Fields });
    for (const renaming of renamings) expect(await whoMay(renaming)).toBe(owners);
    expect(await whoMay({ write: removing })).toBe('ana olga');
  });

  it('lets whoever only moves players change the teams of no match that is over', async () => {
    lay(`clubAccounts/${club}/settings/adminDashboard`, { sections: { matches: false, overview: false } });
    const swap = (id: string) => merge(`matches/${id}`, { teamA: { player1Name: 'x' } });
    expect(await whoMay(swap(waiting))).toBe(admins);
    expect(await whoMay(swap(ids.played))).toBe(owners);
  });

  it('lets whoever only adds players take nobody out', async () => {
    lay(`clubAccounts/${club}/settings/adminDashboard`, { actions: { editPlayers: false, movePlayers: false } });
    const place = `divisionMembers/${division}-ana`;
    expect(await whoMay(merge(`divisionMembers/${division}-nova`, { divisionId: division }))).toBe(admins);
    expect(await whoMay(merge(place, { accountStatus: 'invited' }))).toBe(admins);
    expect(await whoMay(merge(place, { leagueStatus: 'inactive' }))).toBe(owners);
    expect(await whoMay(merge(place, { divisionId: `${season}-player-pool` }))).toBe(owners);
    expect(await whoMay(remove(place))).toBe(owners);
    expect(await whoMay(remove(`leagueMembers/${league}__ana`))).toBe(owners);
    expect(await whoMay(remove(`clubPlayerLeagueMemberships/${card}__${league}`))).toBe(owners);
    // Whoever waits in the pool may come in.
    lay(place, { leagueStatus: 'substitute', divisionId: `${season}-player-pool` });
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
      'who writes',
      { actions: { manageChatWritePermissions: false } },
      merge(`chats/${channel}`, { writeMode: 'admins' }),
    ],
    [
      'who writes in a match',
      { actions: { editChatChannels: false, manageChatWritePermissions: false } },
      merge(`chats/${league}__match__${waiting}`, { writeMode: 'admins' }),
    ],
    ['archiving', { actions: { archiveChatChannels: false } }, merge(`chats/${channel}`, { status: 'archived' })],
    [
      'archiving a match',
      { actions: { archiveChatChannels: false } },
      merge(`chats/${league}__match__${waiting}`, { status: 'archived' }),
    ],
  ])('%s, is closed to other admins', async (_, settings, question) => {
    lay(`chats/${league}__match__${waiting}`, { leagueId: league, type: 'match', status: 'active', matchId: waiting });
    lay('chatMessageReports/m__ana', { leagueId: league, reportedByUserId: 'ana', status: 'open' });
    expect(await whoMay(question)).toMatch(/^rita olga/);
    lay(`clubAccounts/${club}/settings/adminDashboard`, settings);
    expect(await whoMay(question)).toMatch(/^olga/);
  });
});

it('lets whoever may only add players tell that the roster has changed, and nothing else of the season', async () => {
  lay(`clubAccounts/${club}/settings/adminDashboard`, {
    sections: { matches: false },
    actions: { movePlayers: false },
  });
  const change = (fields: Fields) => merge(`seasons/${league}-season-1`, fields);
  expect(await whoMay(change({ updatedAt: 'x' }))).toMatch(/^rita olga/);
  expect(await whoMay(change({ updatedAt: 'x', rosterLockedAt: 'x' }))).toMatch(/^olga/);
});

it('lets who writes follow who sees, but opens nothing that was for admins', async () => {
  lay(`clubAccounts/${club}/settings/adminDashboard`, { actions: { manageChatWritePermissions: false } });
  const opened = merge(`chats/${channel}`, { accessMode: 'league', writeMode: 'all' });
  expect(await whoMay(opened)).toBe('rita olga');
  lay(`chats/${channel}`, { writeMode: 'admins' });
  expect(await whoMay(opened)).toBe('olga');
});

it('lets an admin set up the first league of a club, and finish it', async () => {
  lay('clubAccounts/clube-selvane/members/nuno', { role: 'club_admin', status: 'active' });
  const making: Work = (draft, createdBy) =>
    store(draft, 'leagues/clube-selvane--nova', { clubId: 'clube-selvane', createdBy, setupStatus: 'divisions_ready' });
  const dividing = merge('divisions/clube-selvane--nova-season-1-division-1', {
    seasonId: 'clube-selvane--nova-season-1',
  });
  expect(await whoMay({ write: making })).toBe('sofia nuno');
  expect(await does('nuno', making)).toBe(true);
  expect(await whoMay(dividing)).toBe('sofia nuno');
  lay('leagues/clube-selvane--nova', { setupStatus: 'active' });
  expect(await whoMay(dividing)).toBe('sofia');
});

describe('a suspended club', () => {
  it.each<[string, Question, string]>([
    ['shows no league', get(`leagues/${league}`), 'plataforma'],
    ['shows no match', get(`matches/${waiting}`), 'plataforma'],
    ['shows no channel', get(`chats/${channel}`), 'plataforma'],
    ['shows no player', get(`clubPlayers/${card}`), 'ana plataforma'],
    ['takes no results', merge(`matches/${waiting}`, { rescheduleMeta: { reason: 'x' } }), 'plataforma'],
    ['keeps its leagues', merge(`leagues/${league}`, { name: 'x' }), 'plataforma'],
    ['keeps its name', merge(`clubAccounts/${club}`, { name: 'x' }), 'plataforma'],
    ['keeps its players', merge(`clubPlayers/${card}`, { displayName: 'x' }), 'plataforma'],
    ['keeps its channels', merge(`chats/${channel}`, { title: 'x' }), ''],
    [
      'keeps what was said',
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
    ['keeps the names of its places', merge(`divisionMembers/${division}-ana`, { nickname: 'x' }), 'plataforma'],
  ])('%s', async (_, question, who) => {
    lay('messages/m', { channelId: channel, leagueId: league, senderUserId: 'ana', text: 'Olá' });
    lay(`clubAccounts/${club}`, { status: 'suspended' });
    expect(await whoMay(question)).toBe(who);
  });

  it('is closed to guests of a group, too', async () => {
    const group = `${league}__custom__grupo`;
    const people = { accessMode: 'players', allowedUserIds: ['sofia', 'nuno', 'ana'] };
    // Nuno plays in no league of the club, and Sofia has nothing to do with it.
    lay(`clubPlayers/${club}__player__nuno`, { clubId: club, userId: 'nuno', accountStatus: 'active' });
    lay(`chats/${group}`, { leagueId: league, type: 'custom', status: 'active', ...people });
    expect(await whoMay(find('messages', { channelId: group }))).toBe(`ana rita olga nuno plataforma`);
    lay(`clubAccounts/${club}`, { status: 'suspended' });
    expect(await whoMay(find('messages', { channelId: group }))).toBe('plataforma');
  });

  it('is open again as it was', async () => {
    lay(`clubAccounts/${club}`, { status: 'suspended' });
    lay(`clubAccounts/${club}`, { status: 'active' });
    expect(await whoMay(get(`leagues/${league}`))).toBe(members);
    expect(await whoMay(merge(`leagues/${league}`, { name: 'x' }))).toBe(owners);
  });
});

it('ends support with its session', async () => {
  expect(await whoMay(merge(`seasons/${season}`, { name: 'x' }))).toBe(owners);
  lay('platformSupportSessions/s', { status: 'ended' });
  expect(await whoMay(merge(`seasons/${season}`, { name: 'x' }))).toBe('olga');
  expect(await whoMay(get(`chats/${channel}`))).toBe('ana rita olga');
});

it('ends support with its hour, before the server has noticed, and keeps it to its club', async () => {
  const shared = find('chats', { 'sharedLeagueIds has': league });
  const news = find('messages', { channelId: channel });
  const questions = [get('users/eva'), get(`leagues/${league}`), shared, news];
  for (const question of questions) expect(await whoMay(question)).toMatch(/plataforma$/);
  expect(await whoMay(get('users/sofia'))).toBe('sofia');
  const over = Timestamp.at(new Date(Date.now() - 1000));
  const row = judges.documents().get('rights/plataforma')!.fields;
  judges.leave('rights/plataforma', { ...row, supports: { [club]: over }, supportsUntil: over });
  for (const question of questions) expect(await whoMay(question)).not.toMatch(/plataforma/);
});
