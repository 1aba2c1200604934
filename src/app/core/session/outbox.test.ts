import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { outbox } from './outbox';

afterEach(() => localStorage.clear());

it('does not send a running entry again when the profile of its user changes', () => {
  const user = signal({ id: 'ana', name: 'Ana' });
  const send = vi.fn(() => new Promise<void>(() => undefined));
  TestBed.runInInjectionContext(() => {
    const sent = outbox<{ readonly text: string }>(
      'test-outbox',
      () => user().id,
      () => true,
    );
    sent.resend(send);
    void sent.deliver(sent.add('1', { text: 'Olá' })!, send);
  });
  TestBed.tick();
  user.set({ id: 'ana', name: 'Ana Reis' });
  TestBed.tick();
  expect(send).toHaveBeenCalledOnce();
});
