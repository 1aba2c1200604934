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
