import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { refusal } from '../../../testing/refusals';
import { FirebaseAuthService } from './firebase-auth.service';
import { outbox } from './outbox';

afterEach(() => localStorage.clear());

interface Note {
  readonly text: string;
}
const openTab = (send: () => Promise<void>, user = () => 'ana', isOpen = () => true) =>
  TestBed.runInInjectionContext(() => {
    const tab = outbox<Note>({ name: 'test-outbox', user, isOpen });
    tab.sendWith(send);
    return tab;
  });
/** The lock is free once all others have had their turn. */
const allTurns = () => navigator.locks.request('test-outbox ana 1', () => undefined);

it('sends an entry once, although two tabs know it and the profile of its user changes', async () => {
  const user = signal({ id: 'ana', name: 'Ana' });
  let store: () => void = () => undefined;
  const send = vi.fn(() => new Promise<void>((resolve) => (store = resolve)));
  const one = openTab(send, () => user().id);
  const sending = one.deliver(one.add('1', { text: 'Olá' }), send);
  openTab(send);
  TestBed.tick();
  await vi.waitFor(() => expect(send).toHaveBeenCalled());
  user.set({ id: 'ana', name: 'Ana Reis' });
  TestBed.tick();
  store();
  await sending;
  await allTurns();
  expect(send).toHaveBeenCalledOnce();
});

it('keeps the order of a queue, also if others are faster for a long time', async () => {
  const sent: string[] = [];
  let conflicts = 3;
  const tab = TestBed.runInInjectionContext(() =>
    outbox<Note>({ name: 'test-outbox', user: () => 'ana', isOpen: () => true, queueOf: () => 'chat' }),
  );
  const send = async ({ text }: Note): Promise<void> => {
    if (conflicts-- > 0) throw refusal('aborted');
    sent.push(text);
  };
  await Promise.all(['Um', 'Dois'].map((text) => tab.deliver(tab.add(text, { text }), send)));
  expect(sent).toEqual(['Um', 'Dois']);
});

it('keeps the order of entries when the user has read about one of them', () => {
  const tab = openTab(() => new Promise(() => undefined));
  const [first] = ['Um', 'Dois'].map((text) => tab.add(text, { text }));
  tab.markAsRead(first!);
  expect(tab.sent().map(({ text }) => text)).toEqual(['Um', 'Dois']);
});

it('shows the next user nothing when the author of an entry has read about its refusal', () => {
  const user = signal('ana');
  const tab = openTab(() => new Promise(() => undefined), user);
  const entry = tab.add('1', { text: 'Olá' });
  user.set('rui');
  tab.markAsRead(entry);
  expect(tab.sent()).toEqual([]);
});

it('lets another tab send what a suspended one has not sent', async () => {
  const [left, send] = [vi.fn(() => new Promise<void>(() => undefined)), vi.fn(async () => undefined)];
  openTab(left).add('1', { text: 'Olá' });
  TestBed.tick();
  await vi.waitFor(() => expect(left).toHaveBeenCalled());
  dispatchEvent(new Event('pagehide'));
  openTab(send);
  TestBed.tick();
  await vi.waitFor(() => expect(localStorage).toHaveLength(0));
  dispatchEvent(new Event('pageshow'));
  await allTurns();
  expect([left, send].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});

it('sends what an earlier release has left on the device', async () => {
  localStorage.setItem('test-outbox ana 1', JSON.stringify({ text: 'Olá', key: 'test-outbox ana 1', place: 5 }));
  const send = vi.fn(async () => undefined);
  const tab = openTab(send);
  TestBed.tick();
  await vi.waitFor(() => expect(tab.sent()).toEqual([]));
  expect(send).toHaveBeenCalledOnce();
  expect(localStorage).toHaveLength(0);
});

it.each([
  ['restored after a restart', false],
  ['shown by the page that sends it', true],
])('sends an entry, %s, that is refused while its club is closed, when the club is open again', async (_, isShown) => {
  const isOpen = signal(true);
  const sent: string[] = [];
  const refused = vi.fn(() => isOpen.set(false));
  const send = async ({ text }: Note): Promise<void> => {
    if (sent.length === 0 && refused.mock.calls.length === 0) {
      refused();
      throw refusal('permission-denied');
    }
    sent.push(text);
  };
  const tab = TestBed.runInInjectionContext(() =>
    outbox<Note>({ name: 'test-outbox', user: () => 'ana', isOpen, queueOf: () => 'chat' }),
  );
  const entries = ['Um', 'Dois'].map((text) => tab.add(text, { text }));
  if (isShown) for (const entry of entries) void tab.deliver(entry, send, () => true);
  else TestBed.runInInjectionContext(() => tab.sendWith(send));
  TestBed.tick();
  await vi.waitFor(() => expect(refused).toHaveBeenCalled());
  await new Promise((resolve) => setTimeout(resolve, 50));
  TestBed.tick();
  expect(tab.sent().map(({ text, refusal: why }) => [text, why])).toEqual([
    ['Um', undefined],
    ['Dois', undefined],
  ]);
  isOpen.set(true);
  TestBed.tick();
  await vi.waitFor(() => expect(sent).toEqual(['Um', 'Dois']));
});

it('sends an entry that the device can not store', async () => {
  vi.spyOn(Storage.prototype, 'setItem').mockImplementationOnce(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  const send = vi.fn(async () => undefined);
  const tab = openTab(send);
  const entry = tab.add('1', { text: 'Olá' });
  expect(entry.isLoose).toBe(true);
  await tab.deliver(entry, send);
  TestBed.tick();
  await allTurns();
  expect(send).toHaveBeenCalledOnce();
  expect(tab.sent()).toEqual([]);
});

it('keeps a refused entry on a device that is too full for the reason', async () => {
  vi.spyOn(TestBed.inject(FirebaseAuthService), 'isConfigured').mockReturnValue(false);
  const refuse = () => Promise.reject<void>(refusal('permission-denied'));
  const tab = openTab(refuse);
  const entry = tab.add('1', { text: 'Olá' });
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  await tab.deliver(entry, refuse).catch(() => undefined);
  full.mockRestore();
  expect(tab.sent()[0]?.refusal).toBeDefined();
  expect(JSON.parse(localStorage.getItem('test-outbox ana 1')!)).toMatchObject({ text: 'Olá' });
});
