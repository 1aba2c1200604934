import type { Letter } from '../mails/letter';
import type { Account, Accounts } from './accounts';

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

export interface AccountWorld {
  readonly projectId: string;
  readonly accounts: Accounts;
  readonly mails: SentMail[];
}
