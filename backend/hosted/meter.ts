import type { DocumentChange } from '../documents/documents';
import { BackendError } from '../errors';
import type { Callable, ReceivedCall } from '../functions/call';
import { keepRecords } from '../records/records';
import type { Meter, World } from '../world';
import { Bill } from './bill';
import { isIrrelevant, keepFollowing } from './following';
import { Known } from './known';
import { replay, type Sources, type Work } from './replay';

/** Reads from a world in memory, and counts the reads as the hosted database does. */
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

/** Returns the cost of the work in the hosted project, even if the work is rejected. Nothing is changed. */
export async function measure(world: World, work: Work<unknown>): Promise<Bill> {
  const [known, bill] = [new Known(), new Bill()];
  try {
    const { changes, laidOver } = await replay(known, sourcesOf(world, known, bill), work);
    for (const { after } of changes) bill[after ? 'written' : 'deleted'] += 1;
    bill.written += laidOver.size;
  } catch (refusal) {
    if (!(refusal instanceof BackendError)) throw refusal;
  }
  return bill;
}

export const measureCall = (world: World, callable: Callable, call: ReceivedCall): Promise<Bill> =>
  measure(world, (seen, draft) => {
    callable({ ...call, world: seen });
    keepRecords(draft, seen);
  });

/** Returns the cost of the triggers after a write of the app. */
export async function measureFollowing(world: World, change: DocumentChange): Promise<Bill> {
  return isIrrelevant(change) ? new Bill() : await measure(world, keepFollowing({ id: 'news', change }));
}

/** Adds the reads of functions and triggers to the number that the world counts. */
export const meterOf = (world: World): Meter => ({
  async call(callable, call) {
    world.usage.read += (await measureCall(world, callable, call)).read;
  },
  async follow(changes) {
    for (const change of changes) world.usage.read += (await measureFollowing(world, change)).read;
  },
});
