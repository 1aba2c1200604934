import { TestBed } from '@angular/core/testing';

import { aUserProfile } from '../data/people/user-profile.fixture';
import { canOpenAdminFromMembership } from './admin-role.rules';
import { ClubContextService, type ContextClub } from '../selection/club-context.service';
import { CurrentUserService } from '../session/current-user.service';
import type { LeagueMember } from '../data/competition/league-member.record';
import { FirebaseDataService } from '../data/firebase-data.service';
import { FirebaseReadService } from '../data/firebase-read.service';
import type { League } from '../data/leagues/league.record';
import type { AdminRole, UserProfile } from '../data/people/user-profile.record';
import { demoLeagues } from '../selection/demo-leagues';
import { GlobalAdminAccessService } from './global-admin-access.service';
import { LeagueContextService } from '../selection/league-context.service';
import { LeagueMembershipService } from './league-membership.service';
import { SupportSessionService } from '../session/support-session.service';

const aClub = (id: string, currentUserRole?: ContextClub['currentUserRole']): ContextClub => ({
  id,
  name: id,
  slug: id,
  active: true,
  createdAt: '2026-01-01T00:00:00.000Z',
  currentUserRole,
});
const aLeague = (clubId: string): League => ({
  ...demoLeagues[0]!,
  id: `liga-de-${clubId}`,
  clubAccountId: clubId,
});
const aMember = (fields: Partial<LeagueMember>): LeagueMember => ({
  id: 'liga-de-a__ana',
  leagueId: 'liga-de-a',
  userId: 'ana',
  role: 'player',
  status: 'active',
  ...fields,
});

const read = {
  isConfigured: () => true,
  getLeagueMembersForLeague: vi.fn(async (): Promise<LeagueMember[]> => []),
  getLeagueMembersForUser: vi.fn(async (): Promise<LeagueMember[]> => []),
  getLeagueMemberAccessForLeague: vi.fn(async (): Promise<LeagueMember[]> => []),
  getLeagueMemberAccessForUser: vi.fn(async (): Promise<LeagueMember | null> => null),
  getClubAdminDashboardSettings: vi.fn(),
};
const upsertLeagueMember = vi.fn(async (_member: LeagueMember) => undefined);

const signIn = (adminRole?: AdminRole) =>
  TestBed.inject(CurrentUserService).setCurrentUser({ id: 'ana', name: 'Ana', email: '', adminRole } as UserProfile);

beforeEach(() => {
  vi.resetAllMocks();
  read.getLeagueMembersForLeague.mockResolvedValue([]);
  read.getLeagueMemberAccessForLeague.mockResolvedValue([]);
  read.getLeagueMemberAccessForUser.mockResolvedValue(null);
  TestBed.configureTestingModule({
    providers: [
      { provide: FirebaseReadService, useValue: read },
      { provide: FirebaseDataService, useValue: { upsertLeagueMember } },
    ],
  });
});
afterEach(() => {
  localStorage.clear();
  sessionStorage.clear();
});

describe('admin role', () => {
  interface Situation {
    readonly club?: ContextClub;
    readonly leagueOf?: string;
    readonly stored?: AdminRole;
    readonly member?: Partial<LeagueMember>;
    readonly isClosed?: true;
    readonly support?: string;
  }

  it.each<[string, Situation, AdminRole]>([
    ['an owner', { club: aClub('a', 'club_owner'), leagueOf: 'a' }, 'super_admin'],
    ['a club admin without a league', { club: aClub('a', 'club_admin') }, 'league_admin'],
    ['an owner in a league of another club', { club: aClub('a', 'club_owner'), leagueOf: 'b' }, 'player'],
    ['a member with an app-wide role', { club: aClub('a', 'member'), stored: 'super_admin' }, 'player'],
    ['an app-wide role without a club', { stored: 'super_admin' }, 'super_admin'],
    ['a stored player', { stored: 'player', member: { role: 'league_admin' } }, 'player'],
    ['a league admin without a club', { member: { role: 'league_admin' } }, 'league_admin'],
    [
      'the former admin of a league that is closed to them',
      { member: { role: 'league_admin' }, isClosed: true },
      'player',
    ],
    ['a disabled league admin', { member: { role: 'league_admin', status: 'disabled' } }, 'player'],
    ['platform support in its club', { club: aClub('a'), leagueOf: 'a', support: 'a' }, 'super_admin'],
    ['platform support elsewhere', { club: aClub('a'), leagueOf: 'b', support: 'a' }, 'player'],
  ])('is right for %s', async (_who, { club, leagueOf, stored, member, isClosed, support }, expected) => {
    signIn(stored);
    if (member) {
      const league = { ...aLeague(''), id: 'liga-de-a' };
      if (!isClosed) TestBed.inject(LeagueContextService).setAvailableLeagues([league]);
      read.getLeagueMembersForLeague.mockResolvedValue([aMember(member)]);
      await TestBed.inject(LeagueMembershipService).refreshLeagueMemberships('liga-de-a');
    }
    if (club) TestBed.inject(ClubContextService).setAvailableClubs([club]);
    if (leagueOf) TestBed.inject(LeagueContextService).selectLeague(aLeague(leagueOf));
    if (support) {
      const expiresAt = new Date(Date.now() + 60_000).toISOString();
      const session = { id: 's', clubId: support, clubName: '', actorUserId: 'ana', reason: '' };
      TestBed.inject(SupportSessionService).activate({ ...session, status: 'active', expiresAt });
    }
    expect(TestBed.inject(GlobalAdminAccessService).role()).toBe(expected);
  });

  it.each([
    [true, undefined, true],
    [false, aMember({ role: 'league_admin' }), true],
    [false, aMember({ role: 'league_admin', status: 'invited' }), false],
    [false, aMember({}), false],
  ])('opens the dashboard with admin access %s and membership %o: %s', (hasAccess, membership, expected) => {
    expect(canOpenAdminFromMembership(hasAccess, membership)).toBe(expected);
  });
});

describe('league memberships', () => {
  const service = () => TestBed.inject(LeagueMembershipService);
  const refresh = () => service().refreshLeagueMemberships('liga-de-a');

  it('use the mirrors if the records cannot be read, and stay unchanged if both reads fail', async () => {
    signIn();
    const refused = new Error('permission-denied');
    read.getLeagueMembersForLeague.mockRejectedValue(refused);
    read.getLeagueMemberAccessForLeague.mockResolvedValue([aMember({ userId: 'rui' }), aMember({ userId: ' ' })]);
    await refresh();
    expect(
      service()
        .memberships()
        .map((member) => member.userId),
    ).toEqual(['rui']);

    read.getLeagueMemberAccessForLeague.mockRejectedValue(refused);
    await refresh();
    expect(
      service()
        .memberships()
        .map((member) => member.userId),
    ).toEqual(['rui']);

    TestBed.inject(CurrentUserService).clearCurrentUser();
    expect(service().memberships()).toEqual([]);
  });

  it('ignore a late answer to an earlier read', async () => {
    signIn();
    let arrive = (_member: LeagueMember): void => undefined;
    read.getLeagueMemberAccessForUser.mockReturnValueOnce(new Promise((resolve) => (arrive = resolve)));
    const earlier = service().refreshOwnMembership('liga-de-a');
    read.getLeagueMemberAccessForUser.mockResolvedValue(aMember({ role: 'league_admin' }));
    await service().refreshOwnMembership('liga-de-a');
    arrive(aMember({ role: 'player' }));
    await earlier;
    expect(service().getMembershipForLeague('liga-de-a', 'ana')?.role).toBe('league_admin');
  });

  it('promote an app-wide league admin, but only in their own clubs', async () => {
    signIn('league_admin');
    TestBed.inject(LeagueContextService).setAvailableLeagues([aLeague('a')]);
    for (const rows of [read.getLeagueMembersForLeague, read.getLeagueMembersForUser])
      rows.mockResolvedValue([aMember({ status: 'invited' })]);
    await refresh();
    expect(upsertLeagueMember).not.toHaveBeenCalled();

    TestBed.inject(ClubContextService).setAvailableClubs([aClub('a', 'member')]);
    await refresh();
    const raised = {
      role: 'league_admin',
      status: 'active',
      globalAdminManaged: true,
      globalAdminPreviousRole: 'player',
      globalAdminPreviousStatus: 'invited',
    };
    expect(upsertLeagueMember).toHaveBeenCalledWith(expect.objectContaining(raised));
    expect(service().getMembershipForLeague('liga-de-a', 'ana')).toMatchObject(raised);

    upsertLeagueMember.mockClear();
    read.getLeagueMemberAccessForUser.mockResolvedValue(aMember({ role: 'league_admin' }));
    await refresh();
    expect(upsertLeagueMember).not.toHaveBeenCalled();
  });

  it('follow the selected league, and ignore an answer for a previous user', async () => {
    read.getLeagueMemberAccessForUser.mockImplementation(async () => {
      TestBed.inject(CurrentUserService).clearCurrentUser();
      return aMember({});
    });
    service();
    signIn();
    TestBed.inject(LeagueContextService).selectLeague(aLeague('a'));
    TestBed.tick();
    expect(read.getLeagueMemberAccessForUser).toHaveBeenCalledExactlyOnceWith('liga-de-a', 'ana');
    await new Promise((resolve) => setTimeout(resolve));
    expect(service().memberships()).toEqual([]);
  });
});

describe('permission settings of a club', () => {
  const settings = { sections: { players: true }, actions: {} };
  const access = () => TestBed.inject(GlobalAdminAccessService);
  const open = (clubId: string) => TestBed.inject(ClubContextService).setAvailableClubs([aClub(clubId)]);

  it('are read once for all callers', async () => {
    open('a');
    read.getClubAdminDashboardSettings.mockResolvedValue(settings);
    expect(await Promise.all([access().loadSettings(), access().loadSettings()])).toEqual([settings, settings]);
    await access().loadSettings();
    expect(read.getClubAdminDashboardSettings).toHaveBeenCalledOnce();
    expect(access().settings()).toEqual(settings);
  });

  it('are dropped if another club was opened during the read', async () => {
    open('a');
    read.getClubAdminDashboardSettings.mockResolvedValueOnce(settings).mockResolvedValue(null);
    const late = access().loadSettings();
    open('b');
    await late;
    expect(access().settings()).toBeNull();
    expect(await access().loadSettings()).toBeNull();
    expect(read.getClubAdminDashboardSettings).toHaveBeenLastCalledWith('b');
  });

  it('keep a live update that arrives during a read', async () => {
    open('a');
    read.getClubAdminDashboardSettings.mockResolvedValue(settings);
    const late = access().loadSettings();
    access().takeSettings({ sections: { players: false }, actions: {} });
    expect(await late).toMatchObject({ sections: { players: false } });
    expect(access().settings()).toMatchObject({ sections: { players: false } });
  });

  it('are read again for the next user', async () => {
    const signIn = (id: string) => TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id }));
    signIn('olga');
    open('a');
    read.getClubAdminDashboardSettings.mockResolvedValueOnce(settings).mockResolvedValue(null);
    expect(await access().loadSettings()).toEqual(settings);
    signIn('rita');
    expect(access().settings()).toBeNull();
    expect(await access().loadSettings()).toBeNull();
  });

  it('cannot be saved without a selected club', async () => {
    await expect(access().saveSettings(settings)).rejects.toThrow('Seleciona um clube');
  });
});
