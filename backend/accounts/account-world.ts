import type { Letter } from '../mails/letter';
import type { Account, Accounts } from './accounts';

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

/** What accounts need of the world that holds them. */
export interface AccountWorld {
  readonly projectId: string;
  readonly accounts: Accounts;
  readonly mails: SentMail[];
}
