/** A timestamp of the database, with nanoseconds. */
export class Timestamp {
  constructor(
    readonly seconds: number,
    readonly nanos: number,
  ) {}

  static at(date: Date): Timestamp {
    const milliseconds = date.getTime();
    // Rounding down keeps the nanoseconds from going negative before 1970: -1 ms becomes -1 s and
    // 999,000,000 ns.
    const seconds = Math.floor(milliseconds / 1000);
    return new Timestamp(seconds, (milliseconds - seconds * 1000) * 1_000_000);
  }

  toDate(): Date {
    // A `Date` has no unit finer than milliseconds, so the way back through `at` can give a
    // slightly earlier timestamp.
    return new Date(this.seconds * 1000 + Math.floor(this.nanos / 1_000_000));
  }
}

/** The time in some days, for the field `forgetAt`. The database deletes a document after this time (TTL). */
export const inDays = ({ now }: { readonly now: Date }, days: number): Timestamp =>
  Timestamp.at(new Date(now.getTime() + days * 86_400_000));

export type FieldValue = null | boolean | number | string | Timestamp | readonly FieldValue[] | Fields;
export interface Fields {
  readonly [name: string]: FieldValue;
}

/** Converts a record of the app to fields: undefined properties are left out. */
export const storedRecord = (record: object): Fields =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => value !== undefined)) as Fields;

/**
 * For `typeof`, null, lists and timestamps are objects too, so each needs its own test.
 */
export const isFields = (value: FieldValue | undefined): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value) && !(value instanceof Timestamp);

export const text = (value: FieldValue | undefined): string => (typeof value === 'string' ? value : '');

/**
 * Items of other types are dropped without an error, so positions can shift: ['a', 1, 'b'] gives
 * ['a', 'b'].
 */
export const texts = (value: FieldValue | undefined): string[] =>
  Array.isArray(value) ? value.filter((item) => typeof item === 'string') : [];

export const maps = (value: FieldValue | undefined): Fields[] => (Array.isArray(value) ? value.filter(isFields) : []);

export function fieldAt(fields: Fields, [name = '', ...inner]: readonly string[]): FieldValue | undefined {
  // Inherited names such as "toString" count as missing.
  const value = Object.hasOwn(fields, name) ? fields[name] : undefined;
  if (inner.length === 0) return value;
  // A path leads through maps only. A list or a plain value on the way gives `undefined`.
  return isFields(value) ? fieldAt(value, inner) : undefined;
}

/** Returns a copy with one field set, at any depth; `undefined` removes it. */
export function withField(
  fields: Fields,
  [name = '', ...inner]: readonly string[],
  value: FieldValue | undefined,
): Fields {
  const before = fields[name];
  if (inner.length > 0) {
    // There is nothing to remove below a value that isn't a map, and going on would put an empty
    // map in its place.
    if (value === undefined && !isFields(before)) return fields;
    // Only the maps along the path are copied, the others are shared. A value in the way is
    // replaced: setting a.b to 2 in { a: 1 } gives { a: { b: 2 } }.
    return { ...fields, [name]: withField(isFields(before) ? before : {}, inner, value) };
  }
  if (value !== undefined) return { ...fields, [name]: value };
  const { [name]: _gone, ...kept } = fields;
  return kept;
}

/**
 * The names are top-level fields, not dotted paths.
 */
export const withoutFields = (fields: Fields, ...names: readonly string[]): Fields =>
  names.reduce((rest, name) => withField(rest, [name], undefined), fields);

/** The position of a value's type in the order in which the database sorts different types. */
export function typeRankOf(value: FieldValue): number {
  if (value === null) return 0;
  if (typeof value === 'boolean') return 1;
  if (typeof value === 'number') return 2;
  if (value instanceof Timestamp) return 3;
  if (typeof value === 'string') return 4;
  return Array.isArray(value) ? 5 : 6;
}

/**
 * Negative, zero or positive, as `sort` expects. Different types are ordered by rank alone, so any
 * number comes before any text. `Object.is` makes NaN equal to itself.
 */
export function compareValues(a: FieldValue, b: FieldValue): number {
  const kind = typeRankOf(a);
  if (kind !== typeRankOf(b)) return kind - typeRankOf(b);
  if (a instanceof Timestamp && b instanceof Timestamp) return a.seconds - b.seconds || a.nanos - b.nanos;
  if (Array.isArray(a) && Array.isArray(b)) return compareLists(a, b);
  if (isFields(a) && isFields(b)) return compareLists(entriesOf(a), entriesOf(b));
  // Both values are booleans, numbers or texts.
  return (a as string) < (b as string) ? -1 : a === b || Object.is(a, b) ? 0 : 1;
}

/**
 * A missing value is the same as another missing value, but not as null.
 */
export const isSame = (a: FieldValue | undefined, b: FieldValue | undefined): boolean =>
  a === b || (a !== undefined && b !== undefined && compareValues(a, b) === 0);

function compareLists(a: readonly FieldValue[], b: readonly FieldValue[]): number {
  for (const [index, item] of a.entries()) {
    const other = b[index];
    // `b` has ended while all items so far were equal, so the longer `a` comes later: [1, 2]
    // follows [1].
    if (other === undefined) return 1;
    const order = compareValues(item, other);
    if (order !== 0) return order;
  }
  return a.length - b.length;
}

/**
 * Sorting by name makes the order of insertion irrelevant. { b: 2, a: 1 } becomes ['a', 1, 'b',
 * 2], so maps are compared by their first name, then its value, then the next name. `flat` opens
 * one level, which leaves lists inside the values whole.
 */
const entriesOf = (fields: Fields): readonly FieldValue[] =>
  Object.entries(fields)
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .flat();
