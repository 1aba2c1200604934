import { initializeApp } from 'firebase-admin/app';
import { getFirestore } from 'firebase-admin/firestore';
import { expect, inject, it, vi } from 'vitest';

import { refuse } from '../errors';
import { answering } from '../testing/document-emulator';
import { followDueBroadcasts } from './due-broadcasts';
import { transact } from './firestore';
import type { Work } from './replay';

const address = inject('hostedDatabase');

it.skipIf(!address)('synchronises the channels whose time has come, also after a failure of one', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  await answering(address);
  process.env['FIRESTORE_EMULATOR_HOST'] = address;
  const database = getFirestore(initializeApp({ projectId: 'demo-broadcasts' }));
  const channel = (id: string) => database.doc(`clubYouTubeChannels/${id}`);
  const due = { first: '', failing: '2020-01-01', second: '2020-01-02', later: '2999-01-01' };
  for (const [id, syncDueAt] of Object.entries(due)) {
    await channel(id).set({ clubId: id, uploadsPlaylistId: id, enabled: true, autoPublishLive: true, syncDueAt });
  }
  await database.doc('clubYouTubeVideos/second__v').set({
    ...{ clubId: 'second', youtubeVideoId: 'v' },
    ...{ broadcastState: 'upcoming', visibility: 'draft' },
  });

  const asked: string[] = [];
  const unused = () => Promise.reject(new Error('Unexpected call.'));
  const serve = async <T>(work: Work<T>) => (await transact(database, { read: unused, make: unused }, work)).answer;
  const run = () =>
    followDueBroadcasts(database, serve, async ({ playlistId, videoIds }) => {
      asked.push([playlistId, ...videoIds].join(' '));
      if (playlistId === 'failing') throw refuse('unavailable', 'youTubeBusy');
      return videoIds.map((youtubeVideoId) => ({ youtubeVideoId, broadcastState: 'live' }));
    });
  await run();
  await run();
  expect(asked).toEqual(['first', 'failing', 'second v']);
  const video = await database.doc('clubYouTubeVideos/second__v').get();
  expect(video.data()).toMatchObject({ broadcastState: 'live', visibility: 'published' });
  const failed = await channel('failing').get();
  expect(failed.data()).toMatchObject({ syncState: 'error', lastSyncError: expect.stringMatching(/YouTube/) });
});
