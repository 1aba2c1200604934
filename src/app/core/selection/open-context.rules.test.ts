import { describe, expect, it } from 'vitest';

import { mapClubAccount, type AccessibleClubAccount } from '../data/clubs/club-account.record';
import { aLeague } from '../data/leagues/league.fixture';
import type { League } from '../data/leagues/league.record';
import { openContextOf, pageFor, type Choice, type OpenContext } from './open-context.rules';

const club = (id: string, fields: Partial<AccessibleClubAccount> = {}): AccessibleClubAccount => ({
  ...mapClubAccount(id, {}),
  currentUserRole: 'member',
  ...fields,
});
const league = (id: string, clubAccountId: string, fields: Partial<League> = {}): League =>
  aLeague({ id, clubAccountId, ...fields });

const [a, b] = [club('a'), club('b')];
const suspended = club('a', {
  active: false,
  status: 'suspended',
  closed: { reason: 'suspended', since: '', ownerName: '' },
});
const disabled = club('a', { active: false, closed: { reason: 'disabled', since: '', ownerName: '' } });
const [a1, a2, b1] = [league('a1', 'a'), league('a2', 'a'), league('b1', 'b')];

interface Case {
  readonly clubs?: AccessibleClubAccount[];
  readonly leagues?: League[];
  readonly former?: League[];
  readonly chosen?: Choice;
  readonly last?: OpenContext;
  readonly opens: string;
}

describe('the open club and league', () => {
  it.each(
    Object.entries<Case>({
      'a new user': { opens: 'none none' },
      'a member who waits for a division': { clubs: [a], opens: 'a none' },
      'a member whose first league has come': { clubs: [a], leagues: [a1], chosen: { clubId: 'a' }, opens: 'a a1' },
      'a player of two clubs on a new device': { clubs: [a, b], leagues: [b1, a1], opens: 'b b1' },
      'a member on a new device whose first club has no league': { clubs: [a, b], leagues: [b1], opens: 'a none' },
      'a member of two clubs who waits in one': {
        ...{ clubs: [a, b], leagues: [b1], chosen: { clubId: 'a' } },
        opens: 'a none',
      },
      'a player with one league whose club gets a second one': {
        ...{ clubs: [a], leagues: [a1, a2], chosen: { clubId: 'a', leagueId: 'a1' } },
        opens: 'a a1',
      },
      'a player who has chosen the second league': {
        ...{ clubs: [a], leagues: [a1, a2], chosen: { clubId: 'a', leagueId: 'a2' } },
        opens: 'a a2',
      },
      'a player whose league is deleted': {
        ...{ clubs: [a, b], leagues: [a2, b1], chosen: { clubId: 'a', leagueId: 'a1' } },
        opens: 'a a2',
      },
      'a player whose only league in the club is deleted': {
        ...{ clubs: [a, b], leagues: [b1], chosen: { clubId: 'a', leagueId: 'a1' } },
        opens: 'a none',
      },
      'an admin of two clubs who has chosen a league of the other one': {
        ...{ clubs: [a, b], leagues: [a1, b1], chosen: { clubId: 'a', leagueId: 'b1' } },
        opens: 'b b1',
      },
      'an admin of two clubs who has chosen the other club': {
        ...{ clubs: [a, b], leagues: [a1, b1], chosen: { clubId: 'b' } },
        opens: 'b b1',
      },
      'an active league before an older one': {
        ...{ clubs: [a], leagues: [league('a0', 'a', { active: false }), a1] },
        opens: 'a a1',
      },
      'an admin of a league whose club is not in the list': {
        ...{ clubs: [a], leagues: [a1, b1], chosen: { clubId: 'a', leagueId: 'b1' } },
        opens: 'none b1',
      },
      'a player whose club gets an earlier league': {
        ...{ clubs: [a, b], leagues: [a1, b1], last: { club: b, league: b1 } },
        opens: 'b b1',
      },
      'a player who has left the open league': {
        ...{ clubs: [a], leagues: [a2], former: [a1], last: { club: a, league: a1 } },
        opens: 'a a1',
      },
      'a player who had left the league before the app started': {
        ...{ clubs: [a], leagues: [a2], former: [a1], chosen: { clubId: 'a', leagueId: 'a1' } },
        opens: 'a a2',
      },
      'a club whose record is deleted before its leagues': {
        ...{ clubs: [b], leagues: [a1], last: { club: a, league: a1 } },
        opens: 'a a1',
      },
      'a suspended club that reopens': {
        ...{ clubs: [a, b], leagues: [a1], chosen: { clubId: 'a', leagueId: 'a1' }, last: { club: b } },
        opens: 'a a1',
      },
      'a suspended club': { clubs: [suspended], chosen: { clubId: 'a', leagueId: 'a1' }, opens: 'none none' },
      'a suspended club beside another one': {
        ...{ clubs: [suspended, b], leagues: [b1], chosen: { clubId: 'a', leagueId: 'a1' } },
        opens: 'b b1',
      },
      'a disabled account': { clubs: [disabled], opens: 'none none' },
    }),
  )('of %s', (_, { clubs = [], leagues = [], former, chosen = {}, last, opens }) => {
    const open = openContextOf({ clubs, leagues, former }, chosen, last);
    expect(`${open.club?.id ?? 'none'} ${open.league?.id ?? 'none'}`).toBe(opens);
  });
});

describe('the page', () => {
  it.each([
    ['with a league', { club: a, league: a1 }, '/app/league?tab=2', false, '/app/league?tab=2'],
    ['who waits in the club', { club: a }, '/app/home', false, '/app/home'],
    ['who waits in the club', { club: a }, '/app/aulas?groupId=1', false, '/app/aulas?groupId=1'],
    ['who waits in the club', { club: a }, '/app/league', false, '/app/home'],
    ['who waits in the club', { club: a }, '/app/admin', false, '/app/home'],
    ['who runs a club without a league', { club: a }, '/app/league', true, '/app/admin'],
    ['without a club', {}, '/app/chats', false, '/select-league?discover=1'],
  ])('of a user %s who opens %3$s', (_, open, url, isAdmin, expected) => {
    expect(pageFor(open, url, isAdmin)).toBe(expected);
  });
});
