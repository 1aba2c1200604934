import { TestBed } from '@angular/core/testing';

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

  /** What a reload of the page does to the services. */
  const reload = () => TestBed.resetTestingModule();

  afterEach(() => localStorage.clear());

  it('gets a document with the first sign-in, which nothing overwrites', async () => {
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

  it('can be shown before the document is read, which then fills in the rest', async () => {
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

  it('has what was typed to sign up, also when the connection went just after the account was made', async () => {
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

  it('costs no write when the document already says the same', async () => {
    const user = await signUp('bruno');
    await bootstrap().bootstrapFromFirebaseUser(user, { name: 'Bruno Sá' });
    const before = await writes();
    await bootstrap().bootstrapFromFirebaseUser(user, { name: ' Bruno Sá ' });
    expect(await writes()).toBe(before);
    await bootstrap().bootstrapFromFirebaseUser(user, { name: 'Bruno', gender: 'male' });
    expect(await stored(user.uid)).toMatchObject({ name: 'Bruno', gender: 'male' });
  });

  it('notes that the e-mail was verified', async () => {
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

  it('is there at once after a reload, unless what was kept is no profile', async () => {
    await bootstrap().bootstrapFromFirebaseUser(await signUp('duarte'), { name: 'Duarte Luz' });
    reload();
    expect(users().currentUser()?.name).toBe('Duarte Luz');
    reload();
    localStorage.setItem('tovalo-current-user', '{"id":7,"name":"Duarte","email":"duarte@clube.test"}');
    expect(users().currentUser()).toBeNull();
  });

  it('stores in call order what was changed and nothing else, and takes back what was refused', async () => {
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

  it('keeps what the user changes while the stored profile is being read', async () => {
    await bootstrap().bootstrapFromFirebaseUser(await signUp('filipe'));
    const refreshed = users().refreshCurrentUserProfileFromFirestore();
    await Promise.all([users().toggleNotificationSetting('pushEnabled'), refreshed]);
    expect(users().currentUser()?.notificationSettings.pushEnabled).toBe(false);
  });

  it('drops an answer about someone who has left', async () => {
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

  it('sets the language, which stays after the sign-out', async () => {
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
