import { inject, Injectable } from '@angular/core';
import type { User } from 'firebase/auth';
import { Refusal } from '../connection/refusal';

import { CurrentUserService } from './current-user.service';
import { userPath } from '../data/collections';
import type { StoredFields } from '../data/document';
import { DocumentStore } from '../data/document-store';
import { mapUserGender, type UserGender, type UserProfile } from '../data/people/user-profile.record';
import { injectDataService } from '../data/lazy-data-service';
import { isVerificationRequiredForNewAccount } from './email-verification.rules';
import { FirebaseAuthService } from './firebase-auth.service';
import { emailKey } from '../names/text-keys';
import { finishSignUp, unfinishedSignUp } from './unfinished-sign-up';
import { nameForPerson } from '../names/names-of-app';
import { nowText } from '../tools/time';
import { mapUserProfile } from './user-profile.rules';

/** The data of the sign-up form. */
interface ProfileBootstrapOptions {
  readonly emailVerificationRequired?: boolean;
  readonly name?: string;
  readonly nickname?: string;
  readonly gender?: UserGender;
}

/** After each sign-in: reads or creates the document of the user, and sets the current user. */
@Injectable({ providedIn: 'root' })
export class UserProfileBootstrapService {
  private readonly auth = inject(FirebaseAuthService);
  private readonly currentUser = inject(CurrentUserService);
  private readonly store = inject(DocumentStore);
  private readonly data = injectDataService();

  async bootstrapFromFirebaseUser(user: User, given: ProfileBootstrapOptions = {}): Promise<UserProfile> {
    const email = emailKey(user.email);
    if (!email) {
      // Loaded on demand, because the sign-in page waits for this file and rarely needs these texts.
      const { inviteRefusals } = await import('../joining/invite-refusals.texts');
      throw new Refusal(inviteRefusals, 'noEmailAtSignIn');
    }
    try {
      return await this.readOrCreate(user, email, given);
    } catch (error) {
      throw this.isSignedIn(user) ? error : userLeft();
    }
  }

  async markEmailVerified(uid: string): Promise<void> {
    const user = this.currentUser.currentUser();
    if (user?.id !== uid) return;
    await this.currentUser.updateEmailVerificationState(false, user.emailVerifiedAt ?? nowText());
  }

  mapUserProfile(uid: string, email: string, stored: StoredFields): UserProfile {
    return mapUserProfile(uid, email, stored, nowText());
  }

  private isSignedIn(user: User): boolean {
    return this.auth.getCurrentFirebaseUser()?.uid === user.uid;
  }

  private async readOrCreate(user: User, email: string, given: ProfileBootstrapOptions): Promise<UserProfile> {
    const stored = await this.store.read(userPath(user.uid));
    // Another user may have signed in during the read.
    if (!this.isSignedIn(user)) throw userLeft();
    // An account that was in use before the sign-up keeps its profile.
    const typed = stored && user.emailVerified ? undefined : unfinishedSignUp(email)?.profile;
    const options = typed ? { emailVerificationRequired: true, ...typed, ...given } : given;
    const profile = stored
      ? await this.continueProfile(user, email, stored.fields, options)
      : await this.createProfile(user, options);
    finishSignUp(email, 'profile');
    return profile;
  }

  private async continueProfile(
    user: User,
    email: string,
    stored: StoredFields,
    options: ProfileBootstrapOptions,
  ): Promise<UserProfile> {
    let profile = this.mapUserProfile(user.uid, email, stored);
    this.currentUser.setCurrentUser(profile);

    if (options.emailVerificationRequired && !user.emailVerified && !profile.emailVerificationRequired) {
      await this.currentUser.updateEmailVerificationState(true);
      profile = { ...profile, emailVerificationRequired: true };
    }

    const wanted = {
      name: nameForPerson(options.name) || profile.name,
      nickname: options.nickname?.trim() ?? profile.nickname,
      gender: options.gender === undefined ? profile.gender : mapUserGender(options.gender),
    };
    const storedEmail = typeof stored['email'] === 'string' ? emailKey(stored['email']) : '';
    const differs =
      storedEmail !== email ||
      // Messages and results show the stored name, which can be missing or blank.
      wanted.name !== stored['name'] ||
      wanted.nickname !== profile.nickname ||
      wanted.gender !== profile.gender;
    if (differs) {
      profile = { ...profile, ...wanted, updatedAt: nowText() };
      await this.save(profile, { id: user.uid, email, ...wanted });
    }

    if (!profile.emailVerificationRequired || !user.emailVerified) return profile;
    try {
      await this.markEmailVerified(user.uid);
    } catch (error) {
      console.error('Failed to persist verified email metadata:', error);
    }
    return this.currentUser.currentUser() ?? profile;
  }

  private async createProfile(user: User, options: ProfileBootstrapOptions): Promise<UserProfile> {
    const base = this.currentUser.profileFromFirebaseUser(user);
    const profile: UserProfile = {
      ...base,
      name: nameForPerson(options.name) || base.name,
      nickname: options.nickname?.trim() ?? base.nickname,
      gender: mapUserGender(options.gender ?? base.gender),
      emailVerificationRequired:
        base.emailVerificationRequired || isVerificationRequiredForNewAccount(user, options.emailVerificationRequired),
      emailVerifiedAt: user.emailVerified ? nowText() : undefined,
    };
    await this.save(profile);
    return profile;
  }

  private async save(
    profile: UserProfile,
    changed: Pick<UserProfile, 'id'> & Partial<UserProfile> = profile,
  ): Promise<void> {
    this.currentUser.setCurrentUser(profile);
    await (await this.data()).upsertUserProfile(changed);
  }
}

const userLeft = () => new Error('auth/user-mismatch');
