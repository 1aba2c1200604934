import { TestBed } from '@angular/core/testing';

import { hook, mailedLink } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { requireAuth } from '../connection/accounts';
import { FirebaseAuthService, resolveContinueUrl } from './firebase-auth.service';

openWorld();
const auth = requireAuth();

describe('authentication', () => {
  const service = () => TestBed.inject(FirebaseAuthService);
  const signUp = async (name: string, displayName?: string) =>
    (await service().signUpWithEmailPassword(`${name}@clube.test`, 'Padel2026', displayName)).user;

  it.each([
    ['https://APP.tovalo.example', 'https://app.tovalo.example/'],
    ['http://localhost:4200/auth/login?a=1', 'http://localhost:4200/auth/login?a=1'],
    ['capacitor://localhost', 'https://app.tovalo.example/auth/login'],
    ['javascript:alert(1)', 'https://app.tovalo.example/auth/login'],
    ['/auth/login', 'https://app.tovalo.example/auth/login'],
    [undefined, 'https://app.tovalo.example/auth/login'],
  ])('resolves the return address "%s" to "%s"', (candidate, expected) => {
    expect(resolveContinueUrl(candidate)).toBe(expected);
  });

  it('sets the name of a new account only if it is not blank', async () => {
    expect((await signUp('blanks', '  ')).displayName).toBeNull();
    expect((await signUp('ana', ' Ana Reis ')).displayName).toBe('Ana Reis');
  });

  it('normalizes an email address before it sends a mail', async () => {
    await signUp('bruno');
    await service().sendVerificationEmail();
    expect((await mailedLink('bruno@clube.test')).searchParams.get('mode')).toBe('verifyEmail');
    await service().signOutCurrentUser();
    await service().sendResetPassword(' BRUNO@clube.test ');
    expect((await mailedLink('bruno@clube.test')).searchParams.get('mode')).toBe('resetPassword');
  });

  it('acts for the signed-in user only', async () => {
    const carla = await signUp('carla');
    await signUp('duarte');
    await expect(service().sendVerificationEmail(carla)).rejects.toThrow('auth/user-mismatch');
    await expect(service().refreshAccessToken(carla)).rejects.toThrow('auth/user-mismatch');
    await service().signOutCurrentUser();
    await expect(service().refreshAccessToken()).rejects.toThrow('auth/requires-recent-login');
    expect(await service().reloadCurrentUser()).toBeNull();
  });

  it('requires the password for changes of password or email address', async () => {
    await signUp('eva');
    const refused = { code: 'auth/invalid-credential' };
    await expect(service().updateCurrentUserPassword('Adivinha1', 'Nova2026')).rejects.toMatchObject(refused);
    await expect(service().requestCurrentUserEmailChange('Adivinha1', 'x@clube.test')).rejects.toMatchObject(refused);
    await expect(mailedLink('x@clube.test')).rejects.toThrow('No mail');

    await service().requestCurrentUserEmailChange('Padel2026', ' Eva.Couto@clube.test', location.origin);
    expect((await mailedLink('eva.couto@clube.test')).searchParams.get('mode')).toBe('verifyAndChangeEmail');
  });

  it('reloads the user until the email address is verified', async () => {
    const user = await signUp('filipe');
    const refresh = user.getIdToken.bind(user);
    let refreshed = 0;
    vi.spyOn(user, 'getIdToken').mockImplementation(async (forced) => {
      if (forced && ++refreshed === 2) await hook('PATCH', `accounts/${user.uid}`, { emailVerified: true });
      return refresh(forced);
    });
    expect(await service().reloadCurrentUser({ attempts: 0, delayMs: -5 })).toMatchObject({ emailVerified: false });
    expect(refreshed).toBe(1);
    expect(await service().reloadCurrentUser({ attempts: 5, delayMs: 10 })).toMatchObject({ emailVerified: true });
    expect(refreshed).toBe(3);
  });

  it('waits without a timeout for a user who was signed in before', async () => {
    const user = await signUp('hugo');
    let restore: () => void = () => undefined;
    vi.spyOn(auth, 'authStateReady').mockReturnValue(new Promise<void>((resolve) => (restore = resolve)));
    const restoring = Object.assign(auth, { currentUser: null });
    vi.useFakeTimers();
    let found: unknown = 'pending';
    const waiting = service()
      .waitForInitialAuthUser()
      .then((answer) => (found = answer));
    await vi.advanceTimersByTimeAsync(30_000);
    vi.useRealTimers();
    expect(found).toBe('pending');
    Object.assign(restoring, { currentUser: user });
    restore();
    expect(await waiting).toBe(user);
  });

  it('stops waiting after three seconds if no user was signed in before', async () => {
    await signUp('gil');
    expect(await service().waitForInitialAuthUser()).toMatchObject({ email: 'gil@clube.test' });
    await service().signOutCurrentUser();

    vi.useFakeTimers();
    vi.spyOn(auth, 'authStateReady').mockReturnValue(new Promise(() => undefined));
    const waiting = service().waitForInitialAuthUser();
    await vi.advanceTimersByTimeAsync(3000);
    expect(await waiting).toBeNull();
    expect(vi.getTimerCount()).toBe(0);
    vi.useRealTimers();
  });
});
