import { TestBed } from '@angular/core/testing';
import { signInWithEmailAndPassword } from 'firebase/auth';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { openPlayer } from '../../../testing/player';
import { serverTime } from '../data/document';
import { DocumentStore } from '../data/document-store';
import { FirebaseReadService } from '../data/firebase-read.service';
import { requireAuth } from './accounts';
import { awaitsRows, isChangeLate } from './late-rows';
import { callServerFunction } from './server-functions';

// Much longer than the rows take, so that the tests also pass on a busy machine.
const longestWait = 15_000;
openWorld({ rowsTake: longestWait });
const match = 'matches/liga-de-verao-season-1-division-1-round-9-match-1';
const asksForDate = { status: 'requested', requestedByUserId: 'ana', requestedByName: 'Ana Reis' };
const refused = { code: 'permission-denied' };

const signIn = (uid: string) => signInWithEmailAndPassword(requireAuth(), `${uid}@clube.test`, 'Padel2026');
const store = () => TestBed.inject(DocumentStore);
const ask = () => store().write(match, { rescheduleMeta: asksForDate, updatedAt: serverTime });

/** Writes as olga from another device. Ana signs in here first, because that may take longer than the rows. */
const storesElsewhere = async (device: string, path: string, fields: Readonly<Record<string, unknown>>) => {
  const elsewhere = (await openPlayer('olga', device)).get(DocumentStore);
  await signIn('ana');
  await elsewhere.write(path, fields);
};

/** Sets the clock forward, as if the device had received no new data for so long. */
const passLongestWait = () => {
  const later = longestWait + Date.now() - performance.now();
  vi.spyOn(Date, 'now').mockImplementation(() => performance.now() + later);
};
afterEach(() => vi.restoreAllMocks());

beforeEach(async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  await hook('POST', 'late-rows', { milliseconds: 4000 });
  await signIn('olga');
});

it('lets a player act in a new match before its rows exist', async () => {
  const { data } = await hook<{ data: object }>(
    'GET',
    'documents/matches/liga-de-verao-season-1-division-1-round-2-match-1',
  );
  const {
    people: _,
    playerIds: __,
    playerUserIds: ___,
    firestoreUpdatedAt: ____,
    ...fields
  } = data as Record<string, unknown>;
  const shown = vi.fn();
  const { divisionId } = fields;
  await signIn('ana');
  const stop = store().listen({ collection: 'matches', where: [['divisionId', '==', divisionId]] }, shown, shown);
  await vi.waitFor(() => expect(shown).toHaveBeenCalledOnce());
  passLongestWait();
  await storesElsewhere('phone', match, { ...fields, status: 'scheduled', updatedAt: serverTime });
  await vi.waitFor(() => expect(shown).toHaveBeenCalledTimes(2));
  const asking = ask();
  await vi.waitFor(() => expect(isChangeLate()).toBe(true));
  await asking;
  expect(isChangeLate()).toBe(false);
  stop();
});

it('opens a new channel to its members, also for a listener that started too early', async () => {
  const id = 'clube-marlume__custom__circle';
  const { data } = await hook<{ data: object }>('GET', 'documents/chats/clube-marlume__global');
  const fields = { type: 'custom', accessMode: 'players', allowedUserIds: ['ana'], messageCount: 0 };
  await storesElsewhere('tablet', `chats/${id}`, { ...data, id, ...fields });
  const [heard, failed] = [vi.fn(), vi.fn()];
  const stop = store().listenToDocument(`chats/${id}`, heard, failed);
  const reading = store().read(`chats/${id}`);
  await vi.waitFor(() => expect(awaitsRows()).toBe(true));
  expect(await reading).toMatchObject({ id });
  await vi.waitFor(() => expect(heard).toHaveBeenCalled());
  // `awaitsRows` changes shortly after the answer is delivered.
  await vi.waitFor(() => expect(awaitsRows()).toBe(false));
  expect(failed).not.toHaveBeenCalled();
  stop();
});

it('refuses after the longest wait, and the next attempt at once', async () => {
  await signIn('bruno');
  const begun = Date.now();
  await expect(ask()).rejects.toMatchObject(refused);
  expect(Date.now() - begun).toBeGreaterThanOrEqual(longestWait);
  const again = Date.now();
  await expect(ask()).rejects.toMatchObject(refused);
  expect(Date.now() - again).toBeLessThan(longestWait / 2);
});

it('refuses at once if the device has received no new data for a while', async () => {
  await signIn('bruno');
  await store().read('users/bruno');
  passLongestWait();
  const begun = performance.now();
  await expect(ask()).rejects.toMatchObject(refused);
  expect(performance.now() - begun).toBeLessThan(longestWait / 2);
});

it('does not wait for the leagues of a suspended club', async () => {
  const path = 'documents/clubAccounts/clube-marlume';
  const { data } = await hook<{ data: object }>('GET', path);
  await hook('PUT', path, { ...data, status: 'suspended' });
  await signIn('ana');
  const begun = Date.now();
  expect(await TestBed.inject(FirebaseReadService).getAccessibleLeagues('ana')).toEqual([]);
  expect(Date.now() - begun).toBeLessThan(longestWait);
});

it('accepts a refusal at once if the same request succeeded before', async () => {
  const list = () => callServerFunction('listClubJoinRequests', { clubId: 'clube-marlume' });
  await list();
  await hook('POST', 'fail', { call: 'listClubJoinRequests', code: 'permission-denied', times: 100 });
  const begun = Date.now();
  await expect(list()).rejects.toMatchObject({ code: 'functions/permission-denied' });
  expect(Date.now() - begun).toBeLessThan(longestWait / 2);
});
