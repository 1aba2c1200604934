import type { User } from 'firebase/auth';

import type { UserProfile } from '../data/people/user-profile.record';

/** Accounts that were created later must verify their email address by default. */
const emailVerificationCutoffAt = '2026-08-03T16:15:00.000Z';

export const requiresEmailVerification = (
  user: Pick<User, 'emailVerified'>,
  profile: Pick<UserProfile, 'emailVerificationRequired'>,
): boolean => !user.emailVerified && profile.emailVerificationRequired === true;

export function isVerificationRequiredForNewAccount(
  user: { emailVerified: boolean; metadata: Pick<User['metadata'], 'creationTime'> },
  explicit?: boolean,
): boolean {
  if (user.emailVerified) return false;
  // An invalid time compares as false, so the account must verify its address.
  return explicit ?? !(Date.parse(user.metadata.creationTime ?? '') < Date.parse(emailVerificationCutoffAt));
}
