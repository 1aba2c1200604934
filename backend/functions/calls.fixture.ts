import { expect } from 'vitest';

import type { BackendErrorCode } from '../errors';
import { seeds, type SeedName } from '../seeds/seeds';
import type { Caller } from '../accounts/account-world';
import { World } from '../world';
import { callBoth } from './hosted-twin.fixture';

type Answer = any; // eslint-disable-line @typescript-eslint/no-explicit-any -- as loose as the JSON that goes out

/** A seeded world, in which users call functions like the app. */
export function openWorld(seed: SeedName = 'clube') {
  const world = new World('test');
  seeds[seed](world, new Date());

  const callerOf = (uid: string): Caller | undefined => {
    const account = world.accounts.get(uid);
    return account && { ...account, claims: { ...account.claims, aud: world.projectId } };
  };
  const call = (uid: string, name: string, data: Record<string, unknown> = {}): Answer =>
    callBoth(world, name, { caller: callerOf(uid), data, origin: 'http://localhost:4200', from: '192.0.2.1' });

  return {
    world,
    call,
    fields: (path: string): Answer => world.documents.get(path)?.fields,
    put: (path: string, fields: Record<string, Answer>) => world.serve((draft) => draft.merge(path, fields)),
    /** Expects the call to fail with this code for each of these users, without any change. */
    refuses(code: BackendErrorCode, people: readonly string[], name: string, data: Record<string, unknown> = {}) {
      const { version } = world.documents;
      for (const uid of people) {
        expect(() => call(uid, name, data), `${name} by ${uid || 'a signed-out user'}`).toThrow(
          expect.objectContaining({ code }),
        );
      }
      expect(world.documents.version).toBe(version);
    },
  };
}
