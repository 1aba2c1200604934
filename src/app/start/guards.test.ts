import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';

import { hook } from '../../testing/backend-hooks';
import { openWorld } from '../../testing/open-world';
import { ClubContextService } from '../core/selection/club-context.service';
import { ClubJoinRequestService } from '../core/joining/club-join-request.service';
import { CurrentUserService } from '../core/session/current-user.service';
import { DocumentStore } from '../core/data/document-store';
import { FirebaseReadService } from '../core/data/firebase-read.service';
import type { UserAccess } from '../core/data/leagues/user-access';
import type { LiveSource } from '../core/data/live-records';
import { FirebaseAuthService } from '../core/session/firebase-auth.service';
import { LeagueContextService } from '../core/selection/league-context.service';
import { PlatformAdminService } from '../core/rights/platform-admin.service';
import { SupportSessionService } from '../core/session/support-session.service';
import { UserProfileBootstrapService } from '../core/session/user-profile-bootstrap.service';
import { arriveAs } from '../core/start/arrival';
import { routesWithBlankPages } from './app.routes.fixture';

openWorld();

const start = () => TestBed.configureTestingModule({ providers: [provideRouter(routesWithBlankPages)] });
const auth = () => TestBed.inject(FirebaseAuthService);
const signIn = (uid: string) => auth().signInWithEmailPassword(`${uid}@clube.test`, 'Padel2026');

/** The URL on which the user ends up. */
async function open(url: string): Promise<string> {
  const router = TestBed.inject(Router);
  await router.navigateByUrl(url);
  return router.url;
}

/** Replaces the answer to the question what the user may open, always or only `once`. */
function answer(reply: (...heard: Parameters<LiveSource<UserAccess, Error>>) => unknown, once = false) {
  const asked = vi.spyOn(TestBed.inject(FirebaseReadService), 'followUserAccess');
  const source: LiveSource<UserAccess, Error> = (...heard) => {
    reply(...heard);
    return () => undefined;
  };
  return once ? asked.mockReturnValueOnce(source) : asked.mockReturnValue(source);
}

const context = () => ({
  user: TestBed.inject(CurrentUserService).currentUser()?.id,
  club: TestBed.inject(ClubContextService).selectedClub()?.id,
  league: TestBed.inject(LeagueContextService).selectedLeague()?.id,
});

beforeAll(() => hook('POST', 'reset', { seed: 'clube' }));
beforeEach(start);
afterEach(async () => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  if (auth().getCurrentFirebaseUser()) await auth().signOutCurrentUser();
  localStorage.clear();
  sessionStorage.clear();
});

describe('the first screen', () => {
  it.each([
    ['/', '/auth/login'],
    ['/no/such/page', '/auth/login'],
    ['/app/home', '/auth/login'],
    ['/select-league', '/auth/login'],
    ['/platform/clubs', '/platform/login'],
    ['/invite/TVO-AB12C', '/invite/TVO-AB12C'],
  ])('of a visitor who opens %s is %s', async (url, expected) => {
    expect(await open(url)).toBe(expected);
  });

  const marlume = { club: 'clube-marlume', league: 'liga-de-verao' };
  it.each([
    ['ana', '/app/league?tab=2', '/app/league?tab=2', marlume],
    ['rita', '/app/admin', '/app/admin', marlume],
    ['olga', '/app/home', '/app/home', marlume],
    ['sofia', '/app/home', '/app/home', { club: 'clube-selvane' }],
    ['ana', '/app/home?clubId=clube-selvane', '/app/home?clubId=clube-selvane', marlume],
    ['sofia', '/app/league', '/app/admin', { club: 'clube-selvane' }],
    ['nuno', '/app/chats', '/select-league?discover=1', {}],
    ['plataforma', '/platform/clubs', '/platform/clubs', undefined],
    ['ana', '/platform/clubs', '/platform/login?denied=1', undefined],
  ])('of %s who opens %s is %s, also after a reload', async (uid, url, expected, selected) => {
    await signIn(uid);
    expect(await open(url)).toBe(expected);
    if (selected) expect(context()).toEqual({ user: uid, club: undefined, league: undefined, ...selected });

    TestBed.resetTestingModule();
    start();
    expect(await open(url)).toBe(expected);
    if (selected) expect(context()).toEqual({ user: uid, club: undefined, league: undefined, ...selected });
  });

  it('reads nothing again after the sign-in page', async () => {
    const { user } = await signIn('ana');
    const read = TestBed.inject(FirebaseReadService);
    TestBed.inject(LeagueContextService).setAvailableLeagues(await read.getAccessibleLeagues(user.uid));
    const profile = vi.spyOn(TestBed.inject(UserProfileBootstrapService), 'bootstrapFromFirebaseUser');
    expect(await arriveAs(user.uid, () => open('/app/home'))).toBe('/app/home');
    expect(profile).not.toHaveBeenCalled();
    await open('/auth/login');
    await open('/app/home');
    expect(profile).toHaveBeenCalledOnce();
  });

  it('is the last selected league', async () => {
    await signIn('ana');
    localStorage.setItem('tovalo-selected-league-id', 'liga-noturna');
    await open('/app/home');
    expect(context().league).toBe('liga-noturna');
  });

  it.each([
    ['the last selected club', 'clube-selvane', '/app/home'],
    ['the club that a mail links to', 'clube-marlume', '/app/home?clubId=clube-selvane'],
  ])('is the lobby of %s, even if another one has leagues', async (_, selected, url) => {
    await hook('PUT', 'documents/clubAccounts/clube-selvane/members/rita', {
      userId: 'rita',
      role: 'member',
      status: 'active',
    });
    localStorage.setItem('tovalo-selected-club-id', selected);
    await signIn('rita');
    expect(await open(url)).toBe(url);
    expect(context()).toEqual({ user: 'rita', club: 'clube-selvane', league: undefined });
  });

  it('is right even if the server must rebuild the list of clubs', async () => {
    await signIn('olga');
    const follow = TestBed.inject(FirebaseReadService).followUserAccess;
    const told: (() => void)[] = [];
    let isRebuilt = false;
    answer((found, failed) => {
      const tell = () => follow('olga')(found, failed);
      if (isRebuilt) return tell();
      found({ clubs: [], leagues: [] });
      return told.push(tell);
    });
    const rebuilt = vi.spyOn(TestBed.inject(ClubJoinRequestService), 'refreshMyClubAccess');
    rebuilt.mockImplementation(async () => {
      isRebuilt = true;
      for (const tell of told) tell();
    });
    expect(await open('/app/home')).toBe('/app/home');
    expect(context()).toEqual({ user: 'olga', ...marlume });
    expect(rebuilt).toHaveBeenCalledOnce();
  });

  it('is right even if the server must rebuild the rights of the user', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    await signIn('ana');
    await hook('PUT', 'documents/rights/ana', {});
    expect(await open('/app/home')).toBe('/app/home');
    expect(context()).toEqual({ user: 'ana', ...marlume });
  });

  it('does not wait for the last retry before the server rebuilds the rights of the user', async () => {
    vi.stubGlobal('TOVALO_ROWS_TAKE', 300_000);
    await signIn('ana');
    await hook('PUT', 'documents/rights/ana', {});
    expect(await open('/app/home')).toBe('/app/home');
    expect(context()).toEqual({ user: 'ana', ...marlume });
  });

  it('asks for the e-mail verification and remembers the requested URL', async () => {
    const { user } = await auth().signUpWithEmailPassword('novo@clube.test', 'Padel2026');
    await TestBed.inject(UserProfileBootstrapService).bootstrapFromFirebaseUser(user, {
      emailVerificationRequired: true,
    });
    expect(await open('/app/chats?filter=unread')).toBe(
      '/auth/verify-email?returnUrl=%2Fapp%2Fchats%3Ffilter%3Dunread',
    );
  });

  it('is the supported club during a support session', async () => {
    await signIn('plataforma');
    const platform = TestBed.inject(PlatformAdminService);
    const support = TestBed.inject(SupportSessionService);
    const request = { clubId: 'clube-marlume', reason: 'Calendário em falta' };
    const { session, handoffCode } = await platform.startSupportSession({ ...request, requestId: 'here' });
    const { customToken } = await platform.redeemSupportSession({
      ...{ sessionId: session.id, handoffCode, requestId: 'here' },
    });
    await auth().signInWithSupportToken(customToken);
    support.activate(session);
    expect(await open('/app/home')).toBe('/app/home');
    expect(context()).toEqual({ user: 'plataforma', ...marlume });
    expect(localStorage.getItem('tovalo-selected-club-id')).toBeNull();

    support.activate({ ...session, status: 'ended' });
    await open('/auth/login');
    expect(await open('/app/home')).toBe('/select-league?discover=1');
    expect(support.session()).toBeNull();
  });
});

describe('a failed read', () => {
  beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

  it('is retried until the new token is accepted', async () => {
    await signIn('ana');
    await hook('POST', 'fail', { call: 'listen', code: 'permission-denied', times: 2 });
    expect(await open('/app/home')).toBe('/app/home');
    expect(context()).toEqual({ user: 'ana', club: 'clube-marlume', league: 'liga-de-verao' });
  });

  it('is retried when the connection is back', async () => {
    await signIn('ana');
    const lost = { code: 'unavailable' };
    const profile = vi.spyOn(TestBed.inject(UserProfileBootstrapService), 'bootstrapFromFirebaseUser');
    for (let attempt = 0; attempt < 3; attempt++) profile.mockRejectedValueOnce(lost);
    const follow = TestBed.inject(FirebaseReadService).followUserAccess;
    answer((found, failed) => {
      failed(Object.assign(new Error(), lost));
      setTimeout(() => follow('ana')(found, failed), 1000);
    });
    const opening = open('/app/league');
    const isBack = setInterval(() => dispatchEvent(new Event('online')), 200);
    expect(await opening).toBe('/app/league');
    clearInterval(isBack);
    expect(context()).toEqual({ user: 'ana', club: 'clube-marlume', league: 'liga-de-verao' });
  });

  it('of the profile leads to the sign-in page', async () => {
    await signIn('ana');
    vi.spyOn(TestBed.inject(DocumentStore), 'read').mockRejectedValue({ code: 'permission-denied' });
    expect(await open('/app/home')).toBe('/auth/login');
    expect(context().user).toBeUndefined();
  });

  it('of the clubs and leagues leads to the club search', async () => {
    await signIn('ana');
    answer((_, failed) => failed(new Error('offline')));
    expect(await open('/app/home')).toBe('/select-league?discover=1');
  });
});

describe('another user in the same tab', () => {
  const leftBehind = () =>
    Object.values({ ...localStorage }).filter((value) => /ana|marlume|verao|noturna/i.test(String(value)));

  it('finds no data of the first one', async () => {
    await signIn('ana');
    await open('/app/home');
    await auth().signOutCurrentUser();
    TestBed.inject(CurrentUserService).clearCurrentUser();
    TestBed.inject(LeagueContextService).clearSelectedLeague();
    await signIn('sofia');
    await open('/auth/login');
    await open('/app/home');
    expect(context()).toEqual({ user: 'sofia', club: 'clube-selvane', league: undefined });
    expect(TestBed.inject(LeagueContextService).availableLeagues()).toEqual([]);
    expect(leftBehind()).toEqual([]);
  });

  it('is not affected by late answers about the first one', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    await signIn('ana');
    const follow = TestBed.inject(FirebaseReadService).followUserAccess;
    let release: () => void;
    const held = new Promise<void>((resolve) => (release = resolve));
    const asked = answer(
      (found, failed) => follow('ana')((access) => void held.then(() => found(access)), failed),
      true,
    );
    const late = open('/app/home');
    await vi.waitFor(() => expect(asked).toHaveBeenCalled());
    await signIn('sofia');
    await open('/app/home');
    release!();
    await late;
    expect(context()).toEqual({ user: 'sofia', club: 'clube-selvane', league: undefined });
    expect(leftBehind()).toEqual([]);
  });
});
