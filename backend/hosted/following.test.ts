import { afterEach, beforeEach, expect, it, vi } from 'vitest';

import { Draft } from '../documents/documents';
import type { Fields } from '../documents/values';
import { openWorld } from '../functions/calls.fixture';
import type { ClubPeople } from '../records/club-people';
import type { SentPush } from '../records/record-world';
import { BusyDatabase } from '../testing/busy-database';
import { follow, isIrrelevant, keepFollowing, type Follower } from './following';
import { Known, type Questions } from './known';
import { measureFollowing } from './meter';
import { PeopleWriter } from './people-writer';
import { replay } from './replay';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('retries writing people after a failure, without sending a push twice', async () => {
  const { world, put } = openWorld();
  const database = new BusyDatabase(world);
  const path = 'messages/new';
  put('users/bruno/pushTokens/t', { token: 'phone', enabled: true });
  const mentions = [{ leagueId: 'liga-de-verao', userId: 'bruno' }];
  const channelId = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
  // Stored without triggers, like a write of the app.
  const draft = new Draft(world.documents);
  draft.set(path, { channelId, text: 'Olá', senderUserId: 'ana', mentions });
  world.documents.apply(draft);
  const news = { id: 'news', change: { path, before: undefined, after: world.documents.get(path) } };

  const written: ClubPeople[] = [];
  const writePeople = async (people: ClubPeople) => {
    if (written.push(people) === 1) throw new Error('cut');
  };
  const pushes: SentPush[] = [];
  const serve: Follower['serve'] = async (work) => {
    const outcome = await database.transact(work);
    pushes.push(...outcome.pushes);
    return outcome.answer;
  };
  const first = follow(news, { serve, writePeople }).catch((error: Error) => error.message);
  await vi.advanceTimersByTimeAsync(2000);
  expect(await first).toBe('cut');
  const second = follow(news, { serve, writePeople });
  await vi.advanceTimersByTimeAsync(2000);
  await second;
  expect(written).toHaveLength(2);
  expect(pushes.map(({ to }) => to)).toEqual(['phone']);
});

it.each<[string, Fields]>([
  ['chats/clube-marlume__global', { messageCount: 9, lastMessageText: 'Olá' }],
  ['leagues/liga-de-verao', { setupUpdatedAt: 'now' }],
  ['clubPlayers/clube-marlume__player__ana', { gender: 'female' }],
  ['users/ana', { language: 'en-GB' }],
  ['penalties/new', { points: 1 }],
])('skips a write that affects no rows: %s', (path, fields) => {
  const draft = new Draft(openWorld().world.documents);
  draft.merge(path, fields);
  expect(draft.changes().map(isIrrelevant)).toEqual([true]);
});

it('reads only the row of the sender in a channel with its first message', async () => {
  const { world } = openWorld();
  const draft = new Draft(world.documents);
  const channelId = 'clube-marlume__global';
  draft.set('messages/new', { channelId, schemaVersion: 2, sequence: 1, text: 'Olá', senderUserId: 'ana' });
  const [change] = world.documents.apply(draft);
  expect((await measureFollowing(world, change!)).read).toBeLessThanOrEqual(6);
});

it('adds no one to a channel before its current people are known', async () => {
  const { world, put } = openWorld();
  const path = 'chats/grupo';
  const group = { leagueId: 'liga-de-verao', type: 'custom', status: 'active', accessMode: 'selected_users' };
  put(path, { ...group, allowedUserIds: ['ana', 'bruno'] });
  const after = world.documents.get(path);
  const known = new Known();
  const searched: string[] = [];
  const read = async ({ paths, searches, counts, accounts }: Questions) => {
    const rest = [...searches.values()].filter(({ collection }) => collection !== 'chatChannelMemberships');
    const isLast = paths.size + rest.length + counts.size + accounts.size === 0;
    for (const id of paths) known.learnDocument(id, world.documents.get(id));
    for (const key of accounts) known.learnAccount(key, world.accounts.get(key));
    for (const search of isLast ? searches.values() : rest) {
      searched.push(search.collection);
      known.learnFound(search, world.documents.find(search.collection, search.wanted));
    }
  };
  const news = { id: 'news', change: { path, before: undefined, after } };
  const { changes } = await replay(known, { read, make: async () => '' }, keepFollowing(news));
  expect(searched).toContain('chatChannelMemberships');
  expect(searched).not.toContain('users/ana/chatChannelPreferences');
  expect(changes.filter((change) => change.path.startsWith('chatChannelMemberships/'))).toEqual([]);
});

it('combines the people of many events in one write, and later ones in the next', async () => {
  let writes = 0;
  let answer = (): void => undefined;
  const serve = () => {
    writes += 1;
    return new Promise<void>((resolve) => (answer = resolve));
  };
  const writer = new PeopleWriter(serve);
  const isStored = [false, false, false];
  const write = (index: number, userId: string) =>
    void writer.write(new Map([['clubPeople/clube', new Set([userId])]])).then(() => (isStored[index] = true));
  write(0, 'ana');
  write(1, 'bruno');
  await vi.advanceTimersByTimeAsync(1000);
  // This change comes too late for the running write, which may have read the account already.
  write(2, 'ana');
  await vi.advanceTimersByTimeAsync(1000);
  expect(writes).toBe(1);
  answer();
  await vi.advanceTimersByTimeAsync(1000);
  expect([writes, ...isStored]).toEqual([2, true, true, false]);
  answer();
  await vi.advanceTimersByTimeAsync(0);
  expect(isStored).toEqual([true, true, true]);
});
