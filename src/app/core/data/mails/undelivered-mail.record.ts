import type { StoredFields } from '../document';
import { oneOf, text } from '../stored-values';

export const undeliveredMailCauses = ['account', 'login', 'refused', 'silence'] as const;

/** An e-mail of the server that was not delivered, or not yet. */
export interface UndeliveredMail {
  readonly id: string;
  readonly to: string;
  readonly isGivenUp: boolean;
  /** The recipient's account is gone, or the mail server rejects the login or the e-mail, or doesn't respond. */
  readonly cause: (typeof undeliveredMailCauses)[number];
  /** The error message, mostly from the mail server. */
  readonly reason: string;
  readonly failedAt: string;
}

/** Undefined if the e-mail was sent after all. */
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
