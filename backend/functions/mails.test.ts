import { expect, it } from 'vitest';

import { openWorld } from './calls.fixture';

it('mails a link with a code to whoever has an account, and no mailbox too many', () => {
  const { call, world, refuses } = openWorld();
  call('', 'sendBrandedPasswordResetEmail', { email: 'Ana@clube.test ' });
  call('', 'sendBrandedPasswordResetEmail', { email: 'ninguem@clube.test' });
  call('ana', 'sendBrandedVerificationEmail');
  const link = (mode: string) =>
    expect.stringMatching(new RegExp(`^http://localhost:4200/auth/action\\?mode=${mode}&oobCode=.{32}$`));
  expect(world.mails).toMatchObject([
    { to: 'ana@clube.test', kind: 'resetPassword', link: link('resetPassword') },
    { to: 'ana@clube.test', kind: 'verifyEmail', link: link('verifyEmail') },
  ]);
  // What waits to be sent is stored, and the code is as good as a password.
  expect(JSON.stringify(world.documents.list('mails'))).not.toContain('oobCode');

  // At the sign-up there is no profile yet.
  call('ana', 'sendBrandedVerificationEmail', { language: 'en-GB' });
  expect(world.mails.at(-1)?.letter?.subject).toMatch(/^Confirm your email/);
  for (let times = 0; times < 2; times += 1) call('ana', 'sendBrandedVerificationEmail');
  refuses('resource-exhausted', ['ana'], 'sendBrandedVerificationEmail');
  call('bruno', 'sendBrandedVerificationEmail');
});
