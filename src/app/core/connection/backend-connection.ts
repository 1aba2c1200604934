import type { Auth } from 'firebase/auth';

import { projectConnection } from '../../../config/firebase.config';
import { localKeep } from '../tools/storage';

const signedInKey = 'tovalo-signed-in';

let auth: Auth | undefined;

/** Whether the last run ended with somebody signed in, whom the accounts service has yet to confirm. */
export const remembersSignIn = (): boolean => localKeep.read(signedInKey) !== undefined;

export const rememberSignIn = (isSignedIn: boolean): void =>
  localKeep.keep(signedInKey, isSignedIn ? 'yes' : undefined);

export const isBackendConfigured = (): boolean => projectConnection !== undefined;

/** Where the local backend listens, or undefined when the app talks to the hosted project. */
export const localBackend = projectConnection?.localBackend;

/** The accounts, as soon as something has opened them: their part of the SDK comes behind the first screen. */
export const openedAuth = (): Auth | undefined => auth;

/** The one instance, made by the first to ask. */
export const openAuth = (create: () => Auth): Auth => (auth ??= create());
