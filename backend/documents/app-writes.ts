import { fieldDeletion, serverTime, type DocumentWrite, type StoredFields } from '../../src/app/core/data/document';
import type { Draft } from './documents';
import { isFields, Timestamp, type Fields, type FieldValue } from './values';

/** Applies a write of the app's code, as its SDK does. */
export function applyWrite(draft: Draft, write: DocumentWrite): void {
  if (write.kind === 'remove') return draft.remove(write.path);
  const stored = draft.get(write.path)?.fields ?? {};
  if (write.kind === 'replace') return draft.set(write.path, merged({}, write.fields, draft.now));
  if (write.kind === 'merge') return draft.set(write.path, merged(stored, write.fields, draft.now));
  const kept = Object.fromEntries(Object.entries(stored).filter(([name]) => write.fields[name] === undefined));
  draft.set(write.path, { ...kept, ...merged({}, write.fields, draft.now) });
}

/** Nested maps are merged key by key; lists and empty maps replace what is stored. */
function merged(stored: Fields, changes: StoredFields, now: Date): Fields {
  const fields: Record<string, FieldValue> = { ...stored };
  for (const [name, value] of Object.entries(changes)) {
    if (value === fieldDeletion) delete fields[name];
    else if (value !== undefined) fields[name] = written(value, fields[name], now);
  }
  return fields;
}

function written(value: unknown, stored: FieldValue | undefined, now: Date): FieldValue {
  if (value === serverTime) return Timestamp.at(now);
  if (Array.isArray(value)) {
    return value.filter((item) => item !== undefined).map((item) => written(item, undefined, now));
  }
  if (!isFields(value as FieldValue)) return value as FieldValue;
  const isEmpty = Object.keys(value as Fields).length === 0;
  return merged(isFields(stored) && !isEmpty ? stored : {}, value as Fields, now);
}
