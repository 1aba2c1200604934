import { describe, expect, it } from 'vitest';

import { find, get, groups, ids, openJudges, type Question } from './rules.fixture';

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

it('leaves no address and no reason where players read, though older apps write both', () => {
  lay(place, {
    email: 'ana@clube.test',
    normalizedEmail: 'ana@clube.test',
    seasonRosterExit: { status: 'withdrawn', reason: 'expulsão' },
  });
  const told = [place, `clubPeople/${club}`].map((path) => judges.documents().get(path)!.fields);
  expect(JSON.stringify(told)).not.toMatch(/@clube|expuls/);
  expect(told).toMatchObject([{ seasonRosterExit: { status: 'withdrawn' } }, { ana: { name: 'Ana Reis' } }]);
  expect(judges.documents().get(`leagueMembers/${league}__ana`)).toBeDefined();
  lay(place, { seasonRosterExit: null });
  expect(judges.documents().get(`seasonExitReasons/${division}-ana`)).toBeUndefined();
});
