import { isNameOfApp } from '../../names/names-of-app';
import { nowText } from '../../tools/time';
import type { StoredFields } from '../document';
import { fieldsOf, filledText, oneOf, optionalFlag, optionalText, text } from '../stored-values';

export const userGenders = ['male', 'female', 'unspecified'] as const;
export type UserGender = (typeof userGenders)[number];

export const adminRoles = ['super_admin', 'league_admin', 'player'] as const;
export type AdminRole = (typeof adminRoles)[number];

export interface UserNotificationSettings {
  readonly pushEnabled: boolean;
  readonly chatEnabled: boolean;
  readonly matchEnabled: boolean;
  readonly adminEnabled: boolean;
}

export const defaultUserNotificationSettings: UserNotificationSettings = {
  pushEnabled: true,
  chatEnabled: true,
  matchEnabled: true,
  adminEnabled: true,
};

export interface UserProfile {
  readonly id: string;
  readonly name: string;
  readonly email: string;
  readonly nickname: string;
  readonly avatarUrl: string;
  readonly gender: UserGender;
  readonly language: string;
  readonly notificationSettings: UserNotificationSettings;
  /** Set by the server only. */
  readonly adminRole?: AdminRole;
  readonly adminRoleSourceLeagueId?: string;
  readonly adminRoleUpdatedAt?: string;
  readonly createdAt: string;
  /** This field and the next two are only set for the signed-in user. */
  readonly emailVerificationRequired?: boolean;
  readonly emailVerifiedAt?: string;
  readonly updatedAt?: string;
}

/** The fields that other members of a club can see, or the whole profile of the signed-in user. */
export type KnownProfile = Pick<UserProfile, 'id' | 'name' | 'nickname' | 'avatarUrl'> & Partial<UserProfile>;

/** Reads the fields of a profile. Only the gender gets a default here: the session has its own for the others. */
export const readUserProfile = (stored: StoredFields) => ({
  name: optionalText(stored['name']),
  email: optionalText(stored['email']),
  nickname: optionalText(stored['nickname']),
  avatarUrl: optionalText(stored['avatarUrl']),
  gender: mapUserGender(stored['gender']),
  language: optionalText(stored['language']),
  notificationSettings: readNotificationSettings(stored['notificationSettings']),
  adminRole: oneOf(adminRoles, stored['adminRole']),
  adminRoleSourceLeagueId: optionalText(stored['adminRoleSourceLeagueId']),
  adminRoleUpdatedAt: optionalText(stored['adminRoleUpdatedAt']),
  emailVerificationRequired: optionalFlag(stored['emailVerificationRequired']),
  emailVerifiedAt: optionalText(stored['emailVerifiedAt']),
  createdAt: optionalText(stored['createdAt']),
  updatedAt: optionalText(stored['updatedAt']),
});

/** A profile with defaults for missing fields. */
export function mapUserProfile(id: string, stored: StoredFields): UserProfile {
  const found = readUserProfile(stored);
  const { email = '' } = found;
  return {
    id,
    name: filledText(found.name) ?? buildUserDisplayNameFromEmail(email),
    email,
    nickname: found.nickname ?? '',
    avatarUrl: found.avatarUrl ?? '',
    gender: found.gender,
    language: found.language ?? text(stored['defaultLanguage'], 'pt-PT'),
    notificationSettings: { ...defaultUserNotificationSettings, ...found.notificationSettings },
    adminRole: found.adminRole,
    adminRoleSourceLeagueId: found.adminRoleSourceLeagueId,
    adminRoleUpdatedAt: found.adminRoleUpdatedAt,
    createdAt: found.createdAt ?? nowText(),
  };
}

export const mapUserGender = (value: unknown): UserGender => oneOf(userGenders, value, 'male');

function readNotificationSettings(stored: unknown): Partial<UserNotificationSettings> {
  const switches = fieldsOf(stored) ?? {};
  return Object.fromEntries(
    Object.keys(defaultUserNotificationSettings)
      .map((name) => [name, switches[name]])
      .filter(([, value]) => typeof value === 'boolean'),
  );
}

/** Returns "Joao Silva" for "joao.silva@clube.test". */
export function buildUserDisplayNameFromEmail(email: string): string {
  const name = (email.split('@', 1)[0] ?? '')
    .replace(/[._-]+/g, ' ')
    .replace(/([\p{L}\p{N}])([\p{L}\p{N}]*)/gu, (_, first: string, rest: string) => first.toUpperCase() + rest);
  return isNameOfApp(name) ? 'User' : name;
}
