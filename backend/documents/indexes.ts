import { readFileSync } from 'node:fs';

import { BackendError } from '../errors';
import { idOf } from './documents';
import { Beginning, Having, type Wanted } from './search';

/** The parts of a query that determine which index it needs. */
export interface QueryKind {
  /** The last part of the collection's path. */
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

interface FieldOverride {
  readonly collectionGroup: string;
  readonly fieldPath: string;
  readonly indexes: readonly { readonly order?: string }[];
}

const { indexes, fieldOverrides } = JSON.parse(
  readFileSync(new URL('../../firestore.indexes.json', import.meta.url), 'utf8'),
) as { indexes: readonly Index[]; fieldOverrides: readonly FieldOverride[] };
const overrides = new Map(
  fieldOverrides.map(({ collectionGroup, fieldPath, indexes }) => [`${collectionGroup}/${fieldPath}`, indexes]),
);

/** The orders in which the database has an index for a field, apart from those with several fields. */
export const ordersOf = (collection: string, field: string): readonly string[] =>
  overrides.get(`${collection}/${field}`)?.map(({ order = '' }) => order) ?? ['ASCENDING', 'DESCENDING'];

const reversed = (order: string): string =>
  order.endsWith('DESCENDING') ? order.replace('DESCENDING', 'ASCENDING') : order.replace('ASCENDING', 'DESCENDING');

/** Whether the project's indexes and the automatic ones of single fields are enough. */
function isServed({ collection, equal, contains, order }: QueryKind): boolean {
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

const served = new Set<string>();

/** Throws if the hosted database would refuse the query. */
export function requireIndex(kind: QueryKind): void {
  const key = JSON.stringify(kind);
  if (served.has(key)) return;
  if (!isServed(kind)) {
    const message = `firestore.indexes.json has no index for ${key}`;
    // The app shows the error in its own words.
    console.error(message);
    throw new BackendError('failed-precondition', message);
  }
  served.add(key);
}

/** The same for a search of a server function. */
export function requireIndexForSearch(collection: string, wanted: Wanted): void {
  const named = (test: (value: unknown) => boolean) => Object.keys(wanted).filter((name) => test(wanted[name]));
  requireIndex({
    collection: idOf(collection),
    equal: named((value) => !(value instanceof Having || value instanceof Beginning)),
    contains: named((value) => value instanceof Having),
    order: named((value) => value instanceof Beginning).map((name) => `${name} ASCENDING`),
  });
}
