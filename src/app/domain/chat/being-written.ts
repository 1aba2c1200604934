import { signal } from '@angular/core';

/**
 * Values that are on their way to the server. Pages show them on top of the live data, which have them once the write
 * ends. After a failure, the live data are all that is left.
 */
export function beingWritten<T>() {
  const values = signal<readonly T[]>([]);
  return {
    values: values.asReadonly(),
    async during<R>(value: T, write: () => Promise<R>): Promise<R> {
      values.update((others) => [...others, value]);
      try {
        return await write();
      } finally {
        values.update((others) => others.filter((other) => other !== value));
      }
    },
  };
}
