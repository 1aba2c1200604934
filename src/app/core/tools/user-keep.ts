import { localKeep } from './storage';

const ofUser = 'tovalo-user ';

/**
 * Caches data on this device that can be read again. All keys share a prefix, so that one call removes everything when
 * the user signs out. Text that the backend does not have yet belongs in `keptForUser`.
 */
export const userKeep = {
  readText: (name: string): string | undefined => localKeep.read(ofUser + name),
  keepText: (name: string, value: string): void => localKeep.keep(ofUser + name, value),

  read<T>(name: string): T | undefined {
    try {
      return JSON.parse(userKeep.readText(name) ?? 'null') ?? undefined;
    } catch {
      return undefined;
    }
  },
  /** Undefined removes the value. */
  keep: (name: string, value: unknown): void => localKeep.keep(ofUser + name, JSON.stringify(value)),

  remove: (name: string): void => localKeep.remove(ofUser + name),
  names: (): string[] => localKeep.keys().flatMap((key) => (key.startsWith(ofUser) ? [key.slice(ofUser.length)] : [])),
  forget: (): void => userKeep.names().forEach(userKeep.remove),
};
