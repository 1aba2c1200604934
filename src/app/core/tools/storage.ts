/** Browser storage that never throws. If it is full or blocked, values are not stored. */
function guarded(storage: () => Storage) {
  function attempt<T>(act: (storage: Storage) => T): T | undefined {
    try {
      return act(storage());
    } catch {
      return undefined;
    }
  }
  const remove = (key: string): void => attempt((opened) => opened.removeItem(key));
  return {
    keys: (): string[] => attempt(Object.keys) ?? [],
    read: (key: string): string | undefined => attempt((opened) => opened.getItem(key)) ?? undefined,
    /** Undefined removes the value. */
    write(key: string, value: string | undefined): void {
      if (value === undefined) remove(key);
      else attempt((opened) => opened.setItem(key, value));
    },
    remove,
  };
}

export const safeLocalStorage = guarded(() => localStorage);
export const safeSessionStorage = guarded(() => sessionStorage);
