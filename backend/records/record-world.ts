import type { KnownAccount } from '../accounts/account-world';
import type { Fields } from '../documents/values';

export interface SentPush {
  /** The device's push token. */
  readonly to: string;
  readonly kind: string;
  readonly title: string;
  readonly body: string;
  readonly sentAt: string;
  readonly payload: Fields;
}

export interface KnownAccounts {
  get(uid: string): KnownAccount | undefined;
  findByEmail(email: string): KnownAccount | undefined;
}

/** What the functions that derive rows need, besides the documents. */
export interface RecordWorld {
  readonly accounts: KnownAccounts;
  /** Pushes to send after the commit. */
  readonly pushes: SentPush[];
}
