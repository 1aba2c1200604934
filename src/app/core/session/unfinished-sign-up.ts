import type { UserGender } from '../data/people/user-profile.record';
import { emailKey } from '../names/text-keys';
import { safeLocalStorage } from '../tools/storage';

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

const storageKey = 'tovalo-unfinished-sign-up';

const store = (signUp: UnfinishedSignUp): void =>
  safeLocalStorage.write(storageKey, signUp.profile || signUp.needsMail ? JSON.stringify(signUp) : undefined);

export const beginSignUp = (email: string, profile: SignUpProfile): void =>
  store({ email: emailKey(email), profile, needsMail: true });

/** Deletes the stored form of a sign-up that the accounts service has refused. */
export const abandonSignUp = (): void => safeLocalStorage.remove(storageKey);

export function unfinishedSignUp(email: string | null | undefined): UnfinishedSignUp | undefined {
  try {
    const stored: UnfinishedSignUp | null = JSON.parse(safeLocalStorage.read(storageKey) ?? 'null');
    return stored?.email && stored.email === emailKey(email) ? stored : undefined;
  } catch {
    return undefined;
  }
}

/** Marks a step of the sign-up as done. */
export function finishSignUp(email: string | null | undefined, part: 'profile' | 'needsMail'): void {
  const stored = unfinishedSignUp(email);
  if (stored) store({ ...stored, [part]: undefined });
}

const addressKey = 'tovalo-sign-up-leads-to';

/**
 * Stores the address at which to continue after the sign-up, such as an invitation. The link in the verification mail
 * opens a new window, which would not know it.
 */
export const storeAddressAfterSignUp = (address: string): void => safeLocalStorage.write(addressKey, address);

/** Returns the stored address and deletes it. */
export function takeAddressAfterSignUp(): string | undefined {
  const address = safeLocalStorage.read(addressKey);
  safeLocalStorage.remove(addressKey);
  return address;
}
