import { signal } from '@angular/core';

/** A signal that holds a map. Removing a missing key doesn't notify its readers. */
export function mapCell<T>(initial: Iterable<readonly [string, T]> = []) {
  const cell = signal<ReadonlyMap<string, T>>(new Map(initial));

  function keepKeys(isKept: (key: string) => boolean): void {
    const kept = [...cell()].filter(([key]) => isKept(key));
    if (kept.length < cell().size) cell.set(new Map(kept));
  }

  return {
    all: cell.asReadonly(),
    get: (key: string): T | undefined => cell().get(key),
    set: (key: string, value: T): void => cell.update((held) => new Map(held).set(key, value)),
    remove: (key: string): void => keepKeys((held) => held !== key),
    keepKeys,
    replaceAll: (values: ReadonlyMap<string, T>): void => cell.set(values),
    clear: (): void => cell.set(new Map()),
  };
}
