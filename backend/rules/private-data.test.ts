import { describe, expect, it } from 'vitest';

import { find, get, groups, ids, merge, openRules, store, type Question } from './rules.fixture';

const rules = openRules();
const { prepare, whoMay } = rules;
const { club, league, division, card } = ids;
const { members, admins } = groups;
const place = `divisionMembers/${division}-ana`;

/** Reads without the app, by users who know the ids. Ana also plays in the club of Sofia. */
const table: readonly (readonly [what: string, question: Question, who: string])[] = [
  ['an account with its address', get('users/eva'), `eva ${admins}`],
  ['the account of a player of two clubs', get('users/ana'), 'ana rita olga sofia plataforma'],
  ['a card with its address', get(`clubPlayers/${card}`), `ana ${admins}`],
  ['all cards of a club', find('clubPlayers', { clubId: club }), admins],
  ['a card by its address', find('clubPlayers', { clubId: club, normalizedEmail: 'ana@clube.test' }), admins],
  ['the leagues of a user in all clubs', find('leagueMembers', { userId: 'ana' }), 'ana'],
  ['a league of a user in another club', get('leagueMembers/liga-selvane__ana'), 'ana sofia'],
  // If a user can read a missing document, a refusal reveals that it exists.
  ['that a user is not in a league', get('leagueMembers/liga-selvane__bruno'), 'ana sofia'],
  ['that a card is not in a league', get('clubPlayerLeagueMemberships/x__player__y__liga-selvane'), 'ana sofia'],
  ['that a user has entered no availability', get('playerAvailabilities/liga-selvane-season-1__x'), 'ana sofia'],
  ['that there is no card for a name', get(`clubPlayers/${club}__player__ze`), admins],
  ['that there is no card for a name in a club with the same prefix', get(`clubPlayers/${club}-norte__player__ze`), ''],
  ['that no player in a division has a name', get(`divisionMembers/${division}-ze`), members],
  ['that a user has not reported a message', get('chatMessageReports/m__ana'), ''],
  ['that a user has not read a channel', get('chatReadStates/c__ana'), 'ana'],
  [
    'an account by creating a disabled card for it',
    merge(`clubPlayers/${club}__player__x`, { clubId: club, accountStatus: 'disabled', disabledUserId: 'sofia' }),
    '',
  ],
  ['why a player has left a season', get(`seasonExitReasons/${division}-ana`), admins],
  ['the players of a division', get(place), members],
  ['the names and pictures of a club', get(`clubPeople/${club}`), members],
];

describe.each([
  ['a stranger', {}],
  ['a user with a disabled account', { [`clubPlayers/${club}__player__nuno`]: { accountStatus: 'disabled' } }],
])('with Nuno as %s', (_, cards) => {
  it.each(table)('limits who can see %s', async (_what, question, who) => {
    const ofSofia = { clubAccountId: 'clube-selvane', clubId: 'clube-selvane' };
    prepare('leagues/liga-selvane', ofSofia);
    prepare('clubPlayers/clube-selvane__player__ana', {
      clubId: 'clube-selvane',
      userId: 'ana',
      accountStatus: 'active',
    });
    prepare('leagueMembers/liga-selvane__ana', {
      leagueId: 'liga-selvane',
      userId: 'ana',
      role: 'player',
      status: 'active',
    });
    for (const [path, fields] of Object.entries(cards)) prepare(path, { clubId: club, userId: 'nuno', ...fields });
    prepare(place, { seasonRosterExit: { status: 'withdrawn', reason: 'expulsão' } });
    expect(await whoMay(question)).toBe(who);
  });
});

it('allows queries by id only to users who can read the document', async () => {
  const invite = { clubId: club, normalizedEmail: 'x@clube.test', token: 'secret' };
  prepare(`clubInvites/${club}-0123456789abcdef`, invite);
  prepare('clubInviteCodes/CODE', { ...invite, clubInviteId: `${club}-0123456789abcdef` });
  prepare('playerInvites/secret', { leagueId: league });
  prepare('chatMessageReports/m__ana', { leagueId: league, reportedByUserId: 'ana' });
  const paths = rules.documents().paths();
  const parentOf = (path: string) => path.split('/').slice(0, -1).join('/');
  // One document of each collection.
  const samples = new Map(
    paths.map((path) => [
      path
        .split('/')
        .filter((_, place) => place % 2 === 0)
        .join('/'),
      path,
    ]),
  );
  expect(samples.size).toBeGreaterThan(20);
  for (const path of samples.values()) {
    const mayGet = (await whoMay(get(path))).split(' ');
    const mayList = (await whoMay(find(parentOf(path), { '__name__ in': [path.split('/').at(-1)] }))).split(' ');
    expect(
      mayList.filter((person) => person && !mayGet.includes(person)),
      path,
    ).toEqual([]);
  }
});

it('gives a club no access to an account by disabling its address', async () => {
  const kept = { clubId: club, accountStatus: 'disabled', email: 'sofia@clube.test' };
  expect(await rules.does('olga', (draft) => store(draft, `clubPlayers/${club}__player__x`, kept))).toBe(true);
  expect(rules.documents().get('rights/sofia')?.fields['disabledClubIds']).toEqual([club]);
  expect(await whoMay(get('users/sofia'))).toBe('sofia');
  expect(await whoMay(merge(`clubPlayers/${club}__player__y`, { clubId: club, userId: 'sofia' }))).toBe('');
});

it('removes addresses and exit reasons from documents that players can read', () => {
  prepare(place, {
    email: 'ana@clube.test',
    normalizedEmail: 'ana@clube.test',
    acceptedClubInviteId: `${club}-0123456789abcdef`,
    seasonRosterExit: { status: 'withdrawn', reason: 'expulsão' },
  });
  const rows = [`leagueMemberAccess/${league}/members/ana`, `leagueMembers/${league}__ana`];
  for (const row of rows) prepare(row, { acceptedClubInviteId: `${club}-0123456789abcdef`, acceptedInviteId: 't' });
  const told = [place, `clubPeople/${club}`, ...rows].map((path) => rules.documents().get(path)!.fields);
  expect(JSON.stringify(told)).not.toMatch(/@clube|expuls|accepted\w*Invite/);
  expect(told.slice(0, 2)).toMatchObject([
    { seasonRosterExit: { status: 'withdrawn' } },
    { ana: { name: 'Ana Reis' } },
  ]);
  expect(rules.documents().get(`leagueMembers/${league}__ana`)).toBeDefined();
  prepare(place, { seasonRosterExit: null });
  expect(rules.documents().get(`seasonExitReasons/${division}-ana`)).toBeUndefined();
});
