import {
  applyActionCode,
  checkActionCode,
  confirmPasswordReset,
  createUserWithEmailAndPassword,
  EmailAuthProvider,
  reauthenticateWithCredential,
  sendEmailVerification,
  sendPasswordResetEmail,
  signInWithEmailAndPassword,
  signOut,
  updatePassword,
  updateProfile,
  verifyBeforeUpdateEmail,
  verifyPasswordResetCode,
} from 'firebase/auth';

import { hook, mailedLink } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { requireAuth } from '../connection/accounts';

openWorld();
const auth = requireAuth();
const settings = { url: `${location.origin}/auth/login` };

const signUp = async (name: string) =>
  (await createUserWithEmailAndPassword(auth, `${name}@clube.test`, 'Padel2026')).user;
const mailedCode = async (to: string) => (await mailedLink(to)).searchParams.get('oobCode') ?? '';

describe('accounts', () => {
  it('return a code for each refused sign-up and sign-in', async () => {
    const user = await signUp('ana');
    await updateProfile(user, { displayName: 'Ana Reis' });
    await signOut(auth);

    const attempts: readonly [string, string, typeof signInWithEmailAndPassword][] = [
      ['email-already-in-use', 'ANA@clube.test Padel2026', createUserWithEmailAndPassword],
      ['invalid-email', 'ana Padel2026', createUserWithEmailAndPassword],
      ['weak-password', 'rui@clube.test abc', createUserWithEmailAndPassword],
      ['invalid-credential', 'ana@clube.test Padel2027', signInWithEmailAndPassword],
      ['invalid-credential', 'ninguem@clube.test Padel2026', signInWithEmailAndPassword],
    ];
    for (const [code, given, attempt] of attempts) {
      const [email = '', password = ''] = given.split(' ');
      await expect(attempt(auth, email, password), given).rejects.toMatchObject({
        code: `auth/${code}`,
        message: expect.stringContaining(`(auth/${code})`),
      });
    }

    const { user: again } = await signInWithEmailAndPassword(auth, 'ana@clube.test', 'Padel2026');
    expect(again).toMatchObject({ uid: user.uid, displayName: 'Ana Reis', emailVerified: false });
  });

  it('block the sign-in after ten wrong passwords, until the password is reset', async () => {
    await signUp('bruno');
    const guess = () => signInWithEmailAndPassword(auth, 'bruno@clube.test', 'Adivinha1').catch(({ code }) => code);
    for (let count = 0; count < 10; count++) expect(await guess()).toBe('auth/invalid-credential');
    expect(await guess()).toBe('auth/too-many-requests');

    await sendPasswordResetEmail(auth, 'bruno@clube.test', settings);
    await confirmPasswordReset(auth, await mailedCode('bruno@clube.test'), 'Novinha2026');
    await signInWithEmailAndPassword(auth, 'bruno@clube.test', 'Novinha2026');
  });

  it('verify an email address with a link that works once', async () => {
    const user = await signUp('carla');
    await sendEmailVerification(user, settings);
    const link = await mailedLink('carla@clube.test');
    expect(`${link.origin}${link.pathname}`).toBe(`${location.origin}/auth/action`);
    expect(link.searchParams.get('mode')).toBe('verifyEmail');

    const code = link.searchParams.get('oobCode') ?? '';
    expect((await checkActionCode(auth, code)).data.email).toBe('carla@clube.test');
    await applyActionCode(auth, code);
    await user.reload();
    expect(user.emailVerified).toBe(true);
    expect((await user.getIdTokenResult(true)).claims['email_verified']).toBe(true);
    await expect(applyActionCode(auth, code)).rejects.toMatchObject({ code: 'auth/invalid-action-code' });
  });

  it('reset a password with a link that works once, and end the old sessions', async () => {
    const user = await signUp('duarte');
    await sendPasswordResetEmail(auth, 'duarte@clube.test', settings);
    const code = await mailedCode('duarte@clube.test');
    expect(await verifyPasswordResetCode(auth, code)).toBe('duarte@clube.test');
    await expect(confirmPasswordReset(auth, code, 'abc')).rejects.toMatchObject({ code: 'auth/weak-password' });
    await confirmPasswordReset(auth, code, 'Novinha2026');
    await expect(confirmPasswordReset(auth, code, 'Outra2026')).rejects.toMatchObject({
      code: 'auth/invalid-action-code',
    });

    await expect(user.reload()).rejects.toMatchObject({ code: 'auth/user-token-expired' });
    expect(auth.currentUser).toBeNull();
    const { user: again } = await signInWithEmailAndPassword(auth, 'duarte@clube.test', 'Novinha2026');
    expect(again.emailVerified).toBe(true);
  });

  it('change an email address with a link to the new one, and restore it with a link to the old one', async () => {
    const user = await signUp('eva');
    await reauthenticateWithCredential(user, EmailAuthProvider.credential('eva@clube.test', 'Padel2026'));
    await updatePassword(user, 'Novinha2026');
    await expect(verifyBeforeUpdateEmail(user, 'ana@clube.test', settings)).rejects.toMatchObject({
      code: 'auth/email-already-in-use',
    });
    await verifyBeforeUpdateEmail(user, 'eva.couto@clube.test', settings);
    await user.reload();
    expect(user.email).toBe('eva@clube.test');

    const change = await mailedCode('eva.couto@clube.test');
    expect((await checkActionCode(auth, change)).data.email).toBe('eva.couto@clube.test');
    await applyActionCode(auth, change);
    await signInWithEmailAndPassword(auth, 'eva.couto@clube.test', 'Novinha2026');
    await expect(applyActionCode(auth, change)).rejects.toMatchObject({ code: 'auth/invalid-action-code' });

    const recovery = await mailedCode('eva@clube.test');
    expect((await checkActionCode(auth, recovery)).data.email).toBe('eva@clube.test');
    await applyActionCode(auth, recovery);
    await signInWithEmailAndPassword(auth, 'eva@clube.test', 'Novinha2026');
    await expect(applyActionCode(auth, recovery)).rejects.toMatchObject({ code: 'auth/invalid-action-code' });
  });

  it('include new claims in the next token', async () => {
    const user = await signUp('filipe');
    await hook('PATCH', `accounts/${user.uid}`, { claims: { platformRole: 'platform_super_admin' } });
    expect((await user.getIdTokenResult()).claims['platformRole']).toBeUndefined();
    expect((await user.getIdTokenResult(true)).claims['platformRole']).toBe('platform_super_admin');
  });
});
