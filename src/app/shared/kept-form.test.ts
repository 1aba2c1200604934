import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { KeptInputService } from '../core/session/kept-input';
import { CurrentUserService } from '../core/session/current-user.service';
import { keptForm } from './kept-form';

const signIn = (uid: string): void => {
  const users = TestBed.inject(CurrentUserService);
  users.setCurrentUser(
    users.profileFromFirebaseUser({ uid, email: `${uid}@clube.test`, displayName: uid, photoURL: null }),
  );
};
/** Starts the app again: only the browser's storage remains. */
function restart(uid = 'olga'): void {
  TestBed.resetTestingModule();
  signIn(uid);
}

const record = signal({ name: 'Rui', hours: new Set(['1 18:00']), end: undefined as string | undefined });
const open = (fields: () => object = record, isLoaded?: () => boolean) =>
  TestBed.runInInjectionContext(() => keptForm(fields as typeof record, () => 'coach clube rui', isLoaded));

beforeEach(() => {
  localStorage.clear();
  record.set({ name: 'Rui', hours: new Set(['1 18:00']), end: undefined });
  restart();
});

it('lays the edits of an earlier run over the record as it is now', () => {
  record.update((stored) => ({ ...stored, end: '2027-01-01' }));
  open().edit({ hours: new Set(['2 19:00', '2 19:30']), end: undefined });
  restart();
  record.update((stored) => ({ ...stored, name: 'Rui Sá' }));
  expect(open().value()).toEqual({ name: 'Rui Sá', hours: new Set(['2 19:00', '2 19:30']), end: undefined });
});

it.each<[string, (form: ReturnType<typeof open>) => unknown]>([
  ['a save', (form) => form.save(async () => undefined)],
  ['a discard', (form) => form.discard()],
  ['the old value', (form) => form.edit({ name: 'Rui' })],
  ['a sign-out', () => TestBed.inject(KeptInputService).forget()],
  ['the end of the record', () => TestBed.inject(KeptInputService).forget('rui')],
])('leaves nothing on the device after %s', async (_what, end) => {
  const form = open();
  form.edit({ name: 'Rui Lobo' });
  expect(Object.values(localStorage).join()).toContain('Rui Lobo');
  await end(form);
  expect(Object.values(localStorage).join()).not.toContain('Rui Lobo');
  expect([form.hasEdits(), TestBed.inject(KeptInputService).names()]).toEqual([false, []]);
});

it.each([
  ['while the form is open', () => undefined],
  ['also after a restart', restart],
])('shows later changes of other people if only the answer to a save was lost: %s', (_when, goOn) => {
  open().edit({ name: 'Rui Lobo', end: '2027-01-01' });
  record.update((stored) => ({ ...stored, name: 'Rui Lobo' }));
  goOn();
  const form = open();
  TestBed.tick();
  record.update((stored) => ({ ...stored, name: 'Rui Sá' }));
  TestBed.tick();
  expect(form.edits()).toEqual({ end: '2027-01-01' });
});

it('keeps an edit that equals a default while the record is loading', () => {
  const isLoaded = signal(true);
  open(record, isLoaded).edit({ name: '' });
  isLoaded.set(false);
  record.update((stored) => ({ ...stored, name: '' }));
  TestBed.tick();
  isLoaded.set(true);
  record.update((stored) => ({ ...stored, name: 'Rui' }));
  TestBed.tick();
  expect(open().edits()).toEqual({ name: '' });
});

it('shows nothing to another user, and drops edits that do not fit the form of a later release', () => {
  open().edit({ name: 'Rui Lobo' });
  restart('rita');
  expect(open().hasEdits()).toBe(false);
  restart();
  expect(open(() => ({ name: ['Rui', 'Lobo'] })).hasEdits()).toBe(false);
  restart();
  expect(open(() => ({ fullName: 'Rui' })).value()).toEqual({ fullName: 'Rui' });
});

it('works without storage', () => {
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError');
  });
  open().edit({ name: 'Rui Lobo' });
  expect(open().value().name).toBe('Rui Lobo');
});
