import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

import { rememberedAnswers } from '../remembered-answers';
import { RecordsByKey } from './records-by-key';

interface Place {
  readonly id: string;
  readonly division: string;
}

let places: RecordsByKey<Place>;
const held = (division: string) => places.of(division).map(({ id }) => id);
const answer = (division: string, ...ids: string[]) => Promise.resolve(ids.map((id) => ({ id, division })));

beforeEach(() => {
  places = TestBed.runInInjectionContext(() => new RecordsByKey<Place>('places', ({ division }) => division));
});
afterEach(() => vi.restoreAllMocks());

it('asks again after the start for what the device had remembered, unless somebody has', async () => {
  let confirm = (): void => undefined;
  vi.spyOn(rememberedAnswers, 'whenConfirmed').mockReturnValue(new Promise((resolve) => (confirm = resolve)));
  const isOpen = vi.spyOn(rememberedAnswers, 'isOpen').mockReturnValue(true);
  const [pool, first] = [vi.fn(), vi.fn()];
  pool.mockReturnValueOnce(answer('pool', 'bia')).mockReturnValue(answer('pool'));
  first.mockReturnValue(answer('first', 'eva'));
  await Promise.all([places.load('pool', pool), places.load('first', first)]);
  expect(held('pool')).toEqual(['bia']);
  isOpen.mockReturnValue(false);
  await places.load('first', first);
  confirm();
  await expect.poll(() => held('pool')).toEqual([]);
  expect([pool, first].map(({ mock }) => mock.calls.length)).toEqual([2, 2]);
});

it('asks again for what turns out to be old, and for nothing else', async () => {
  const [pool, first] = [vi.fn(), vi.fn()];
  pool.mockReturnValueOnce(answer('pool', 'bia')).mockReturnValue(answer('pool', 'rui'));
  first.mockReturnValue(answer('first', 'eva'));
  const heard = vi.spyOn(rememberedAnswers, 'whenOutdated');
  places = TestBed.runInInjectionContext(() => new RecordsByKey<Place>('places', ({ division }) => division));
  await Promise.all([places.load('pool', pool), places.load('first', first)]);
  heard.mock.lastCall![0](['pool', 'elsewhere']);
  await expect.poll(() => held('pool')).toEqual(['rui']);
  expect(first).toHaveBeenCalledOnce();
});

it('keeps the answer to the later question, and nobody in two places', async () => {
  let arrive = (_: Promise<Place[]>): void => undefined;
  const slow = places.load('pool', () => new Promise((resolve) => (arrive = resolve)));
  await places.load('first', () => answer('first', 'bia'));
  arrive(answer('pool', 'bia', 'rui'));
  await slow;
  expect([held('pool'), held('first')]).toEqual([['rui'], ['bia']]);

  const slower = places.load('pool', () => new Promise((resolve) => (arrive = resolve)));
  await places.load('pool', () => answer('pool', 'bia'));
  arrive(answer('pool', 'rui'));
  await slower;
  expect([held('pool'), held('first')]).toEqual([['bia'], []]);
});
