import { localKeep } from './storage';

/**
 * What people have written on this device and the backend doesn't have. It outlives a closed app and a new release, and is
 * there for whoever has written it: the next one to sign in here finds nothing of it. What can be read again belongs into
 * `userKeep`, which forgets it when they leave.
 */
export function keptForUser<T>(key: string, none: T) {
  function all(): Readonly<Record<string, T>> {
    try {
      return JSON.parse(localKeep.read(key) ?? '{}') as Record<string, T>;
    } catch {
      return {};
    }
  }
  return {
    of: (userId: string | undefined): T => (userId ? (all()[userId] ?? none) : none),
    /** Undefined leaves nothing to keep. */
    keep(userId: string, value: T | undefined): void {
      const { [userId]: _, ...others } = all();
      const next = value === undefined ? others : { ...others, [userId]: value };
      localKeep.keep(key, Object.keys(next).length > 0 ? JSON.stringify(next) : undefined);
    },
  };
}
