/** Browser storage that never fails: where it is full or forbidden, nothing is kept and nothing is found. */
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
  /** Undefined removes what was kept. */
  keep(key: string, value: string | undefined): void {
    try {
      if (value === undefined) storage().removeItem(key);
      else storage().setItem(key, value);
    } catch {
      // Forgotten at the end of this run.
    }
  },
});

export const localKeep = guarded(() => localStorage);
export const sessionKeep = guarded(() => sessionStorage);
