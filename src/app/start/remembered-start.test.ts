import { TestBed } from '@angular/core/testing';
import { NavigationEnd, provideRouter, Router } from '@angular/router';
import { filter, firstValueFrom } from 'rxjs';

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

/** Ana has looked at her league on this device before. */
beforeEach(async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  start();
  await auth().signInWithEmailPassword('ana@clube.test', 'Padel2026');
  await open('/app/home');
  await TestBed.inject(LeagueDataSyncService).ensureLeagueFresh(league);
  // Nobody waits for the matches in which she is a substitute: whatever is missing here is asked for at the next start.
  await expect
    .poll(() => localStorage.getItem('tovalo-user answers'))
    .toMatch(/penalties[^]*playerUserIds|playerUserIds[^]*penalties/);
});

afterEach(async () => {
  vi.restoreAllMocks();
  if (auth().getCurrentFirebaseUser()) await auth().signOutCurrentUser();
  localStorage.clear();
});

it('shows the league before the sign-in is even restored, and what has changed a moment later', async () => {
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

it('opens the league also without an address, as phones do, and then has the server look for more clubs', async () => {
  startAnew();
  const claimed = vi.spyOn(TestBed.inject(ClubJoinRequestService), 'bringClubsUpToDate').mockResolvedValue();
  expect(await open('/')).toBe('/app/home');
  expect([selected(), claimed.mock.calls.length]).toEqual([league, 0]);
  await expect.poll(() => claimed.mock.calls.length).toBe(1);
});

it('sends away also those who may not read their league any more', async () => {
  startAnew();
  vi.spyOn(LeagueDataSyncService.prototype, 'ensureLeagueFresh').mockRejectedValueOnce(new Error('permission-denied'));
  vi.spyOn(auth(), 'waitForInitialAuthUser').mockResolvedValue(null);
  vi.spyOn(auth(), 'getCurrentFirebaseUser').mockReturnValue(null);
  await open('/app/home');
  await expect.poll(() => TestBed.inject(Router).url).toBe('/auth/login');
});

it('sends away who is signed in no more, and leaves nothing of them', async () => {
  startAnew();
  vi.spyOn(auth(), 'getCurrentFirebaseUser').mockReturnValue(null);
  vi.spyOn(auth(), 'waitForInitialAuthUser').mockResolvedValue(null);
  expect(await open('/app/home')).toBe('/app/home');
  await expect.poll(() => TestBed.inject(Router).url).toBe('/auth/login');
  expect(hasLastAnswers()).toBe(false);
});

/** Somebody else has looked at the same league here since. */
async function rememberInstead(uid: string): Promise<void> {
  await auth().signOutCurrentUser();
  await auth().signInWithEmailPassword(`${uid}@clube.test`, 'Padel2026');
  startAnew();
  await open('/app/home');
  await TestBed.inject(LeagueDataSyncService).ensureLeagueFresh(league);
  // Who plays nowhere needs no division at home.
  const kept = new RegExp(`"${uid}"[^]*divisions`);
  await expect.poll(() => localStorage.getItem('tovalo-user answers')).toMatch(kept);
  startAnew();
}

it('shows the dashboard to whom it remembers as an admin', async () => {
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

it('takes the dashboard from an admin who is none any more before all else is known', async () => {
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
])('leads an admin who is none any more straight home, %s', async (_, left) => {
  await rememberInstead('rita');
  await changeStored('leagueMembers/liga-de-verao__rita', left);
  await loseClub();

  expect(await open('/app/admin')).toBe('/app/admin');
  const nextPage = firstValueFrom(
    TestBed.inject(Router).events.pipe(filter((event) => event instanceof NavigationEnd)),
  );
  expect((await nextPage).urlAfterRedirects).toBe('/app/home');
  // What was left had no league any more, and offered to begin one.
  expect(TestBed.inject(StartupSplashService).visible()).toBe(true);
});
