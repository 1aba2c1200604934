// The hosted service refuses a query that needs an index which the project hasn't got; its emulator answers all alike.
import { readFileSync } from 'node:fs';

/** All of a query that an index depends on. */
export interface QueryKind {
  readonly collection: string;
  /** Fields that have one of some values. */
  readonly equal: readonly string[];
  /** Lists that have one of some values. */
  readonly contains: readonly string[];
  /** "name ASCENDING", in this order; a field that is compared with < or > stands first. */
  readonly order: readonly string[];
}

interface Index {
  readonly collectionGroup: string;
  readonly fields: readonly { readonly fieldPath: string; readonly order?: string }[];
}

const { indexes } = JSON.parse(readFileSync(new URL('../../firestore.indexes.json', import.meta.url), 'utf8')) as {
  indexes: Index[];
};

const turned = (order: string): string =>
  order.endsWith('DESCENDING') ? order.replace('DESCENDING', 'ASCENDING') : order.replace('ASCENDING', 'DESCENDING');

/** Whether the indexes of the project, and those that each field has by itself, are enough. */
export function isServed({ collection, equal, contains, order }: QueryKind): boolean {
  const asked = [...equal, ...contains];
  // Each field has an index of its own, and those of equal fields are joined.
  if (order.length === 0 && (contains.length === 0 || asked.length === 1)) return true;
  if (order.length === 1 && asked.length === 0) return true;
  // An index serves when it is some of the fields asked for and then the whole order; several may cover all together.
  const covered = indexes
    .filter(({ collectionGroup }) => collectionGroup === collection)
    .flatMap(({ fields }) => {
      const first = fields.slice(0, fields.length - order.length).map(({ fieldPath }) => fieldPath);
      const last = fields.slice(first.length).map((field) => `${field.fieldPath} ${field.order}`);
      const isInOrder = [last, last.map(turned)].some((one) => one.join() === order.join());
      return isInOrder && first.every((name) => asked.includes(name)) ? first : [];
    });
  return asked.every((name) => covered.includes(name));
}
