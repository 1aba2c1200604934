import type { StoredFields } from '../document';
import { oneOf, text } from '../stored-values';

export const undeliveredMailCauses = ['account', 'login', 'refused', 'silence'] as const;

/** A mail of the server that has not reached anybody yet, or never will. */
export interface UndeliveredMail {
  readonly id: string;
  readonly to: string;
  readonly isGivenUp: boolean;
  /** The account is gone, the mail server refuses its password or the mail, or nobody answers. */
  readonly cause: (typeof undeliveredMailCauses)[number];
  /** What the other side said. */
  readonly reason: string;
  readonly failedAt: string;
}

/** Undefined once it has arrived after all. */
export const mapUndeliveredMail = (id: string, stored: StoredFields): UndeliveredMail | undefined =>
  stored['status'] === 'sent'
    ? undefined
    : {
        id,
        to: text(stored['to']),
        isGivenUp: stored['status'] === 'failed',
        cause: oneOf(undeliveredMailCauses, stored['cause'], 'silence'),
        reason: text(stored['reason']),
        failedAt: text(stored['failedAt']),
      };
