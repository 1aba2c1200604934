import { initializeApp, type FirebaseApp } from 'firebase/app';

/** Opens a separate project on the local backend. A test file calls it before anything else. */
export function openWorld({ rowsTake = 0 } = {}): FirebaseApp {
  // The local backend updates rows with each write, so a refusal is final: the app need not retry.
  Object.assign(globalThis, { TOVALO_ROWS_TAKE: rowsTake });
  const projectId = `test-${crypto.randomUUID()}`;
  return initializeApp({
    projectId,
    // Auth requests carry no project id, so the backend finds the project by the API key.
    apiKey: projectId,
    appId: projectId,
    authDomain: '127.0.0.1',
    storageBucket: projectId,
  });
}
