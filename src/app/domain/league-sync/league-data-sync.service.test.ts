import { TestBed } from '@angular/core/testing';

import { CurrentUserService } from '../../core/session/current-user.service';
import { aDivision } from '../../core/data/competition/division.fixture';
import { aDivisionMember } from '../../core/data/competition/division-member.fixture';
import { aSeason } from '../../core/data/competition/season.fixture';
import type { Season } from '../../core/data/competition/season.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { aLeague } from '../../core/data/leagues/league.fixture';
import { aUserProfile } from '../../core/data/people/user-profile.fixture';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { LeagueMembershipService } from '../../core/rights/league-membership.service';
import { ChatService } from '../chat/chat.service';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { DivisionService } from '../divisions/division.service';
import { LeagueDataSyncService } from './league-data-sync.service';

const minute = 60_000;

describe('league data', () => {
  let seasons: ReturnType<typeof serve>;
  let sync: LeagueDataSyncService;
  const divisionsRead: string[] = [];

  /** Everything that a league reads, less its seasons, is answered at once. */
  function serve() {
    const backend = TestBed.inject(FirebaseReadService);
    vi.spyOn(TestBed.inject(LeagueMembershipService), 'refreshOwnMembership').mockResolvedValue();
    vi.spyOn(TestBed.inject(ChatService), 'refreshLeagueMessages').mockResolvedValue();
    vi.spyOn(backend, 'getSeasonTransitionSummaryForLeague').mockResolvedValue(undefined);
    vi.spyOn(backend, 'getDivisionsForSeason').mockResolvedValue([]);
    vi.spyOn(backend, 'getRoundsForDivision').mockResolvedValue([]);
    vi.spyOn(backend, 'getPenaltiesForDivision').mockResolvedValue([]);
    vi.spyOn(backend, 'getDivisionMembersForDivision').mockResolvedValue([]);
    vi.spyOn(backend, 'getMatchesForDivision').mockImplementation(async (divisionId) => {
      divisionsRead.push(divisionId);
      return [];
    });
    vi.spyOn(backend, 'getDivisionMembersForUserIdentity').mockImplementation(async (userId) =>
      userId === 'ana' ? [aDivisionMember({ userId, divisionId: 'liga-season-1-division-2' })] : [],
    );
    return vi.spyOn(backend, 'getSeasonsForLeague').mockResolvedValue([aSeason()]);
  }

  beforeEach(() => {
    vi.useFakeTimers();
    divisionsRead.length = 0;
    seasons = serve();
    TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: 'ana' }));
    sync = TestBed.inject(LeagueDataSyncService);
  });
  afterEach(() => {
    vi.useRealTimers();
    localStorage.clear();
  });

  it('is read once for all who ask, and again when it is old or out of date', async () => {
    await Promise.all([sync.ensureLeagueFresh('liga'), sync.refreshLeague('liga')]);
    expect(divisionsRead).toEqual(['liga-season-1-division-2']);
    expect(sync.syncState().get('liga')).toMatchObject({ loading: false, loaded: true });

    vi.advanceTimersByTime(2 * minute);
    await sync.ensureLeagueFresh('liga');
    expect(seasons).toHaveBeenCalledTimes(1);
    vi.advanceTimersByTime(2 * minute);
    await sync.ensureLeagueFresh('liga');
    expect(seasons).toHaveBeenCalledTimes(2);
    sync.markLeagueStale('liga');
    await sync.ensureLeagueFresh('liga');
    expect(seasons).toHaveBeenCalledTimes(3);
  });

  it('is not taken from a load that began before the last change', async () => {
    let answer = (_seasons: Season[]): void => undefined;
    seasons.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
    const before = sync.ensureLeagueFresh('liga');
    await vi.waitFor(() => expect(seasons).toHaveBeenCalledTimes(1));
    sync.markLeagueStale('liga');
    const after = sync.refreshLeague('liga');
    answer([]);
    await Promise.all([before, after]);
    expect(seasons).toHaveBeenCalledTimes(2);
    expect(divisionsRead).toHaveLength(1);
  });

  it('is read anew for the next user', async () => {
    await sync.ensureLeagueFresh('liga');
    TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: 'bruno' }));
    expect(sync.hasLeagueLoaded('liga')).toBe(false);
    await sync.ensureLeagueFresh('liga');
    expect(sync.hasLeagueLoaded('liga')).toBe(true);
    // Bruno plays nowhere: he needs the divisions once he looks at the league.
    expect(divisionsRead).toEqual(['liga-season-1-division-2']);
    await sync.ensureActiveSeasonOverviewFresh('liga');
    expect(divisionsRead).toContain('liga-season-1-division-1');
  });

  it('says what is wrong, keeps what was loaded, and is tried again at once', async () => {
    await sync.ensureLeagueFresh('liga');
    seasons.mockRejectedValueOnce(new Error('sem rede'));
    await sync.refreshLeague('liga');
    expect(sync.getLeagueError('liga')).toBe('Falha ao carregar épocas: sem rede');
    expect(sync.hasLeagueLoaded('liga')).toBe(true);
    await sync.ensureLeagueFresh('liga');
    expect(sync.getLeagueError('liga')).toBeUndefined();

    vi.spyOn(TestBed.inject(FirebaseReadService), 'getSeasonTransitionSummaryForLeague').mockRejectedValueOnce(
      undefined,
    );
    await expect(sync.refreshLeague('liga')).rejects.toBeUndefined();
    expect(sync.getLeagueError('liga')).toBe('Erro ao sincronizar dados da liga.');
  });

  it('tells a season that could not be read from an empty one', async () => {
    seasons.mockRejectedValueOnce(new Error('sem rede'));
    await sync.refreshLeague('liga');
    expect(sync.whyUnread('liga')).toMatch(/sem rede/);

    const matches = vi.spyOn(TestBed.inject(FirebaseReadService), 'getMatchesForDivision');
    matches.mockRejectedValue(new Error('em baixo'));
    await sync.ensureActiveSeasonOverviewFresh('liga', { force: true });
    expect(sync.whyUnread('liga')).toMatch(/em baixo/);
    matches.mockResolvedValue([]);
    await sync.ensureActiveSeasonOverviewFresh('liga', { force: true });
    expect(sync.whyUnread('liga')).toBeUndefined();
  });

  it('is not taken for read when the line dies before the own division is there, and is read again at once', async () => {
    const matches = vi.mocked(TestBed.inject(FirebaseReadService).getMatchesForDivision);
    vi.mocked(TestBed.inject(FirebaseReadService).getDivisionsForSeason).mockResolvedValue([aDivision()]);
    matches.mockRejectedValueOnce(new Error('sem rede'));
    await sync.ensureLeagueFresh('liga');
    expect(sync.syncState().get('liga')).toMatchObject({ loaded: false, error: expect.stringContaining('sem rede') });
    await sync.ensureLeagueFresh('liga');
    expect(sync.syncState().get('liga')).toMatchObject({ loaded: true, error: undefined });
  });

  it('of the open league stays fresh while somebody looks', async () => {
    TestBed.inject(LeagueContextService).setAvailableLeagues([aLeague()]);
    TestBed.tick();
    await vi.advanceTimersByTimeAsync(1);
    expect(seasons).toHaveBeenCalledTimes(1);

    const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
    await vi.advanceTimersByTimeAsync(10 * minute);
    expect(seasons).toHaveBeenCalledTimes(1);
    hidden.mockReturnValue(false);
    document.dispatchEvent(new Event('visibilitychange'));
    await vi.advanceTimersByTimeAsync(1);
    expect(seasons).toHaveBeenCalledTimes(2);
    await vi.advanceTimersByTimeAsync(2 * minute);
    expect(seasons).toHaveBeenCalledTimes(2);
  });

  it('comes with the rules and divisions of a season that has begun since', async () => {
    const structureSettings = { ...aLeague().structureSettings, divisionsCount: 1 };
    TestBed.inject(LeagueContextService).setAvailableLeagues([aLeague({ structureSettings })]);
    const grown = aLeague({ structureSettings: { ...structureSettings, divisionsCount: 2 } });
    const read = vi.spyOn(TestBed.inject(FirebaseReadService), 'getLeagueById').mockResolvedValue(grown);
    await sync.refreshLeague('liga');
    expect(read).not.toHaveBeenCalled();
    seasons.mockResolvedValue([aSeason({ status: 'closed' }), aSeason({ id: 'liga-season-2' })]);
    await sync.refreshLeague('liga');
    expect(TestBed.inject(DivisionService).getDivisionsForSeason('liga-season-2')).toHaveLength(2);
  });

  it('no longer says where somebody plays whose card was given to another', async () => {
    const place = aDivisionMember({ userId: 'ana', divisionId: 'liga-season-1-division-2' });
    const backend = TestBed.inject(FirebaseReadService);
    const members = vi.spyOn(backend, 'getDivisionMembersForDivision').mockResolvedValue([place]);
    const own = () => TestBed.inject(DivisionMembershipService).getMembershipForUserInLeague('ana', 'liga');
    await sync.refreshLeague('liga');
    expect(own()).toEqual(place);
    members.mockResolvedValue([{ ...place, userId: 'bruno' }]);
    vi.spyOn(backend, 'getDivisionMembersForUserIdentity').mockResolvedValue([]);
    await sync.refreshLeague('liga');
    expect(own()).toBeUndefined();
  });

  it('of all divisions is read when a page shows the whole season', async () => {
    await sync.ensureActiveSeasonOverviewFresh('liga');
    expect(new Set(divisionsRead).size).toBe(10);
    await sync.ensureActiveSeasonOverviewFresh('liga');
    expect(divisionsRead).toHaveLength(10);

    // Who plays nowhere has all of them read with the league: nobody pays for that twice.
    TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: 'bruno' }));
    divisionsRead.length = 0;
    seasons.mockImplementation(async () => {
      vi.advanceTimersByTime(1);
      return [aSeason()];
    });
    for (const times of [1, 2]) {
      await sync.ensureActiveSeasonOverviewFresh('liga', { force: true });
      expect(divisionsRead).toHaveLength(10 * times);
    }
  });

  it('of all divisions is asked for in one moment by who plays in none of them', async () => {
    TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: 'bruno' }));
    vi.spyOn(TestBed.inject(FirebaseReadService), 'getMatchesForDivision').mockImplementation((divisionId) => {
      divisionsRead.push(divisionId);
      return new Promise(() => undefined);
    });
    void sync.ensureActiveSeasonOverviewFresh('liga');
    await vi.waitFor(() => expect(new Set(divisionsRead).size).toBe(10));
    expect(divisionsRead).toHaveLength(10);
  });
});
