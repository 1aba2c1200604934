import { fieldDeletion, isMap, serverTime, type DocumentWrite, type StoredFields } from './document';

/** Whether the stored document has the content that this write would give it. */
export function isAsSent(stored: StoredFields | undefined, write: DocumentWrite): boolean {
  if (write.kind === 'remove') return stored === undefined;
  if (!stored) return false;
  if (write.kind !== 'update') return holds(stored, write.fields, write.kind === 'replace');
  return Object.entries(write.fields).every(([name, value]) => value === undefined || holds(stored[name], value, true));
}

/**
 * Whether the stored value matches the sent one. A merged map may have more fields than were sent. Replaced maps, lists
 * and empty maps may not.
 */
function holds(stored: unknown, sent: unknown, isWhole: boolean): boolean {
  if (sent === serverTime) return stored !== undefined;
  if (sent === fieldDeletion) return stored === undefined;
  if (Array.isArray(sent)) {
    const items = sent.filter((item) => item !== undefined);
    const isSameLength = Array.isArray(stored) && stored.length === items.length;
    return isSameLength && items.every((item, index) => holds(stored[index], item, true));
  }
  if (!isMap(sent)) return stored === sent;
  if (!isMap(stored)) return false;
  const fields = Object.entries(sent).filter(([, value]) => value !== undefined);
  const kept = fields.filter(([, value]) => value !== fieldDeletion);
  if ((isWhole || fields.length === 0) && Object.keys(stored).length !== kept.length) return false;
  return fields.every(([name, value]) => holds(stored[name], value, isWhole));
}
