import { withPatience } from '../connection/patience';

const name = 'tovalo-waiting-files';

const answerTo = <T>(request: IDBRequest<T>): Promise<T> =>
  new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error as DOMException);
  });

function open(): Promise<IDBDatabase> {
  const request = indexedDB.open(name);
  request.onupgradeneeded = () => void request.result.createObjectStore(name);
  return answerTo(request);
}
let database: Promise<IDBDatabase> | undefined;

async function run<T>(act: (files: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  const opened = await (database ??= open());
  return answerTo(act(opened.transaction(name, 'readwrite').objectStore(name)));
}

/** Undefined if IndexedDB is missing, as in some private windows, or never answers, as on some iPhones. */
async function attempt<T>(act: (files: IDBObjectStore) => IDBRequest<T>): Promise<T | undefined> {
  const again = () => {
    // Phones can close the database while the app is in the background.
    database = undefined;
    return run(act);
  };
  return withPatience(run(act).catch(again)).catch(() => undefined);
}

/** Files that wait on this device until they are uploaded. Local storage can't hold them. */
export const waitingFiles = {
  keys: async (): Promise<readonly IDBValidKey[]> => (await attempt((files) => files.getAllKeys())) ?? [],
  read: (key: string): Promise<File | undefined> => attempt((files) => files.get(key) as IDBRequest<File | undefined>),
  /** Returns false if the device can't store the file: it is then lost with this page. */
  write: async (key: string, file: File): Promise<boolean> =>
    (await attempt((files) => files.put(file, key))) !== undefined,
  remove: (key: IDBValidKey): Promise<undefined> => attempt((files) => files.delete(key)),
};
