import {
  fieldDeletion,
  serverTime,
  type DocumentWrite,
  type Filter,
  type StoredDocument,
  type StoredFields,
} from './document';

/**
 * What was found, as it is after a write. `known` is the document as another question has found it: who has moved from there
 * to here comes along. Who is new altogether only the server says.
 */
export function withWrite(
  found: readonly StoredDocument[],
  write: DocumentWrite,
  where: readonly Filter[] = [],
  known?: StoredDocument,
): readonly StoredDocument[] {
  const id = write.path.slice(write.path.lastIndexOf('/') + 1);
  if (write.kind === 'remove') return found.filter((document) => document.id !== id);
  const asked = where.filter(([field]) => field in write.fields);
  const there = found.find((document) => document.id === id);
  const before = there ?? (asked.length > 0 ? known : undefined);
  if (!before) return found;
  const after = { id, fields: written(before.fields, write) };
  const belongs = (there ? asked : where).every((filter) => isMet(after.fields, filter));
  if (!there) return belongs ? [...found, after] : found;
  return found.flatMap((document) => (document !== there ? document : belongs ? after : []));
}

function isMet(fields: StoredFields, [field, operator, wanted]: Filter): boolean {
  const value = fields[field];
  if (operator === 'array-contains') return Array.isArray(value) && value.includes(wanted);
  if (operator === '>') return String(value) > String(wanted);
  return [wanted].flat().includes(value);
}

function written(stored: StoredFields, write: Exclude<DocumentWrite, { kind: 'remove' }>): StoredFields {
  const kept = write.kind === 'replace' ? {} : stored;
  return laid(stored, kept, write.fields, write.kind === 'merge');
}

/** A time that the server has yet to tell stays the earlier one: so all that it says later is newer. */
function laid(stored: StoredFields, kept: StoredFields, sent: StoredFields, isMerged: boolean): StoredFields {
  const fields: Record<string, unknown> = { ...kept };
  for (const [name, value] of Object.entries(sent)) {
    if (value === fieldDeletion) delete fields[name];
    else if (value !== undefined) fields[name] = valueOf(stored[name], value, isMerged);
  }
  return fields;
}

function valueOf(stored: unknown, sent: unknown, isMerged: boolean): unknown {
  if (sent === serverTime) return stored;
  if (Array.isArray(sent))
    return sent.filter((item) => item !== undefined).map((item) => valueOf(undefined, item, false));
  if (!isMap(sent)) return sent;
  const known = isMap(stored) ? stored : {};
  return laid(known, isMerged ? known : {}, sent, isMerged);
}

const isMap = (value: unknown): value is StoredFields =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;
