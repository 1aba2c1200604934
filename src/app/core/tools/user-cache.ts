import { safeLocalStorage } from './storage';

const ofUser = 'tovalo-user ';

/**
 * Caches data on this device that can be read again. All keys share a prefix, so that one call removes everything when
 * the user signs out. Text that the backend does not have yet belongs in `keptRecords`.
 */
export const userCache = {
  readText: (name: string): string | undefined => safeLocalStorage.read(ofUser + name),
  writeText: (name: string, value: string): void => safeLocalStorage.write(ofUser + name, value),

  read<T>(name: string): T | undefined {
    try {
      return JSON.parse(userCache.readText(name) ?? 'null') ?? undefined;
    } catch {
      return undefined;
    }
  },
  /** Undefined removes the value. */
  write: (name: string, value: unknown): void => safeLocalStorage.write(ofUser + name, JSON.stringify(value)),

  remove: (name: string): void => safeLocalStorage.remove(ofUser + name),
  names: (): string[] =>
    safeLocalStorage.keys().flatMap((key) => (key.startsWith(ofUser) ? [key.slice(ofUser.length)] : [])),
  forget: (): void => userCache.names().forEach(userCache.remove),
};
