import { expect, it, onTestFinished, vi } from 'vitest';

import { callables } from './callables';
import { openWorld } from './calls.fixture';
import { lineOf } from './lines';

it('mails a link with a code to existing accounts, and limits the mails per mailbox', () => {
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
  // Stored mails must not contain the code, which works like a password.
  expect(JSON.stringify(world.documents.list('mails'))).not.toContain('oobCode');

  // During sign-up there is no profile yet, so the app sends the language.
  call('ana', 'sendBrandedVerificationEmail', { language: 'en-GB' });
  expect(world.mails.at(-1)?.letter?.subject).toMatch(/^Confirm your email/);
  for (let times = 0; times < 3; times += 1) call('ana', 'sendBrandedVerificationEmail');
  refuses('resource-exhausted', ['ana'], 'sendBrandedVerificationEmail');
  call('bruno', 'sendBrandedVerificationEmail');
});

it('counts password mails and verification mails separately', () => {
  const { call, refuses } = openWorld();
  for (let times = 0; times < 5; times += 1) call('', 'sendBrandedPasswordResetEmail', { email: 'ana@clube.test' });
  refuses('resource-exhausted', [''], 'sendBrandedPasswordResetEmail', { email: 'ana@clube.test' });
  call('ana', 'sendBrandedVerificationEmail');
});

it('limits the mails per network, except for invited players', () => {
  const { call, put, world } = openWorld();
  const ask = (count: number, name: string) => {
    let sent = 0;
    for (let index = 0; index < count; index += 1) {
      const email = `${name}${index}@clube.test`;
      const { uid } = world.accounts.create({ email });
      const caller = { uid, email, emailVerified: false, claims: {} };
      for (let times = 0; times < 5; times += 1) {
        try {
          callables.get('sendBrandedVerificationEmail')!({
            world,
            caller,
            data: {},
            origin: 'http://a.test',
            from: '192.0.2.1',
          });
          sent += 1;
        } catch (error) {
          expect(error).toMatchObject({ code: 'resource-exhausted' });
        }
      }
    }
    return sent;
  };
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  expect(ask(20, 'a')).toBe(60);
  const invite = { clubId: 'clube-marlume', playerId: 'x', status: 'pending' };
  put('clubInvites/i', { ...invite, normalizedEmail: 'nova@clube.test' });
  call('olga', 'sendClubInviteEmail', { inviteId: 'i' });
  expect(world.mails.at(-1)).toMatchObject({ kind: 'clubInvite', to: 'nova@clube.test' });
  // The limit of the network doesn't apply to an invited player.
  put('clubInvites/j', { ...invite, normalizedEmail: 'z0@clube.test' });
  expect(ask(2, 'z')).toBe(5);
  let total = 60;
  for (const hour of ['b', 'c', 'd', 'e']) {
    vi.setSystemTime(Date.now() + 3_600_000);
    total += ask(20, hour);
  }
  expect(total).toBe(200);
});

it.each([
  ['192.0.2.1', '192.0.2.1'],
  ['2001:db8:1:2:3:4:5:6', '2001:db8:1:2'],
  ['2001:db8::6', '2001:db8:0:0'],
  ['2001:db8::2:3:4:5:6', '2001:db8:0:2'],
  ['::ffff:192.0.2.1', '::ffff:192.0.2.1'],
])('counts %s as the network %s', (address, network) => {
  expect(lineOf(address)).toBe(network);
});
