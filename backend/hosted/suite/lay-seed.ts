import { setTimeout } from 'node:timers/promises';

import { getAuth } from 'firebase-admin/auth';
import { getFirestore } from 'firebase-admin/firestore';

import { seeds, type SeedName } from '../../seeds/seeds';
import { World } from '../../world';
import { toHosted } from '../firestore';

export const password = process.env['TOVALO_SEED_PASSWORD'] ?? 'Padel2026';
const mostAtOnce = 500;

/** Replaces the data of the emulators by a seed. */
export async function laySeed(seed: SeedName, projectId: string): Promise<World> {
  const empty = (host: string, what: string) =>
    fetch(`http://${host}/emulator/v1/projects/${projectId}/${what}`, {
      method: 'DELETE',
      headers: { Authorization: 'Bearer owner' },
    });
  const emptyDocuments = () => empty(process.env['FIRESTORE_EMULATOR_HOST']!, 'databases/(default)/documents');
  await Promise.all([emptyDocuments(), empty(process.env['FIREBASE_AUTH_EMULATOR_HOST']!, 'accounts')]);
  // Functions of the previous test may still be running and store old data, so the documents are deleted twice.
  await setTimeout(1500);
  await emptyDocuments();
  return fillWithSeed(seed, projectId);
}

/** Stores a seed in an empty project of the emulators: documents, with derived rows, and accounts. */
export async function fillWithSeed(seed: SeedName, projectId: string): Promise<World> {
  const world = new World(projectId);
  seeds[seed](world, new Date());
  const [database, documents] = [getFirestore(), world.documents.all()];
  for (let at = 0; at < documents.length; at += mostAtOnce) {
    const batch = database.batch();
    for (const { path, fields } of documents.slice(at, at + mostAtOnce)) {
      batch.set(database.doc(path), toHosted(fields) as object);
    }
    await batch.commit();
  }
  for (const { uid, email, emailVerified, displayName, claims } of world.accounts.all()) {
    await getAuth().createUser({ uid, email, emailVerified, password, ...(displayName && { displayName }) });
    if (Object.keys(claims).length > 0) await getAuth().setCustomUserClaims(uid, claims);
  }
  return world;
}
