import { fieldDeletion, serverTime, type DocumentWrite, type StoredDocument, type StoredFields } from './document';

/** What was found, as it is after a write. Who newly belongs there, or no longer does, only the server says. */
export const withWrite = (found: readonly StoredDocument[], write: DocumentWrite): readonly StoredDocument[] => {
  const id = write.path.slice(write.path.lastIndexOf('/') + 1);
  if (write.kind === 'remove') return found.filter((document) => document.id !== id);
  return found.map((document) => (document.id === id ? { id, fields: written(document.fields, write) } : document));
};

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
