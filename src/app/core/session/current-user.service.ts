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
import { localKeep } from '../tools/storage';
import { nowText } from '../tools/time';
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

/** The signed-in user's profile: here at once, in local storage for the next start, in the database in call order. */
@Injectable({ providedIn: 'root' })
export class CurrentUserService {
  private readonly store = inject(DocumentStore);

  private readonly currentUserSignal = signal(readStoredUser());
  readonly currentUser = this.currentUserSignal.asReadonly();
  private profileSyncQueue: Promise<unknown> = Promise.resolve();

  setCurrentUser(profile: UserProfile | null): void {
    const normalized = profile && this.normalizeUserProfile(profile);
    if (normalized?.id !== this.currentUser()?.id) lastAnswers.forget();
    this.currentUserSignal.set(normalized);
    localKeep.keep(userKey, normalized ? JSON.stringify(normalized) : undefined);
    if (normalized) localKeep.keep(preferredLanguageKey, normalized.language);
  }

  clearCurrentUser(): void {
    this.setCurrentUser(null);
  }

  /** The profile as far as the account and this device tell; the stored one follows. No page calls this. */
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

  /** One write at a time, in call order; a failed one reaches its caller and does not stop the next. */
  async syncCurrentUserToFirestore(profile: UserProfile): Promise<void> {
    await this.inTurn(() => this.writeCurrentUserToFirestore(profile));
  }

  async writeCurrentUserToFirestore(profile: UserProfile): Promise<void> {
    await this.store.write(userPath(profile.id), storedFormOf(this.normalizeUserProfile(profile), nowText()));
  }

  async hydrateCurrentUserProfileFromFirestore(profile: UserProfile): Promise<void> {
    // What is still on its way to the database would read as it was before.
    let writes: unknown;
    while (writes !== this.profileSyncQueue) await (writes = this.profileSyncQueue);
    const before = this.currentUser();
    try {
      const stored = await this.store.read(userPath(profile.id));
      const current = this.currentUser();
      if (current?.id !== profile.id) return;
      if (!stored) await this.syncCurrentUserToFirestore(current);
      // What the user changed meanwhile is newer than what was read.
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
   * Stores the changed fields alone: another device may have changed the others. They show at once, and no longer
   * when the backend has refused them.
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
    const stored = JSON.parse(localKeep.read(userKey) ?? 'null');
    const isProfile = [stored?.id, stored?.name, stored?.email].every((value) => typeof value === 'string');
    return isProfile ? normalizeUserProfile(stored, nowText()) : null;
  } catch {
    return null;
  }
}
