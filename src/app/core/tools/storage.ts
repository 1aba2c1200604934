/** Browser storage that never throws. If it is full or blocked, values are not stored. */
const guarded = (storage: () => Storage) => ({
  keys(): string[] {
    try {
      return Object.keys(storage());
    } catch {
      return [];
    }
  },
  read(key: string): string | undefined {
    try {
      return storage().getItem(key) ?? undefined;
    } catch {
      return undefined;
    }
  },
  /** Undefined removes the value. */
  keep(key: string, value: string | undefined): void {
    try {
      if (value === undefined) storage().removeItem(key);
      else storage().setItem(key, value);
    } catch {
      // The app works without the stored value.
    }
  },
});

export const localKeep = guarded(() => localStorage);
export const sessionKeep = guarded(() => sessionStorage);
