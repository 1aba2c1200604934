import { initializeApp } from 'firebase-admin/app';
import { getFirestore } from 'firebase-admin/firestore';
import { describe, expect, inject, it, vi } from 'vitest';

import { Documents, Draft } from '../documents/documents';
import { newRemovals, removeLater } from '../removals/removals';
import { texts } from '../documents/values';
import { openWorld } from '../functions/calls.fixture';
import { keepRecords } from '../records/records';
import { BusyDatabase } from '../testing/busy-database';
import { answering } from '../testing/document-emulator';
import { keepFollowing } from './following';
import { Known } from './known';
import { replay, type Sources, type Work } from './replay';
import { clearAway, refreshNear } from './clear-away';

const address = inject('hostedDatabase');

it.skipIf(!address)('resumes after an interruption, and keeps newer documents', async () => {
  await answering(address);
  process.env['FIRESTORE_EMULATOR_HOST'] = address;
  const database = getFirestore(initializeApp({ projectId: 'demo-clearing' }));
  const write = (ids: readonly number[], channelId: string, text = '') => {
    const batch = database.batch();
    for (const id of ids) batch.set(database.doc(`messages/${channelId}-${id}`), { channelId, text });
    return batch.commit();
  };
  const numbers = Array.from({ length: 450 }, (_, index) => index);
  await write(numbers, 'old');
  await write(numbers.slice(0, 3), 'other');
  const removal = database.doc('removals/league');
  // These ids are too many for one document, so the removal needs several.
  const others = Array.from({ length: 900 }, (_, index) => `${'nobody'.repeat(200)}-${index}`);
  const documents = [{ collection: 'messages', field: 'channelId', values: [...others, 'old'] }];
  const draft = new Draft(new Documents());
  removeLater(draft, 'league', { documents, folders: [{ folder: 'league' }] });
  const parts = database.batch();
  for (const { path, after } of draft.changes()) parts.set(database.doc(path), after!.fields);
  await parts.commit();
  await write([7, 1000], 'old', 'new');

  const folders: string[] = [];
  const emptyFolder = async ({ folder }: { folder: string }) => void folders.push(folder);
  const left = async () => (await database.collection('messages').get()).docs.map(({ id }) => id);
  const serve = () => Promise.reject(new Error('Unexpected call of serve.'));
  let pieces = 0;
  const stopped = await clearAway(await removal.get(), { serve, emptyFolder, isTimeUp: () => ++pieces > 31 });
  expect([stopped, folders]).toEqual([false, []]);
  expect((await left()).length).toBeGreaterThan(5);

  const heard = await removal.get();
  expect(await clearAway(heard, { serve, emptyFolder, isTimeUp: () => false })).toBe(true);
  // The event is delivered twice.
  expect(await clearAway(heard, { serve, emptyFolder, isTimeUp: () => false })).toBe(true);
  expect(await left()).toEqual(['old-1000', 'old-7', 'other-0', 'other-1', 'other-2']);
  expect([folders, (await removal.get()).exists]).toEqual([['league'], false]);
  expect((await removal.collection('rest').get()).size).toBe(0);
});

describe('a club of a thousand people', () => {
  const clubId = 'clube-marlume';
  const near = { clubIds: [clubId], leagueIds: [] };
  const numbers = Array.from({ length: 1000 }, (_, index) => index);
  const goOn = { isTimeUp: () => false };

  function openClub() {
    const { world } = openWorld();
    const draft = new Draft(world.documents);
    for (const number of numbers) {
      const [userId, leagueId] = [`p${number}`, 'liga-de-verao'];
      // Some players from older data are in a league without a card.
      if (number % 10 > 0) draft.set(`clubPlayers/${clubId}__${userId}`, { clubId, userId, accountStatus: 'active' });
      draft.set(`leagueMembers/${leagueId}__${userId}`, { leagueId, userId, role: 'player', status: 'active' });
    }
    keepRecords(draft, world);
    world.documents.apply(draft);
    const isOpen = (number: number) => texts(world.documents.get(`rights/p${number}`)?.fields['leagueIds']).length > 0;
    return { world, openTo: () => numbers.filter(isOpen).length };
  }

  it('closes for everyone immediately, and reopens within seconds although a commit fails', async () => {
    const { world, openTo } = openClub();
    const change = (status: string, follow: (draft: Draft) => void) => {
      const draft = new Draft(world.documents);
      draft.merge(`clubAccounts/${clubId}`, { status });
      follow(draft);
      world.documents.apply(draft);
    };
    expect(openTo()).toBe(1000);
    // Only the first commit has run, not the background work.
    change('suspended', (draft) => keepRecords(draft, world));
    expect(openTo()).toBe(0);
    expect(world.documents.get(`userClubAccess/p7/clubs/${clubId}`)?.fields).toMatchObject({ status: 'suspended' });
    change('active', () => undefined);

    vi.useFakeTimers();
    const database = new BusyDatabase(world);
    let commits = 0;
    const serve = async <T>(work: Work<T>) => {
      if (++commits === 60) throw new Error('cut');
      return (await database.transact(work)).answer;
    };
    const begun = Date.now();
    const first = refreshNear(near, { ...goOn, serve }).catch((error: Error) => error.message);
    await vi.advanceTimersByTimeAsync(20_000);
    expect(await first).toBe('cut');
    const took = { time: 0 };
    const second = refreshNear(near, { ...goOn, serve }).then(() => (took.time = Date.now() - begun - 20_000));
    await vi.advanceTimersByTimeAsync(20_000);
    await second;
    vi.useRealTimers();
    expect(openTo()).toBe(1000);
    expect(took.time).toBeLessThan(10_000);
  });
});

it('makes and removes an admin in one commit, also with thousands of archived channels', () => {
  const { world } = openWorld();
  const draft = new Draft(world.documents);
  const leagueId = 'liga-de-verao';
  for (let match = 0; match < 4000; match += 1) {
    const id = `${leagueId}__match__${leagueId}-season-1-division-1-round-1-match-${match}`;
    draft.set(`chats/${id}`, { leagueId, type: 'match', status: match < 3 ? 'active' : 'archived' });
  }
  world.documents.apply(draft);
  for (const [status, rows] of [
    ['active', 3],
    ['removed', 0],
  ] as const) {
    const change = new Draft(world.documents);
    change.set('clubAccounts/clube-marlume/members/nuno', { userId: 'nuno', role: 'club_admin', status });
    keepRecords(change, world);
    expect(change.changes().length).toBeLessThan(30);
    expect(newRemovals(world.documents.apply(change))).toEqual([]);
    expect(world.documents.find('chatChannelMemberships', { userId: 'nuno', channelType: 'match' })).toHaveLength(rows);
  }
});

it('reads none of the thousands of archived channels to take the rights of an admin or a player', async () => {
  const { world } = openWorld();
  const leagueId = 'liga-de-verao';
  const draft = new Draft(world.documents);
  for (let match = 0; match < 2000; match += 1) {
    const id = `${leagueId}__match__${leagueId}-season-1-division-1-round-1-match-${match}`;
    draft.set(`chats/${id}`, { leagueId, type: 'match', status: 'archived' });
    const row = { channelId: id, userId: 'rita', leagueIds: [leagueId], canRead: true, canManage: true };
    draft.set(`chatChannelMemberships/${id}__rita`, { ...row, channelStatus: 'archived' });
  }
  world.documents.apply(draft);
  for (const path of ['clubAccounts/clube-marlume/members/rita', 'clubPlayers/clube-marlume__player__ana']) {
    const before = world.documents.get(path)!;
    const removal = new Draft(world.documents);
    removal.remove(path);
    world.documents.apply(removal);
    const known = new Known();
    let read = 0;
    const sources: Sources = {
      read: ({ paths, searches, counts, accounts }) => {
        for (const one of paths) known.learnDocument(one, world.documents.get(one));
        for (const search of searches.values()) {
          const found = world.documents.find(search.collection, search.wanted);
          known.learnFound(search, found);
          read += found.length;
        }
        for (const search of counts.values())
          known.learnCount(search, world.documents.count(search.collection, search.wanted));
        for (const key of accounts) known.learnAccount(key, world.accounts.get(key));
        read += paths.size;
        return Promise.resolve();
      },
      make: () => Promise.resolve(''),
    };
    await replay(known, sources, keepFollowing({ id: path, change: { path, before, after: undefined } }));
    expect(read).toBeLessThan(600);
  }
});
