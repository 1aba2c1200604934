import { randomBytes } from 'node:crypto';

import { refusal } from './account-error';
import type { Account } from './account-world';
import type { Action, ActionCode } from './action-code';
import { endSessions, requireEmail, requirePassword, setPassword, type AccountWorld } from './accounts';

const hour = 3_600_000;
const lifetimes: Readonly<Record<Action, number>> = {
  resetPassword: hour,
  verifyEmail: 72 * hour,
  verifyAndChangeEmail: 72 * hour,
  recoverEmail: 30 * 24 * hour,
};

/**
 * Sends a password mail if the address has an account. Requests for unknown addresses are counted in the same way, so
 * that the response doesn't reveal who has an account.
 */
export function requestPasswordReset(world: AccountWorld, email: unknown, origin: string): void {
  const asked = requireEmail(email);
  const account = world.accounts.findByEmail(asked);
  if (account) requestActionCode(world, account, 'resetPassword', origin);
  else countMail(world, 'resetPassword', asked);
}

/** Sends a mail with a code, unless the address has already received too many. */
export function requestActionCode(
  world: AccountWorld,
  account: Account,
  action: Action,
  origin: string,
  newEmail = account.email,
): void {
  countMail(world, action, newEmail);
  mailActionCode(world, account, action, origin, newEmail);
}

function countMail({ accounts }: AccountWorld, action: Action, email: string): void {
  const key = `${action} ${email}`;
  if (accounts.mailed.isExhausted(key)) throw refusal('TOO_MANY_ATTEMPTS_TRY_LATER');
  accounts.mailed.add(key);
}

function mailActionCode(world: AccountWorld, account: Account, action: Action, origin: string, newEmail: string): void {
  const link = makeActionLink(world, account, action, origin, newEmail);
  world.mails.push({ to: newEmail, kind: action, link, sentAt: new Date().toISOString() });
}

export function makeActionLink(
  { accounts }: AccountWorld,
  { uid, email }: Account,
  action: Action,
  origin: string,
  newEmail = email,
): string {
  const code = randomBytes(24).toString('base64url');
  accounts.codes.set(code, { action, uid, email, newEmail, expiresAt: Date.now() + lifetimes[action] });
  return `${origin}/auth/action?mode=${action}&oobCode=${code}`;
}

/** Checks a code without using it up. */
export function readActionCode({ accounts }: AccountWorld, code: unknown): ActionCode & { readonly account: Account } {
  const found = accounts.codes.get(String(code));
  const account = found && accounts.get(found.uid);
  if (!account || account.email !== found.email) throw refusal('INVALID_OOB_CODE');
  if (found.expiresAt <= Date.now()) throw refusal('EXPIRED_OOB_CODE');
  if (account.disabled) throw refusal('USER_DISABLED');
  return { ...found, account };
}

export function resetPassword(world: AccountWorld, code: unknown, password: unknown): void {
  const { action, account } = readActionCode(world, code);
  if (action !== 'resetPassword') throw refusal('INVALID_OOB_CODE');
  setPassword(account, requirePassword(password));
  // The code proves that the user can read the mail. A new club owner gets no other mail to verify the address.
  account.emailVerified = true;
  for (const [other, { uid, action }] of world.accounts.codes) {
    if (uid === account.uid && action === 'resetPassword') world.accounts.codes.delete(other);
  }
  world.accounts.failedSignIns.forget(account.email);
}

export function applyActionCode(world: AccountWorld, code: unknown, origin: string): Account {
  const { action, account, email, newEmail } = readActionCode(world, code);
  if (action === 'resetPassword') throw refusal('INVALID_OOB_CODE');
  if (newEmail !== email) {
    if (world.accounts.findByEmail(newEmail)) throw refusal('EMAIL_EXISTS');
    account.email = newEmail;
    endSessions(account);
  }
  account.emailVerified = true;
  world.accounts.codes.delete(String(code));
  if (action === 'verifyAndChangeEmail') mailActionCode(world, account, 'recoverEmail', origin, email);
  return account;
}
