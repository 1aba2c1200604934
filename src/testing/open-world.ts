import { initializeApp, type FirebaseApp } from 'firebase/app';

/** A world of its own on the local backend, for the test file that opens it before anything else. */
export function openWorld({ rowsTake = 0 } = {}): FirebaseApp {
  // Here the rows come with each write, so whatever is refused is refused for good.
  Object.assign(globalThis, { TOVALO_ROWS_TAKE: rowsTake });
  const projectId = `test-${crypto.randomUUID()}`;
  return initializeApp({
    projectId,
    // Requests about accounts name no project, so the key leads them to this world.
    apiKey: projectId,
    appId: projectId,
    authDomain: '127.0.0.1',
    storageBucket: projectId,
  });
}
