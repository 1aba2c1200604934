import { signal } from '@angular/core';

import { noteOpened, notePage, noteUser } from '../tools/whereabouts';
import { lateError, oneAtATime } from './one-at-a-time';

it('runs one action at a time, and shows its error until the next one', async () => {
  const error = signal<string | null>(null);
  const { busy, busyWith, run } = oneAtATime(error);
  let refuse = (_reason: Error): void => undefined;
  const first = run(() => new Promise((_resolve, reject) => (refuse = reject)), 'Não guardado.', 'a');
  expect([busy(), busyWith()]).toEqual([true, 'a']);
  const second = vi.fn();
  expect(await run(second, '')).toBe(false);
  expect(second).not.toHaveBeenCalled();
  refuse(new TypeError());
  expect([await first, error(), busy()]).toEqual([false, 'Não guardado.', false]);
  expect([await run(async () => undefined, ''), error()]).toEqual([true, null]);
});

it.each([
  ['another chat is open', ['b']],
  ['its chat is open again', ['b', 'a']],
])('leaves what is there alone and keeps an error if %s', async (_, next) => {
  const [error, chat] = [signal<string | null>(null), signal('a')];
  const { busy, run } = oneAtATime(error, chat);
  let refuse = (_reason: Error): void => undefined;
  const first = run(() => new Promise((_resolve, reject) => (refuse = reject)), 'Sem substituto.');
  for (const id of next) {
    chat.set(id);
    expect(busy()).toBe(false);
  }
  void run(() => new Promise(() => undefined), '');
  refuse(new TypeError());
  expect([await first, error(), lateError()]).toEqual([false, null, { text: 'Sem substituto.' }]);
  expect(busy()).toBe(true);
});

it('shows an error, and keeps it for users who have left the page', async () => {
  const error = signal<string | null>(null);
  const { run } = oneAtATime(error);
  const failAfter = (meanwhile: () => unknown) =>
    run(async () => {
      meanwhile();
      throw new TypeError();
    }, 'Não guardado.');
  const before = lateError();
  await failAfter(noteOpened);
  await failAfter(() => (noteUser(), notePage()));
  expect(lateError()).toBe(before);
  await failAfter(notePage);
  expect([error(), lateError()]).toEqual(['Não guardado.', { text: 'Não guardado.' }]);
});

it('tells an action whether its user has gone on', async () => {
  const record = signal('a');
  const { run } = oneAtATime(() => undefined, record);
  const closeMenu = noteOpened();
  const afterwards = async (meanwhile: () => unknown) => {
    let isStillHere: boolean | undefined;
    await run(async (isHere) => {
      await meanwhile();
      isStillHere = isHere();
    }, '');
    return isStillHere;
  };
  // The menu with the action closes after the tap, and the action may ask a question.
  expect(await afterwards(closeMenu)).toBe(true);
  expect(await afterwards(() => noteOpened()())).toBe(true);
  expect(await afterwards(noteOpened)).toBe(false);
  expect(await afterwards(() => record.set('b'))).toBe(false);
});
