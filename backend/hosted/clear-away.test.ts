import { initializeApp } from 'firebase-admin/app';
import { getFirestore } from 'firebase-admin/firestore';
import { expect, inject, it } from 'vitest';

import { answering } from '../testing/document-emulator';
import { clearAway } from './clear-away';

const address = inject('hostedDatabase');

it.skipIf(!address)(
  'goes on where it has stopped, and spares what was written since',
  async () => {
    await answering(address);
    process.env['FIRESTORE_EMULATOR_HOST'] = address;
    const database = getFirestore(initializeApp({ projectId: 'demo-clearing' }));
    const write = (ids: readonly number[], channelId: string, text = '') => {
      const batch = database.batch();
      for (const id of ids) batch.set(database.doc(`messages/${channelId}-${id}`), { channelId, text });
      return batch.commit();
    };
    const numbers = Array.from({ length: 450 }, (_, index) => index);
    await write(numbers, 'old');
    await write(numbers.slice(0, 3), 'other');
    const removal = database.doc('removals/league');
    const documents = [{ collection: 'messages', field: 'channelId', values: ['nobody', 'old'] }];
    await removal.set({ removal: JSON.stringify({ documents, folders: [{ folder: 'league' }] }) });
    await write([7, 1000], 'old', 'new');

    const folders: string[] = [];
    const emptyFolder = async ({ folder }: { folder: string }) => void folders.push(folder);
    const left = async () => (await database.collection('messages').get()).docs.map(({ id }) => id);
    let pieces = 0;
    const stopped = await clearAway(await removal.get(), { emptyFolder, isTimeUp: () => ++pieces > 1 });
    expect([stopped, folders]).toEqual([false, []]);
    expect((await left()).length).toBeGreaterThan(5);

    expect(await clearAway(await removal.get(), { emptyFolder, isTimeUp: () => false })).toBe(true);
    expect(await left()).toEqual(['old-1000', 'old-7', 'other-0', 'other-1', 'other-2']);
    expect([folders, (await removal.get()).exists]).toEqual([['league'], false]);
  },
  60_000,
);
