import { localKeep } from './storage';

const ofUser = 'tovalo-user ';

/**
 * All that this device remembers between visits and could read again. It lies in one place so that one call takes all of
 * it away when its user leaves: nobody who signs in here later finds anything. What people have written and the backend
 * doesn't have belongs into `keptForUser`, which waits for them.
 */
export const userKeep = {
  readText: (name: string): string | undefined => localKeep.read(ofUser + name),
  /** Undefined removes what was kept. */
  keepText: (name: string, value: string | undefined): void => localKeep.keep(ofUser + name, value),

  read<T>(name: string): T | undefined {
    try {
      return JSON.parse(userKeep.readText(name) ?? 'null') ?? undefined;
    } catch {
      return undefined;
    }
  },
  keep: (name: string, value: unknown): void =>
    userKeep.keepText(name, value === undefined ? undefined : JSON.stringify(value)),

  forget(): void {
    for (const key of localKeep.keys()) if (key.startsWith(ofUser)) localKeep.keep(key, undefined);
  },
};
