import { Draft } from '../documents/documents';
import type { World } from '../world';
import { beginning, isRebuilt, rebuildNextRows, type Progress } from './rebuild-rows';

/**
 * Rebuilds all rows in batches, as the hosted project does, or some. `ran` are the passes that earlier deploys have run.
 * Returns the documents that were set aside.
 */
export async function rebuildRows(
  world: World,
  mostBatches = Infinity,
  ran: readonly string[] = [],
): Promise<readonly string[]> {
  const aside: string[] = [];
  const rows = {
    idsAfter(collection: string, after: string, count: number) {
      const ids = world.documents.list(collection).map(({ id }) => id);
      return Promise.resolve(ids.filter((id) => id > after).slice(0, count));
    },
    count: (collection: string) => Promise.resolve(world.documents.list(collection).length),
    async serve(work: (world: World, draft: Draft) => void) {
      const draft = new Draft(world.documents);
      work(world, draft);
      await Promise.resolve(world.documents.apply(draft));
    },
    setAside: (path: string) => void aside.push(path),
  };
  let progress: Progress = { ...beginning, ran };
  for (let batches = 0; !isRebuilt(progress) && batches < mostBatches; batches += 1)
    progress = await rebuildNextRows(rows, progress);
  return aside;
}
