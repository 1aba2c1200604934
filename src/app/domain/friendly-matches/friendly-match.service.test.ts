import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { openPlayer } from '../../../testing/player';
import { openWorld } from '../../../testing/open-world';
import { CurrentUserService } from '../../core/session/current-user.service';
import type { StoredDocument } from '../../core/data/document';
import { DocumentStore } from '../../core/data/document-store';
import { mapUserProfile } from '../../core/data/people/user-profile.record';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { FriendlyMatchService, type FriendlyMatchCreateInput } from './friendly-match.service';
import { demoProviders } from '../demo/demo.providers';
import { parsePushNotificationTarget } from '../push/push-target.rules';

openWorld();

const leagueId = 'liga-de-verao';
const channelId = 'clube-marlume__global';
const inAnHour = () => new Date(Date.now() + 3_600_000).toISOString();
const aPlan = (fields: Partial<FriendlyMatchCreateInput> = {}): FriendlyMatchCreateInput => ({
  leagueId,
  channelIds: [channelId],
  startsAt: inAnHour(),
  capacity: 4,
  level: 'm3',
  type: 'friendly',
  ...fields,
});

const accounts = () => TestBed.inject(FirebaseAuthService);
const signIn = (uid: string) => accounts().signInWithEmailPassword(`${uid}@clube.test`, 'Padel2026');

describe('a friendly match', () => {
  const players = new Map<string, FriendlyMatchService>();

  beforeAll(async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    await hook('PUT', 'documents/users/ana/pushTokens/phone', { userId: 'ana', token: 'phone', enabled: true });
    for (const uid of ['ana', 'bruno', 'carla', 'duarte', 'olga']) {
      players.set(uid, (await openPlayer(uid)).get(FriendlyMatchService));
    }
  });

  /** Each player has their own connection, but server functions run as the last user who signed in. */
  async function as<T>(uid: string, act: (matches: FriendlyMatchService) => Promise<T>): Promise<T> {
    await signIn(uid);
    return act(players.get(uid)!);
  }
  const allPlayersSee = (status: string, participantUserIds: string[]) =>
    Promise.all(
      [...players.values()].map((matches) =>
        expect
          .poll(() => matches.getMatchesForLeague(leagueId), { timeout: 5000 })
          .toEqual([expect.objectContaining({ status, participantUserIds })]),
      ),
    );

  it('updates all listeners when it is full, open again and cancelled', async () => {
    for (const [uid, matches] of players) {
      matches.ensureLeagueSubscription(` ${leagueId} `);
      matches.ensureUserNotificationsSubscription(uid);
    }
    expect(players.get('ana')!.isLeagueLoading(leagueId)).toBe(true);
    const announcement = await as('ana', (matches) => matches.createFriendlyMatch(aPlan()));
    expect(announcement).toEqual({ channelId, messageId: expect.any(String) });
    await allPlayersSee('open', ['ana']);
    expect(players.get('ana')!.isLeagueLoading(leagueId)).toBe(false);

    const { id } = players.get('ana')!.getMatchesForLeague(leagueId)[0]!;
    const toggle = (uid: string) => as(uid, (matches) => matches.toggleParticipation(id));
    for (const uid of ['bruno', 'carla', 'duarte']) await toggle(uid);
    await allPlayersSee('closed', ['ana', 'bruno', 'carla', 'duarte']);
    await expect(toggle('olga')).rejects.toMatchObject({ details: { reason: 'gameFull' } });
    const upcoming = (uid: string) => players.get(uid)!.getClosedUpcomingMatchesForUser(leagueId, uid);
    expect([upcoming('duarte').length, upcoming('olga').length]).toEqual([1, 0]);

    await toggle('bruno');
    await allPlayersSee('open', ['ana', 'carla', 'duarte']);
    const toldTo = (uid: string) => players.get(uid)!.getNotificationsForUser(uid);
    const left = { kind: 'open_match_left', senderName: 'Bruno Sá', matchId: id };
    await expect.poll(() => toldTo('ana')[0]).toMatchObject(left);
    await as('ana', (matches) => matches.cancelFriendlyMatch(id));
    await allPlayersSee('cancelled', ['ana', 'carla', 'duarte']);
    await expect.poll(() => toldTo('carla').map(({ kind }) => kind)).toEqual(['open_match_cancelled']);
    const [pushed] = await hook<{ payload: unknown }[]>('GET', 'pushes');
    expect(parsePushNotificationTarget(pushed?.payload)).toMatchObject({ ...announcement, userId: 'ana', leagueId });
  });

  it('stays visible in its message when the league has many newer matches', async () => {
    const eva = (await openPlayer('eva')).get(FriendlyMatchService);
    const [{ data }] = (await hook('GET', 'collections/friendlyMatches')) as [{ data: object }];
    const add = (id: string, startsAt: string) =>
      hook('PUT', `documents/friendlyMatches/${id}`, { ...data, startsAt, status: 'open' });
    await add('old', '2020-05-04T19:00:00.000Z');
    eva.ensureMatchSubscriptions(['old']);
    await expect.poll(() => eva.getMatch('old')?.status).toBe('open');
    await Promise.all(Array.from({ length: 60 }, (_, index) => add(`new-${index}`, inAnHour())));
    eva.ensureLeagueSubscription(leagueId);
    await expect.poll(() => eva.getMatchesForLeague(leagueId).length).toBeGreaterThanOrEqual(60);
    expect(eva.getMatch('old')).not.toBeNull();
  });

  it('is found by its channel, even if its league doesn’t share the channel any more', async () => {
    const put = (path: string, fields: object) => hook('PUT', `documents/${path}`, fields);
    const [{ data }] = (await hook('GET', 'collections/friendlyMatches')) as [{ data: object }];
    const publications = [{ channelId: 'sexta', messageId: 'm' }];
    await put('chats/sexta', { type: 'custom', leagueId: 'liga-noturna', title: 'Sexta', status: 'archived' });
    await put('messages/m', { channelId: 'sexta', systemKind: 'open_match_created', friendlyMatchId: 'f' });
    await put('friendlyMatches/f', { ...data, leagueId, publications, startsAt: inAnHour(), status: 'closed' });
    const found = await players.get('olga')!.findMatchesOnlyIn('sexta');
    expect(found.map(({ id }) => id)).toEqual(['f']);
  });

  it('is published once if the response is lost, and deletes its picture if it is refused', async () => {
    const canvas = document.createElement('canvas');
    const picture = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'));
    const eventImageFile = new File([picture!], 'torneio.png', { type: 'image/png' });
    const event = aPlan({ type: 'event', eventImageFile });
    await hook('POST', 'fail', { call: 'createFriendlyMatch', code: 'permission-denied' });
    const upload = vi.spyOn(await players.get('olga')!['files'](), 'uploadFriendlyMatchEventImage');
    const create = () => as('olga', (matches) => matches.createFriendlyMatch(event));
    await expect(create()).rejects.toMatchObject({ code: 'functions/permission-denied' });
    const send = globalThis.fetch;
    // Lose two responses, because the app retries once by itself.
    let losses = 0;
    vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
      const answer = await send(...request);
      if (!String(request[0]).endsWith('/createFriendlyMatch')) return answer;
      if (++losses === 2) vi.mocked(globalThis.fetch).mockRestore();
      throw new TypeError('Failed to fetch');
    });
    await expect(create()).rejects.toMatchObject({ code: 'functions/unavailable' });
    await create();
    const events = await hook<{ data: { type: string } }[]>('GET', 'collections/friendlyMatches');
    expect(events.filter(({ data }) => data.type === 'event')).toHaveLength(1);

    const [dropped, kept] = await Promise.all(upload.mock.results.map(({ value }) => value));
    expect([(await fetch(dropped.url)).status, (await fetch(kept.url)).status]).toEqual([404, 200]);
    await expect
      .poll(() => players.get('ana')!.getMatchesForLeague(leagueId))
      .toContainEqual(expect.objectContaining({ type: 'event', imageUrl: kept.url }));
  });
});

describe('the listener of a single match', () => {
  type Found = (document: StoredDocument | undefined, fromCache: boolean) => void;
  let answer: Found;
  let fail: (error: Error) => void;
  const stop = vi.fn();
  const listen = vi.fn((_path: string, found: Found, failed: (error: Error) => void) => {
    answer = found;
    fail = failed;
    return stop;
  });
  const fields = { leagueId, creatorUserId: 'ana', startsAt: inAnHour(), capacity: 4, level: 'm3', status: 'open' };
  const use = (uid: string) => TestBed.inject(CurrentUserService).setCurrentUser(mapUserProfile(uid, { name: uid }));

  let matches: FriendlyMatchService;
  beforeEach(() => {
    vi.clearAllMocks();
    vi.useFakeTimers();
    TestBed.inject(DocumentStore).listenToDocument = listen;
    use('ana');
    matches = TestBed.inject(FriendlyMatchService);
    matches.ensureMatchSubscriptions(['jogo', ' jogo ', ' ']);
  });
  afterEach(() => {
    vi.useRealTimers();
    localStorage.clear();
  });
  const state = () => matches.getMatchLoadState('jogo');

  it('reports its load state', () => {
    expect([state(), matches.getMatchLoadState(' '), matches.getMatchLoadState('outro')]).toEqual([
      'loading',
      'missing',
      'idle',
    ]);
    answer(undefined, true);
    expect(state()).toBe('loading');
    answer(undefined, false);
    expect(state()).toBe('missing');
    answer({ id: 'jogo', fields: { ...fields, capacity: 6 } }, false);
    expect(state()).toBe('error');
    answer({ id: 'jogo', fields }, false);
    expect([state(), matches.getMatch(' jogo ')?.level]).toEqual(['loaded', 'm3']);
    expect(listen).toHaveBeenCalledOnce();
  });

  it('retries four times, then only on request', () => {
    for (const delay of [250, 750, 2000, 5000]) {
      fail(new Error('refused'));
      matches.ensureMatchSubscriptions(['jogo']);
      listen.mockClear();
      vi.advanceTimersByTime(delay - 1);
      expect(listen).not.toHaveBeenCalled();
      vi.advanceTimersByTime(1);
      expect(listen).toHaveBeenCalledOnce();
    }
    fail(new Error('refused'));
    vi.advanceTimersByTime(60_000);
    expect([state(), listen.mock.calls.length]).toEqual(['error', 1]);
    matches.retryMatchSubscription('jogo');
    expect([state(), listen.mock.calls.length]).toEqual(['loading', 2]);
  });

  it('stops when the user changes', () => {
    answer({ id: 'jogo', fields }, false);
    TestBed.tick();
    use('bruno');
    expect(matches.matches()).toEqual([]);
    TestBed.tick();
    expect(stop).toHaveBeenCalledOnce();
    answer({ id: 'jogo', fields }, false);
    expect(state()).toBe('idle');
    matches.ensureMatchSubscriptions(['jogo']);
    expect([state(), listen.mock.calls.length]).toEqual(['loading', 2]);
  });
});

it('without a backend, friendly matches finish loading and are empty', async () => {
  TestBed.configureTestingModule({ providers: demoProviders });
  vi.spyOn(TestBed.inject(FirebaseAuthService), 'isConfigured').mockReturnValue(false);
  const matches = TestBed.inject(FriendlyMatchService);
  matches.ensureLeagueSubscription(leagueId);
  matches.ensureMatchSubscriptions(['jogo']);
  await expect.poll(() => matches.getMatchLoadState('jogo')).toBe('missing');
  await expect.poll(() => matches.isLeagueLoading(leagueId)).toBe(false);
  expect(matches.getLeagueError(leagueId)).toBeNull();
});
