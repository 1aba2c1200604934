import type { DocumentSnapshot, Firestore, Query } from 'firebase-admin/firestore';

import { inParts } from '../../src/app/core/tools/lists';
import { peopleNear, stepsFor } from '../records/rights';
import { removalIn, restOf, type EmptiedFolder, type Surroundings } from '../removals/removals';
import { inGroups } from './firestore';
import type { Work } from './replay';

const mostAtOnce = 400;
/** The number of people per commit. A commit of this size takes about a second. */
const peopleAtOnce = 25;
const commitsAtOnce = 8;

interface Clearing {
  readonly serve: <T>(work: Work<T>) => Promise<T>;
  readonly emptyFolder: (folder: EmptiedFolder) => Promise<void>;
  readonly isTimeUp: () => boolean;
}

/**
 * Runs a removal step by step, and then deletes the document that describes it. Returns whether everything is done. If
 * the time is up before, it updates the document, which triggers the next run. After a failure, it can be called again.
 */
export async function clearAway(heard: DocumentSnapshot, clearing: Clearing): Promise<boolean> {
  const isDone = await clearStep(heard, clearing);
  if (!isDone) await heard.ref.update({ continuedAt: new Date().toISOString() });
  return isDone;
}

async function clearStep(heard: DocumentSnapshot, clearing: Clearing): Promise<boolean> {
  const { emptyFolder, isTimeUp } = clearing;
  const database = heard.ref.firestore;
  // Read the removal again: events can arrive twice and late, when a new league already has files in the same folders.
  const removal = await heard.ref.get();
  if (!removal.exists) return true;
  const rest = (await database.collection(restOf(removal.ref.path)).get()).docs;
  const { near, documents, folders } = removalIn(partOf(removal), rest.map(partOf));
  if (near && !(await refreshNear(near, clearing))) return false;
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
  const batch = database.batch();
  for (const { ref } of [removal, ...rest]) batch.delete(ref);
  await batch.commit();
  return true;
}

const partOf = (part: DocumentSnapshot) => ({ id: part.id, fields: part.data()! });

export async function refreshNear(
  near: Surroundings,
  { serve, isTimeUp }: Pick<Clearing, 'serve' | 'isTimeUp'>,
): Promise<boolean> {
  const people = await serve((_, draft) => peopleNear(draft, near));
  for (const step of stepsFor(near)) {
    const groups = inParts(people, peopleAtOnce).map((some) => new Set(some));
    const takeNext = async (): Promise<void> => {
      while (!isTimeUp()) {
        const some = groups.pop();
        if (!some) return;
        await serve((_, draft) => step(draft, some));
      }
    };
    await Promise.all(Array.from({ length: commitsAtOnce }, takeNext));
    if (groups.length > 0) return false;
  }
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
    // Documents that were written after the removal stay, because a new calendar can reuse their ids.
    for (const one of docs) if (one.updateTime.valueOf() <= createTime!.valueOf()) batch.delete(one.ref);
    await batch.commit();
    if (docs.length < mostAtOnce) return true;
    next = query.startAfter(docs.at(-1)!).limit(mostAtOnce);
  }
}
