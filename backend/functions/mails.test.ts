import { describe, expect, it, onTestFinished, vi } from 'vitest';

import type { Caller } from '../accounts/account-world';
import { callables } from './callables';
import { openWorld } from './calls.fixture';
import { networkOf } from './networks';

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

describe('floods of requests for mails', () => {
  const minute = 60_000;
  const ids = ['ana', 'bruno', 'carla', 'duarte', 'eva', 'filipe', 'gil', 'helena', 'nuno', 'olga', 'rita', 'sofia'];
  const members = ids.map((id) => `${id}@clube.test`);
  const players = Array.from({ length: 300 }, (_, index) => `p${index}@clube.test`);
  const unknown = Array.from({ length: 600 }, (_, index) => `x${index}@clube.test`);

  function openFlooded() {
    vi.useFakeTimers({ toFake: ['Date'] });
    onTestFinished(() => void vi.useRealTimers());
    const { world, put } = openWorld();
    const ask = (name: string, from: string, data: object, caller?: Caller): boolean => {
      try {
        callables.get(name)!({ world, caller, data: { ...data }, origin: 'http://a.test', from });
        return true;
      } catch (error) {
        expect(error).toMatchObject({ code: 'resource-exhausted' });
        return false;
      }
    };
    return {
      world,
      put,
      askPassword: (email: string, from: string) => ask('sendBrandedPasswordResetEmail', from, { email }),
      /** Signs up with this address, or signs in again, and asks for the mail that confirms it. */
      askConfirmation(email: string, from: string): boolean {
        const { uid } = world.accounts.findByEmail(email) ?? world.accounts.create({ email });
        return ask('sendBrandedVerificationEmail', from, {}, { uid, email, emailVerified: false, claims: {} });
      },
    };
  }

  /** Each row: the addresses, the number of networks, the hours, the mails sent, and the members refused there. */
  it.each<[string, readonly string[], number, number, number, number]>([
    ['unknown addresses', unknown, 3, 1, 0, 0],
    ['the addresses of all members', members, 3, 1, 60, 0],
    ['the addresses of all members, all day', members, 1, 20, 250, 12],
    ['the addresses of a large club', [...members, ...players], 1, 1, 250, 12],
    ['the addresses of a large club, from three networks', [...members, ...players], 3, 1, 600, 0],
  ])('%s: every member can still set a password at home', (_, addresses, networks, hours, sent, refused) => {
    const { world, askPassword } = openFlooded();
    for (const email of players) world.accounts.create({ email });
    for (let hour = 0; hour < hours; hour += 1) {
      for (let index = 0; index < 600; index += 1) {
        askPassword(addresses[index % addresses.length]!, `flood ${index % networks}`);
      }
      vi.setSystemTime(Date.now() + 60 * minute);
    }
    expect(world.mails).toHaveLength(sent);
    expect(members.filter((email) => !askPassword(email, 'flood 0'))).toHaveLength(refused);
    for (const email of members) {
      expect(askPassword(email, `home of ${email}`)).toBe(true);
      const last = world.mails.findLast(({ to }) => to === email)!;
      expect(Date.now() - Date.parse(last.sentAt)).toBeLessThan(45 * minute);
    }
  });

  it.each([
    [11, 1, 55],
    [300, 1, 250],
  ])('%i accounts on %i networks: new players can still confirm their address', (accounts, networks, sent) => {
    const { world, put, askConfirmation } = openFlooded();
    for (let index = 0; index < 600; index += 1) {
      askConfirmation(`x${index % accounts}@clube.test`, `flood ${index % networks}`);
    }
    expect(world.mails).toHaveLength(sent);
    const isEachServed = (from: (email: string) => string) =>
      players.slice(0, 200).every((email) => askConfirmation(email, from(email)));
    expect(isEachServed((email) => `home of ${email}`)).toBe(true);
    // A whole club may sign up on one network.
    for (const normalizedEmail of players)
      put(`clubInvites/${normalizedEmail}`, { normalizedEmail, status: 'pending' });
    expect(isEachServed(() => 'flood 0')).toBe(true);
  });

  it('from many networks: the daily limit holds, and the response is the same for an unknown address', () => {
    const { world, put, askPassword } = openFlooded();
    for (const email of players) world.accounts.create({ email });
    put('platformSettings/mails', { mostADay: 500 });
    for (let index = 0; index < 1200; index += 1) askPassword(players[index % players.length]!, `flood ${index % 70}`);
    expect(world.mails).toHaveLength(500);
    const answers = () => ['ana@clube.test', 'x@clube.test'].map((email) => askPassword(email, 'home'));
    expect(answers()).toEqual([false, false]);
    vi.setSystemTime(Date.now() + 25 * 60 * minute);
    expect(answers()).toEqual([true, true]);
    expect(world.mails).toHaveLength(501);
  });
});

it.each([
  ['192.0.2.1', '192.0.2.1'],
  ['2001:db8:1:2:3:4:5:6', '2001:db8:1:2'],
  ['2001:db8::6', '2001:db8:0:0'],
  ['2001:db8::2:3:4:5:6', '2001:db8:0:2'],
  ['::ffff:192.0.2.1', '::ffff:192.0.2.1'],
])('counts %s as the network %s', (address, network) => {
  expect(networkOf(address)).toBe(network);
});
