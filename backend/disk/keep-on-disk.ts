import { open } from 'lmdb';

import type { Account, SentMail } from '../accounts/account-world';
import type { ActionCode } from '../accounts/action-code';
import { idOf, type DocumentChange, type StoredDocument } from '../documents/documents';
import { readFields, writtenFields } from '../documents/wire';
import type { StoredFile } from '../files/files';
import { keepAllAnew } from '../records/keep-anew';
import type { World } from '../world';

/** What a world holds besides documents. */
interface Other {
  readonly account: Account;
  readonly code: ActionCode;
  readonly file: StoredFile;
  readonly mail: SentMail;
}
type Entry = { [Kind in keyof Other]: readonly [kind: Kind, id: string, value: Other[Kind]] }[keyof Other];

/** Times stand apart from the fields: what a document says goes to the disk as it goes over the wire. */
interface KeptDocument {
  readonly fields: string;
  readonly version: number;
  readonly createdAt: Date;
  readonly updatedAt: Date;
}

/**
 * Brings the world back as it was when the backend last ran, or lays a new one where the folder is empty, and from then
 * on stores every change before anybody hears of it.
 */
export function keepOnDisk(world: World, folder: string, lay: () => void): void {
  const disk = open({ path: folder });
  const documents = disk.openDB<KeptDocument, string>({ name: 'documents' });
  const others = disk.openDB<Entry, string>({ name: 'others' });
  /** The marks of what is on the disk, by key. */
  let stored = new Map<string, unknown>();

  const store = (changes: readonly DocumentChange[]) => {
    const held = othersOf(world);
    const marks = new Map(held.map((entry) => [keyOf(entry), markOf(entry)]));
    const news = held.filter((entry) => stored.get(keyOf(entry)) !== marks.get(keyOf(entry)));
    const gone = [...stored.keys()].filter((key) => !marks.has(key));
    if (changes.length + news.length + gone.length === 0) return;
    disk.transactionSync(() => {
      for (const { path, after } of changes) {
        if (after) documents.putSync(path, keptDocument(after));
        else documents.removeSync(path);
      }
      for (const entry of news) others.putSync(keyOf(entry), entry);
      for (const key of gone) others.removeSync(key);
    });
    stored = marks;
  };

  if (documents.getKeysCount({ limit: 1 }) > 0) {
    for (const { key, value } of documents.getRange()) world.documents.restore(documentOf(key, value));
    for (const { value } of others.getRange()) restore(world, value);
    stored = new Map(othersOf(world).map((entry) => [keyOf(entry), markOf(entry)]));
  } else {
    lay();
    // All at once: a start that is cut short begins anew.
    store(world.documents.all().map((after) => ({ path: after.path, before: undefined, after })));
  }
  world.documents.beforeCommit = store;
  world.beforeAnswer = () => store([]);
  // This program may know of rows that the last one did not.
  keepAllAnew(world);
}

const othersOf = ({ accounts, files, mails }: World): Entry[] => [
  ...accounts.all().map((account) => ['account', account.uid, account] as const),
  ...[...accounts.codes].map(([id, code]) => ['code', id, code] as const),
  ...files.all().map((file) => ['file', file.path, file] as const),
  // In the order of their keys, which is the order in which they come back.
  ...mails.map((mail, index) => ['mail', String(index).padStart(9, '0'), mail] as const),
];

const keyOf = ([kind, id]: Entry): string => `${kind}:${id}`;

/** Accounts change in place; everything else is replaced. */
const markOf = ([kind, , value]: Entry): unknown => (kind === 'account' ? JSON.stringify(value) : value);

function restore({ accounts, files, mails }: World, [kind, id, value]: Entry): void {
  switch (kind) {
    case 'account':
      return accounts.restore(value);
    case 'code':
      return void accounts.codes.set(id, value);
    case 'file':
      return files.put(value);
    case 'mail':
      return void mails.push(value);
  }
}

const keptDocument = ({ fields, version, createdAt, updatedAt }: StoredDocument): KeptDocument => ({
  fields: JSON.stringify(writtenFields(fields)),
  version,
  createdAt,
  updatedAt,
});

const documentOf = (path: string, { fields, ...times }: KeptDocument): StoredDocument => ({
  path,
  id: idOf(path),
  fields: readFields(JSON.parse(fields)),
  ...times,
});
