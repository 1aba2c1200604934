import type { DocumentChange } from '../documents/documents';
import { keepRecords } from '../records/records';
import { Known } from './known';
import { runOnce, type Work } from './replay';

/** Most writes have no consequences, and the event alone shows it: a message in the summary of its channel, say. */
export function followsNothing(change: DocumentChange): boolean {
  const known = new Known();
  const { changes, pushes } = runOnce(known, (world, draft) => keepRecords(draft, world, [change]));
  return known.isSettled && changes.length + pushes.length === 0;
}

/** Keeps what follows from a document that the app has written, by what is stored there now: news may come late or twice. */
export const keepFollowing =
  ({ path, before }: DocumentChange): Work<void> =>
  (world, draft) =>
    keepRecords(draft, world, [{ path, before, after: draft.get(path) }]);
