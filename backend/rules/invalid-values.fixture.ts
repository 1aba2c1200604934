import { isDeepStrictEqual } from 'node:util';

import { isFields, Timestamp, type Fields, type FieldValue } from '../documents/values';

/** The path of a value in a document: names of fields, and indexes of lists. */
type Place = readonly (string | number)[];

export interface InvalidVersion {
  /** "workflowMeta.approvedByUserIds: one entry three times" */
  readonly what: string;
  readonly apply: (fields: Fields) => Fields;
  /** Whether the document still contains the invalid value. */
  readonly isStillStored: (fields: Fields) => boolean;
  /** The rules may accept this value, as long as the server can still read the document. */
  readonly isHarmless?: true;
}

/** Patterns for the user's own ids, addresses and names, each with values of other people to replace them. */
export type Others = readonly (readonly [own: RegExp, others: readonly string[]])[];

const long = 'x'.repeat(300_000);

/** Returns a value of each other type, and undefined for a missing value. */
function junkFor(value: FieldValue): (readonly [how: string, value: FieldValue | undefined])[] {
  const strange: Record<string, FieldValue> = { text: 'x', number: 7, list: ['x'], map: { x: 'x' } };
  const others = Object.entries(strange).filter(([type]) => type !== typeOf(value));
  return [['gone', undefined], ...others.map(([type, other]) => [`a ${type}`, other] as const)];
}

/** Harmful values: too large, or with the name of another person. */
function harmfulFor(value: FieldValue, others: Others): (readonly [how: string, value: FieldValue])[] {
  const first = (Array.isArray(value) && value[0]) || 'x';
  const another = (place: number) => (isFields(first) ? { ...first, x: `x${place}` } : `x${place}`);
  return [
    ['a text of 300 kB', long],
    ['a map of 300 kB', { x: long }],
    ['40,000 entries', Array.from({ length: 40_000 }, (_, place) => another(place))],
    ...(typeof value === 'string' ? others : []).flatMap(([own, instead]) =>
      own.test(String(value)) ? instead.map((other) => [`"${other}"`, String(value).replace(own, other)] as const) : [],
    ),
  ];
}

function typeOf(value: FieldValue): string {
  if (Array.isArray(value)) return 'list';
  if (value instanceof Timestamp) return 'time';
  return isFields(value) ? 'map' : typeof value === 'string' ? 'text' : typeof value;
}

/** All versions of a document in which one of the changed values is invalid. */
export function* invalidVersions(before: Fields, after: Fields, others: Others): Generator<InvalidVersion> {
  for (const place of changedPlaces(before, after)) {
    const value = valueAt(after, place)!;
    const junk = junkFor(value);
    for (const version of [...junk, ...harmfulFor(value, others)]) {
      const [how, other] = version;
      // A list can't contain lists or gaps.
      if (typeof place.at(-1) === 'number' && (other === undefined || Array.isArray(other))) continue;
      const apply = (fields: Fields) => withValue(fields, place, other) as Fields;
      const isStillStored = (fields: Fields) => isDeepStrictEqual(valueAt(fields, place), other);
      const invalid = { what: `${place.join('.')}: ${how}`, apply, isStillStored };
      if (!isDeepStrictEqual(apply(after), after))
        yield junk.includes(version) ? { ...invalid, isHarmless: true } : invalid;
    }
  }
}

/** All versions of a document in which one field is oversized: an unchanged one, a timestamp or an unknown one. */
export function* oversizedVersions(before: Fields, after: Fields): Generator<InvalidVersion> {
  const names = Object.keys(after).filter((name) => isDeepStrictEqual(before[name], after[name]));
  for (const name of new Set([...names, 'updatedAt', 'firestoreUpdatedAt', 'ballast'])) {
    for (const value of [long, { x: long }]) {
      const isStillStored = (fields: Fields) => isDeepStrictEqual(fields[name], value);
      yield { what: `${name}: oversized`, apply: (fields) => ({ ...fields, [name]: value }), isStillStored };
    }
  }
}

function changedPlaces(before: FieldValue | undefined, after: FieldValue, at: Place = []): Place[] {
  if (isDeepStrictEqual(before, after)) return [];
  const inner = Array.isArray(after) ? [...after.entries()] : isFields(after) ? Object.entries(after) : [];
  const earlier = (name: string | number) =>
    Array.isArray(before)
      ? before.find((item) => isDeepStrictEqual(item, (after as readonly FieldValue[])[Number(name)]))
      : isFields(before)
        ? before[name]
        : undefined;
  const below = inner.flatMap(([name, value]) =>
    typeof value === 'object' || !Array.isArray(after) ? changedPlaces(earlier(name), value, [...at, name]) : [],
  );
  return at.length > 0 ? [at, ...below] : below;
}

const valueAt = (value: FieldValue | undefined, [name, ...inner]: Place): FieldValue | undefined =>
  name === undefined ? value : valueAt((value as Record<string | number, FieldValue> | undefined)?.[name], inner);

function withValue(
  within: FieldValue | undefined,
  [name, ...inner]: Place,
  value: FieldValue | undefined,
): FieldValue | undefined {
  if (name === undefined) return value;
  if (within === undefined) return undefined;
  if (Array.isArray(within))
    return within.map((item, place) => (place === name ? withValue(item, inner, value)! : item));
  const { [name]: old, ...kept } = within as Fields;
  const changed = withValue(old, inner, value);
  return changed === undefined ? kept : { ...kept, [name]: changed };
}
