import { touches } from '../records/changes';
import { collectionOf, idOf, type DocumentChange, type StoredDocument } from './documents';
import { ordersOf } from './indexes';
import { isFields, type FieldValue } from './values';

/** The hosted database's limit for a commit in bytes, including index changes. */
export const largestCommit = 10 * 2 ** 20;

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
