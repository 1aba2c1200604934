import { localKeep } from './storage';

const ofUser = 'tovalo-user ';

/**
 * Caches data on this device that can be read again. All keys share a prefix, so that one call removes everything when
 * the user signs out. Text that the backend does not have yet belongs in `keptForUser`.
 */
export const userKeep = {
  readText: (name: string): string | undefined => localKeep.read(ofUser + name),
  /** Undefined removes the value. */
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

  names: (): string[] => localKeep.keys().flatMap((key) => (key.startsWith(ofUser) ? [key.slice(ofUser.length)] : [])),

  forget(): void {
    for (const name of userKeep.names()) userKeep.keepText(name, undefined);
  },
};
