import { computed, type Signal, type ValueEqualityFn } from '@angular/core';

/** One `computed` per key, created at its first read: a change recomputes only the keys that it affects. */
export function derivedByKey<T>(derive: (key: string) => T, equal?: ValueEqualityFn<T>): (key: string) => T {
  const cells = new Map<string, Signal<T>>();
  return (key) => {
    let cell = cells.get(key);
    if (!cell) cells.set(key, (cell = computed(() => derive(key), { equal })));
    return cell();
  };
}
