import type { UserGender } from '../data/people/user-profile.record';
import { emailKey } from '../names/text-keys';
import { localKeep } from '../tools/storage';

/** The data of the sign-up form. */
export interface SignUpProfile {
  readonly name: string;
  readonly nickname: string;
  readonly gender: UserGender;
}

/** The steps of a sign-up that are not done yet: the connection can be lost after the account is created. */
interface UnfinishedSignUp {
  readonly email: string;
  readonly profile?: SignUpProfile;
  readonly needsMail?: boolean;
}

const keepKey = 'tovalo-unfinished-sign-up';

const keep = (signUp: UnfinishedSignUp): void =>
  localKeep.keep(keepKey, signUp.profile || signUp.needsMail ? JSON.stringify(signUp) : undefined);

export const beginSignUp = (email: string, profile: SignUpProfile): void =>
  keep({ email: emailKey(email), profile, needsMail: true });

/** Deletes the stored form of a sign-up that the accounts service has refused. */
export const abandonSignUp = (): void => localKeep.keep(keepKey, undefined);

export function unfinishedSignUp(email: string | null | undefined): UnfinishedSignUp | undefined {
  try {
    const kept: UnfinishedSignUp | null = JSON.parse(localKeep.read(keepKey) ?? 'null');
    return kept?.email && kept.email === emailKey(email) ? kept : undefined;
  } catch {
    return undefined;
  }
}

/** Marks a step of the sign-up as done. */
export function finishSignUp(email: string | null | undefined, part: 'profile' | 'needsMail'): void {
  const kept = unfinishedSignUp(email);
  if (kept) keep({ ...kept, [part]: undefined });
}

const wayOnKey = 'tovalo-sign-up-leads-to';

/**
 * Stores the address at which to continue after the sign-up, such as an invitation. The link in the verification mail
 * opens a new window, which would not know it.
 */
export const keepWayOn = (address: string): void => localKeep.keep(wayOnKey, address);

/** Returns the stored address and deletes it. */
export function takeWayOn(): string | undefined {
  const address = localKeep.read(wayOnKey);
  localKeep.keep(wayOnKey, undefined);
  return address;
}
