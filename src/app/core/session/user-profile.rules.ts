import type { User } from 'firebase/auth';

import type { StoredFields } from '../data/document';
import {
  buildUserDisplayNameFromEmail,
  defaultUserNotificationSettings,
  mapUserGender,
  readUserProfile,
  type UserProfile,
} from '../data/people/user-profile.record';
import { nameForPerson } from '../names/names-of-app';
import { emailKey } from '../names/text-keys';

/** The fields of an account that a profile uses. */
export type Account = Pick<User, 'uid' | 'email' | 'displayName' | 'photoURL'>;

/** Changes to a profile. Fields that are missing here stay unchanged. */
export type ProfileFieldUpdates = Partial<
  Pick<UserProfile, 'language'> & Record<'name' | 'nickname' | 'avatarUrl' | 'gender', string | null>
>;

export function normalizeUserProfile(profile: UserProfile, now: string): UserProfile {
  return {
    ...profile,
    name: profile.name.trim() || 'User',
    email: emailKey(profile.email),
    nickname: profile.nickname?.trim() ?? '',
    avatarUrl: profile.avatarUrl ?? '',
    gender: mapUserGender(profile.gender),
    language: profile.language || 'pt-PT',
    notificationSettings: { ...defaultUserNotificationSettings, ...profile.notificationSettings },
    createdAt: profile.createdAt || now,
  };
}

export function normalizeProfileUpdates(updates: ProfileFieldUpdates): Partial<UserProfile> {
  return {
    ...('name' in updates && { name: updates.name?.trim() ?? '' }),
    ...('nickname' in updates && { nickname: updates.nickname?.trim() ?? '' }),
    ...('language' in updates && { language: updates.language }),
    ...('avatarUrl' in updates && { avatarUrl: updates.avatarUrl ?? '' }),
    ...('gender' in updates && { gender: mapUserGender(updates.gender) }),
  };
}

/** The profile of an account whose document has not been read yet. `cached` is the copy on this device. */
export function profileOfAccount(
  account: Account,
  cached: UserProfile | null,
  now: string,
  language: string,
): UserProfile {
  const known = cached?.id === account.uid ? cached : undefined;
  return {
    id: account.uid,
    name: nameForPerson(known?.name) || displayNameOf(account),
    // An account without an address gets one in a reserved domain, which never receives mail.
    email: emailKey(account.email) || `${account.uid}@sem-email.invalid`,
    nickname: known?.nickname ?? '',
    // The access rules refuse pictures that another service has stored.
    avatarUrl: known && known.avatarUrl !== account.photoURL ? known.avatarUrl : '',
    gender: known ? mapUserGender(known.gender) : 'unspecified',
    language: known?.language ?? language,
    notificationSettings: known?.notificationSettings ?? defaultUserNotificationSettings,
    adminRole: known?.adminRole,
    adminRoleSourceLeagueId: known?.adminRoleSourceLeagueId,
    adminRoleUpdatedAt: known?.adminRoleUpdatedAt,
    emailVerificationRequired: known?.emailVerificationRequired ?? false,
    emailVerifiedAt: known?.emailVerifiedAt,
    createdAt: known?.createdAt ?? now,
  };
}

const displayNameOf = ({ displayName, email }: Account): string =>
  nameForPerson(displayName) || (email ? buildUserDisplayNameFromEmail(email.trim()) : 'User');

/** The profile from the user's document, with the email address of the account. */
export function mapUserProfile(uid: string, email: string, stored: StoredFields, now: string): UserProfile {
  const found = readUserProfile(stored);
  return {
    ...found,
    id: uid,
    name: nameForPerson(found.name) || buildUserDisplayNameFromEmail(email),
    email,
    nickname: found.nickname ?? '',
    avatarUrl: found.avatarUrl ?? '',
    language: found.language ?? 'pt-PT',
    notificationSettings: { ...defaultUserNotificationSettings, ...found.notificationSettings },
    emailVerificationRequired: found.emailVerificationRequired ?? false,
    createdAt: found.createdAt ?? now,
  };
}

/**
 * Merges the stored profile into the one on this device. Stored values win, except the email address and blank names
 * and pictures.
 */
export function mergeStoredProfile(current: UserProfile, stored: StoredFields): UserProfile {
  const found = readUserProfile(stored);
  return {
    ...current,
    name: found.name?.trim() || current.name,
    email: current.email || (found.email ?? ''),
    nickname: found.nickname ?? current.nickname,
    avatarUrl: found.avatarUrl || current.avatarUrl,
    gender: found.gender,
    language: found.language ?? current.language,
    notificationSettings: { ...current.notificationSettings, ...found.notificationSettings },
    adminRole: found.adminRole ?? current.adminRole,
    adminRoleSourceLeagueId: found.adminRoleSourceLeagueId ?? current.adminRoleSourceLeagueId,
    adminRoleUpdatedAt: found.adminRoleUpdatedAt ?? current.adminRoleUpdatedAt,
    emailVerificationRequired: found.emailVerificationRequired ?? current.emailVerificationRequired,
    emailVerifiedAt: found.emailVerifiedAt ?? current.emailVerifiedAt,
    createdAt: found.createdAt ?? current.createdAt,
  };
}

/** The fields of a profile that the app stores: all except the admin role, which only the server may write. */
export const storedFormOf = (profile: UserProfile, now: string): StoredFields => ({
  id: profile.id,
  name: profile.name,
  email: profile.email,
  nickname: profile.nickname,
  avatarUrl: profile.avatarUrl,
  gender: profile.gender,
  language: profile.language,
  notificationSettings: profile.notificationSettings,
  emailVerificationRequired: profile.emailVerificationRequired ?? false,
  emailVerifiedAt: profile.emailVerifiedAt,
  createdAt: profile.createdAt,
  updatedAt: profile.updatedAt ?? now,
});

/** Reverts the change from `before` to `after`, except for fields that have changed again since. */
export function withoutChange(current: UserProfile, before: UserProfile, after: UserProfile): UserProfile {
  const undo = <T extends object>(now: T, old: T, tried: T): T => {
    const names = Object.keys({ ...now, ...old }) as (keyof T)[];
    return Object.fromEntries(names.map((name) => [name, now[name] === tried[name] ? old[name] : now[name]])) as T;
  };
  const notificationSettings = undo(
    current.notificationSettings,
    before.notificationSettings,
    after.notificationSettings,
  );
  return { ...undo(current, before, after), notificationSettings };
}
