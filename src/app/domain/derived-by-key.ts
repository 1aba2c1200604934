import { computed, type Signal } from '@angular/core';

/** One derived cell for each key, made when it is first read: a change recomputes only the keys that it touches. */
export function derivedByKey<T>(derive: (key: string) => T): (key: string) => T {
  const cells = new Map<string, Signal<T>>();
  return (key) => {
    let cell = cells.get(key);
    if (!cell) cells.set(key, (cell = computed(() => derive(key))));
    return cell();
  };
}
