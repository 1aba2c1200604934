import type { Auth } from 'firebase/auth';

import { projectConnection } from '../../../config/firebase.config';
import { safeLocalStorage } from '../tools/storage';

const signedInKey = 'tovalo-signed-in';
/** Storage key of the id of the user whose documents Firestore has cached on this device. */
export const cacheOwnerKey = 'tovalo-cache-owner';
/** Lets the next start delete the documents that Firestore has cached. */
export const discardCache = (): void => {
  if (safeLocalStorage.read(cacheOwnerKey) !== undefined) safeLocalStorage.write(cacheOwnerKey, 'none');
};

let auth: Auth | undefined;

/** Whether a user was signed in at the end of the last run. The accounts service may not have confirmed it yet. */
export const remembersSignIn = (): boolean => safeLocalStorage.read(signedInKey) !== undefined;

export const rememberSignIn = (isSignedIn: boolean): void =>
  safeLocalStorage.write(signedInKey, isSignedIn ? 'yes' : undefined);

export const isBackendConfigured = (): boolean => projectConnection !== undefined;

/** Address of the local backend; undefined with the hosted project. */
export const localBackend = projectConnection?.localBackend;

/** The auth instance. Undefined until `openAuth` is called, because the accounts SDK loads after the first screen. */
export const openedAuth = (): Auth | undefined => auth;

export const openAuth = (create: () => Auth): Auth => (auth ??= create());
