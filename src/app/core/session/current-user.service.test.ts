import { TestBed } from '@angular/core/testing';
import { updateProfile } from 'firebase/auth';

import { beginSignUp, unfinishedSignUp } from './unfinished-sign-up';
import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { DocumentStore } from '../data/document-store';
import { AppLanguageService } from '../language/app-language.service';
import { CurrentUserService } from './current-user.service';
import { FirebaseAuthService } from './firebase-auth.service';
import { UserProfileBootstrapService } from './user-profile-bootstrap.service';

openWorld();

interface Stored {
  readonly data: Record<string, unknown>;
}
const stored = async (uid: string) => (await hook<Stored>('GET', `documents/users/${uid}`)).data;
const writes = async () => (await hook<{ written: number }>('GET', 'usage')).written;

describe('current user', () => {
  const auth = () => TestBed.inject(FirebaseAuthService);
  const users = () => TestBed.inject(CurrentUserService);
  const bootstrap = () => TestBed.inject(UserProfileBootstrapService);
  const signUp = async (name: string) => (await auth().signUpWithEmailPassword(`${name}@clube.test`, 'Padel2026')).user;

  /** Recreates the services, like a reload of the page. */
  const reload = () => TestBed.resetTestingModule();

  afterEach(() => localStorage.clear());

  it('gets a document at the first sign-in, which is not overwritten', async () => {
    const user = await signUp('ana.reis_lopes');
    const profile = await bootstrap().bootstrapFromFirebaseUser(user, {
      emailVerificationRequired: true,
      nickname: ' Ana ',
    });
    expect(profile).toMatchObject({ name: 'Ana Reis Lopes', gender: 'unspecified', nickname: 'Ana' });
    await users().refreshCurrentUserProfileFromFirestore();
    expect(await stored(user.uid)).toMatchObject({ name: 'Ana Reis Lopes', emailVerificationRequired: true });
    expect(users().currentUser()).toMatchObject({ emailVerificationRequired: true, gender: 'unspecified' });
  });

  it('is available before the document is read, and is completed after that', async () => {
    const user = await signUp('rui.lobo');
    const kept = { name: 'Rui', language: 'es-ES', notificationSettings: { chatEnabled: false, pushEnabled: 'no' } };
    await hook('PUT', `documents/users/${user.uid}`, kept);
    expect(users().setCurrentUserFromFirebaseUser(user)).toMatchObject({ name: 'Rui Lobo', gender: 'unspecified' });
    await vi.waitFor(() => expect(users().currentUser()?.name).toBe('Rui'));
    expect(users().currentUser()).toMatchObject({
      email: 'rui.lobo@clube.test',
      gender: 'male',
      language: 'es-ES',
      notificationSettings: { chatEnabled: false, pushEnabled: true, matchEnabled: true, adminEnabled: true },
    });
  });

  it('has the data of the sign-up form, even if storing it failed at first', async () => {
    const typed = { name: 'Inês Prata', nickname: 'Nê', gender: 'female' } as const;
    beginSignUp(' INES@clube.test ', typed);
    const user = await signUp('ines');
    await hook('POST', 'fail', { call: 'commit', code: 'permission-denied' });
    await expect(bootstrap().bootstrapFromFirebaseUser(user, typed)).rejects.toThrow();
    reload();
    await bootstrap().bootstrapFromFirebaseUser(user);
    expect(await stored(user.uid)).toMatchObject({ ...typed, emailVerificationRequired: true });
    expect(unfinishedSignUp('ines@clube.test')).toMatchObject({ needsMail: true });
    await auth().sendVerificationEmail();
    expect(unfinishedSignUp('ines@clube.test')).toBeUndefined();
  });

  it.each(['  ', 'Tovalo'])('gets a name from the address if the stored one can’t be used: "%s"', async (name) => {
    const user = await signUp(`rosa.vaz${name.length}`);
    await hook('PUT', `documents/users/${user.uid}`, { name, email: user.email });
    expect(await bootstrap().bootstrapFromFirebaseUser(user)).toMatchObject({ name: `Rosa Vaz${name.length}` });
    expect(await stored(user.uid)).toMatchObject({ name: `Rosa Vaz${name.length}` });
  });

  it('gets a document without the picture of an account that another service has made', async () => {
    const user = await signUp('vasco');
    await updateProfile(user, { photoURL: 'https://pictures.test/vasco.png' });
    await bootstrap().bootstrapFromFirebaseUser(user);
    expect(await stored(user.uid)).toMatchObject({ avatarUrl: '' });
  });

  it('is not written if nothing has changed', async () => {
    const user = await signUp('bruno');
    await bootstrap().bootstrapFromFirebaseUser(user, { name: 'Bruno Sá' });
    const before = await writes();
    await bootstrap().bootstrapFromFirebaseUser(user, { name: ' Bruno Sá ' });
    expect(await writes()).toBe(before);
    await bootstrap().bootstrapFromFirebaseUser(user, { name: 'Bruno', gender: 'male' });
    expect(await stored(user.uid)).toMatchObject({ name: 'Bruno', gender: 'male' });
  });

  it('stores that the email address was verified', async () => {
    const user = await signUp('carla');
    await bootstrap().bootstrapFromFirebaseUser(user, { emailVerificationRequired: true });
    await hook('PATCH', `accounts/${user.uid}`, { emailVerified: true });
    await auth().reloadCurrentUser();
    expect(await bootstrap().bootstrapFromFirebaseUser(user)).toMatchObject({ emailVerificationRequired: false });
    expect(await stored(user.uid)).toMatchObject({
      emailVerificationRequired: false,
      emailVerifiedAt: expect.any(String),
    });
  });

  it('is restored after a reload, unless the stored profile is invalid', async () => {
    await bootstrap().bootstrapFromFirebaseUser(await signUp('duarte'), { name: 'Duarte Luz' });
    reload();
    expect(users().currentUser()?.name).toBe('Duarte Luz');
    reload();
    localStorage.setItem('tovalo-current-user', '{"id":7,"name":"Duarte","email":"duarte@clube.test"}');
    expect(users().currentUser()).toBeNull();
  });

  it('writes only changed fields, in the order of the calls, and reverts a refused change', async () => {
    const user = await signUp('eva');
    await bootstrap().bootstrapFromFirebaseUser(user, { name: 'Eva Couto' });
    const elsewhere = { ...(await stored(user.uid)), name: 'Eva Couto Lima', avatarUrl: 'https://a.test/eva.png' };
    await hook('PUT', `documents/users/${user.uid}`, elsewhere);

    await hook('POST', 'fail', { call: 'commit', code: 'permission-denied' });
    const refused = users().updateProfileFields({ nickname: ' Evinha ' });
    const stands = users().toggleNotificationSetting('chatEnabled');
    expect(users().currentUser()).toMatchObject({ name: 'Eva Couto', nickname: 'Evinha' });
    await expect(refused).rejects.toMatchObject({ code: 'permission-denied' });
    await stands;
    await users().updateProfileFields({ language: 'es-ES' });
    expect(users().currentUser()).toMatchObject({ nickname: '', notificationSettings: { chatEnabled: false } });
    expect(await stored(user.uid)).toMatchObject({
      ...elsewhere,
      updatedAt: expect.any(String),
      language: 'es-ES',
      notificationSettings: { chatEnabled: false, matchEnabled: true },
    });
  });

  it('keeps a change that is made while the profile is read', async () => {
    await bootstrap().bootstrapFromFirebaseUser(await signUp('filipe'));
    const refreshed = users().refreshCurrentUserProfileFromFirestore();
    await Promise.all([users().toggleNotificationSetting('pushEnabled'), refreshed]);
    expect(users().currentUser()?.notificationSettings.pushEnabled).toBe(false);
  });

  it('ignores an answer for a previous user', async () => {
    const gil = await signUp('gil');
    const store = TestBed.inject(DocumentStore);
    const read = store.read.bind(store);
    let goOn: () => void;
    const signedIn = new Promise<void>((resolve) => (goOn = resolve));
    vi.spyOn(store, 'read').mockImplementationOnce((path) => signedIn.then(() => read(path)));
    const late = bootstrap().bootstrapFromFirebaseUser(gil);
    const helena = await signUp('helena');
    goOn!();
    await expect(late).rejects.toThrow('auth/user-mismatch');
    expect(users().currentUser()).toBeNull();

    await bootstrap().bootstrapFromFirebaseUser(helena);
    const lateRefresh = users().refreshCurrentUserProfileFromFirestore();
    users().clearCurrentUser();
    await lateRefresh;
    expect(users().currentUser()).toBeNull();
  });

  it('sets the language, which stays after signing out', async () => {
    localStorage.setItem('tovalo-preferred-language', 'es-MX');
    const { language } = TestBed.inject(AppLanguageService);
    expect(language()).toBe('es-ES');
    await bootstrap().bootstrapFromFirebaseUser(await signUp('iris'));
    expect(language()).toBe('es-ES');
    await users().updateProfileFields({ language: 'EN-us' });
    TestBed.tick();
    expect(document.documentElement.lang).toBe('en-GB');
    users().clearCurrentUser();
    expect(language()).toBe('en-GB');
    TestBed.tick();
    reload();
    expect(TestBed.inject(AppLanguageService).language()).toBe('en-GB');
  });
});
