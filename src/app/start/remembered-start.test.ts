import { TestBed } from '@angular/core/testing';
import { NavigationEnd, provideRouter, Router } from '@angular/router';

import { hook } from '../../testing/backend-hooks';
import { openWorld } from '../../testing/open-world';
import { LeagueDataSyncService } from '../domain/league-sync/league-data-sync.service';
import { MatchService } from '../domain/matches/match.service';
import { hasLastAnswers } from '../core/data/last-answers';
import { ClubJoinRequestService } from '../core/joining/club-join-request.service';
import { followRights } from '../core/rights/live-rights';
import { LeagueContextService } from '../core/selection/league-context.service';
import { FirebaseAuthService } from '../core/session/firebase-auth.service';
import { routesWithBlankPages } from './app.routes.fixture';
import { showsLastVisit } from '../core/start/last-visit';
import { StartupSplashService } from '../core/start/startup-splash.service';

openWorld();

const league = 'liga-de-verao';
const division = `${league}-season-1-division-1`;
const later = { timeout: 30_000 };
const auth = () => TestBed.inject(FirebaseAuthService);
const selected = () => TestBed.inject(LeagueContextService).selectedLeague()?.id;
const matches = () => TestBed.inject(MatchService).getMatchesForDivision(division).length;
const start = () => TestBed.configureTestingModule({ providers: [provideRouter(routesWithBlankPages)] });

function startAnew(): void {
  TestBed.resetTestingModule();
  start();
}

async function open(url: string): Promise<string> {
  const router = TestBed.inject(Router);
  await router.navigateByUrl(url);
  return router.url;
}

const onDevice = () => Object.keys(localStorage).join();

/** Ana has opened her league on this device before. */
beforeEach(async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  start();
  await auth().signInWithEmailPassword('ana@clube.test', 'Padel2026');
  await open('/app/home');
  await TestBed.inject(LeagueDataSyncService).ensureLeagueFresh(league);
  // The matches in which she is a substitute load last. The next start needs them.
  await expect.poll(onDevice).toMatch(/penalties[^]*playerUserIds|playerUserIds[^]*penalties/);
});

afterEach(async () => {
  vi.restoreAllMocks();
  if (auth().getCurrentFirebaseUser()) await auth().signOutCurrentUser();
  localStorage.clear();
});

it('shows the cached league before the sign-in is restored, and updates it afterwards', async () => {
  const match = `documents/matches/${division}-round-4-match-1`;
  const { data } = await hook<{ data: object }>('GET', `documents/matches/${division}-round-3-match-1`);
  await hook('PUT', match, { ...data, id: `${division}-round-4-match-1`, roundId: `${division}-round-4` });

  startAnew();
  let restore: () => void = () => undefined;
  const user = auth().getCurrentFirebaseUser();
  vi.spyOn(auth(), 'getCurrentFirebaseUser').mockReturnValueOnce(null);
  vi.spyOn(auth(), 'waitForInitialAuthUser').mockReturnValue(new Promise((resolve) => (restore = () => resolve(user))));
  expect(await open('/app/home')).toBe('/app/home');
  await TestBed.inject(LeagueDataSyncService).ensureLeagueFresh(league);
  expect([selected(), matches() > 0]).toEqual([league, true]);

  restore();
  await expect.poll(matches).toBe(4);
});

it('opens the league without a URL, as phones do, and then lets the server update the clubs', async () => {
  startAnew();
  const claimed = vi.spyOn(TestBed.inject(ClubJoinRequestService), 'bringClubsUpToDate').mockResolvedValue();
  expect(await open('/')).toBe('/app/home');
  expect([selected(), claimed.mock.calls.length]).toEqual([league, 0]);
  await expect.poll(() => claimed.mock.calls.length).toBe(1);
});

it('sends away a user who may no longer read the league', async () => {
  startAnew();
  vi.spyOn(LeagueDataSyncService.prototype, 'ensureLeagueFresh').mockRejectedValueOnce(new Error('permission-denied'));
  vi.spyOn(auth(), 'waitForInitialAuthUser').mockResolvedValue(null);
  vi.spyOn(auth(), 'getCurrentFirebaseUser').mockReturnValue(null);
  await open('/app/home');
  await expect.poll(() => TestBed.inject(Router).url).toBe('/auth/login?session=ended');
});

it('sends away a signed-out user and removes their data', async () => {
  startAnew();
  vi.spyOn(auth(), 'getCurrentFirebaseUser').mockReturnValue(null);
  vi.spyOn(auth(), 'waitForInitialAuthUser').mockResolvedValue(null);
  expect(await open('/app/home')).toBe('/app/home');
  await expect.poll(() => TestBed.inject(Router).url).toBe('/auth/login?session=ended');
  expect(hasLastAnswers()).toBe(false);
});

/** Another user has opened the same league on this device since. */
async function rememberInstead(uid: string): Promise<void> {
  await auth().signOutCurrentUser();
  await auth().signInWithEmailPassword(`${uid}@clube.test`, 'Padel2026');
  startAnew();
  await open('/app/home');
  await TestBed.inject(LeagueDataSyncService).ensureLeagueFresh(league);
  // Users without a division need no divisions on the home page.
  await expect.poll(onDevice).toMatch(new RegExp(`"${uid}"[^]*"divisions"|"divisions"[^]*"${uid}"`));
  startAnew();
}

it('shows the dashboard to a remembered admin', async () => {
  await rememberInstead('olga');
  expect(await open('/app/admin')).toBe('/app/admin');
  await expect.poll(showsLastVisit, later).toBe(false);
  expect(TestBed.inject(Router).url).toBe('/app/admin');
});

const changeStored = async (path: string, changed: (stored: object) => object) => {
  const { data } = await hook<{ data: object }>('GET', `documents/${path}`);
  await hook('PUT', `documents/${path}`, changed(data));
};
const loseClub = () =>
  changeStored('userClubAccess/rita/clubs/clube-marlume', (access) => ({ ...access, role: 'member' }));

it('closes the dashboard of a former admin before the rest is loaded', async () => {
  await rememberInstead('rita');
  await changeStored('leagueMemberAccess/liga-de-verao/members/rita', (row) => ({ ...row, role: 'player' }));
  await loseClub();
  vi.spyOn(auth(), 'getCurrentFirebaseUser').mockReturnValue(null);
  vi.spyOn(auth(), 'waitForInitialAuthUser').mockReturnValue(new Promise(() => undefined));

  expect(await open('/app/admin')).toBe('/app/admin');
  TestBed.runInInjectionContext(followRights);
  await expect.poll(() => TestBed.inject(Router).url, later).toBe('/app/home');
  expect([showsLastVisit(), selected()]).toEqual([true, league]);
});

it.each([
  ['without a league', () => ({})],
  ['as a player', (row: object) => ({ ...row, role: 'player' })],
])('leads a former admin directly to the home page, %s', async (_, left) => {
  await rememberInstead('rita');
  await changeStored('leagueMembers/liga-de-verao__rita', left);
  await loseClub();

  // Without a league, the home page would offer to create one: the splash hides it.
  const isHidden = TestBed.inject(StartupSplashService).visible;
  const pages: string[] = [];
  TestBed.inject(Router).events.subscribe((event) => {
    if (event instanceof NavigationEnd) pages.push(`${event.urlAfterRedirects} ${isHidden()}`);
  });
  await open('/app/admin');
  await expect.poll(() => pages.at(-1)).toBe('/app/home true');
  expect(pages).toHaveLength(2);
});
