import type { AddressInfo } from 'node:net';

import { afterAll, afterEach, beforeEach, expect, it, vi } from 'vitest';

import { createLocalServer } from '../http/server';
import { World } from '../world';
import { accountRoutes } from './account.routes';
import { customToken } from './tokens';

const world = new World('time');
const server = createLocalServer(accountRoutes, new Map([[world.projectId, world]])).listen(0, '127.0.0.1');
afterAll(() => server.close());
// Only `Date` is fake: the server and its client need real timers.
beforeEach(() => vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => vi.useRealTimers());

const minutes = 60_000;
const pass = (time: number) => vi.setSystemTime(Date.now() + time);

interface Answer {
  readonly idToken: string;
  readonly localId: string;
  readonly error?: { readonly message: string };
}

async function call(name: string, body: object): Promise<Answer> {
  const { port } = server.address() as AddressInfo;
  const address = `http://127.0.0.1:${port}/identitytoolkit.googleapis.com/v1/accounts:${name}?key=time`;
  const response = await fetch(address, { method: 'POST', body: JSON.stringify(body) });
  return (await response.json()) as Answer;
}

const refusal = async (name: string, body: object) => (await call(name, body)).error?.message;

const signUp = (email: string) => call('signUp', { email, password: 'Padel2026' });

it('requires a recent sign-in to change a password', async () => {
  const { idToken } = await signUp('ana@clube.test');
  pass(6 * minutes);
  expect(await refusal('update', { idToken, password: 'Novinha2026' })).toBe('CREDENTIAL_TOO_OLD_LOGIN_AGAIN');
  const again = await call('signInWithPassword', { email: 'ana@clube.test', password: 'Padel2026' });
  const changed = await call('update', { idToken: again.idToken, password: 'Novinha2026' });
  expect(await refusal('lookup', { idToken: again.idToken })).toBe('TOKEN_EXPIRED');
  expect(await call('lookup', { idToken: changed.idToken })).toMatchObject({ users: [{ email: 'ana@clube.test' }] });
});

it('rejects expired codes of mails', async () => {
  await signUp('bruno@clube.test');
  await call('sendOobCode', { requestType: 'PASSWORD_RESET', email: 'bruno@clube.test' });
  const oobCode = new URL(world.mails.at(-1)?.link ?? '').searchParams.get('oobCode');
  expect(await call('resetPassword', { oobCode })).toMatchObject({ email: 'bruno@clube.test' });
  pass(61 * minutes);
  expect(await refusal('resetPassword', { oobCode, newPassword: 'Novinha2026' })).toBe('EXPIRED_OOB_CODE');
});

it('accepts a custom token until it expires or the account is disabled', async () => {
  const { localId } = await signUp('carla@clube.test');
  const token = customToken(world, localId);
  expect(await call('signInWithCustomToken', { token })).toMatchObject({ localId });
  const foreign = customToken(new World('other'), localId);
  expect(await refusal('signInWithCustomToken', { token: foreign })).toBe('INVALID_CUSTOM_TOKEN');
  world.accounts.get(localId)!.disabled = true;
  expect(await refusal('signInWithCustomToken', { token })).toBe('USER_DISABLED');
  pass(61 * minutes);
  expect(await refusal('signInWithCustomToken', { token })).toBe('INVALID_CUSTOM_TOKEN');
});
