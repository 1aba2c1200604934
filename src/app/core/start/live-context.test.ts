import { TestBed } from '@angular/core/testing';

import { aLeague } from '../data/leagues/league.fixture';
import { leaguePath } from '../data/leagues/league.writes';
import { Connection, DocumentStore } from '../data/document-store';
import { memoryDocuments } from '../data/memory-documents';
import { aUserProfile } from '../data/people/user-profile.fixture';
import { ClubContextService } from '../selection/club-context.service';
import { LeagueContextService } from '../selection/league-context.service';
import { CurrentUserService } from '../session/current-user.service';
import { followContext } from './live-context';

class MemoryStore extends DocumentStore {
  private readonly memory = new Connection(undefined, Promise.resolve(memoryDocuments(() => new Map())));
  protected override connected = async () => this.memory;
}

describe('the live context of an admin', () => {
  const clubId = 'marlume';
  const [sun, moon] = ['Sol', 'Lua'].map((name) => aLeague({ id: name, name, clubAccountId: clubId, clubId }));
  const names = () =>
    TestBed.inject(LeagueContextService)
      .availableLeagues()
      .map(({ name }) => name);

  beforeEach(async () => {
    TestBed.configureTestingModule({ providers: [{ provide: DocumentStore, useFactory: () => new MemoryStore() }] });
    for (const league of [sun!, moon!]) await TestBed.inject(DocumentStore).write(leaguePath(league.id), { ...league });
    TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile());
    const club = { id: clubId, name: 'Marlume', slug: clubId, active: true, createdAt: '' };
    TestBed.inject(ClubContextService).setAvailableClubs([{ ...club, currentUserRole: 'club_owner' }]);
    TestBed.inject(LeagueContextService).selectLeague(sun!);
    TestBed.runInInjectionContext(() => followContext());
    await expect.poll(names).toEqual(['Lua', 'Sol']);
  });
  afterEach(() => localStorage.clear());

  it('replaces an older copy of the selected league', async () => {
    const leagues = TestBed.inject(LeagueContextService);
    await TestBed.inject(DocumentStore).write(leaguePath(sun!.id), { name: 'Estrela' });
    await expect.poll(() => leagues.selectedLeague()?.name).toBe('Estrela');
    leagues.updateLeague({ ...sun!, defaultLanguage: 'en-GB' });
    await expect.poll(() => leagues.selectedLeague()?.name).toBe('Estrela');
  });

  it('lists a deleted league until another one is selected', async () => {
    await TestBed.inject(DocumentStore).remove(leaguePath(sun!.id));
    await TestBed.inject(DocumentStore).write(leaguePath(moon!.id), { name: 'Luar' });
    await expect.poll(names).toEqual(['Luar', 'Sol']);
    TestBed.inject(LeagueContextService).selectLeague(moon!);
    await expect.poll(names).toEqual(['Luar']);
  });
});
