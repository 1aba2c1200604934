import type { User } from 'firebase/auth';

import { codeOf } from '../connection/failure.rules';
import { pausesOf, retriedAfter } from '../connection/retries';
import type { UserProfile } from '../data/people/user-profile.record';

const retryableCodes = ['permission-denied', 'unavailable', 'network-request-failed'];
const retryableMessages = [
  'permission-denied',
  'missing or insufficient permissions',
  'failed to get document',
  'temporarily unavailable',
  'network request failed',
];

/** Errors of a poor connection, or of a database that has not received the new token yet. */
function isRetryableProfileBootstrapError(error: unknown): boolean {
  const { message } = Object(error) as { readonly message?: unknown };
  const has = (text: unknown, parts: readonly string[]) =>
    parts.some((part) => String(text).toLowerCase().includes(part));
  return has(codeOf(error), retryableCodes) || has(message ?? error, retryableMessages);
}

export async function runWithProfileBootstrapRetry(
  user: User,
  bootstrap: (user: User) => Promise<UserProfile>,
  refresh: (user: User) => Promise<User>,
  delays: readonly number[] = pausesOf.profile,
): Promise<UserProfile> {
  let current = user;
  return retriedAfter(
    delays,
    () => bootstrap(current),
    async (error) => {
      if (!isRetryableProfileBootstrapError(error)) throw error;
      current = await refresh(current);
    },
  );
}
