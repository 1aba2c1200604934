import { expect, test } from 'vitest';

import { World } from '../world';
import type { AnswerChange } from './live-queries';
import { readQuery } from './query';
import type { Fields } from './values';
import { Names } from './wire';

const newestTwo = readQuery(new Names('club'), '', {
  from: [{ collectionId: 'messages' }],
  where: { fieldFilter: { field: { fieldPath: 'channelId' }, op: 'EQUAL', value: { stringValue: 'a' } } },
  orderBy: [{ field: { fieldPath: 'sequence' }, direction: 'DESCENDING' }],
  limit: 2,
});

function channel() {
  const world = new World('club');
  const write = (id: string, fields: Fields) => world.serve((draft) => draft.set(`messages/${id}`, fields));
  const remove = (id: string) => world.serve((draft) => draft.remove(`messages/${id}`));
  for (const sequence of [1, 2, 3]) write(`m${sequence}`, { channelId: 'a', sequence });
  return { world, write, remove, live: world.liveQueries.get(newestTwo) };
}

/** Returns the changes as short texts: "+m3" was added or changed, "-m1" was removed, ">m2" was pushed out. */
const told = (changes: readonly AnswerChange[] | undefined) =>
  changes
    ?.map(({ path, document, isPushedOut }) => `${document ? '+' : isPushedOut ? '>' : '-'}${path.slice(9)}`)
    .sort();

test('sends only changes of the result of a query with a limit', () => {
  const { write, remove, live } = channel();
  const news: (string[] | undefined)[] = [];
  live.listen((changes) => news.push(told(changes)));

  write('m4', { channelId: 'a', sequence: 4 });
  write('x', { channelId: 'b', sequence: 9 });
  write('m1', { channelId: 'a', sequence: 1, edited: true });
  remove('m3');
  write('m4', { channelId: 'b', sequence: 4 });

  expect(news).toEqual([
    ['+m4', '>m2'],
    ['+m2', '-m3'],
    ['+m1', '-m4'],
  ]);
});

test('sends only missed changes after a reconnect', () => {
  const { world, write, remove, live } = channel();
  const stop = live.listen(() => undefined);
  const left = world.documents.version;
  write('m4', { channelId: 'a', sequence: 4 });
  // Without listeners, the query is paused.
  stop();
  remove('m4');
  write('m2', { channelId: 'a', sequence: 2, edited: true });

  live.listen(() => undefined);
  expect(told(live.changesSince(left))).toEqual(['+m2', '-m4']);
  expect(live.changesSince(left - 1_000_000_000)).toBeUndefined();
  expect(
    live
      .current()
      .map(({ id }) => id)
      .sort(),
  ).toEqual(['m2', 'm3']);
});
