import { open } from 'lmdb';

import type { Account, SentMail } from '../accounts/account-world';
import type { ActionCode } from '../accounts/action-code';
import { idOf, type DocumentChange, type StoredDocument } from '../documents/documents';
import { readFields, writtenFields } from '../documents/wire';
import type { StoredFile } from '../files/files';
import { rebuildAllRows } from '../records/rebuild-rows';
import type { World } from '../world';

/** What a world contains besides documents, by kind. */
interface Other {
  readonly account: Account;
  readonly code: ActionCode;
  readonly file: StoredFile;
  readonly mail: SentMail;
}
type Entry = { [Kind in keyof Other]: readonly [kind: Kind, id: string, value: Other[Kind]] }[keyof Other];

/** A document on the disk. `fields` is JSON in the wire format, because plain JSON has no timestamps. */
interface DocumentOnDisk {
  readonly fields: string;
  readonly version: number;
  readonly createdAt: Date;
  readonly updatedAt: Date;
}

/**
 * Loads the world from a folder, or seeds a new one if the folder is empty. Afterwards every change is stored before
 * clients see it.
 */
export function storeOnDisk(world: World, folder: string, seed: () => void): void {
  const disk = open({ path: folder });
  const documents = disk.openDB<DocumentOnDisk, string>({ name: 'documents' });
  const others = disk.openDB<Entry, string>({ name: 'others' });
  /** The entries that are on the disk, by key. Comparing them with the current ones shows what has changed. */
  let stored = new Map<string, unknown>();

  const store = (changes: readonly DocumentChange[]) => {
    const held = othersOf(world);
    const marks = new Map(held.map((entry) => [keyOf(entry), markOf(entry)]));
    const news = held.filter((entry) => stored.get(keyOf(entry)) !== marks.get(keyOf(entry)));
    const gone = [...stored.keys()].filter((key) => !marks.has(key));
    if (changes.length + news.length + gone.length === 0) return;
    disk.transactionSync(() => {
      for (const { path, after } of changes) {
        if (after) documents.putSync(path, documentOnDisk(after));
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
    seed();
    // All documents are stored in one transaction: after an interrupted first start, the folder is still empty.
    store(world.documents.all().map((after) => ({ path: after.path, before: undefined, after })));
  }
  world.documents.beforeCommit = store;
  world.beforeAnswer = () => store([]);
  // Rebuild all derived rows, because a new version of the backend may derive them differently.
  rebuildAllRows(world);
}

const othersOf = ({ accounts, files, mails }: World): Entry[] => [
  ...accounts.all().map((account) => ['account', account.uid, account] as const),
  ...[...accounts.codes].map(([id, code]) => ['code', id, code] as const),
  ...files.all().map((file) => ['file', file.path, file] as const),
  // Keys are sorted as texts, so the padding keeps the order of the mails.
  ...mails.map((mail, index) => ['mail', String(index).padStart(9, '0'), mail] as const),
];

const keyOf = ([kind, id]: Entry): string => `${kind}:${id}`;

/**
 * Returns a value that differs after a change. Accounts are mutable, so they are compared as text; everything else is
 * replaced when it changes.
 */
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

const documentOnDisk = ({ fields, version, createdAt, updatedAt }: StoredDocument): DocumentOnDisk => ({
  fields: JSON.stringify(writtenFields(fields)),
  version,
  createdAt,
  updatedAt,
});

const documentOf = (path: string, { fields, ...times }: DocumentOnDisk): StoredDocument => ({
  path,
  id: idOf(path),
  fields: readFields(JSON.parse(fields)),
  ...times,
});
