import type { User } from 'firebase/auth';

import type { UserProfile } from '../data/people/user-profile.record';

/** Accounts made from here on must verify their e-mail unless told otherwise. */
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
  // An unreadable time compares as false, which leaves the account on the strict side.
  return explicit ?? !(Date.parse(user.metadata.creationTime ?? '') < Date.parse(emailVerificationCutoffAt));
}
