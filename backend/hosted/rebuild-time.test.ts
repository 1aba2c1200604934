import { afterEach, beforeEach, expect, it, vi } from 'vitest';

import { Draft } from '../documents/documents';
import { beginning, isRebuilt, rebuildNextRows, type HostedRows } from '../records/rebuild-rows';
import { laySeed } from '../seeds/cached-seeds';
import { BusyDatabase } from '../testing/busy-database';
import { World } from '../world';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('rebuilds the rows of a large club within seconds, and writes none of them twice', async () => {
  const world = new World('rebuild');
  laySeed(world, 'grande');
  const rows = () =>
    new Map(world.documents.all().map(({ path, fields: { updatedAt: _, ...fields } }) => [path, fields]));
  const before = rows();
  const draft = new Draft(world.documents);
  for (const path of before.keys()) {
    if (/^(rights|userClubAccess|chatChannelMemberships|clubPeople)\//.test(path)) draft.remove(path);
  }
  world.documents.apply(draft);

  const database = new BusyDatabase(world);
  const hosted: HostedRows = {
    idsAfter: (collection, after, count) =>
      Promise.resolve(
        world.documents
          .list(collection)
          .flatMap(({ id }) => (id > after ? id : []))
          .slice(0, count),
      ),
    count: (collection) => Promise.resolve(world.documents.count(collection, {})),
    serve: async (work) => void (await database.transact(work)),
    setAside: (path, error) => expect.fail(`${path}: ${String(error)}`),
  };
  const begun = Date.now();
  let progress = beginning;
  const rebuild = async () => {
    while (!isRebuilt(progress)) progress = await rebuildNextRows(hosted, progress);
    return Date.now() - begun;
  };
  const time = rebuild();
  while (!isRebuilt(progress)) await vi.advanceTimersByTimeAsync(100);
  expect(await time).toBeLessThan(20_000);
  expect(Math.max(...database.writes.values())).toBe(1);
  expect(rows()).toEqual(before);
});
