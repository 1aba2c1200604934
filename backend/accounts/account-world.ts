import type { Letter } from '../mails/letter';

export interface Account {
  readonly uid: string;
  email: string;
  emailVerified: boolean;
  displayName: string;
  photoUrl: string;
  /** The salt and hash of the password. Empty until the user has set a first password. */
  secret: string;
  disabled: boolean;
  claims: Readonly<Record<string, unknown>>;
  /** Tokens contain this number. Increasing it invalidates all earlier tokens. */
  session: number;
  readonly createdAt: Date;
  lastLoginAt: Date | undefined;
}

export interface NewAccount {
  readonly uid?: string;
  readonly email: string;
  readonly password?: string;
  /** The result of `secretOf`, instead of a password. */
  readonly secret?: string;
  readonly displayName?: string;
  readonly emailVerified?: boolean;
  readonly claims?: Readonly<Record<string, unknown>>;
}

/** A signed-in user, from a verified token. */
export interface Caller {
  readonly uid: string;
  readonly email: string;
  readonly emailVerified: boolean;
  readonly claims: Readonly<Record<string, unknown>>;
}

/** What functions can read of an account. They use `secret` only to check whether there is a password. */
export type KnownAccount = Readonly<
  Pick<Account, 'uid' | 'email' | 'emailVerified' | 'displayName' | 'disabled' | 'claims' | 'secret'>
>;

export interface SentMail {
  readonly to: string;
  readonly kind: string;
  readonly link: string;
  readonly sentAt: string;
  /** Missing for mails that the hosted authentication service would write itself. */
  readonly letter?: Letter;
}
