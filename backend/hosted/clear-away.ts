import type { DocumentSnapshot, Firestore, Query } from 'firebase-admin/firestore';

import { removalIn, type EmptiedFolder } from '../removals/removals';
import { inGroups } from './firestore';

const mostAtOnce = 400;

interface Clearing {
  readonly emptyFolder: (folder: EmptiedFolder) => Promise<void>;
  readonly isTimeUp: () => boolean;
}

/**
 * Clears away what a removal names, piece by piece, and then the removal itself. It can stop or fail anywhere and be
 * called again: what is gone is not found a second time. Answers whether nothing is left.
 */
export async function clearAway(removal: DocumentSnapshot, { emptyFolder, isTimeUp }: Clearing): Promise<boolean> {
  const { documents, folders } = removalIn(removal.data()!);
  const database = removal.ref.firestore;
  for (const { collection, field, values } of documents) {
    for (const some of inGroups(values)) {
      const found = database.collection(collection).where(field, 'in', some);
      if (!(await clearFound(database, found, removal, isTimeUp))) return false;
    }
  }
  for (const folder of folders) {
    if (isTimeUp()) return false;
    await emptyFolder(folder);
  }
  await removal.ref.delete();
  return true;
}

async function clearFound(
  database: Firestore,
  query: Query,
  { createTime }: DocumentSnapshot,
  isTimeUp: () => boolean,
) {
  for (let next = query.limit(mostAtOnce); ;) {
    if (isTimeUp()) return false;
    const { docs } = await next.get();
    const batch = database.batch();
    // A new calendar may use an id again: what was written since the removal is not meant by it.
    for (const one of docs) if (one.updateTime.valueOf() <= createTime!.valueOf()) batch.delete(one.ref);
    await batch.commit();
    if (docs.length < mostAtOnce) return true;
    next = query.startAfter(docs.at(-1)!).limit(mostAtOnce);
  }
}
