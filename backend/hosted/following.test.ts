import { afterEach, beforeEach, expect, it, vi } from 'vitest';

import { Draft } from '../documents/documents';
import type { Fields } from '../documents/values';
import { openWorld } from '../functions/calls.fixture';
import type { Marks } from '../records/marked-changes';
import type { SentPush } from '../records/record-world';
import { BusyDatabase } from '../testing/busy-database';
import { follow, keepFollowing, type Follower } from './following';
import { Known, type Questions } from './known';
import { Marker } from './marker';
import { replay } from './replay';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('marks again what could not be marked, though the rows stand by then, and tells nobody twice', async () => {
  const { world, put } = openWorld();
  const database = new BusyDatabase(world);
  const path = 'messages/new';
  put('users/bruno/pushTokens/t', { token: 'phone', enabled: true });
  const mentions = [{ leagueId: 'liga-de-verao', userId: 'bruno' }];
  const channelId = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
  // As the app writes it: nothing follows yet.
  const draft = new Draft(world.documents);
  draft.set(path, { channelId, text: 'Olá', senderUserId: 'ana', mentions });
  world.documents.apply(draft);
  const news = { id: 'news', change: { path, before: undefined, after: world.documents.get(path) } };

  const marked: Marks[] = [];
  const mark = async (marks: Marks) => {
    if (marked.push(marks) === 1) throw new Error('cut');
  };
  const pushes: SentPush[] = [];
  const serve: Follower['serve'] = async (work) => {
    const outcome = await database.transact(work);
    pushes.push(...outcome.pushes);
    return outcome.answer;
  };
  const first = follow(news, { serve, mark }).catch((error: Error) => error.message);
  await vi.advanceTimersByTimeAsync(2000);
  expect(await first).toBe('cut');
  const second = follow(news, { serve, mark });
  await vi.advanceTimersByTimeAsync(2000);
  await second;
  expect(marked[0]?.get('lastChanges/liga-de-verao')?.size).toBe(1);
  expect(marked[1]).toEqual(marked[0]);
  expect(pushes.map(({ to }) => to)).toEqual(['phone']);
});

it('takes nobody for new in a channel while the search for those who are in it has no answer', async () => {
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

it('stores many marks at once, and none for what has changed since', async () => {
  const written: Fields[] = [];
  let answer = (): void => undefined;
  const layOver = (_: string, fields: Fields) => {
    written.push(fields);
    return new Promise<void>((resolve) => (answer = resolve));
  };
  const marker = new Marker({ layOver, serve: async () => undefined });
  const isStored = [false, false, false];
  const mark = (index: number, name: string) =>
    void marker.mark(new Map([['liga', new Set([name])]])).then(() => (isStored[index] = true));
  mark(0, 'm1');
  mark(1, 'm2');
  await vi.advanceTimersByTimeAsync(1000);
  // The write is on its way: it can't speak for what changes now.
  mark(2, 'm1');
  await vi.advanceTimersByTimeAsync(1000);
  expect(written.map((fields) => Object.keys(fields))).toEqual([['m1', 'm2']]);
  answer();
  await vi.advanceTimersByTimeAsync(1000);
  expect(isStored).toEqual([true, true, false]);
  answer();
  await vi.advanceTimersByTimeAsync(0);
  expect(isStored).toEqual([true, true, true]);
  expect(written[1]?.['m1']).not.toBe(written[0]?.['m1']);
});
