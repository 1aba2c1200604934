import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { Capacitor, registerPlugin, WebPlugin } from '@capacitor/core';

import { FakeDocuments } from '../../../testing/fake-documents';
import { ClubContextService } from '../../core/selection/club-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import type { DocumentWrite, StoredFields } from '../../core/data/document';
import { DocumentStore } from '../../core/data/document-store';
import { aClubAccount } from '../../core/data/clubs/club-account.fixture';
import { aUserProfile } from '../../core/data/people/user-profile.fixture';
import { demoLeagues } from '../../core/selection/demo-leagues';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { LeagueDataSyncService } from '../league-sync/league-data-sync.service';
import { PushNotificationService } from './push-notification.service';

/** Calls to the device and writes to the database, in order. */
const log: string[] = [];
let permission: string;
let answer: string;
let token: string;
let deletionMs: number;
let tokens = 0;
const newToken = (): string => ` device-${++tokens} `;

class Device extends WebPlugin {
  async checkPermissions() {
    return { receive: permission };
  }
  async requestPermissions() {
    log.push('ask');
    return { receive: (permission = answer) };
  }
  async createChannel({ id }: { id: string }) {
    log.push(`channel ${id}`);
  }
  async getToken() {
    log.push('register');
    return { token };
  }
  async deleteToken() {
    log.push('unregister');
    // A phone answers before it has deleted the token.
    setTimeout(() => (token = newToken()), deletionMs);
  }
  raise(event: string, data: unknown) {
    this.notifyListeners(event, data);
  }
}
const device = new Device();
beforeAll(async () => {
  registerPlugin('FirebaseMessaging', { web: device });
  // The plugin warns that it is already registered.
  const said = vi.spyOn(console, 'warn').mockReturnValue();
  await import('@capacitor-firebase/messaging');
  said.mockRestore();
});

class Documents extends FakeDocuments {
  override async commit(writes: readonly DocumentWrite[]): Promise<void> {
    for (const { kind, path } of writes) {
      if (path.includes('pushTokens')) log.push(`${kind} ${path.replace(/\w{60}$/, '…')}`);
    }
    return super.commit(writes);
  }
}

@Component({ template: '' })
class BlankPage {}

const accountNow = vi.fn();
const ensureLeagueFresh = vi.fn();
const push = () => TestBed.inject(PushNotificationService);
const users = () => TestBed.inject(CurrentUserService);
const leagues = () => TestBed.inject(LeagueContextService);
const clubs = () => TestBed.inject(ClubContextService);
const router = () => TestBed.inject(Router);

function enter(id: string, pushEnabled = true): void {
  accountNow.mockReturnValue({ uid: id });
  const user = aUserProfile({ id });
  users().setCurrentUser({ ...user, notificationSettings: { ...user.notificationSettings, pushEnabled } });
}
/** Waits for all pending tasks, and returns what they have logged. */
async function settled(): Promise<string[]> {
  TestBed.tick();
  // The first task asks for the token, and the second one stores it.
  for (let task = 0; task < 2; task++) {
    await push().enqueueRegistrationTask(async () => undefined);
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
  return log.splice(0);
}
async function start(): Promise<void> {
  push().initialize();
  push().initialize();
  await expect.poll(() => push().permissionStatus()).not.toBe('checking');
  await router().navigateByUrl('/app/home');
}

let stored: Record<string, StoredFields>;

beforeEach(async () => {
  stored = {};
  log.length = 0;
  permission = 'granted';
  answer = 'granted';
  token = newToken();
  deletionMs = 0;
  await device.removeAllListeners();
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true);
  vi.spyOn(Capacitor, 'isPluginAvailable').mockReturnValue(true);
  vi.spyOn(Capacitor, 'getPlatform').mockReturnValue('android');
  ensureLeagueFresh.mockReset().mockResolvedValue(undefined);
  const auth = {
    isConfigured: () => true,
    getCurrentFirebaseUser: accountNow,
    waitForInitialAuthUser: async () => accountNow(),
  };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', component: BlankPage }]),
      { provide: DocumentStore, useValue: new Documents(stored) },
      { provide: FirebaseAuthService, useValue: auth },
      { provide: LeagueDataSyncService, useValue: { ensureLeagueFresh } },
    ],
  });
});
afterEach(() => {
  vi.restoreAllMocks();
  localStorage.clear();
});

describe('the push registration of a device', () => {
  // The first test, because the others leave a token in the bridge.
  it('begins at once on a new phone, whose first start has no user', async () => {
    accountNow.mockReturnValue(null);
    await start();
    await settled();
    enter('ana');
    const isStored = () => log.some((one) => one.startsWith('replace'));
    await expect.poll(isStored, { timeout: 3000 }).toBe(true);
  });

  it('belongs to the current user, from sign-in to sign-out', async () => {
    enter('ana');
    await start();
    expect(await settled()).toEqual([
      'channel chat_mentions',
      'channel match_notifications',
      'channel admin_notifications',
      'register',
      expect.stringMatching(/^replace users\/ana\/pushTokens\//),
    ]);
    // The device also reports the token itself.
    device.raise('tokenReceived', { token });
    await router().navigateByUrl('/app/chats');
    await users().updateProfileFields({ nickname: 'Aninhas' });
    expect(await settled()).toEqual([]);

    device.raise('tokenReceived', { token: 'token-2' });
    const moved = [expect.stringMatching(/^remove users\/ana/), expect.stringMatching(/^replace users\/ana/)];
    expect(await settled()).toEqual(moved);

    enter('bruno');
    const handedOn = [expect.stringMatching(/^remove users\/ana/), 'unregister', 'register'];
    expect(await settled()).toEqual([...handedOn, expect.stringMatching(/^replace users\/bruno/)]);

    await push().prepareForSignOut();
    expect(await settled()).toEqual([expect.stringMatching(/^remove users\/bruno/), 'unregister']);
  });

  it('is removed and added with the setting', async () => {
    enter('ana');
    await start();
    await settled();
    await push().disablePush();
    expect(await settled()).toEqual([expect.stringMatching(/^remove/), 'unregister']);
    device.raise('tokenReceived', { token: 'late' });
    expect(await settled()).toEqual([]);
    expect(await push().requestPermissionAndEnable()).toBe(true);
    expect(await settled()).toEqual(['register', expect.stringMatching(/^replace/)]);
  });

  it('gets a live token if the setting is switched off and on again at once', async () => {
    enter('ana');
    await start();
    await settled();
    const dead = token;
    deletionMs = 700;
    await push().disablePush();
    TestBed.tick();
    await push().requestPermissionAndEnable();
    await expect.poll(() => log.filter((one) => one.startsWith('replace')), { timeout: 5000 }).toHaveLength(1);
    expect(token).not.toBe(dead);
    const last = (TestBed.inject(DocumentStore) as Documents).batches.flat().at(-1);
    expect(last).toMatchObject({ kind: 'replace', fields: { token: token.trim() } });
  });

  it('ends at the next start if the last user has signed out without a connection', async () => {
    localStorage.setItem('tovalo-push-registered', 'yes');
    accountNow.mockReturnValue(null);
    push().initialize();
    await expect.poll(() => log).toContain('unregister');
    // Later, the connection may be back.
    log.length = 0;
    document.dispatchEvent(new Event('visibilitychange'));
    await expect.poll(() => log).toContain('unregister');
  });

  it('stays if the user of the last run is restored late', async () => {
    accountNow.mockReturnValue({ uid: 'ana' });
    push().initialize();
    await expect.poll(() => push().permissionStatus()).toBe('granted');
    expect(await settled()).not.toContain('unregister');
  });

  it('asks for the permission only once', async () => {
    permission = 'prompt-with-rationale';
    answer = 'denied';
    enter('ana', false);
    await start();
    await settled();
    expect(push().permissionStatus()).toBe('prompt');
    for (const expected of [['ask'], []]) {
      expect(await push().requestPermissionAndEnable()).toBe(false);
      expect(await settled()).toEqual(expected);
    }
    expect(push().permissionStatus()).toBe('denied');
    expect(users().currentUser()?.notificationSettings.pushEnabled).toBe(false);
  });

  it('is retried when the app resumes with a new permission, and after an error', async () => {
    vi.spyOn(console, 'warn').mockReturnValue();
    permission = 'denied';
    enter('ana');
    await start();
    expect(await settled()).not.toContain('register');

    permission = 'granted';
    const register = vi.spyOn(device, 'getToken').mockRejectedValueOnce(new Error('offline'));
    document.dispatchEvent(new Event('visibilitychange'));
    await expect.poll(() => register.mock.calls.length).toBe(1);
    await settled();
    await router().navigateByUrl('/app/league');
    expect(await settled()).toEqual(['register', expect.stringMatching(/^replace/)]);
  });

  it('does not delay the sign-out while the device waits for its token', async () => {
    enter('ana');
    vi.spyOn(device, 'getToken').mockReturnValue(new Promise(() => undefined));
    await start();
    await settled();
    await push().prepareForSignOut();
    expect(log).toEqual(['unregister']);
  });

  it('is repeated when the app resumes if the token could not be stored', async () => {
    vi.spyOn(console, 'warn').mockReturnValue();
    enter('ana');
    vi.spyOn(TestBed.inject(DocumentStore), 'commit').mockRejectedValueOnce(new Error('offline'));
    await start();
    expect((await settled()).at(-1)).toBe('register');
    document.dispatchEvent(new Event('visibilitychange'));
    await expect.poll(() => log).toContainEqual(expect.stringMatching(/^replace/));
  });

  it('does nothing in a browser', async () => {
    vi.mocked(Capacitor.isNativePlatform).mockReturnValue(false);
    enter('ana');
    push().initialize();
    await router().navigateByUrl('/app/home');
    await push().prepareForSignOut();
    expect(await push().requestPermissionAndEnable()).toBe(false);
    expect([push().permissionStatus(), await push().refreshPermissionStatus()]).toEqual(['unavailable', 'unavailable']);
    expect(users().currentUser()?.notificationSettings.pushEnabled).toBe(true);
    expect(await settled()).toEqual([]);
  });
});

describe('a tapped notification', () => {
  const [varzino, corvel] = demoLeagues.map((league) => ({ ...league, clubAccountId: `clube-de-${league.id}` }));
  const data = { kind: 'k', category: 'chat', userId: 'ana', leagueId: corvel!.id, clubId: `clube-de-${corvel!.id}` };
  const message = { targetType: 'chat', channelId: 'geral', messageId: 'm 1' };
  const tap = (target: object) =>
    device.raise('notificationActionPerformed', { notification: { data: { ...data, ...target } } });

  beforeEach(async () => {
    enter('ana');
    await start();
    clubs().setAvailableClubs([varzino!, corvel!].map(({ clubAccountId }) => aClubAccount({ id: clubAccountId })));
    leagues().setAvailableLeagues([varzino!, corvel!]);
    leagues().selectLeague(varzino!);
  });

  it.each([
    ['a message', message, '/app/chats?channelId=geral&messageId=m%201&filter=active'],
    [
      'a message about a match',
      { ...message, category: 'match' },
      '/app/chats?channelId=geral&messageId=m%201&filter=matches',
    ],
    ['a match', { targetType: 'match', divisionId: 'd1', matchId: 'j1' }, '/app/league/division/d1/match/j1'],
    ['the admin area', { targetType: 'admin' }, '/app/admin'],
    ['a class', { targetType: 'training', groupId: 't1' }, '/app/aulas?groupId=t1'],
    ['a request', { targetType: 'training_admin', requestId: 'r1' }, '/app/admin?section=training&requestId=r1'],
    ['a request without its id', { targetType: 'training_admin' }, '/app/admin?section=training'],
  ])('opens %s in its own league and club', async (_what, target, url) => {
    const opened = vi.fn();
    addEventListener('tovalo-open-chat-notification', opened);
    ensureLeagueFresh.mockRejectedValueOnce(new Error('offline'));
    vi.spyOn(console, 'warn').mockReturnValue();
    tap(target);
    await expect.poll(() => router().url).toBe(url);
    expect([leagues().selectedLeague()?.id, clubs().selectedClub()?.id]).toEqual([corvel!.id, data.clubId]);
    expect(opened.mock.calls.map(([event]) => event.detail)).toEqual(
      target === message || 'category' in target ? [{ channelId: 'geral', messageId: 'm 1' }] : [],
    );
    removeEventListener('tovalo-open-chat-notification', opened);
  });

  it('keeps the open league if it shares the channel', async () => {
    const access = { userId: 'ana', canRead: true, channelId: 'geral' };
    stored['chatChannelMemberships/geral__ana'] = access;
    stored['chats/geral'] = { type: 'global', leagueId: corvel!.id, sharedLeagueIds: [corvel!.id, varzino!.id] };
    tap(message);
    await expect.poll(() => router().url).toContain('/app/chats');
    expect(leagues().selectedLeague()?.id).toBe(varzino!.id);
  });

  it('opens the home page of the club if its league was deleted', async () => {
    await router().navigateByUrl('/app/profile');
    tap({ ...message, leagueId: '' });
    await expect.poll(() => router().url).toBe('/app/home');
    expect(clubs().selectedClub()?.id).toBe(data.clubId);
  });

  it('waits until its user has signed in and the leagues are loaded', async () => {
    await router().navigateByUrl('/auth/login');
    users().clearCurrentUser();
    leagues().clearSelectedLeague();
    tap(message);
    await settled();
    enter('ana');
    await settled();
    expect(router().url).toBe('/auth/login');
    await router().navigateByUrl('/app/home');
    leagues().setAvailableLeagues([varzino!, corvel!]);
    await expect.poll(() => router().url).toContain('/app/chats');
  });

  it('is dropped if it is for another user', async () => {
    tap({ ...message, userId: 'bruno' });
    await settled();
    enter('bruno');
    await settled();
    expect([router().url, ensureLeagueFresh.mock.calls.length]).toEqual(['/app/home', 0]);
  });
});
