import { CodedError } from '../connection/failure.rules';
import { nowText } from '../tools/time';
import {
  documentId,
  fieldDeletion,
  isMap,
  serverTime,
  type DocumentQuery,
  type DocumentWrite,
  type Filter,
  type StoredDocument,
  type StoredFields,
} from './document';
import { instant } from './stored-values';

export const collectionOf = (path: string): string => path.slice(0, path.lastIndexOf('/'));
export const idOf = (path: string): string => path.slice(path.lastIndexOf('/') + 1);
export const documentAt = (path: string, fields: StoredFields): StoredDocument => ({ id: idOf(path), fields });

const fieldAt = ({ id, fields }: StoredDocument, name: string): unknown =>
  name === documentId
    ? id
    : name.split('.').reduce((value: unknown, part) => (isMap(value) ? value[part] : undefined), fields);

/** The demo stores times as texts. */
const comparable = (value: unknown): unknown => (typeof value === 'object' ? instant(value) : value);
const isComparable = (found: unknown, wanted: unknown): boolean =>
  typeof comparable(found) === typeof comparable(wanted);
const isGreater = (found: unknown, wanted: unknown): boolean => (found as string) > (wanted as string);

const operators: Readonly<Record<Filter[1], (found: unknown, wanted: unknown) => boolean>> = {
  '==': (found, wanted) => found === wanted,
  in: (found, wanted) => (wanted as readonly unknown[]).includes(found),
  'array-contains': (found, wanted) => Array.isArray(found) && found.includes(wanted),
  '>': (found, wanted) => isComparable(found, wanted) && isGreater(comparable(found), comparable(wanted)),
  '<=': (found, wanted) => isComparable(found, wanted) && !isGreater(comparable(found), comparable(wanted)),
};

/** The documents that a query finds, by path. */
export function search(documents: ReadonlyMap<string, StoredFields>, query: DocumentQuery): StoredDocument[] {
  const { collection, where = [], orderBy = [], limit = Infinity, after } = query;
  const found = [...documents]
    .filter(([path]) => collectionOf(path) === collection)
    .map(([path, fields]) => documentAt(path, fields))
    .filter((document) =>
      where.every(([field, operator, value]) => operators[operator](fieldAt(document, field), value)),
    )
    .filter((document) => orderBy.every(([field]) => fieldAt(document, field) !== undefined));
  const order = [...orderBy, [documentId, orderBy.at(-1)?.[1] ?? 'asc'] as const];
  found.sort((a, b) => {
    for (const [field, direction] of order) {
      const [first, second] = [fieldAt(a, field) as string, fieldAt(b, field) as string];
      if (first !== second) return first < second === (direction === 'asc') ? -1 : 1;
    }
    return 0;
  });
  const start = after === undefined ? 0 : found.findIndex(({ id }) => id === idOf(after)) + 1;
  return after !== undefined && start === 0 ? [] : found.slice(start, start + limit);
}

/** Returns the stored fields with the changes. Nested maps are merged, lists and empty maps replace the old value. */
function merged(stored: StoredFields, changes: StoredFields, now: unknown): StoredFields {
  const fields: Record<string, unknown> = { ...stored };
  for (const [name, value] of Object.entries(changes)) {
    if (value === undefined) continue;
    const before = fields[name];
    if (value === fieldDeletion) delete fields[name];
    else if (isMap(value) && Object.keys(value).length > 0 && isMap(before)) fields[name] = merged(before, value, now);
    else fields[name] = valueOf(value, now);
  }
  return fields;
}

function valueOf(value: unknown, now: unknown): unknown {
  if (value === serverTime) return now;
  if (Array.isArray(value)) return value.filter((item) => item !== undefined).map((item) => valueOf(item, now));
  return isMap(value) ? merged({}, value, now) : value;
}

/** The fields of a document after a write. Undefined if the write deletes it. The demo stores times as texts. */
export function fieldsAfter(
  stored: StoredFields | undefined,
  write: DocumentWrite,
  now: unknown = nowText(),
): StoredFields | undefined {
  switch (write.kind) {
    case 'remove':
      return undefined;
    case 'replace':
      return merged({}, write.fields, now);
    case 'merge':
      return merged(stored ?? {}, write.fields, now);
    case 'update': {
      if (!stored) throw new CodedError('not-found');
      const kept = Object.entries(stored).filter(([name]) => write.fields[name] === undefined);
      return { ...Object.fromEntries(kept), ...merged({}, write.fields, now) };
    }
  }
}
