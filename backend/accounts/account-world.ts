import type { Letter } from '../mails/letter';

export interface Account {
  readonly uid: string;
  email: string;
  emailVerified: boolean;
  displayName: string;
  photoUrl: string;
  /** Salt and digest; empty until the owner has chosen a first password. */
  secret: string;
  disabled: boolean;
  claims: Readonly<Record<string, unknown>>;
  /** Tokens carry the number that stood here when they were made, and are worth nothing once it has moved on. */
  session: number;
  readonly createdAt: Date;
  lastLoginAt: Date | undefined;
}

export interface NewAccount {
  readonly uid?: string;
  readonly email: string;
  readonly password?: string;
  /** Takes the place of the password: what `secretOf` made of it before. */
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
