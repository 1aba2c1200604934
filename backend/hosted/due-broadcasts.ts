import type { Firestore } from 'firebase-admin/firestore';

import { BackendError } from '../errors';
import { importLatest, latestVideosOf, reportFailedSync, type LatestVideos } from '../functions/clubs/club-media';
import type { ChannelVideo } from '../functions/function-world';
import type { Work } from './replay';

/**
 * How many channels one run synchronises, those that wait the longest first. With 288 runs a day and two units each,
 * this leaves a quarter of YouTube's daily quota of 10,000 units to admins.
 */
const mostAtOnce = 13;

/** Synchronises the channels whose time has come. */
export async function followDueBroadcasts(
  database: Firestore,
  serve: <T>(work: Work<T>) => Promise<T>,
  load: (wanted: LatestVideos) => Promise<ChannelVideo[]>,
): Promise<void> {
  const channels = database.collection('clubYouTubeChannels').orderBy('syncDueAt');
  const { docs } = await channels.where('syncDueAt', '<=', new Date().toISOString()).select().limit(mostAtOnce).get();
  for (const { id } of docs) {
    try {
      const wanted = await serve((_, draft) => latestVideosOf(draft, id));
      const videos = await load(wanted);
      await serve((_, draft) => importLatest(draft, id, wanted, videos));
    } catch (error) {
      console.error(`The broadcasts of ${id} could not be synchronised:`, error);
      await serve((_, draft) => reportFailedSync(draft, id, error instanceof BackendError ? error.message : ''));
    }
  }
}
