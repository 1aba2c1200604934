import type { Auth } from 'firebase-admin/auth';
import { expect, it, vi } from 'vitest';

import { Draft } from '../documents/documents';
import { openWorld } from '../functions/calls.fixture';
import { beginning } from '../records/rebuild-rows';
import type { HostedWorld, Work } from './replay';
import { appointAdmin, rebuildRows } from './set-up';

function openProject() {
  const { world } = openWorld('limpo');
  const serve = <T>(work: Work<T>) =>
    Promise.resolve(world.serve((draft) => work(world as unknown as HostedWorld, draft)));
  return { world, serve };
}

interface Person {
  readonly uid: string;
  readonly emailVerified: boolean;
  readonly password?: string;
  readonly customClaims?: object;
}

function accountsWith(person?: Person) {
  const accounts = { person };
  const change = (fields: Partial<Person>) => {
    accounts.person = { uid: 'rui', emailVerified: false, ...accounts.person, ...fields };
    return Promise.resolve(accounts.person);
  };
  const auth = {
    getUsers: () => Promise.resolve({ users: accounts.person ? [accounts.person] : [] }),
    createUser: () => change({}),
    updateUser: (_: string, fields: Partial<Person>) => change(fields),
    revokeRefreshTokens: () => Promise.resolve(),
    setCustomUserClaims: (_: string, customClaims: object) => change({ customClaims }),
  } as unknown as Auth;
  return { accounts, auth };
}

it.each<[string, Person | undefined, 'ready' | 'written', boolean]>([
  ['a new account', undefined, 'written', false],
  ['an account with an unverified address', { uid: 'x', emailVerified: false, password: 'theirs' }, 'written', false],
  ['an account with a verified address', { uid: 'rui', emailVerified: true, password: 'theirs' }, 'ready', true],
])('appoints %s as platform admin', async (_, person, answer, keepsPassword) => {
  const { world, serve } = openProject();
  const { accounts, auth } = accountsWith(person);
  const rui = { email: 'rui@clube.test', asked: '2026-12-23' };
  expect(await appointAdmin(auth, serve, rui)).toBe(answer);
  expect(accounts.person?.customClaims).toEqual({ platformRole: 'platform_super_admin' });
  expect(accounts.person?.password === 'theirs').toBe(keepsPassword);
  const mails = () => world.documents.list('mails').map(({ fields }) => fields['to']);
  expect(mails()).toEqual(answer === 'written' ? ['rui@clube.test'] : []);

  await auth.setCustomUserClaims('rui', {});
  expect(await appointAdmin(auth, serve, rui)).toBe('ready');
  expect(accounts.person?.customClaims).toEqual({});
  expect(mails()).toHaveLength(answer === 'written' ? 1 : 0);
});

it('rewrites all rows once, resumes after an interruption, and starts again only for a later deploy', async () => {
  const { serve } = openProject();
  const asked: string[] = [];
  const rows = {
    idsAfter(collection: string) {
      asked.push(collection);
      return Promise.resolve([]);
    },
    serve: () => Promise.resolve(),
  };
  const rebuild = async (when: string, until = Infinity) => (await rebuildRows(rows, serve, when, until)).isDone;
  expect(await rebuild('', 0)).toBe(false);
  expect(asked).toEqual([]);
  expect(await rebuild('')).toBe(true);
  const all = asked.splice(0);
  expect(all.length).toBeGreaterThan(beginning.pass);

  expect(await rebuild('')).toBe(true);
  expect(asked).toEqual([]);
  expect(await rebuild('2026-12-24')).toBe(true);
  expect(asked.splice(0)).toEqual(all);
  expect(await rebuild('')).toBe(true);
  expect(asked).toEqual([]);
});

it('names the documents that it fails to bring up to date, also on later deploys', async () => {
  const { world, serve } = openProject();
  vi.spyOn(console, 'error').mockReturnValue();
  const rows = {
    idsAfter: (collection: string, after: string) =>
      Promise.resolve(collection === 'chats' && !after ? ['a', 'b'] : []),
    serve: (work: (world: HostedWorld, draft: Draft) => void) => {
      const asked: string[] = [];
      const draft = new Draft(world.documents);
      vi.spyOn(draft, 'get').mockImplementation((path) => void asked.push(path));
      work(world as unknown as HostedWorld, draft);
      return asked.includes('chats/b') ? Promise.reject(new TypeError('Broken')) : Promise.resolve();
    },
  };
  const expected = { isDone: true, setAside: ['chats/b'] };
  expect(await rebuildRows(rows, serve, '2026-12-24', Infinity)).toEqual(expected);
  expect(await rebuildRows(rows, serve, '2026-12-24', Infinity)).toEqual(expected);

  const busy = { ...rows, serve: () => Promise.reject(Object.assign(new Error('Unavailable'), { code: 14 })) };
  await expect(rebuildRows(busy, serve, '2026-12-25', Infinity)).rejects.toThrow('Unavailable');
});
