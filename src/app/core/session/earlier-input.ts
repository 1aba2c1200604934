import { waitingFiles } from '../files/waiting-files';
import { safeLocalStorage } from '../tools/storage';
import { fromStoredText, toStoredText } from '../tools/stored-text';

type Entries = readonly (readonly [name: string, input: unknown])[];

function stored(key: string): unknown {
  try {
    return fromStoredText(safeLocalStorage.read(key) ?? '{}') ?? {};
  } catch {
    return {};
  }
}

/** The earlier release stored the pictures of forms for an owner of their own. */
export const ownersOf = (userId: string): readonly string[] => [userId, `${userId} forms`];

/** Marks the id of a copied file. */
const copied = '-copy';
const fileId = /("(?:photoId|imageId)":"|"attachment":\{"id":")([^"]+)/g;

/** The original of a copied file. */
export async function readOriginal(userId: string, id: string): Promise<File | undefined> {
  if (!id.endsWith(copied)) return undefined;
  const [own, inForm] = ownersOf(userId).map((owner) => () => waitingFiles.read(owner, id.slice(0, -copied.length)));
  return (await own!()) ?? inForm!();
}

async function copyFile(userId: string, id: string): Promise<void> {
  const file = await readOriginal(userId, id);
  if (file) await waitingFiles.write(userId, id, file);
}

/** Returns false if the device is full. */
function store(userId: string, name: string, input: unknown): boolean {
  const key = `tovalo-typed ${userId} ${name}`;
  const [now, before] = [stored(key), input] as { readonly text?: string }[];
  // A tab of the earlier release may be open, and have another draft for the same conversation.
  const isOther = now?.text && before?.text && !now.text.includes(before.text);
  if (isOther) safeLocalStorage.write(key, toStoredText({ ...before, ...now, text: `${before.text}\n${now.text}` }));
  else if (safeLocalStorage.read(key) === undefined) safeLocalStorage.write(key, toStoredText(input));
  return safeLocalStorage.read(key) !== undefined;
}

/** A league that the earlier release has only half stored is entered again as a new one. */
const currentName = (name: string): string => name.replace(/^unfinished-league (.+?)--.*/, 'new-league $1');

/**
 * Takes over the input of all users in `key`. An open tab of the earlier release deletes the files of input that has left
 * its storage, so they are copied first.
 */
function takeOver(key: string, kind: string): void {
  const text = safeLocalStorage.read(key);
  if (text === undefined) return;
  const copies: Promise<void>[] = [];
  const all = Object.entries(stored(key) as Readonly<Record<string, Entries | object>>).map(([userId, inputs]) => {
    const withCopies = toStoredText(Array.isArray(inputs) ? inputs : Object.entries(inputs)).replace(
      fileId,
      (_, start: string, id: string) => {
        copies.push(copyFile(userId, id + copied));
        return start + id + copied;
      },
    );
    return [userId, fromStoredText(withCopies) as Entries] as const;
  });
  const unstored = (inputs: typeof all) =>
    inputs.flatMap(([userId, entries]) => {
      const left = entries.filter(([name, input]) => !store(userId, kind + currentName(name), input));
      return left.length > 0 ? [[userId, left] as const] : [];
    });
  const tooMuch = unstored(all);
  if (tooMuch.length === 0) {
    const removeTaken = () => safeLocalStorage.read(key) === text && safeLocalStorage.remove(key);
    return void Promise.all(copies).then(removeTaken);
  }
  // There is no room for both.
  safeLocalStorage.remove(key);
  const left = unstored(tooMuch);
  // The next start tries again.
  if (left.length > 0) safeLocalStorage.write(key, toStoredText(Object.fromEntries(left)));
}

/**
 * An earlier release stored the forms of all users under one key, their drafts of messages under another, and typed
 * results next to those that were sent.
 */
export function takeOverInput(): void {
  takeOver('tovalo-forms', '');
  takeOver('tovalo-drafts', 'message ');
  for (const key of safeLocalStorage.keys()) {
    // The lists of players of half-stored leagues, with their addresses. The kept form has them as well.
    if (key.startsWith('tovalo-unfinished-league:')) safeLocalStorage.remove(key);
    const [, userId = '', matchId] = /^tovalo-sent-result (\S+) (.+)$/.exec(key) ?? [];
    const { place, score } = (matchId ? stored(key) : {}) as { readonly place?: number; readonly score?: unknown };
    if (place === undefined && score) {
      safeLocalStorage.remove(key);
      store(userId, `result ${matchId}`, { score });
    }
  }
}
