import { inject, Injectable, signal } from '@angular/core';

import { preferredLanguage, preferredLanguageKey } from '../language/preferred-language';
import { userPath } from '../data/collections';
import type { StoredFields } from '../data/document';
import { DocumentStore } from '../data/document-store';
import { lastAnswers } from '../data/last-answers';
import {
  defaultUserNotificationSettings,
  type UserNotificationSettings,
  type UserProfile,
} from '../data/people/user-profile.record';
import { safeLocalStorage } from '../tools/storage';
import { nowText } from '../tools/time';
import { noteUser } from '../tools/whereabouts';
import {
  mergeStoredProfile,
  normalizeProfileUpdates,
  normalizeUserProfile,
  profileOfAccount,
  storedFormOf,
  withoutChange,
  type Account,
  type ProfileFieldUpdates,
} from './user-profile.rules';

const userKey = 'tovalo-current-user';

/** The profile of the signed-in user. Changes are optimistic, and a copy in local storage serves the next start. */
@Injectable({ providedIn: 'root' })
export class CurrentUserService {
  private readonly store = inject(DocumentStore);

  private readonly currentUserSignal = signal(readStoredUser());
  readonly currentUser = this.currentUserSignal.asReadonly();
  private profileSyncQueue: Promise<unknown> = Promise.resolve();

  setCurrentUser(profile: UserProfile | null): void {
    const normalized = profile && this.normalizeUserProfile(profile);
    if (normalized?.id !== this.currentUser()?.id) {
      lastAnswers.forget();
      noteUser();
    }
    this.currentUserSignal.set(normalized);
    safeLocalStorage.write(userKey, normalized ? JSON.stringify(normalized) : undefined);
    if (normalized) safeLocalStorage.write(preferredLanguageKey, normalized.language);
  }

  clearCurrentUser(): void {
    this.setCurrentUser(null);
  }

  /** Sets a profile from the account and this device until the stored profile is read. No page calls this. */
  setCurrentUserFromFirebaseUser(account: Account): UserProfile {
    const profile = this.profileFromFirebaseUser(account);
    this.setCurrentUser(profile);
    void this.hydrateCurrentUserProfileFromFirestore(profile);
    return profile;
  }

  profileFromFirebaseUser(account: Account): UserProfile {
    return this.normalizeUserProfile(profileOfAccount(account, readStoredUser(), nowText(), preferredLanguage()));
  }

  async refreshCurrentUserProfileFromFirestore(): Promise<void> {
    const user = this.currentUser();
    if (user) await this.hydrateCurrentUserProfileFromFirestore(user);
  }

  async toggleNotificationSetting(key: keyof UserNotificationSettings): Promise<void> {
    const user = this.currentUser();
    if (user) await this.setNotificationSetting(key, !user.notificationSettings[key]);
  }

  async setNotificationSetting(key: keyof UserNotificationSettings, value: boolean): Promise<void> {
    const others = this.currentUser()?.notificationSettings ?? defaultUserNotificationSettings;
    await this.change(
      { notificationSettings: { ...others, [key]: value } },
      { notificationSettings: { [key]: value } },
    );
  }

  async updateProfileFields(updates: ProfileFieldUpdates): Promise<void> {
    await this.change({ ...normalizeProfileUpdates(updates), updatedAt: nowText() });
  }

  async updateEmailVerificationState(required: boolean, verifiedAt?: string): Promise<void> {
    await this.change({
      emailVerificationRequired: required,
      ...(verifiedAt && { emailVerifiedAt: verifiedAt }),
      updatedAt: nowText(),
    });
  }

  /** Stores the profile after all earlier writes, even if one of them has failed. */
  async syncCurrentUserToFirestore(profile: UserProfile): Promise<void> {
    await this.inTurn(() => this.writeCurrentUserToFirestore(profile));
  }

  async writeCurrentUserToFirestore(profile: UserProfile): Promise<void> {
    await this.store.write(userPath(profile.id), storedFormOf(this.normalizeUserProfile(profile), nowText()));
  }

  async hydrateCurrentUserProfileFromFirestore(profile: UserProfile): Promise<void> {
    // Waits for pending writes: otherwise the read would return the old values.
    let writes: unknown;
    while (writes !== this.profileSyncQueue) await (writes = this.profileSyncQueue);
    const before = this.currentUser();
    try {
      const stored = await this.store.read(userPath(profile.id));
      const current = this.currentUser();
      if (current?.id !== profile.id) return;
      if (!stored) await this.syncCurrentUserToFirestore(current);
      // The user has changed the profile during the read, so it is read again.
      else if (current !== before) await this.hydrateCurrentUserProfileFromFirestore(current);
      else this.setCurrentUser(mergeStoredProfile(current, stored.fields));
    } catch (error) {
      console.warn('Failed to hydrate current user profile from Firestore:', error);
    }
  }

  normalizeUserProfile(profile: UserProfile): UserProfile {
    return normalizeUserProfile(profile, nowText());
  }

  /**
   * An optimistic update, which is reverted if the write fails. It writes only the changed fields, because another
   * device may have changed others.
   */
  private async change(changes: Partial<UserProfile>, fields: StoredFields = changes): Promise<void> {
    const before = this.currentUser();
    if (!before) return;
    this.setCurrentUser({ ...before, ...changes });
    const after = this.currentUser();
    try {
      await this.inTurn(() => this.store.write(userPath(before.id), { id: before.id, ...fields }));
    } catch (failure) {
      const current = this.currentUser();
      if (after && current?.id === before.id) this.setCurrentUser(withoutChange(current, before, after));
      throw failure;
    }
  }

  private async inTurn(write: () => Promise<void>): Promise<void> {
    const turn = this.profileSyncQueue.then(write);
    this.profileSyncQueue = turn.catch(() => undefined);
    await turn;
  }
}

function readStoredUser(): UserProfile | null {
  try {
    const stored = JSON.parse(safeLocalStorage.read(userKey) ?? 'null');
    const isProfile = [stored?.id, stored?.name, stored?.email].every((value) => typeof value === 'string');
    return isProfile ? normalizeUserProfile(stored, nowText()) : null;
  } catch {
    return null;
  }
}
