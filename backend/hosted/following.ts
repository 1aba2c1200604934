import type { DocumentChange, Draft } from '../documents/documents';
import { inDays } from '../documents/values';
import { changedPeople, type ClubPeople } from '../records/club-people';
import { keepRows } from '../records/records';
import { Known } from './known';
import { runOnce, type Work } from './replay';

/** What a trigger needs of the place where it runs. */
export interface Follower {
  serve<T>(work: Work<T>): Promise<T>;
  /** Ends once these people are stored. */
  writePeople(people: ClubPeople): Promise<void>;
}

/** What a trigger has heard. Each piece of news has its own id, under which it may come again. */
export interface News {
  readonly id: string;
  readonly change: DocumentChange;
}

/**
 * Keeps what follows from a write of the app. Each document of a batch has an event of its own, and all of them change the
 * same list of people: so that list is written last, for many events at once.
 */
export async function follow(news: News, { serve, writePeople }: Follower): Promise<void> {
  if (!followsNothing(news.change)) await writePeople(await serve(keepFollowing(news)));
}

/** Most writes have no rows to follow, and the event alone shows it: a message in the summary of its channel, say. */
export function followsNothing(change: DocumentChange): boolean {
  const known = new Known();
  const { answer, changes, pushes } = runOnce(known, (world, draft) => {
    keepRows(draft, world, [change]);
    return changedPeople(draft, [change]);
  });
  return known.isSettled && changes.length + pushes.length + (answer?.size ?? 0) === 0;
}

/**
 * Keeps the rows, by what is stored there now: news may come late or twice. Answers whose entry in their club's list of
 * people changes.
 */
export const keepFollowing =
  ({ id, change }: News): Work<ClubPeople> =>
  (world, draft) => {
    const { path, before } = change;
    keepRows(draft, world, [{ path, before, after: draft.get(path) }]);
    if (world.pushes.length > 0 && wasTold(draft, id)) world.pushes.length = 0;
    return changedPeople(draft, [change, ...draft.changes()]);
  };

/** Nobody's phone rings twice for the same news. Whoever misses a push finds the same in the app. */
function wasTold(draft: Draft, id: string): boolean {
  const path = `toldNews/${id}`;
  if (draft.get(path)) return true;
  draft.set(path, { forgetAt: inDays(draft, 2) });
  return false;
}
