import { withPatience } from '../connection/patience';

const name = 'tovalo-waiting-files';

function open(): Promise<IDBDatabase> {
  const request = indexedDB.open(name);
  request.onupgradeneeded = () => void request.result.createObjectStore(name);
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error as DOMException);
  });
}
let database: Promise<IDBDatabase> | undefined;

async function run<T>(act: (files: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  const transaction = (await (database ??= open())).transaction(name, 'readwrite');
  const request = act(transaction.objectStore(name));
  // Without this, a page that ends before the answer takes the file with it: a photo can need a second on a busy phone.
  transaction.commit();
  return new Promise((resolve, reject) => {
    // After `commit`, WebKit also completes a transaction whose request has failed.
    transaction.oncomplete = () => (request.error ? reject(request.error) : resolve(request.result));
    // A full device can refuse a file after its request has succeeded.
    transaction.onabort = () => reject((transaction.error ?? request.error) as DOMException);
  });
}

const isFull = (error: unknown): boolean => (error as DOMException | null)?.name === 'QuotaExceededError';

/** Fails if IndexedDB is missing, as in some private windows, or never answers, as on some iPhones. */
const attempt = <T>(act: (files: IDBObjectStore) => IDBRequest<T>): Promise<T> =>
  withPatience(
    run(act).catch((error: unknown) => {
      if (isFull(error)) throw error;
      // Phones can close the database while the app is in the background.
      database = undefined;
      return run(act);
    }),
  );

interface FileBytes {
  readonly bytes: ArrayBuffer;
  readonly name: string;
  readonly type: string;
}

const fileOf = (stored: FileBytes | File | undefined): File | undefined =>
  !stored || stored instanceof File ? stored : new File([stored.bytes], stored.name, { type: stored.type });

async function store(userId: string, id: string, file: File): Promise<void> {
  const put = (stored: FileBytes | File) => attempt((files) => files.put(stored, [userId, id]));
  try {
    await put(file);
  } catch (error) {
    if (isFull(error)) throw error;
    // In a private window, WebKit refuses to store a `File`, but not its bytes.
    await put({ bytes: await file.arrayBuffer(), name: file.name, type: file.type });
  }
}

/** Files that wait on this device until their user has sent them. Local storage can't hold them. */
export const waitingFiles = {
  async idsOf(userId: string): Promise<readonly string[]> {
    const own = () => IDBKeyRange.bound([userId], [userId, []]);
    const keys = await attempt((files) => files.getAllKeys(own())).catch(() => []);
    return keys.map((key) => (key as string[])[1]!);
  },
  read: (userId: string, id: string): Promise<File | undefined> =>
    attempt((files) => files.get([userId, id]) as IDBRequest<FileBytes | File | undefined>)
      .then(fileOf)
      .catch(() => undefined),
  /** A file that is not kept is lost with this page. */
  write: (userId: string, id: string, file: File): Promise<'kept' | 'full' | 'unavailable'> =>
    store(userId, id, file).then(
      () => 'kept',
      (error: unknown) => (isFull(error) ? 'full' : 'unavailable'),
    ),
  remove: (userId: string, id: string): Promise<void> =>
    attempt((files) => files.delete([userId, id])).catch(() => undefined),
};
