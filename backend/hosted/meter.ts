import type { DocumentChange } from '../documents/documents';
import type { World } from '../world';
import { Bill } from './bill';
import { followsNothing, keepFollowing } from './following';
import { Known } from './known';
import { replay, type Outcome, type Sources, type Work } from './replay';

/** Answers from the documents of a local world, and counts them as the hosted service does. */
function sourcesOf(world: World, known: Known, bill: Bill): Sources {
  return {
    read: async ({ paths, searches, counts, accounts }) => {
      for (const path of paths) known.learnDocument(path, world.documents.get(path));
      for (const search of searches.values()) {
        const found = world.documents.find(search.collection, search.wanted);
        known.learnFound(search, found);
        bill.read += Math.max(1, found.length);
      }
      for (const search of counts.values()) {
        const count = world.documents.count(search.collection, search.wanted);
        known.learnCount(search, count);
        bill.read += Math.max(1, Math.ceil(count / 1000));
      }
      for (const key of accounts) {
        const account = key.startsWith('mailto:') ? world.accounts.findByEmail(key.slice(7)) : world.accounts.get(key);
        known.learnAccount(key, account);
      }
      bill.read += paths.size;
    },
    make: async () => 'made-here',
  };
}

/** What the work would cost in the hosted project. Nothing is changed here. */
export async function measure<T>(world: World, work: Work<T>): Promise<Outcome<T> & { readonly bill: Bill }> {
  const [known, bill] = [new Known(), new Bill()];
  const outcome = await replay(known, sourcesOf(world, known, bill), work);
  for (const { after } of outcome.changes) bill[after ? 'written' : 'deleted'] += 1;
  return { ...outcome, bill };
}

/** The same for what a trigger keeps after a write of the app. */
export const measureFollowing = async (world: World, change: DocumentChange): Promise<Bill> =>
  followsNothing(change) ? new Bill() : (await measure(world, keepFollowing(change))).bill;
