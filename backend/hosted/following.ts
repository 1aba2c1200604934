import type { DocumentChange, Draft } from '../documents/documents';
import { inDays } from '../documents/values';
import { deleteFormerPictures } from '../files/unused-files';
import { changesOf } from '../records/changes';
import { changedPeople, type ClubPeople } from '../records/club-people';
import { keepRows } from '../records/records';
import { Known } from './known';
import { runOnce, type Work } from './replay';

export interface Follower {
  serve<T>(work: Work<T>): Promise<T>;
  /** Adds the people to the lists of their clubs (`clubPeople`). Resolves when they are stored. */
  writePeople(people: ClubPeople): Promise<void>;
}

/** An event that starts a trigger. The same event, with the same id, can arrive more than once. */
export interface News {
  readonly id: string;
  readonly change: DocumentChange;
}

/**
 * Updates all derived rows after a write of the app. Each document of a batch has its own event, but they all change
 * the same list of people: so that list is written last, once for many events.
 */
export async function follow(news: News, { serve, writePeople }: Follower): Promise<void> {
  const { change } = news;
  if (isIrrelevant(change)) return;
  await writePeople(await serve(keepFollowing(news)));
  if (changesOf([change], 'users', 'avatarUrl').length > 0) {
    await serve((_, draft) => deleteFormerPictures(draft, [change]));
  }
}

/** Whether the trigger can skip an event: it reads nothing and changes nothing. Most writes don't affect any rows. */
export function isIrrelevant(change: DocumentChange): boolean {
  const known = new Known();
  const { answer, changes, pushes } = runOnce(known, (world, draft) => {
    keepRows(draft, world, [change]);
    return changedPeople(draft, [change]);
  });
  return known.isSettled && changes.length + pushes.length + (answer?.size ?? 0) === 0;
}

/**
 * Returns the work of a trigger: it updates the rows from the current state of the document, since events can arrive
 * late or twice. The work returns the people whose entry in the list of their club changes.
 */
export const keepFollowing =
  ({ id, change }: News): Work<ClubPeople> =>
  (world, draft) => {
    const { path, before } = change;
    keepRows(draft, world, [{ path, before, after: draft.get(path) }]);
    if (world.pushes.length > 0 && wasHandled(draft, id)) world.pushes.length = 0;
    return changedPeople(draft, [change, ...draft.changes()]);
  };

/**
 * Whether the event was already handled. This prevents a second push. A lost push does no harm, since the app shows the
 * same information.
 */
function wasHandled(draft: Draft, id: string): boolean {
  const path = `toldNews/${id}`;
  if (draft.get(path)) return true;
  draft.set(path, { forgetAt: inDays(draft, 2) });
  return false;
}
