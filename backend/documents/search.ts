import type { StoredDocument } from './documents';
import { fieldAt, type FieldValue } from './values';

/** A condition for `find`: the field is a list that contains at least one of these values. */
export class Having {
  readonly any: readonly string[];
  constructor(any: Iterable<string>) {
    this.any = [...any];
  }
}

export class Beginning {
  constructor(readonly start: string) {}
}

/**
 * The conditions of a search, by field: the field equals a value, or is in a set. "replyTo.messageId" is an inner field.
 * The hosted database needs no composite index for such a search, as long as a `Having` or `Beginning` is its only
 * condition.
 */
export type Wanted = Readonly<Record<string, string | boolean | ReadonlySet<string> | Having | Beginning>>;

/** Whether nothing can match, because a set of values is empty. */
export const isHopeless = (wanted: Wanted): boolean =>
  Object.values(wanted).some(
    (value) => (value instanceof Set && value.size === 0) || (value instanceof Having && value.any.length === 0),
  );

const valueIn = ({ fields }: StoredDocument, name: string): FieldValue | undefined =>
  name.includes('.') ? fieldAt(fields, name.split('.')) : fields[name];

const says =
  (wanted: Wanted) =>
  (document: StoredDocument): boolean =>
    Object.entries(wanted).every(([name, value]) => {
      const found = valueIn(document, name);
      if (value instanceof Set) return value.has(found);
      if (value instanceof Having) return Array.isArray(found) && value.any.some((one) => found.includes(one));
      if (value instanceof Beginning) return typeof found === 'string' && found.startsWith(value.start);
      return found === value;
    });

export const byId = (a: StoredDocument, b: StoredDocument) => (a.id < b.id ? -1 : a.id > b.id ? 1 : 0);

/** Merges results without duplicates. */
export const joined = (...lists: readonly (readonly StoredDocument[])[]): StoredDocument[] =>
  [...new Map(lists.flat().map((document) => [document.path, document])).values()].sort(byId);

/** An index of long lists by field and value, for repeated searches. */
const groups = new WeakMap<readonly StoredDocument[], Map<string, ReadonlyMap<unknown, readonly StoredDocument[]>>>();
const longList = 30;

/** Forgets the index of a list. Call this when the list is changed in place. */
export const forgetSearches = (list: readonly StoredDocument[]): void => void groups.delete(list);

export function search(all: readonly StoredDocument[], wanted: Wanted): readonly StoredDocument[] {
  const [name, value] =
    Object.entries(wanted).find(([, value]) => typeof value !== 'object' || value instanceof Set) ?? [];
  if (name === undefined || all.length < longList) return all.filter(says(wanted));
  const byValue = groupsOf(all, name);
  const chosen =
    value instanceof Set ? [...value].flatMap((one) => byValue.get(one) ?? []).sort(byId) : (byValue.get(value) ?? []);
  return Object.keys(wanted).length === 1 ? chosen : chosen.filter(says(wanted));
}

function groupsOf(all: readonly StoredDocument[], name: string): ReadonlyMap<unknown, readonly StoredDocument[]> {
  const byName = groups.get(all) ?? new Map<string, ReadonlyMap<unknown, readonly StoredDocument[]>>();
  groups.set(all, byName);
  const known = byName.get(name);
  if (known) return known;
  const byValue = new Map<unknown, StoredDocument[]>();
  for (const document of all) {
    const value = valueIn(document, name);
    const group = byValue.get(value);
    if (group) group.push(document);
    else byValue.set(value, [document]);
  }
  byName.set(name, byValue);
  return byValue;
}
