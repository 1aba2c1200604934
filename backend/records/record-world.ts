import type { KnownAccount } from '../accounts/account-world';
import type { Fields } from '../documents/values';

export interface SentPush {
  /** The token under which the device is registered. */
  readonly to: string;
  readonly isApple: boolean;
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

/** What kept records need besides the documents that they follow. */
export interface RecordWorld {
  readonly accounts: KnownAccounts;
  /** They leave once the documents are stored. */
  readonly pushes: SentPush[];
}
