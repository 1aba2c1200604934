import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';

import type { UserProfile } from '../core/data/people/user-profile.record';

// These modules read the configuration when they load, so import them after this line.
(globalThis as { TOVALO_PROJECT?: string }).TOVALO_PROJECT = '';
const { CurrentUserService } = await import('../core/session/current-user.service');
const { FirebaseAuthService } = await import('../core/session/firebase-auth.service');
const { LeagueContextService } = await import('../core/selection/league-context.service');
const { LeagueMembershipService } = await import('../core/rights/league-membership.service');
const { demoProviders } = await import('../domain/demo/demo.providers');
const { routesWithBlankPages } = await import('./app.routes.fixture');

describe('demo mode', () => {
  const leagues = () => TestBed.inject(LeagueContextService);
  const open = async (url: string): Promise<string> => {
    const router = TestBed.inject(Router);
    await router.navigateByUrl(url);
    return router.url;
  };

  beforeEach(() =>
    TestBed.configureTestingModule({
      providers: [provideRouter(routesWithBlankPages), demoProviders],
    }),
  );
  afterEach(() => localStorage.clear());

  it('opens every page of the app with the demo leagues', async () => {
    expect(await open('/select-league')).toBe('/select-league');
    expect(await open('/app/admin')).toBe('/app/admin');
    expect(
      leagues()
        .availableLeagues()
        .map((league) => league.id),
    ).toEqual(['liga-varzino', 'liga-corvel']);
    expect(leagues().selectedLeague()?.id).toBe('liga-varzino');
    expect(await open('/platform/clubs')).toBe('/platform/login');
  });

  it('reads a league without a sign-in', async () => {
    const { LeagueDataSyncService } = await import('../domain/league-sync/league-data-sync.service');
    const sync = TestBed.inject(LeagueDataSyncService);
    TestBed.tick();
    await expect.poll(() => sync.hasLeagueLoaded('liga-varzino')).toBe(true);
  });

  it('shows a renamed league', async () => {
    const { DocumentStore } = await import('../core/data/document-store');
    await open('/app/home');
    await TestBed.inject(DocumentStore).write('leagues/liga-varzino', { name: 'Liga do Luar' });
    await expect.poll(() => leagues().selectedLeague()?.name).toBe('Liga do Luar');
    expect(leagues().availableLeagues()).toHaveLength(2);
  });

  it('restores the last league, and the demo leagues if none is left', () => {
    localStorage.setItem('tovalo-selected-league-id', 'liga-corvel');
    expect(leagues().selectedLeague()?.id).toBe('liga-corvel');
    leagues().clearSelectedLeague();
    leagues().resetToMockLeagues();
    expect(leagues().selectedLeague()?.id).toBe('liga-varzino');
  });

  it('keeps the profile and its changes on this device', async () => {
    const users = TestBed.inject(CurrentUserService);
    const memberships = TestBed.inject(LeagueMembershipService);
    users.setCurrentUser({ id: 'ana', name: 'Ana', email: 'ana@clube.test' } as UserProfile);
    await users.updateProfileFields({ nickname: 'Aninhas' });
    await users.refreshCurrentUserProfileFromFirestore();
    TestBed.resetTestingModule();
    expect(TestBed.inject(CurrentUserService).currentUser()?.nickname).toBe('Aninhas');

    await memberships.refreshLeagueMemberships('liga-corvel');
    expect(memberships.getMembershipForLeague('liga-corvel', 'ana')).toMatchObject({ role: 'player' });
  });

  it('reports the missing configuration for account actions', async () => {
    const auth = TestBed.inject(FirebaseAuthService);
    expect(await auth.waitForInitialAuthUser()).toBeNull();
    for (const attempt of [auth.signOutCurrentUser(), auth.sendResetPassword('ana@clube.test')]) {
      await expect(attempt).rejects.toThrow('Preenche primeiro o ficheiro firebase.config.');
    }
  });
});
