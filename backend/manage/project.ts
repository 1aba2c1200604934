import type { Firestore } from 'firebase-admin/firestore';

import { callables } from '../functions/callables';
import type { Payload } from '../functions/payload';
import { transact, type Accounts } from '../hosted/firestore';
import type { Work } from '../hosted/replay';
import { keepRecords } from '../records/records';

/** An error that the person at the command line can correct. */
export class UserError extends Error {}

/** A hosted project, as the commands of `manage.ts` change it. The triggers ignore their writes. */
export class Project {
  constructor(
    readonly database: Firestore,
    private readonly accounts: Accounts,
  ) {}

  /** Runs a transaction. Pushes are not sent. */
  readonly serve = async <T>(work: Work<T>): Promise<T> => (await transact(this.database, this.accounts, work)).answer;

  /** Runs a transaction that also updates the derived rows, as the server functions do. */
  readonly change = <T>(work: Work<T>): Promise<T> =>
    this.serve((world, draft) => {
      const answer = work(world, draft);
      keepRecords(draft, world);
      return answer;
    });

  /** Calls a server function as a platform admin. */
  call(name: string, data: Payload): Promise<unknown> {
    const caller = { uid: 'manage', email: '', emailVerified: false, claims: { platformRole: 'platform_super_admin' } };
    return this.change((world) => callables.get(name)!({ world, caller, data, origin: '', from: '' } as never));
  }
}
