// The hosted database rejects queries without a matching index. Its emulator accepts them, so tests check them here.
import { readFileSync } from 'node:fs';

import { ordersOf } from '../documents/commit-size';

/** The parts of a query that determine which index it needs. */
export interface QueryKind {
  readonly collection: string;
  /** Fields that are compared with one or several exact values. */
  readonly equal: readonly string[];
  /** Lists that must contain one of several values. */
  readonly contains: readonly string[];
  /** The sort order, such as "name ASCENDING". A field with a range filter comes first. */
  readonly order: readonly string[];
}

interface Index {
  readonly collectionGroup: string;
  readonly fields: readonly { readonly fieldPath: string; readonly order?: string }[];
}

const { indexes } = JSON.parse(readFileSync(new URL('../../firestore.indexes.json', import.meta.url), 'utf8')) as {
  indexes: Index[];
};

const reversed = (order: string): string =>
  order.endsWith('DESCENDING') ? order.replace('DESCENDING', 'ASCENDING') : order.replace('ASCENDING', 'DESCENDING');

/** Whether the project's indexes and the automatic ones of single fields are enough. */
export function isServed({ collection, equal, contains, order }: QueryKind): boolean {
  const asked = [...equal, ...contains];
  const ordersOfField = (name: string) => ordersOf(collection, name.split('.')[0]!);
  // The database merges the automatic indexes of fields with exact values.
  const isMerged = order.length === 0 && (contains.length === 0 || asked.length === 1);
  if (isMerged && asked.every((name) => ordersOfField(name).length > 0)) return true;
  const [name = '', direction = ''] = order[0]?.split(' ') ?? [];
  if (order.length === 1 && asked.length === 0) return ordersOfField(name).includes(direction);
  // An index is usable if it has some of the filtered fields and then the whole sort order. Several can be merged.
  const covered = indexes
    .filter(({ collectionGroup }) => collectionGroup === collection)
    .flatMap(({ fields }) => {
      const first = fields.slice(0, fields.length - order.length).map(({ fieldPath }) => fieldPath);
      const last = fields.slice(first.length).map((field) => `${field.fieldPath} ${field.order}`);
      const isInOrder = [last, last.map(reversed)].some((one) => one.join() === order.join());
      return isInOrder && first.every((name) => asked.includes(name)) ? first : [];
    });
  return asked.every((name) => covered.includes(name));
}
