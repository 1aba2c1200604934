import { getApp, getApps, initializeApp, type FirebaseApp } from 'firebase/app';
import {
  browserLocalPersistence,
  browserSessionPersistence,
  connectAuthEmulator,
  indexedDBLocalPersistence,
  initializeAuth,
  onAuthStateChanged,
  type Auth,
} from 'firebase/auth';

import { projectConnection } from '../../../config/firebase.config';
import { localKeep } from '../tools/storage';
import { staySignedInThroughOutages } from './accounts-outage';

const notConfigured = 'Serviço de autenticação indisponível. Preenche primeiro o ficheiro firebase.config.';

const signedInKey = 'tovalo-signed-in';

let auth: Auth | undefined;

/** Whether the last run ended with somebody signed in, whom the accounts service has yet to confirm. */
export const remembersSignIn = (): boolean => localKeep.read(signedInKey) !== undefined;

export const isBackendConfigured = (): boolean => projectConnection !== undefined;

/** Where the local backend listens, or undefined when the app talks to the hosted project. */
export const localBackend = projectConnection?.localBackend;

export function requireBackendApp(): FirebaseApp {
  if (!projectConnection) throw new Error(notConfigured);
  return getApps().length > 0 ? getApp() : initializeApp(projectConnection.options);
}

export const getAuthOrNull = (): Auth | null => (isBackendConfigured() ? requireAuth() : null);

export function requireAuth(): Auth {
  auth ??= createAuth(requireBackendApp());
  return auth;
}

function createAuth(app: FirebaseApp): Auth {
  staySignedInThroughOutages();
  // The default instance, less the pop-up sign-in that this app never offers: it doubles the script and,
  // inside the iOS web view, waits for ever for a hidden frame.
  const created = initializeAuth(app, {
    persistence: [indexedDBLocalPersistence, browserLocalPersistence, browserSessionPersistence],
  });
  if (localBackend) {
    connectAuthEmulator(created, `http://${localBackend.host}:${localBackend.port}`, { disableWarnings: true });
  }
  onAuthStateChanged(created, (user) => localKeep.keep(signedInKey, user ? 'yes' : undefined));
  return created;
}
