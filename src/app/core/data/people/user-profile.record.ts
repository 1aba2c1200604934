import { nowText } from '../../tools/time';
import type { StoredFields } from '../document';
import { fieldsOf, filledText, flag, oneOf, optionalText, text } from '../stored-values';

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
  /** Known only of the signed-in user, like the two times below. */
  readonly emailVerificationRequired?: boolean;
  readonly emailVerifiedAt?: string;
  readonly updatedAt?: string;
}

export function mapUserProfile(id: string, stored: StoredFields): UserProfile {
  const email = text(stored['email']);
  return {
    id,
    name: filledText(stored['name']) ?? buildUserDisplayNameFromEmail(email),
    email,
    nickname: text(stored['nickname']),
    avatarUrl: text(stored['avatarUrl']),
    gender: mapUserGender(stored['gender']),
    language: text(stored['language'], text(stored['defaultLanguage'], 'pt-PT')),
    notificationSettings: mapUserNotificationSettings(stored['notificationSettings']),
    adminRole: oneOf(adminRoles, stored['adminRole']),
    adminRoleSourceLeagueId: optionalText(stored['adminRoleSourceLeagueId']),
    adminRoleUpdatedAt: optionalText(stored['adminRoleUpdatedAt']),
    createdAt: optionalText(stored['createdAt']) ?? nowText(),
  };
}

export const mapUserGender = (value: unknown): UserGender => oneOf(userGenders, value, 'male');

export function mapUserNotificationSettings(value: unknown): UserNotificationSettings {
  const stored = fieldsOf(value);
  return {
    pushEnabled: flag(stored?.['pushEnabled'], true),
    chatEnabled: flag(stored?.['chatEnabled'], true),
    matchEnabled: flag(stored?.['matchEnabled'], true),
    adminEnabled: flag(stored?.['adminEnabled'], true),
  };
}

/** "joao.silva@clube.test" gives "Joao Silva". */
export const buildUserDisplayNameFromEmail = (email: string): string =>
  (email.split('@', 1)[0] ?? '')
    .replace(/[._-]+/g, ' ')
    .replace(/([\p{L}\p{N}])([\p{L}\p{N}]*)/gu, (_, first: string, rest: string) => first.toUpperCase() + rest);
