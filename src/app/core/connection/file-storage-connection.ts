import { connectStorageEmulator, getStorage, type FirebaseStorage } from 'firebase/storage';

import { requireBackendApp } from './accounts';
import { localBackend } from './backend-connection';

let storage: FirebaseStorage | undefined;

export function requireFileStorage(): FirebaseStorage {
  if (!storage) {
    storage = getStorage(requireBackendApp());
    if (localBackend) connectStorageEmulator(storage, localBackend.host, localBackend.ports.storage);
  }
  return storage;
}
