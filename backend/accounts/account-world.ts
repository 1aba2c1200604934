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

/** Who asks: the claims of a verified token, or undefined for somebody who is not signed in. */
export interface Caller {
  readonly uid: string;
  readonly email: string;
  readonly emailVerified: boolean;
  readonly claims: Readonly<Record<string, unknown>>;
}

/** What functions may know of an account. Whether it has a password is all that its secret tells. */
export type KnownAccount = Readonly<
  Pick<Account, 'uid' | 'email' | 'emailVerified' | 'displayName' | 'disabled' | 'claims' | 'secret'>
>;

export interface SentMail {
  readonly to: string;
  readonly kind: string;
  readonly link: string;
  readonly sentAt: string;
  /** What the hosted accounts service writes itself has none here. */
  readonly letter?: Letter;
}
