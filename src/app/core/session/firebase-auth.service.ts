import { Injectable } from '@angular/core';
import type { ActionCodeInfo, User, UserCredential } from 'firebase/auth';

import { appWebHost } from '../../../config/hosts.config';
import { isBackendConfigured, openedAuth, remembersSignIn } from '../connection/backend-connection';
import { loadAccounts } from '../connection/load-accounts';
import { withPatience } from '../connection/patience';
import { callServerFunction } from '../connection/server-functions';
import { preferredLanguage } from '../language/preferred-language';
import { emailKey } from '../names/text-keys';
import { pause } from '../tools/time';
import { finishSignUp } from './unfinished-sign-up';
import { parseUrl } from '../tools/urls';

const initialUserTimeout = 3000;

const loginContinueUrl = `https://${appWebHost}/auth/login`;
const verificationContinueUrl = `https://${appWebHost}/auth/verify-email?confirmed=1`;

/** The return address in a mail. `fallback` replaces the address of a web view, which mails cannot open. */
export function resolveContinueUrl(candidate: string | undefined, fallback = loginContinueUrl): string {
  const url = parseUrl(candidate);
  return url?.protocol === 'https:' || url?.protocol === 'http:' ? url.href : fallback;
}

/**
 * Loads the accounts SDK for an action of the user. Fails if that takes too long. A retry waits for the same download.
 */
const accountsInTime = () => withPatience(loadAccounts());

/** The number of sign-ins and sign-outs in progress in this tab. */
let ownChanges = 0;

async function changeOfUser<T>(work: () => Promise<T>): Promise<T> {
  ownChanges++;
  try {
    return await work();
  } finally {
    // Delayed, because listeners, which read `ownChanges`, are called shortly after the change.
    setTimeout(() => ownChanges--);
  }
}

/** Signs users in and out, and changes their accounts. The SDK stores the state. */
@Injectable({ providedIn: 'root' })
export class FirebaseAuthService {
  isConfigured(): boolean {
    return isBackendConfigured();
  }

  getCurrentFirebaseUser(): User | null {
    return openedAuth()?.currentUser ?? null;
  }

  /**
   * Waits until the SDK has restored the user of the last run. If there was none, it waits three seconds at most,
   * because the SDK can hang in browsers that block their storage.
   */
  async waitForInitialAuthUser(): Promise<User | null> {
    if (!isBackendConfigured()) return null;
    const auth = openedAuth() ?? (await loadAccounts()).requireAuth();
    if (auth.currentUser) return auth.currentUser;
    if (remembersSignIn()) {
      await auth.authStateReady();
      return auth.currentUser;
    }
    let timer: ReturnType<typeof setTimeout> | undefined;
    const timeout = new Promise<void>((resolve) => (timer = setTimeout(resolve, initialUserTimeout)));
    try {
      await Promise.race([auth.authStateReady(), timeout]);
    } finally {
      clearTimeout(timer);
    }
    return auth.currentUser;
  }

  async signInWithEmailPassword(email: string, password: string): Promise<UserCredential> {
    const { requireAuth, signInWithEmailAndPassword } = await accountsInTime();
    return changeOfUser(() => signInWithEmailAndPassword(requireAuth(), email, password));
  }

  async signInWithSupportToken(token: string): Promise<UserCredential> {
    const { requireAuth, signInWithCustomToken } = await accountsInTime();
    return changeOfUser(() => signInWithCustomToken(requireAuth(), token));
  }

  /** Calls `left` when the user signs out or changes in another tab, or the session expires. */
  async whenUserLeaves(left: () => void): Promise<void> {
    if (!isBackendConfigured()) return;
    const { onAuthStateChanged, requireAuth } = await loadAccounts();
    let last: string | undefined;
    onAuthStateChanged(requireAuth(), (user) => {
      const hasLeft = last !== undefined && last !== user?.uid;
      last = user?.uid;
      if (hasLeft && ownChanges === 0) left();
    });
  }

  async signUpWithEmailPassword(email: string, password: string, displayName = ''): Promise<UserCredential> {
    const { createUserWithEmailAndPassword, requireAuth, updateProfile } = await accountsInTime();
    const credential = await changeOfUser(() => createUserWithEmailAndPassword(requireAuth(), email, password));
    const name = displayName.trim();
    // The account exists, so a failed name update must not fail the sign-up.
    if (name) await updateProfile(credential.user, { displayName: name }).catch(() => undefined);
    return credential;
  }

  async sendResetPassword(email: string, continueUrl?: string): Promise<void> {
    await callServerFunction('sendBrandedPasswordResetEmail', {
      email: emailKey(email),
      continueUrl: resolveContinueUrl(continueUrl),
    });
  }

  async sendVerificationEmail(user?: User, continueUrl?: string): Promise<void> {
    this.requireSameUser(user);
    await callServerFunction('sendBrandedVerificationEmail', {
      continueUrl: resolveContinueUrl(continueUrl, verificationContinueUrl),
      // The server cannot read the language from the profile, which may not be stored yet.
      language: preferredLanguage(),
    });
    finishSignUp(this.getCurrentFirebaseUser()?.email, 'needsMail');
  }

  /** Reloads the account until its email address is verified, but at most `attempts` times. */
  async reloadCurrentUser({ attempts = 1, delayMs = 0 } = {}): Promise<User | null> {
    let user = this.getCurrentFirebaseUser();
    if (!user) return null;
    const { reload } = await accountsInTime();
    for (let left = Math.max(1, attempts) - 1; ; left--) {
      await reload(user);
      await user.getIdToken(true);
      user = this.getCurrentFirebaseUser() ?? user;
      if (user.emailVerified || left <= 0) return user;
      if (delayMs > 0) await pause(delayMs);
    }
  }

  async refreshAccessToken(user?: User): Promise<User> {
    const current = this.requireSameUser(user);
    await current.getIdToken(true);
    return this.getCurrentFirebaseUser() ?? current;
  }

  async updateCurrentUserPassword(currentPassword: string, newPassword: string): Promise<void> {
    const user = this.requireCurrentUser();
    const { updatePassword } = await accountsInTime();
    await this.reauthenticateUser(user, currentPassword);
    await updatePassword(user, newPassword);
  }

  /** The email address changes only when the user opens the link in the mail to the new address. */
  async requestCurrentUserEmailChange(currentPassword: string, newEmail: string, continueUrl?: string): Promise<void> {
    const user = this.requireCurrentUser();
    const { requireAuth, verifyBeforeUpdateEmail } = await accountsInTime();
    requireAuth().languageCode = 'pt-PT';
    await this.reauthenticateUser(user, currentPassword);
    await verifyBeforeUpdateEmail(user, emailKey(newEmail), { url: resolveContinueUrl(continueUrl) });
  }

  async verifyPasswordResetCode(code: string): Promise<string> {
    const { requireAuth, verifyPasswordResetCode } = await accountsInTime();
    return verifyPasswordResetCode(requireAuth(), code);
  }

  async confirmPasswordReset(code: string, newPassword: string): Promise<void> {
    const { confirmPasswordReset, requireAuth } = await accountsInTime();
    await confirmPasswordReset(requireAuth(), code, newPassword);
  }

  async checkEmailActionCode(code: string): Promise<ActionCodeInfo> {
    const { checkActionCode, requireAuth } = await accountsInTime();
    return checkActionCode(requireAuth(), code);
  }

  async applyEmailActionCode(code: string): Promise<void> {
    const { applyActionCode, requireAuth } = await accountsInTime();
    await applyActionCode(requireAuth(), code);
  }

  async signOutCurrentUser(): Promise<void> {
    const { requireAuth, signOut } = await accountsInTime();
    await changeOfUser(() => signOut(requireAuth()));
  }

  requireCurrentUser(): User {
    const user = openedAuth()?.currentUser;
    if (!user) throw new Error('auth/requires-recent-login');
    return user;
  }

  async reauthenticateUser(user: User, password: string): Promise<void> {
    const email = user.email?.trim();
    if (!email) throw new Error('auth/missing-email');
    const { EmailAuthProvider, reauthenticateWithCredential } = await accountsInTime();
    await reauthenticateWithCredential(user, EmailAuthProvider.credential(email, password));
  }

  private requireSameUser(user: User | undefined): User {
    const current = this.requireCurrentUser();
    if (user && user.uid !== current.uid) throw new Error('auth/user-mismatch');
    return current;
  }
}
