import { refuse, type BackendError } from '../errors';
import { nextUse, type Limit } from '../records/use-counts';
import type { Callable } from './call';
import { textOf } from './payload';

export interface CallLimit extends Limit {
  /**
   * The name of a payload field, such as "inviteId". Calls are then counted separately for each value of this field.
   */
  readonly each?: string;
}

export const tooOften = (minutes: number): BackendError => refuse('resource-exhausted', 'tooOften', String(minutes));

/**
 * Returns the same function with limits per user: above them, it rejects calls. Only calls that change something count.
 */
export function limited(name: string, call: Callable, limits: readonly CallLimit[]): Callable {
  const kinds = [...new Set(limits.map(({ each = '' }) => each))];
  return (given) => {
    const { world, caller, data, from } = given;
    const serve: typeof world.serve = (work) =>
      world.serve((draft) => {
        const uses = kinds.map((each) => {
          const by = [caller?.uid ?? from, name, each && textOf(data, each)].join(' ');
          return nextUse(
            draft,
            by,
            limits.filter((limit) => (limit.each ?? '') === each),
          );
        });
        const wait = Math.max(...uses.map((use) => use.wait));
        if (wait > 0) throw tooOften(wait);
        const answer = work(draft);
        // A retry of a finished request changes nothing and doesn't count.
        if (draft.changes().length > 0) for (const { count } of uses) count();
        return answer;
      });
    return call({ ...given, world: overServe(world, serve) });
  };
}

const overServe = (world: Parameters<Callable>[0]['world'], serve: typeof world.serve): typeof world => ({
  documents: world.documents,
  accounts: world.accounts,
  serve,
  customToken: (uid) => world.customToken(uid),
  readChannel: (page, origin) => world.readChannel(page, origin),
});
