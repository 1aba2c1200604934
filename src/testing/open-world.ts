import { initializeApp, type FirebaseApp } from 'firebase/app';

/** A world of its own on the local backend, for the test file that opens it before anything else. */
export function openWorld(projectId = `test-${crypto.randomUUID()}`): FirebaseApp {
  return initializeApp({
    projectId,
    // Requests about accounts name no project, so the key leads them to this world.
    apiKey: projectId,
    appId: projectId,
    authDomain: '127.0.0.1',
    storageBucket: projectId,
  });
}
