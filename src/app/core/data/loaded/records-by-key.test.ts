import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, it } from 'vitest';

import { CodedError } from '../../connection/failure.rules';
import { isKnown, LoadFailure } from '../live-records';
import type { FollowIds, ResultCallbacks } from '../record-reader';
import { RecordsByKey } from './records-by-key';

interface Place {
  readonly id: string;
  readonly division: string;
}

let places: RecordsByKey<Place>;
let queries: { readonly ids: readonly string[]; readonly callbacks: ResultCallbacks<Place> }[];
const follow: FollowIds<Place> = (ids, ...callbacks) => {
  queries.push({ ids, callbacks });
  return () => undefined;
};
const held = (division: string) => places.of(division).map(({ id }) => id);
const isRead = (division: string) => isKnown(places.answerOf(division));

beforeEach(() => {
  queries = [];
  places = TestBed.runInInjectionContext(() => new RecordsByKey<Place>('places', ({ division }) => division, follow));
});

it('follows keys that are loaded together with one query, and each key only once', async () => {
  const loaded = Promise.all([places.load('first'), places.load('second')]);
  await Promise.resolve();
  const [found] = queries[0]!.callbacks;
  found([
    { id: 'ana', division: 'first' },
    { id: 'eva', division: 'second' },
  ]);
  await loaded;
  await places.load('first');
  expect(queries.map(({ ids }) => ids)).toEqual([['first', 'second']]);
  found([{ id: 'eva', division: 'first' }]);
  expect([held('first'), held('second')]).toEqual([['eva'], []]);
});

it('keeps a change of this device until the next live answer', async () => {
  void places.load('first');
  await Promise.resolve();
  const [found] = queries[0]!.callbacks;
  found([{ id: 'eva', division: 'first' }]);
  places.put('first', [{ id: 'ana', division: 'first' }], false);
  expect(held('first')).toEqual(['ana']);
  found([{ id: 'eva', division: 'first' }]);
  expect([held('first'), isRead('first')]).toEqual([['eva'], true]);
});

it('keeps its records when the connection is lost, and restarts after any other failure', async () => {
  const loaded = places.load('first');
  await Promise.resolve();
  const [found, failed] = queries[0]!.callbacks;
  failed(new CodedError('unavailable'));
  await loaded;
  expect(isRead('first')).toBe(false);
  found([{ id: 'ana', division: 'first' }]);
  failed(new CodedError('unavailable'));
  expect([isRead('first'), held('first')]).toEqual([true, ['ana']]);

  failed(new CodedError('permission-denied'));
  expect([isRead('first'), held('first')]).toEqual([false, []]);
  void places.load('first');
  await Promise.resolve();
  expect(queries).toHaveLength(2);
});

it('has no answer for a key before the server responds, even if records were added', async () => {
  places.upsert({ id: 'rui', division: 'first' });
  expect(places.answerOf('first')).toBeUndefined();
  void places.load('first');
  await Promise.resolve();
  const [, failed] = queries[0]!.callbacks;
  failed(new CodedError('internal'));
  places.upsert({ id: 'rui', division: 'first' });
  places.replace(({ id }) => id === 'rui', [{ id: 'rui', division: 'first' }]);
  expect(places.answerOf('first')).toBeInstanceOf(LoadFailure);

  void places.load('first');
  await Promise.resolve();
  queries[1]!.callbacks[0]([]);
  expect(places.answerOf('first')).toEqual([]);
});

it('takes the answer of a query that was refused first', async () => {
  const loaded = places.load('first');
  await Promise.resolve();
  const [found, failed] = queries[0]!.callbacks;
  failed(new CodedError('permission-denied'));
  await loaded;
  expect(isRead('first')).toBe(false);
  found([{ id: 'ana', division: 'first' }]);
  expect([isRead('first'), held('first')]).toEqual([true, ['ana']]);
});
