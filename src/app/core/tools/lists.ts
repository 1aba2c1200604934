/** Removes items with the same id: the last one stays, in the place of the first. */
export const uniqueById = <T extends { readonly id: string }>(items: readonly T[]): T[] => [
  ...new Map(items.map((item) => [item.id, item])).values(),
];

export const sameItems = (a: readonly unknown[], b: readonly unknown[]): boolean =>
  a.length === b.length && a.every((item, place) => item === b[place]);

/**
 * Compares two values deeply. The order of fields, and of the items of a `Set` or `Map`, doesn't matter. A missing field
 * is the same as `undefined`, because neither is stored. Other objects, such as files, compare themselves or by identity.
 */
export function sameContent(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (!isObject(a) || !isObject(b) || Object.getPrototypeOf(a) !== Object.getPrototypeOf(b)) return false;
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((item, place) => sameContent(item, b[place]));
  }
  if (isMap(a) && isMap(b)) return Object.keys({ ...a, ...b }).every((name) => sameContent(a[name], b[name]));
  if (a instanceof Date) return Object.is(a.getTime(), (b as Date).getTime());
  if (a instanceof Set && b instanceof Set) return a.size === b.size && [...a].every((item) => b.has(item));
  if (a instanceof Map && b instanceof Map) {
    return a.size === b.size && [...a].every(([key, item]) => b.has(key) && sameContent(item, b.get(key)));
  }
  return 'isEqual' in a && typeof a.isEqual === 'function' && a.isEqual(b) === true;
}

/** Compares two records field by field. */
export function sameFields<T extends object>(a: T, b: T): boolean {
  const names = Object.keys(a) as (keyof T)[];
  return names.length === Object.keys(b).length && names.every((name) => sameContent(a[name], b[name]));
}

/** Returns the fields of `after` that differ from those of `before`. */
export function changedFields<T extends object>(before: T, after: T): Partial<T> {
  const changes: Partial<T> = {};
  for (const name of Object.keys(after) as (keyof T)[]) {
    if (!sameContent(before[name], after[name])) changes[name] = after[name];
  }
  return changes;
}

/** The record as it is stored now, with the fields that this user has edited since `before`. */
export function withOwnEdits<T>(stored: T, before: T, edited: T): T {
  if (sameContent(edited, before)) return stored;
  if (sameContent(stored, before)) return edited;
  if (stored instanceof Set && before instanceof Set && edited instanceof Set) {
    const isOwn = (item: unknown) => edited.has(item) !== before.has(item);
    return new Set([...stored, ...edited].filter((item) => (isOwn(item) ? edited : stored).has(item))) as T;
  }
  if (areEntries(stored) && areEntries(before) && areEntries(edited)) {
    const entry = (list: readonly Entry[], id: string) => list.find((one) => one.id === id);
    // Another user has removed it. A new place in the list is no edit that would bring it back.
    const isGone = ({ id }: Entry) =>
      !entry(stored, id) && sameContent({ ...entry(before, id), order: 0 }, { ...entry(edited, id), order: 0 });
    const ids = new Set([...stored, ...edited.filter((one) => !isGone(one))].map(({ id }) => id));
    return [...ids].flatMap((id) => withOwnEdits(entry(stored, id), entry(before, id), entry(edited, id)) ?? []) as T;
  }
  if (!isMap(stored) || !isMap(before) || !isMap(edited)) return edited;
  const fields = Object.keys({ ...stored, ...edited });
  return Object.fromEntries(
    fields.map((field) => [field, withOwnEdits(stored[field], before[field], edited[field])]),
  ) as T;
}

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;

const isMap = (value: unknown): value is Readonly<Record<string, unknown>> =>
  isObject(value) && Object.getPrototypeOf(value) === Object.prototype;

interface Entry {
  readonly id: string;
}

const areEntries = (value: unknown): value is readonly Entry[] =>
  Array.isArray(value) && value.every((one) => isMap(one) && typeof one['id'] === 'string');

export function groupedBy<T, Key>(items: Iterable<T>, keyOf: (item: T) => Key): Map<Key, T[]> {
  const groups = new Map<Key, T[]>();
  for (const item of items) {
    const key = keyOf(item);
    const group = groups.get(key);
    if (group) group.push(item);
    else groups.set(key, [item]);
  }
  return groups;
}

/** Splits the items into parts of `size`. The last one may be smaller. */
export const inParts = <T>(items: readonly T[], size: number): T[][] =>
  Array.from({ length: Math.ceil(items.length / size) }, (_, part) => items.slice(part * size, (part + 1) * size));
