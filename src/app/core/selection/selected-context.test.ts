import { TestBed } from '@angular/core/testing';

import { ClubContextService, type ContextClub } from './club-context.service';
import { mapClubAccount, type AccessibleClubAccount } from '../data/clubs/club-account.record';
import type { League } from '../data/leagues/league.record';
import { demoLeagues } from './demo-leagues';
import { filterLeaguesByClub, getLeagueClubId, leagueBelongsToClub } from './league-club.rules';
import { SupportSessionService } from '../session/support-session.service';
import { LeagueContextService } from './league-context.service';
import { OpenContextService } from './open-context.service';

const aLeague = (id: string, fields: Partial<League> = {}): League => ({ ...demoLeagues[0]!, id, ...fields });
const aClub = (id: string, fields: Partial<ContextClub> = {}): ContextClub => ({
  id,
  name: id,
  slug: id,
  active: true,
  createdAt: '2026-01-01T00:00:00.000Z',
  ...fields,
});

const kept = (what: 'league' | 'club') => localStorage.getItem(`tovalo-selected-${what}-id`);
const idOf = (record: { id: string } | null) => record?.id;

afterEach(() => localStorage.clear());

describe('selected league', () => {
  const leagues = () => TestBed.inject(LeagueContextService);

  it.each([
    ['the current one', 'b', 'c', ['a', 'b', 'c'], 'b'],
    ['the stored one', undefined, 'c', ['a', 'b', 'c'], 'c'],
    ['the first active one', 'gone', 'gone', ['off', 'a', 'b'], 'a'],
    ['the first', undefined, 'gone', ['off', 'off2'], 'off'],
    ['none', 'b', 'b', [], undefined],
  ])('is %s', (_which, open, stored, ids, expected) => {
    if (open) leagues().selectLeague(aLeague(open));
    localStorage.setItem('tovalo-selected-league-id', stored);
    leagues().setAvailableLeagues(ids.map((id) => aLeague(id, { active: !id.startsWith('off') })));
    expect(idOf(leagues().selectedLeague())).toBe(expected);
    expect(kept('league')).toBe(expected ?? null);
  });

  it('is not stored during a support session', () => {
    leagues().setAvailableLeagues([aLeague('mine')]);
    leagues().setAvailableLeaguesForPlatformSupport([aLeague('theirs')]);
    expect([idOf(leagues().selectedLeague()), kept('league')]).toEqual(['theirs', 'mine']);

    const expiresAt = new Date(Date.now() + 60_000).toISOString();
    const session = { id: 's', clubId: 'c', clubName: '', actorUserId: 'p', reason: '', status: 'active', expiresAt };
    TestBed.inject(SupportSessionService).activate(session);
    TestBed.inject(ClubContextService).selectClub(aClub('c'));
    leagues().selectLeague(aLeague('another'));
    expect([idOf(leagues().selectedLeague()), kept('league'), kept('club')]).toEqual(['another', 'mine', null]);
    TestBed.inject(SupportSessionService).clear();
  });

  it('changes with its record, and when that is removed', () => {
    leagues().updateLeague(aLeague('a'));
    leagues().updateLeague(aLeague('b'));
    leagues().updateLeague(aLeague('a', { name: 'Liga A' }));
    expect(leagues().selectedLeague()?.name).toBe('Liga A');
    expect(leagues().availableLeagues().map(idOf)).toEqual(['a', 'b']);
    leagues().removeLeague('a');
    expect([idOf(leagues().selectedLeague()), kept('league')]).toEqual(['b', 'b']);
    TestBed.inject(ClubContextService).setAvailableClubs([aClub('club-quelmo')]);
    leagues().updateLeague(aLeague('other', { clubAccountId: 'another-club' }));
    leagues().removeLeague('b');
    expect([leagues().selectedLeague(), kept('league')]).toEqual([null, null]);
  });
});

describe('selected club', () => {
  const clubs = () => TestBed.inject(ClubContextService);

  it('is never a suspended or inactive club', () => {
    localStorage.setItem('tovalo-selected-club-id', 'a');
    const closed = [aClub('a', { status: 'suspended' }), aClub('b', { active: false })];
    clubs().setAvailableClubs([...closed, aClub('d'), aClub('c')]);
    expect([idOf(clubs().selectedClub()), kept('club')]).toEqual(['c', 'c']);
    expect(clubs().selectClubById('a')).toBe(false);
    clubs().setAvailableClubs(closed);
    expect([clubs().selectedClub(), kept('club')]).toEqual([null, null]);
  });

  it('comes from a list with each club once, sorted by name', () => {
    clubs().setAvailableClubs([
      aClub('1', { name: 'Ávila' }),
      aClub('2', { name: 'Zona' }),
      aClub('2', { name: 'Bola' }),
    ]);
    expect(
      clubs()
        .availableClubs()
        .map((club) => club.name),
    ).toEqual(['Ávila', 'Bola']);
  });

  it('changes to the club of an opened league', () => {
    clubs().setAvailableClubs([aClub('club-quelmo'), aClub('another')]);
    const nowhere = aLeague('x', { clubAccountId: undefined });
    expect(clubs().selectClubForLeague(nowhere)).toBe(false);
    expect(idOf(clubs().selectedClub())).toBe('another');
    expect(clubs().selectClubForLeague(aLeague('y'))).toBe(true);
    expect([idOf(clubs().selectedClub()), kept('club')]).toEqual(['club-quelmo', 'club-quelmo']);
  });
});

describe('the stored choice', () => {
  const context = () => TestBed.inject(OpenContextService);
  const member = (id: string, fields: Partial<AccessibleClubAccount> = {}): AccessibleClubAccount => ({
    ...mapClubAccount(id, {}),
    currentUserRole: 'member',
    ...fields,
  });
  const league = (id: string, clubAccountId: string) => aLeague(id, { clubAccountId });
  const stored = () => [kept('club'), kept('league')];
  const [own, other] = [league('own', 'a'), league('other', 'b')];

  beforeEach(() => {
    context().take({ clubs: [member('a'), member('b')], leagues: [own, other] });
    context().choose({ league: own });
  });

  it('stays while its club is suspended, and after it reopens, until the user chooses another', () => {
    const closed = { reason: 'suspended', since: '', ownerName: '' } as const;
    context().take({ clubs: [member('a', { active: false, closed }), member('b')], leagues: [other] });
    expect([context().open().league?.id, ...stored()]).toEqual(['other', 'a', 'own']);
    context().take({ clubs: [member('a'), member('b')], leagues: [own, other] });
    expect([context().open().league?.id, ...stored()]).toEqual(['other', 'a', 'own']);
    context().choose({ league: other });
    expect(stored()).toEqual(['b', 'other']);
  });

  it('stays if only a part of the access could be read', () => {
    context().take({ clubs: [member('a'), member('b')], leagues: [other], isPartial: true });
    expect(stored()).toEqual(['a', 'own']);
  });

  it('changes to a league that the user has joined as soon as the server lists it', () => {
    const clubs = [member('a'), member('b')];
    const joined = league('joined', 'b');
    context().openOnceListed('joined');
    context().take({ clubs, leagues: [own, other] });
    expect(stored()).toEqual(['a', 'own']);
    context().take({ clubs, leagues: [own, other, joined] });
    expect([idOf(context().open().club ?? null), ...stored()]).toEqual(['b', 'b', 'joined']);

    context().choose({ league: own });
    context().take({ clubs, leagues: [own, joined] });
    context().openOnceListed('late');
    context().choose({ league: joined });
    context().take({ clubs, leagues: [own, joined, league('late', 'a')] });
    expect(stored()).toEqual(['b', 'joined']);
  });

  it('is not the one of another tab', () => {
    context().choose({ club: member('a') });
    localStorage.setItem('tovalo-selected-league-id', 'other');
    context().take({ clubs: [member('a'), member('b')], leagues: [other] });
    expect(idOf(context().open().club ?? null)).toBe('a');
  });

  it('changes if the league is gone', () => {
    context().take({ clubs: [member('a'), member('b')], leagues: [other] });
    expect(stored()).toEqual(['a', null]);
  });

  it('keeps the club after signing out', () => {
    TestBed.inject(LeagueContextService).clearSelectedLeague();
    expect(stored()).toEqual(['a', null]);
  });
});

describe('clubs of leagues', () => {
  it('filter the leagues, unless no club is given', () => {
    const [first, second] = [{ clubAccountId: 'c1' }, {}];
    expect([first, second, null].map(getLeagueClubId)).toEqual(['c1', '', '']);
    expect(filterLeaguesByClub([first, second], ' c1 ')).toEqual([first]);
    expect(filterLeaguesByClub([first, second], ' ')).toEqual([first, second]);
    expect(leagueBelongsToClub(first, ' ')).toBe(false);
  });
});
