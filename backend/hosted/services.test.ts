import { initializeApp } from 'firebase-admin/app';
import { expect, it, vi } from 'vitest';

import type { SentPush } from '../records/record-world';
import { accounts, sendPushes } from './services';

const refusals: Readonly<Record<string, string>> = {
  old: 'messaging/registration-token-not-registered',
  refused: 'messaging/third-party-auth-error',
};
vi.mock('firebase-admin/messaging', () => ({
  getMessaging: () => ({
    sendEach: async (messages: readonly { token: string }[]) => ({
      responses: messages.map(({ token }) => (refusals[token] ? { error: { code: refusals[token] } } : {})),
    }),
  }),
}));

initializeApp();

it('returns the pushes to invalid tokens, also to those of earlier releases on iPhones, and logs other failures', async () => {
  const told = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const apple = '740F4707BEBCF74F9B7C25D48E3358945F6AA01DA5DDB387462C7EAF61BB78AD';
  const pushes = ['phone', apple, 'old', 'refused'].map((to): SentPush => ({
    to,
    kind: 'chat_message',
    title: '',
    body: '',
    sentAt: '',
    payload: {},
  }));
  expect((await sendPushes(pushes)).map(({ to }) => to)).toEqual([apple, 'old']);
  expect(told.mock.calls).toEqual([['1 of 4 pushes failed:', 'messaging/third-party-auth-error']]);
});

it('finds no account for an invalid address', async () => {
  expect(await accounts.read(['mailto:', 'mailto:ana'])).toEqual(new Map());
});
