import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import {
  mapAppNotificationState,
  type AppNotificationState,
} from '../../core/data/people/app-notification-state.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { injectDataService } from '../../core/data/lazy-data-service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { getUserNotificationStorageKey, marksTopic } from './marks.topic';

openWorld();

const league = 'liga-de-verao';
const storeOnDevice = (key: string, ids: unknown) => localStorage.setItem(key, JSON.stringify(ids));
const store = (userId: string, notificationId: string, status: string, leagueId = league) =>
  hook('PUT', `documents/appNotificationStates/${userId}__${notificationId}`, {
    ...{ userId, leagueId, notificationId, status },
  });
const storedStatus = async (notificationId: string) => {
  const stored = await hook<{ data: Record<string, string> }[]>('GET', 'collections/appNotificationStates');
  return stored.find(({ data }) => data['notificationId'] === notificationId)?.data['status'];
};

/** The marks after a restart of the app on this device. */
async function openMarks(leagueId = signal(league)) {
  const marks = TestBed.runInInjectionContext(() => marksTopic(signal('ana'), leagueId));
  await marks.ensurePersistedNotificationStateForUser('ana', leagueId());
  return marks;
}
const idsOf = ({ read, deleted }: Awaited<ReturnType<typeof openMarks>>) => ({
  read: [...read()].sort(),
  deleted: [...deleted()].sort(),
});

beforeAll(async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  await TestBed.inject(FirebaseAuthService).signInWithEmailPassword('ana@clube.test', 'Padel2026');
});
beforeEach(() => localStorage.clear());

it('merges the marks of this device, of the user on this device, and of the stored ones', async () => {
  storeOnDevice('tovalo.notifications.readIds.v1', ['device', 'gone', 7]);
  localStorage.setItem('tovalo.notifications.deletedIds.v1', '{broken');
  storeOnDevice(getUserNotificationStorageKey('read', 'ana', league), ['user']);
  storeOnDevice(getUserNotificationStorageKey('deleted', 'ana', league), ['user deleted']);
  storeOnDevice(getUserNotificationStorageKey('read', 'bruno', league), ['of somebody else']);
  await store('ana', 'stored', 'read');
  await store('ana', 'gone', 'deleted');
  // A friendly match shows in every league, but has one mark.
  await store('ana', 'friendly', 'deleted', 'liga-noturna');
  await store('bruno', 'of bruno', 'read');

  const joined = { read: ['device', 'stored', 'user'], deleted: ['friendly', 'gone', 'user deleted'] };
  expect(idsOf(await openMarks())).toEqual(joined);

  vi.spyOn(TestBed.inject(FirebaseReadService), 'getAppNotificationStatesForUser').mockRejectedValueOnce('offline');
  expect(idsOf(await openMarks())).toEqual(joined);
});

it('keeps read and deleted marks on this device, and stores them for other devices', async () => {
  const marks = await openMarks();
  marks.markNotificationAsRead('a');
  await expect.poll(() => storedStatus('a')).toBe('read');
  marks.markNotificationAsDeleted('a');
  await expect.poll(() => storedStatus('a')).toBe('deleted');
  expect(marks.read().has('a')).toBe(false);

  localStorage.clear();
  expect((await openMarks()).deleted().has('a')).toBe(true);
});

it('ignores a late answer about another user', async () => {
  let answer: (states: AppNotificationState[]) => void;
  vi.spyOn(TestBed.inject(FirebaseReadService), 'getAppNotificationStatesForUser').mockReturnValueOnce(
    new Promise((resolve) => (answer = resolve)),
  );
  const marks = TestBed.runInInjectionContext(() => marksTopic(signal('ana'), signal(league)));
  const late = marks.ensurePersistedNotificationStateForUser('bruno', league);
  await marks.ensurePersistedNotificationStateForUser('ana', league);
  answer!([mapAppNotificationState('bruno__late', { notificationId: 'late', status: 'read' })]);
  await late;
  expect(marks.read()).not.toContain('late');
});

it('only asks for new marks at the next start, and in another league', async () => {
  await store('ana', 'first', 'read');
  const marks = await openMarks();
  const all = vi.spyOn(TestBed.inject(FirebaseReadService), 'getAppNotificationStatesForUser');
  const other = await TestBed.runInInjectionContext(() => injectDataService())();
  await other.upsertAppNotificationState({ userId: 'ana', leagueId: league, notificationId: 'new', status: 'read' });
  expect(idsOf(await openMarks()).read).toEqual(expect.arrayContaining(['first', 'new']));
  await marks.ensurePersistedNotificationStateForUser('ana', 'liga-noturna');
  expect(idsOf(marks).read).toEqual(expect.arrayContaining(['first', 'new']));
  expect(all).not.toHaveBeenCalled();
});

it('keeps the marks that another tab has read from the server, although it asks for them only once', async () => {
  const left = await openMarks();
  const phone = await TestBed.runInInjectionContext(() => injectDataService())();
  // Another one at the second try, in which the server already has the first.
  const notificationId = `on the phone ${Date.now()}`;
  await phone.upsertAppNotificationState({ userId: 'ana', leagueId: league, notificationId, status: 'deleted' });
  await openMarks();
  left.markNotificationAsDeleted('in the tab');
  vi.spyOn(TestBed.inject(FirebaseReadService), 'getAppNotificationStatesSince').mockResolvedValue([]);
  expect(idsOf(await openMarks()).deleted).toEqual(expect.arrayContaining(['in the tab', notificationId]));
});

it('asks for all marks again if the storage of the device was full', async () => {
  await store('ana', 'first', 'read');
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation((key) => {
    if (key.includes('Ids')) throw new Error('full');
  });
  await openMarks();
  full.mockRestore();
  expect(idsOf(await openMarks()).read).toContain('first');
});
