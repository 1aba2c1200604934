import type { UserGender } from '../data/people/user-profile.record';
import { emailKey } from '../names/text-keys';
import { localKeep } from '../tools/storage';

/** What somebody typed to sign up. */
export interface SignUpProfile {
  readonly name: string;
  readonly nickname: string;
  readonly gender: UserGender;
}

/** What the backend still lacks of a sign-up: the connection may go just after the account is made. */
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

/** The account was refused. */
export const abandonSignUp = (): void => localKeep.keep(keepKey, undefined);

export function unfinishedSignUp(email: string | null | undefined): UnfinishedSignUp | undefined {
  try {
    const kept: UnfinishedSignUp | null = JSON.parse(localKeep.read(keepKey) ?? 'null');
    return kept?.email && kept.email === emailKey(email) ? kept : undefined;
  } catch {
    return undefined;
  }
}

/** The backend has this part of it now. */
export function finishSignUp(email: string | null | undefined, part: 'profile' | 'needsMail'): void {
  const kept = unfinishedSignUp(email);
  if (kept) keep({ ...kept, [part]: undefined });
}

const wayOnKey = 'tovalo-sign-up-leads-to';

/** The verification mail opens in a window of its own, which finds here what the sign-up was for: an invitation, mostly. */
export const keepWayOn = (address: string): void => localKeep.keep(wayOnKey, address);

/** Whoever takes it goes there; nobody does twice. */
export function takeWayOn(): string | undefined {
  const address = localKeep.read(wayOnKey);
  localKeep.keep(wayOnKey, undefined);
  return address;
}
