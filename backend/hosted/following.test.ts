import { afterEach, beforeEach, expect, it, vi } from 'vitest';

import type { Fields } from '../documents/values';
import { openWorld } from '../functions/calls.fixture';
import type { Marks } from '../records/marked-changes';
import { BusyDatabase } from '../testing/busy-database';
import { follow } from './following';
import { Marker } from './marker';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('marks again what could not be marked, though the rows stand by then', async () => {
  const { world, put } = openWorld();
  const database = new BusyDatabase(world);
  const path = 'messages/new';
  const mentions = [{ leagueId: 'liga-de-verao', userId: 'bruno' }];
  put(path, { channelId: 'liga-de-verao__division-1', text: 'Olá', senderUserId: 'ana', mentions });
  const change = { path, before: undefined, after: world.documents.get(path) };

  const marked: Marks[] = [];
  const mark = async (marks: Marks) => {
    if (marked.push(marks) === 1) throw new Error('cut');
  };
  const serve: Parameters<typeof follow>[1]['serve'] = async (work) => (await database.transact(work)).answer;
  const first = follow(change, { serve, mark }).catch((error: Error) => error.message);
  await vi.advanceTimersByTimeAsync(2000);
  expect(await first).toBe('cut');
  const second = follow(change, { serve, mark });
  await vi.advanceTimersByTimeAsync(2000);
  await second;
  expect(marked[0]?.get('liga-de-verao')?.size).toBe(1);
  expect(marked[1]).toEqual(marked[0]);
});

it('stores many marks at once, and none for what has changed since', async () => {
  const written: Fields[] = [];
  let answer = (): void => undefined;
  const marker = new Marker((_, fields) => {
    written.push(fields);
    return new Promise<void>((resolve) => (answer = resolve));
  });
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
