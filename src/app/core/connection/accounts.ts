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
import { safeLocalStorage } from '../tools/storage';
import { staySignedInThroughOutages } from './accounts-outage';
import { accountRefusals } from './accounts-not-configured.texts';
import { localBackend, openAuth, rememberSignIn } from './backend-connection';
import { Refusal } from './refusal';

/**
 * Exports only those parts of the SDK that the app uses: the bundle includes every export of a dynamically loaded
 * module.
 */
export {
  applyActionCode,
  checkActionCode,
  confirmPasswordReset,
  createUserWithEmailAndPassword,
  EmailAuthProvider,
  onAuthStateChanged,
  reauthenticateWithCredential,
  reload,
  signInWithCustomToken,
  signInWithEmailAndPassword,
  signOut,
  updatePassword,
  updateProfile,
  verifyBeforeUpdateEmail,
  verifyPasswordResetCode,
} from 'firebase/auth';

export function requireBackendApp(): FirebaseApp {
  if (!projectConnection) throw new Refusal(accountRefusals, 'notConfigured');
  return getApps().length > 0 ? getApp() : initializeApp(projectConnection.options);
}

/** No page calls this. */
export const getAuthOrNull = (): Auth | null => (projectConnection ? requireAuth() : null);

export const requireAuth = (): Auth => openAuth(() => createAuth(requireBackendApp()));

/** Whether the local storage has room for a user. In a full one, the SDK fails to store the user and signs them out. */
function hasRoomForUser(): boolean {
  const [name, user] = ['tovalo-room', ' '.repeat(10_000)];
  safeLocalStorage.write(name, user);
  const hasRoom = safeLocalStorage.read(name) === user;
  safeLocalStorage.remove(name);
  return hasRoom;
}

function createAuth(app: FirebaseApp): Auth {
  staySignedInThroughOutages();
  // Like `getAuth`, but without the pop-up sign-in, which the app does not offer. It doubles the size of the script,
  // and in the iOS web view it waits forever for a hidden frame.
  const lasting = [browserLocalPersistence, indexedDBLocalPersistence];
  const created = initializeAuth(app, {
    // The first one stores the user. A user whom another one has stored is moved.
    persistence: [...(hasRoomForUser() ? lasting : lasting.reverse()), browserSessionPersistence],
  });
  if (localBackend) {
    connectAuthEmulator(created, `http://${localBackend.host}:${localBackend.ports.auth}`, { disableWarnings: true });
  }
  onAuthStateChanged(created, (user) => rememberSignIn(user !== null));
  return created;
}
