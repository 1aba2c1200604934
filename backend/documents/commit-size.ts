import { readFileSync } from 'node:fs';

import { touches } from '../records/changes';
import { collectionOf, idOf, type DocumentChange, type StoredDocument } from './documents';
import { isFields, type FieldValue } from './values';

/** The hosted database's limit for a commit in bytes, including index changes. */
export const largestCommit = 10 * 2 ** 20;

interface FieldOverride {
  readonly collectionGroup: string;
  readonly fieldPath: string;
  readonly indexes: readonly { readonly order?: string }[];
}

const { fieldOverrides } = JSON.parse(
  readFileSync(new URL('../../firestore.indexes.json', import.meta.url), 'utf8'),
) as { fieldOverrides: readonly FieldOverride[] };
const overrides = new Map(
  fieldOverrides.map(({ collectionGroup, fieldPath, indexes }) => [`${collectionGroup}/${fieldPath}`, indexes]),
);

/**
 * The orders in which the database has an index for a field, apart from those with several fields. `collection` is the
 * last part of the collection's path.
 */
export const ordersOf = (collection: string, field: string): readonly string[] =>
  overrides.get(`${collection}/${field}`)?.map(({ order = '' }) => order) ?? ['ASCENDING', 'DESCENDING'];

const sizeOf = (value: unknown): number => Buffer.byteLength(JSON.stringify(value));

/** A value has an index entry for each order, a list item has one. Each entry contains the document's name. */
function indexSize(path: string, field: string, value: FieldValue | undefined, orders: number): number {
  const entry = (part: unknown) => path.length + field.length + Math.min(sizeOf(part), 1500) + 48;
  if (value === undefined || orders === 0) return 0;
  if (Array.isArray(value)) return value.reduce<number>((sum, item) => sum + entry(item), 0);
  if (!isFields(value)) return orders * entry(value);
  return Object.entries(value).reduce(
    (sum, [name, inner]) => sum + indexSize(path, `${field}.${name}`, inner, orders),
    0,
  );
}

/** An estimate in bytes. */
export const commitSize = (changes: readonly DocumentChange[]): number =>
  changes.reduce((sum, change) => {
    const { path, before, after } = change;
    const collection = idOf(collectionOf(path));
    const indexes = ({ fields }: StoredDocument) =>
      Object.entries(fields)
        .filter(([name]) => touches(change, name))
        .reduce((all, [name, value]) => all + indexSize(path, name, value, ordersOf(collection, name).length), 0);
    return sum + path.length + (after ? sizeOf(after.fields) + indexes(after) : 0) + (before ? indexes(before) : 0);
  }, 0);
