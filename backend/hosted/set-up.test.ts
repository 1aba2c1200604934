import type { Auth } from 'firebase-admin/auth';
import { describe, expect, it, onTestFinished, vi } from 'vitest';

import { Draft } from '../documents/documents';
import type { Fields } from '../documents/values';
import { openWorld } from '../functions/calls.fixture';
import { passNames } from '../records/rebuild-rows';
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

describe('the passes of a rebuild', () => {
  const all = passNames.length;

  /** Opens a project with the state that the last deploy has left. `rebuild` returns how many passes have run. */
  function openRows(state?: Fields) {
    const { world, serve } = openProject();
    if (state) world.serve((draft) => draft.set('serverState/rows', state));
    return async (asked = '', until = Infinity): Promise<number> => {
      let begun = 0;
      const rows = {
        idsAfter: () => Promise.resolve([]),
        count: () => Promise.resolve((begun += 1)),
        serve: () => Promise.resolve(),
      };
      expect((await rebuildRows(rows, serve, asked, until)).isDone).toBe(until > 0);
      return begun;
    };
  }

  it('run once, and again only for a deploy that asks for it', async () => {
    const rebuild = openRows();
    expect(await rebuild('', 0)).toBe(0);
    expect(await rebuild()).toBe(all);
    expect(await rebuild()).toBe(0);
    expect(await rebuild('2026-12-24')).toBe(all);
    expect(await rebuild('2026-12-24')).toBe(0);
    expect(await rebuild()).toBe(0);
  });

  it('run if they are new, with all later ones, whenever the last rebuild was', async () => {
    const place = passNames.indexOf('penalties');
    const ran = ['a former pass', ...passNames.filter((name) => name !== 'penalties')];
    const rebuild = openRows({ asked: '2999-01-01', ran });
    expect(await rebuild()).toBe(all - place);
    expect(await rebuild()).toBe(0);
  });

  it('continue after an interruption, and say how far they are', async () => {
    vi.useFakeTimers({ toFake: ['Date'] });
    onTestFinished(() => void vi.useRealTimers());
    const { serve } = openProject();
    const ids = Array.from({ length: 1000 }, (_, index) => String(index).padStart(4, '0'));
    const rows = {
      idsAfter(collection: string, after: string, count: number) {
        vi.setSystemTime(Date.now() + 1000);
        return Promise.resolve(collection === 'leagues' ? ids.filter((id) => id > after).slice(0, count) : []);
      },
      count: () => Promise.resolve(ids.length),
      serve: () => Promise.resolve(),
    };
    const rebuild = async () => (await rebuildRows(rows, serve, '', Date.now() + 1)).progress;
    expect(await rebuild()).toEqual({ pass: 'leagues', done: 800, total: 1000 });
    expect(await rebuild()).toEqual({ pass: 'leagues', done: 1000, total: 1000 });
  });

  it.each<Fields>([{}, { pass: 9, after: 'x' }])(
    'all run if an earlier release has stored no names: %j',
    async (state) => {
      const rebuild = openRows({ asked: '2999-01-01', setAside: [], ...state });
      expect(await rebuild()).toBe(all);
      expect(await rebuild()).toBe(0);
    },
  );
});

it('names the documents that it fails to bring up to date, also on later deploys', async () => {
  const { world, serve } = openProject();
  vi.spyOn(console, 'error').mockReturnValue();
  const rows = {
    idsAfter: (collection: string, after: string) =>
      Promise.resolve(collection === 'chats' && !after ? ['a', 'b'] : []),
    count: () => Promise.resolve(2),
    serve: (work: (world: HostedWorld, draft: Draft) => void) => {
      const asked: string[] = [];
      const draft = new Draft(world.documents);
      vi.spyOn(draft, 'get').mockImplementation((path) => void asked.push(path));
      work(world as unknown as HostedWorld, draft);
      return asked.includes('chats/b') ? Promise.reject(new TypeError('Broken')) : Promise.resolve();
    },
  };
  const expected = { isDone: true, setAside: ['chats/b'] };
  expect(await rebuildRows(rows, serve, '2026-12-24', Infinity)).toMatchObject(expected);
  expect(await rebuildRows(rows, serve, '2026-12-24', Infinity)).toMatchObject(expected);

  const busy = { ...rows, serve: () => Promise.reject(Object.assign(new Error('Unavailable'), { code: 14 })) };
  await expect(rebuildRows(busy, serve, '2026-12-25', Infinity)).rejects.toThrow('Unavailable');
});
