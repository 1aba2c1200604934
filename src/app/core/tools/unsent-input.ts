import { safeLocalStorage } from './storage';
import { fromStoredText, toStoredText } from './stored-text';

/**
 * Stores what users have written on this device and the backend does not have yet. It survives restarts, new releases
 * and signing out, but only its author can read it. Data that can be read again belongs in `userCache`.
 */
export function unsentInput<T>(key: string, none: T) {
  function all(): Readonly<Record<string, T>> {
    try {
      return fromStoredText(safeLocalStorage.read(key) ?? '{}') as Record<string, T>;
    } catch {
      return {};
    }
  }
  return {
    of: (userId: string | undefined): T => (userId ? (all()[userId] ?? none) : none),
    /** Undefined removes the value. */
    write(userId: string, value: T | undefined): void {
      const { [userId]: _, ...others } = all();
      const next = value === undefined ? others : { ...others, [userId]: value };
      safeLocalStorage.write(key, Object.keys(next).length > 0 ? toStoredText(next) : undefined);
    },
  };
}
