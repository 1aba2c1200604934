import { computed, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import type { User } from 'firebase/auth';

import {
  abandonSignUp,
  beginSignUp,
  storeAddressAfterSignUp,
  type SignUpProfile,
  unfinishedSignUp,
} from '../../core/session/unfinished-sign-up';
import { remembersSignIn } from '../../core/connection/backend-connection';
import { codeOf, judgeFailure } from '../../core/connection/failure.rules';
import { untilConnected } from '../../core/connection/retries';
import type { UserProfile } from '../../core/data/people/user-profile.record';
import { requiresEmailVerification } from '../../core/session/email-verification.rules';
import { isNameOfApp } from '../../core/names/names-of-app';
import { nameTyped, withoutAtSigns } from '../../core/names/text-keys';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { runWithProfileBootstrapRetry } from '../../core/start/profile-bootstrap-retry';
import { NewReleaseService } from '../../shared/new-release/new-release.service';
import { StartupSplashService } from '../../core/start/startup-splash.service';
import { UserProfileBootstrapService } from '../../core/session/user-profile-bootstrap.service';
import { continueAddress } from '../../core/session/continue-address';
import type { InvitationTopic } from './invitation.topic';
import type { LoginFormTopic } from './login-form.topic';
import { continuationParams, getAuthErrorMessage, type LoginQuery } from './login.rules';

/** Sign-in, sign-up and password reset. Continues by itself if the user is already signed in. */
export function signInTopic(
  query: LoginQuery,
  form: LoginFormTopic,
  invitation: InvitationTopic,
  afterLogin: { readonly prepare: () => Promise<void>; readonly navigate: () => Promise<void> },
) {
  const auth = inject(FirebaseAuthService);
  const profiles = inject(UserProfileBootstrapService);
  const splash = inject(StartupSplashService);
  const router = inject(Router);
  const release = inject(NewReleaseService);

  const { text, loading, error, success } = form;
  const firebaseConfigured = auth.isConfigured();
  /** Hides the form while an existing sign-in continues, such as after the e-mail verification. */
  const isPassingThrough = signal(firebaseConfigured && (auth.getCurrentFirebaseUser() !== null || remembersSignIn()));
  const canSubmit = computed(() => !invitation.inviteAlreadyHandled() && form.isComplete());
  const authSubmitDisabled = computed(() => !firebaseConfigured || loading() || !canSubmit());

  const explained = (failure: unknown, fallback: string) => getAuthErrorMessage(failure, text(), fallback);

  async function run(action: () => Promise<void>, failed: () => string): Promise<void> {
    const mode = form.authMode();
    await form.run(
      async () => {
        success.set(null);
        await action();
      },
      async (failure) => {
        if (form.authMode() !== mode) return null;
        // A new release has replaced the script that is needed next: reload the app, which then continues the sign-in.
        if (judgeFailure(failure).kind === 'download' && (await release.comeBackAt())) return null;
        return explained(failure, failed());
      },
    );
  }

  const bootstrapAuthenticatedUser = (user: User): Promise<UserProfile> =>
    runWithProfileBootstrapRetry(
      user,
      (current) => profiles.bootstrapFromFirebaseUser(current),
      (current) => auth.refreshAccessToken(current),
    );

  function openVerification(more: Record<string, string> = {}): Promise<boolean> {
    const queryParams = continuationParams(query, invitation.inviteCode());
    storeAddressAfterSignUp(router.serializeUrl(router.createUrlTree(['/auth/login'], { queryParams })));
    return router.navigate(['/auth/verify-email'], { queryParams: { ...queryParams, ...more }, replaceUrl: true });
  }

  async function continueSignedIn(user: User, welcome: string | null = null): Promise<void> {
    // With an invitation, the clubs are updated after it is accepted.
    if (!invitation.isInvited()) afterLogin.prepare().catch(() => undefined);
    const profile = await bootstrapAuthenticatedUser(user);
    if (requiresEmailVerification(user, profile)) {
      await openVerification();
      return;
    }
    if (await invitation.acceptInviteAfterLoginIfNeeded()) return;
    if (welcome) success.set(welcome);
    await afterLogin.navigate();
  }

  /** Waits for a remembered sign-in even on a slow connection, instead of asking the user to sign in again. */
  async function continueRestored(): Promise<void> {
    const wasSignedIn = query.sessionEnded || isPassingThrough();
    const restored = await auth.waitForInitialAuthUser();
    if (!restored) {
      isPassingThrough.set(false);
      if (query.code && !query.inviteToken) void invitation.useInviteCode();
    }
    if (restored) await untilConnected(async () => continueSignedIn(await withVerification(restored)));
    else if (wasSignedIn) error.set(text().sessionEnded);
  }

  /** Refreshes a token that is older than the e-mail verification. */
  async function withVerification(restored: User): Promise<User> {
    const { claims } = await restored.getIdTokenResult();
    if (claims['email_verified'] === true) return restored;
    return (await auth.reloadCurrentUser({ attempts: 2, delayMs: 250 })) ?? restored;
  }

  async function initialize(): Promise<void> {
    if (!firebaseConfigured) {
      await splash.dismiss();
      return;
    }
    if (query.verified) success.set(text().emailVerifiedBody);
    // Without an invitation or a remembered sign-in, there is nothing to wait for: show the form.
    if (!query.inviteToken && !remembersSignIn()) void splash.dismiss(0);
    try {
      await invitation.loadInvitePreviewIfNeeded();
      await splash.stayFor(continueRestored());
    } catch (failure) {
      error.set(explained(failure, text().sessionCheckError));
    } finally {
      if (error() ?? invitation.inviteError()) isPassingThrough.set(false);
      await splash.dismiss();
    }
  }

  async function signIn(): Promise<void> {
    const email = form.email().trim();
    const password = form.password();
    if (!firebaseConfigured) return error.set(text().authUnavailable);
    if (!email || !password.trim()) return error.set(text().fillEmailPassword);
    if (!(await invitation.ensureInviteEmailMatchesBeforeAuth())) return;
    await run(
      async () => {
        invitation.clearMessages();
        const { user } = await auth.signInWithEmailPassword(email, password);
        await continueSignedIn(user, text().loginSuccess);
      },
      () => text().networkError,
    );
  }

  /** Creates the account. Can be repeated: if the response got lost, the account exists and its password works. */
  async function createAccount(email: string, password: string, profile: SignUpProfile): Promise<User> {
    const isAgain = unfinishedSignUp(email) !== undefined;
    beginSignUp(email, profile);
    try {
      return (await auth.signUpWithEmailPassword(email, password, profile.name)).user;
    } catch (failure) {
      const exists = codeOf(failure) === 'auth/email-already-in-use';
      if (exists && isAgain) return (await auth.signInWithEmailPassword(email, password)).user;
      if (!['connection', 'late'].includes(judgeFailure(failure).kind)) abandonSignUp();
      throw failure;
    }
  }

  async function signUp(): Promise<void> {
    const email = form.email().trim();
    const password = form.password();
    const profile = {
      name: nameTyped(form.name()),
      nickname: withoutAtSigns(form.nickname().trim()),
      gender: form.gender(),
    };
    if (!firebaseConfigured) return error.set(text().authUnavailable);
    if (!profile.name || !email || !password) return error.set(text().fillSignupFields);
    if (isNameOfApp(profile.name)) return error.set(text().nameOfApp(profile.name));
    if (!form.passwordStrength().acceptable) return error.set(text().weakPasswordRule);
    if (password !== form.confirmPassword()) return error.set(text().passwordMismatch);
    if (!(await invitation.ensureInviteEmailMatchesBeforeAuth())) return;
    await run(
      async () => {
        invitation.clearMessages();
        if (!(await invitation.isCodeForTypedEmail())) return;
        const user = await createAccount(email, password, profile);
        const [created, mailed] = await Promise.allSettled([
          profiles.bootstrapFromFirebaseUser(user, { emailVerificationRequired: true, ...profile }),
          auth.sendVerificationEmail(user, continueAddress('/auth/verify-email?confirmed=1')),
        ]);
        if (created.status === 'rejected') {
          console.error('Failed to bootstrap the new user profile:', created.reason);
        }
        if (mailed.status === 'rejected') {
          console.error('Failed to send the first verification email:', mailed.reason);
        }
        await openVerification({ initialSend: mailed.status === 'fulfilled' ? 'sent' : 'failed' });
      },
      () => text().networkError,
    );
  }

  async function sendPasswordReset(): Promise<void> {
    const email = form.email().trim();
    if (!firebaseConfigured) return error.set(text().authUnavailable);
    if (!email) return error.set(text().enterEmailForReset);
    await run(
      async () => {
        await auth.sendResetPassword(email, continueAddress('/auth/login'));
        success.set(text().resetEmailSent);
      },
      () => text().resetEmailError,
    );
  }

  return {
    firebaseConfigured,
    isPassingThrough: isPassingThrough.asReadonly(),
    authSubmitDisabled,
    openVerification,
    initialize,
    signIn,
    signUp,
    sendPasswordReset,
  };
}
