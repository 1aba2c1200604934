import type { Accounts } from '../accounts/accounts';
import type { Documents } from '../documents/documents';

export interface SentPush {
  readonly to: string;
  readonly kind: string;
  readonly sentAt: string;
  readonly payload: Readonly<Record<string, unknown>>;
}

/** What kept records need of the world whose documents they follow. */
export interface RecordWorld {
  readonly documents: Documents;
  readonly accounts: Accounts;
  readonly pushes: SentPush[];
}
