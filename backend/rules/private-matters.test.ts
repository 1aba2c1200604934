import { describe, expect, it } from 'vitest';

import { find, get, groups, ids, merge, openJudges, store, type Question } from './rules.fixture';

const judges = openJudges();
const { lay, whoMay } = judges;
const { club, league, division, card } = ids;
const { members, admins } = groups;
const place = `divisionMembers/${division}-ana`;

/** Past the app, by whoever knows the ids. Ana plays in the club of Sofia, too. */
const table: readonly (readonly [what: string, question: Question, who: string])[] = [
  ['a profile with its address', get('users/eva'), `eva ${admins}`],
  ['the profile of whom two clubs know', get('users/ana'), 'ana rita olga sofia plataforma'],
  ['a card with its address', get(`clubPlayers/${card}`), `ana ${admins}`],
  ['all cards of a club', find('clubPlayers', { clubId: club }), admins],
  ['the card of an address', find('clubPlayers', { clubId: club, normalizedEmail: 'ana@clube.test' }), admins],
  ['the leagues of somebody in all clubs', find('leagueMembers', { userId: 'ana' }), 'ana'],
  ['a league of somebody in another club', get('leagueMembers/liga-selvane__ana'), 'ana sofia'],
  // Whoever may hear that there is none learns of all others that there is one.
  ['that somebody is not in a league', get('leagueMembers/liga-selvane__bruno'), 'ana sofia'],
  ['that a player is not in a league', get('clubPlayerLeagueMemberships/x__player__y__liga-selvane'), 'ana sofia'],
  ['that somebody has no free hours in a season', get('playerAvailabilities/liga-selvane-season-1__x'), 'ana sofia'],
  ['that nobody of a name has a card', get(`clubPlayers/${club}__player__ze`), admins],
  ['that nobody of a name has one in a club whose name goes on', get(`clubPlayers/${club}-norte__player__ze`), ''],
  ['that nobody of a name plays in a division', get(`divisionMembers/${division}-ze`), members],
  ['that somebody has not reported a message', get('chatMessageReports/m__ana'), ''],
  ['that somebody has not read a channel', get('chatReadStates/c__ana'), ''],
  [
    'somebody, by a card that claims to keep them out',
    merge(`clubPlayers/${club}__player__x`, { clubId: club, accountStatus: 'disabled', disabledUserId: 'sofia' }),
    '',
  ],
  ['why somebody has left', get(`seasonExitReasons/${division}-ana`), admins],
  ['who plays in a division', get(place), members],
  ['names and pictures of a club', get(`clubPeople/${club}`), members],
];

describe.each([
  ['a stranger', {}],
  ['somebody whom the club has disabled', { [`clubPlayers/${club}__player__nuno`]: { accountStatus: 'disabled' } }],
])('with Nuno as %s', (_, cards) => {
  it.each(table)('%s', async (_what, question, who) => {
    const ofSofia = { clubAccountId: 'clube-selvane', clubId: 'clube-selvane' };
    lay('leagues/liga-selvane', ofSofia);
    lay('clubPlayers/clube-selvane__player__ana', { clubId: 'clube-selvane', userId: 'ana', accountStatus: 'active' });
    lay('leagueMembers/liga-selvane__ana', {
      leagueId: 'liga-selvane',
      userId: 'ana',
      role: 'player',
      status: 'active',
    });
    for (const [path, fields] of Object.entries(cards)) lay(path, { clubId: club, userId: 'nuno', ...fields });
    lay(place, { seasonRosterExit: { status: 'withdrawn', reason: 'expulsão' } });
    expect(await whoMay(question)).toBe(who);
  });
});

it('opens no document by a list of its id to whom it is closed', async () => {
  const invite = { clubId: club, normalizedEmail: 'x@clube.test', token: 'secret' };
  lay(`clubInvites/${club}-0123456789abcdef`, invite);
  lay('clubInviteCodes/CODE', { ...invite, clubInviteId: `${club}-0123456789abcdef` });
  lay('playerInvites/secret', { leagueId: league });
  lay('chatMessageReports/m__ana', { leagueId: league, reportedByUserId: 'ana' });
  const paths = judges.documents().paths();
  const parentOf = (path: string) => path.split('/').slice(0, -1).join('/');
  // One of each kind.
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

it('opens no profile to a club that keeps out the address, nor lets it tie the account to a card', async () => {
  const kept = { clubId: club, accountStatus: 'disabled', email: 'sofia@clube.test' };
  expect(await judges.does('olga', (draft) => store(draft, `clubPlayers/${club}__player__x`, kept))).toBe(true);
  expect(judges.documents().get('rights/sofia')?.fields['disabledClubIds']).toEqual([club]);
  expect(await whoMay(get('users/sofia'))).toBe('sofia');
  expect(await whoMay(merge(`clubPlayers/${club}__player__y`, { clubId: club, userId: 'sofia' }))).toBe('');
});

it('leaves no address, nor what tells one, and no reason where players read, though apps write them', () => {
  lay(place, {
    email: 'ana@clube.test',
    normalizedEmail: 'ana@clube.test',
    acceptedClubInviteId: `${club}-0123456789abcdef`,
    seasonRosterExit: { status: 'withdrawn', reason: 'expulsão' },
  });
  const rows = [`leagueMemberAccess/${league}/members/ana`, `leagueMembers/${league}__ana`];
  for (const row of rows) lay(row, { acceptedClubInviteId: `${club}-0123456789abcdef`, acceptedInviteId: 't' });
  const told = [place, `clubPeople/${club}`, ...rows].map((path) => judges.documents().get(path)!.fields);
  expect(JSON.stringify(told)).not.toMatch(/@clube|expuls|accepted\w*Invite/);
  expect(told.slice(0, 2)).toMatchObject([
    { seasonRosterExit: { status: 'withdrawn' } },
    { ana: { name: 'Ana Reis' } },
  ]);
  expect(judges.documents().get(`leagueMembers/${league}__ana`)).toBeDefined();
  lay(place, { seasonRosterExit: null });
  expect(judges.documents().get(`seasonExitReasons/${division}-ana`)).toBeUndefined();
});
