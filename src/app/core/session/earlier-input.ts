import { safeLocalStorage } from '../tools/storage';
import { fromStoredText, toStoredText } from '../tools/stored-text';

type Entries = readonly (readonly [name: string, input: unknown])[];

function stored(key: string): unknown {
  try {
    return fromStoredText(safeLocalStorage.read(key) ?? '{}');
  } catch {
    return {};
  }
}

/** Returns false if the device is full. */
function store(userId: string, name: string, input: unknown): boolean {
  const key = `tovalo-typed ${userId} ${name}`;
  if (safeLocalStorage.read(key) === undefined) safeLocalStorage.write(key, toStoredText(input));
  return safeLocalStorage.read(key) !== undefined;
}

/**
 * An earlier release stored the forms of all users under one key, their drafts of messages under another, and typed
 * results next to those that were sent.
 */
export function takeOverInput(): void {
  for (const [key, kind] of [
    ['tovalo-forms', ''],
    ['tovalo-drafts', 'message '],
  ] as const) {
    const all = Object.entries(stored(key) as Readonly<Record<string, Entries | object>>);
    // There may be no room for both.
    safeLocalStorage.remove(key);
    const left = all.flatMap(([userId, inputs]) => {
      const entries = Array.isArray(inputs) ? (inputs as Entries) : Object.entries(inputs);
      const unstored = entries.filter(([name, input]) => !store(userId, kind + name, input));
      return unstored.length > 0 ? [[userId, unstored]] : [];
    });
    // The next start tries again.
    if (left.length > 0) safeLocalStorage.write(key, toStoredText(Object.fromEntries(left)));
  }
  for (const key of safeLocalStorage.keys()) {
    const [, userId = '', matchId] = /^tovalo-sent-result (\S+) (.+)$/.exec(key) ?? [];
    const { place, score } = (matchId ? stored(key) : {}) as { readonly place?: number; readonly score?: unknown };
    if (place === undefined && score) {
      safeLocalStorage.remove(key);
      store(userId, `result ${matchId}`, { score });
    }
  }
}
