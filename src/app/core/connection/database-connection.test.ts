import { openWorld } from '../../../testing/open-world';
import { safeLocalStorage } from '../tools/storage';
import { cacheOwnerKey } from './backend-connection';
import { openDatabaseFor } from './database-connection';

openWorld();

it('does not open the cache while it is being deleted for a user who signs in again at once', async () => {
  safeLocalStorage.write(cacheOwnerKey, 'ana');
  await Promise.all([openDatabaseFor(undefined), openDatabaseFor('ana')]);
  const names = (await indexedDB.databases()).map(({ name }) => name);
  expect(names.filter((name) => name?.startsWith('firestore/'))).toEqual([]);
  await expect.poll(() => safeLocalStorage.read(cacheOwnerKey)).toBe('ana');
});
