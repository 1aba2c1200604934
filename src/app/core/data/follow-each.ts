import { judgeFailure } from '../connection/failure.rules';
import type { Unsubscribe } from './document';
import type { LiveSource } from './live-records';

interface Followed<T> {
  stop?: Unsubscribe;
  answer?: { readonly record?: T };
  isRefused?: boolean;
}

/** Follows one source for each id. A refused one counts as answered, without a record. */
export function followEach<T>(
  follow: (id: string) => LiveSource<T | undefined, Error>,
  changed: () => void,
  failed: (error: Error) => void,
) {
  const all = new Map<string, Followed<T>>();
  const drop = (isUnwanted: (id: string, one: Followed<T>) => boolean | undefined) => {
    for (const [id, one] of all) {
      if (!isUnwanted(id, one)) continue;
      all.delete(id);
      one.stop?.();
    }
  };

  function start(id: string): void {
    const one: Followed<T> = {};
    all.set(id, one);
    one.stop = follow(id)(
      (record) => {
        one.answer = { record };
        changed();
      },
      (error) => {
        if (judgeFailure(error).kind !== 'rights') return failed(error);
        Object.assign(one, { answer: {}, isRefused: true });
        changed();
      },
    );
  }

  return {
    /** The records of these ids that exist. Undefined until all are known. */
    of(ids: readonly string[]): T[] | undefined {
      drop((id) => !ids.includes(id));
      for (const id of ids) if (!all.has(id)) start(id);
      const answers = ids.map((id) => all.get(id)?.answer);
      return answers.includes(undefined)
        ? undefined
        : answers.flatMap((answer) => (answer?.record === undefined ? [] : [answer.record]));
    },
    /** Whether one of the ids of the last call of `of` was refused. */
    isAnyRefused: (): boolean => [...all.values()].some(({ isRefused }) => isRefused),
    /** The next call of `of` asks for these again, and waits for their answers. */
    forgetRefused: () => drop((_, { isRefused }) => isRefused),
    stop: () => drop(() => true),
  };
}
