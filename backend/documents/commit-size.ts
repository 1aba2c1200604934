import { readFileSync } from 'node:fs';

import { touches } from '../records/changes';
import { collectionOf, idOf, type DocumentChange, type StoredDocument } from './documents';
import { isFields, type FieldValue } from './values';

/** The hosted database's limit for a commit in bytes, including index changes. */
export const largestCommit = 10 * 2 ** 20;

const { fieldOverrides } = JSON.parse(
  readFileSync(new URL('../../firestore.indexes.json', import.meta.url), 'utf8'),
) as { fieldOverrides: readonly { collectionGroup: string; fieldPath: string }[] };
const withoutIndex = new Set(fieldOverrides.map((one) => `${one.collectionGroup}/${one.fieldPath}`));

/** Whether the database has an index for a field. `collection` is the last part of the collection's path. */
export const isIndexed = (collection: string, field: string): boolean => !withoutIndex.has(`${collection}/${field}`);

const sizeOf = (value: unknown): number => Buffer.byteLength(JSON.stringify(value));

/** A value has two index entries, a list item has one. Each entry contains the document's name. */
function indexSize(path: string, field: string, value: FieldValue | undefined): number {
  const entry = (part: unknown) => path.length + field.length + Math.min(sizeOf(part), 1500) + 48;
  if (value === undefined) return 0;
  if (Array.isArray(value)) return value.reduce<number>((sum, item) => sum + entry(item), 0);
  if (!isFields(value)) return 2 * entry(value);
  return Object.entries(value).reduce((sum, [name, inner]) => sum + indexSize(path, `${field}.${name}`, inner), 0);
}

/** An estimate in bytes. */
export const commitSize = (changes: readonly DocumentChange[]): number =>
  changes.reduce((sum, change) => {
    const { path, before, after } = change;
    const collection = idOf(collectionOf(path));
    const indexes = ({ fields }: StoredDocument) =>
      Object.entries(fields)
        .filter(([name]) => isIndexed(collection, name) && touches(change, name))
        .reduce((all, [name, value]) => all + indexSize(path, name, value), 0);
    return sum + path.length + (after ? sizeOf(after.fields) + indexes(after) : 0) + (before ? indexes(before) : 0);
  }, 0);
