import type { DocumentWrite } from '../../src/app/core/data/document';
import { fieldsAfter } from '../../src/app/core/data/documents.rules';
import type { Draft } from './documents';
import { Timestamp, type Fields } from './values';

/** Applies a write of the app's code, as its SDK does. */
export function applyWrite(draft: Draft, write: DocumentWrite): void {
  const fields = fieldsAfter(draft.get(write.path)?.fields ?? {}, write, Timestamp.at(draft.now));
  if (fields) draft.set(write.path, fields as Fields);
  else draft.remove(write.path);
}
