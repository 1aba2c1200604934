import type { Draft } from '../documents/documents';
import type { Call } from './call';
import { optionalId } from './payload';

/** Returns the id for the document that this call creates. A retry with the same `requestId` gets the same id. */
export function createdId({ caller, data }: Call, draft: Draft): string {
  const requestId = optionalId(data, 'requestId');
  // The prefix prevents callers from overwriting other users' documents.
  return caller && requestId ? `${caller.uid}-${requestId}` : draft.newId();
}
