import type { Draft } from '../documents/documents';
import type { Call } from './call';
import { optionalId } from './payload';

/**
 * The id of what this call creates. Whoever never got the answer asks again with the same `requestId`: then it is the
 * same id, and what the first call has stored stands there.
 */
export function createdId({ caller, data }: Call, draft: Draft): string {
  const requestId = optionalId(data, 'requestId');
  // Nobody reaches with it what others have created.
  return caller && requestId ? `${caller.uid}-${requestId}` : draft.newId();
}
