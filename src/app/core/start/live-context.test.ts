import { TestBed } from '@angular/core/testing';

import { refuseReads } from '../../../testing/answered-reads';
import { cacheOwnerKey } from '../connection/backend-connection';
import { CodedError } from '../connection/failure.rules';
import { aLeague } from '../data/leagues/league.fixture';
import { leaguePath } from '../data/leagues/league.writes';
import { Connection, DocumentStore } from '../data/document-store';
import { FirebaseReadService } from '../data/firebase-read.service';
import { firstAnswer } from '../data/live-records';
import { memoryDocuments } from '../data/memory-documents';
import { aUserProfile } from '../data/people/user-profile.fixture';
import { ClubContextService } from '../selection/club-context.service';
import { LeagueContextService } from '../selection/league-context.service';
import { CurrentUserService } from '../session/current-user.service';
import { LiveContextService } from './live-context';

class MemoryStore extends DocumentStore {
  private readonly memory = new Connection(undefined, Promise.resolve(memoryDocuments(() => new Map())));
  protected override connected = async () => this.memory;
}

describe('the live context', () => {
  const clubId = 'marlume';
  const user = aUserProfile();
  const access = `userClubAccess/${user.id}/clubs/${clubId}`;
  const [sun, moon] = ['Sol', 'Lua'].map((name) => aLeague({ id: name, name, clubAccountId: clubId }));
  const documents = () => TestBed.inject(DocumentStore);
  const leagues = () => TestBed.inject(LeagueContextService);
  const names = () =>
    leagues()
      .availableLeagues()
      .map(({ name }) => name);

  beforeEach(async () => {
    TestBed.configureTestingModule({ providers: [{ provide: DocumentStore, useFactory: () => new MemoryStore() }] });
    for (const league of [sun!, moon!]) await documents().write(leaguePath(league.id), { ...league });
    await documents().write(`clubAccounts/${clubId}`, { name: 'Marlume' });
    await documents().write(access, { clubId, role: 'club_owner', status: 'active' });
    TestBed.inject(CurrentUserService).setCurrentUser(user);
    leagues().selectLeague(sun!);
    TestBed.inject(LiveContextService);
    await expect.poll(names).toEqual(['Lua', 'Sol']);
  });
  afterEach(() => {
    vi.restoreAllMocks();
    localStorage.clear();
  });

  it('replaces an older copy of the selected league', async () => {
    await documents().write(leaguePath(sun!.id), { name: 'Estrela' });
    await expect.poll(() => leagues().selectedLeague()?.name).toBe('Estrela');
    leagues().selectLeague(sun!);
    expect(leagues().selectedLeague()?.name).toBe('Estrela');
  });

  it('opens another league when the selected one is deleted, and none while the club is closed', async () => {
    await documents().remove(leaguePath(sun!.id));
    await expect.poll(() => leagues().selectedLeague()?.name).toBe('Lua');
    localStorage.setItem(cacheOwnerKey, user.id);
    await documents().write(access, { status: 'suspended' });
    await expect.poll(TestBed.inject(ClubContextService).selectedClub).toBeNull();
    expect(localStorage.getItem(cacheOwnerKey)).toBe('none');
    expect(leagues().selectedLeague()).toBeNull();
    await documents().write(access, { status: 'active' });
    await expect.poll(() => leagues().selectedLeague()?.name).toBe('Lua');
  });

  it('opens the last league again after a suspension, although the user has other clubs', async () => {
    for (const id of ['albor', 'selvane']) {
      const row = { clubId: id, role: 'club_owner', status: 'active' };
      await documents().write(`clubAccounts/${id}`, { name: id });
      await documents().write(`userClubAccess/${user.id}/clubs/${id}`, row);
    }
    await documents().write(leaguePath('mar'), { ...aLeague({ id: 'mar', name: 'Mar', clubAccountId: 'selvane' }) });
    await expect.poll(names).toEqual(['Lua', 'Mar', 'Sol']);
    await documents().write(access, { status: 'suspended' });
    await expect.poll(() => TestBed.inject(ClubContextService).selectedClub()?.id).toBe('albor');
    await documents().write(access, { status: 'active' });
    await expect.poll(() => leagues().selectedLeague()?.name).toBe('Sol');
  });

  it.each([
    ['are refused', new CodedError('permission-denied')],
    ['do not come', undefined],
  ])('lists the leagues of the club although the places of the user %s', async (_, reason) => {
    vi.spyOn(console, 'error').mockReturnValue();
    refuseReads('clubPlayerLeagueMemberships', reason);
    const { clubs, leagues } = await firstAnswer(TestBed.inject(FirebaseReadService).followUserAccess(user.id));
    expect([clubs.length, leagues.map(({ name }) => name)]).toEqual([1, ['Lua', 'Sol']]);
  });

  it('fails if the list of clubs is refused and no league is known', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    refuseReads(`userClubAccess/${user.id}/clubs`, new CodedError('permission-denied'));
    await expect(firstAnswer(TestBed.inject(FirebaseReadService).followUserAccess(user.id))).rejects.toThrow();
  });

  it('keeps the league open while the server has closed only its club', async () => {
    await documents().write('clubAccounts/selvane', { name: 'Selvane' });
    await documents().write(`userClubAccess/${user.id}/clubs/selvane`, { clubId: 'selvane', status: 'active' });
    await documents().remove(`clubAccounts/${clubId}`);
    const clubs = TestBed.inject(ClubContextService);
    await expect.poll(() => clubs.availableClubs().map(({ id }) => id)).toEqual(['selvane']);
    expect([clubs.selectedClub()?.id, leagues().selectedLeague()?.name]).toEqual([clubId, 'Sol']);
  });
});
