import { Buffer } from 'node:buffer';
import { randomBytes, randomUUID, scryptSync, timingSafeEqual } from 'node:crypto';

import { emailKey } from '../../src/app/core/names/text-keys';
import { refusal } from './account-error';
import type { Account, NewAccount, SentMail } from './account-world';
import type { ActionCode } from './action-code';
import { Attempts } from './attempts';

const minute = 60_000;

export class Accounts {
  readonly codes = new Map<string, ActionCode>();
  readonly failedSignIns = new Attempts(10, 5 * minute);
  readonly mailed = new Attempts(5, 15 * minute);
  private readonly byUid = new Map<string, Account>();

  get(uid: string): Account | undefined {
    return this.byUid.get(uid);
  }

  all(): Account[] {
    return [...this.byUid.values()];
  }

  /** Adds an account that was loaded from the disk. */
  restore(account: Account): void {
    this.byUid.set(account.uid, account);
  }

  findByEmail(email: string): Account | undefined {
    const wanted = emailKey(email);
    return [...this.byUid.values()].find((account) => account.email === wanted);
  }

  create({ uid, email, password, secret, displayName, emailVerified, claims }: NewAccount): Account {
    const account: Account = {
      uid: uid ?? randomUUID().replaceAll('-', ''),
      email: emailKey(email),
      emailVerified: emailVerified ?? false,
      displayName: displayName ?? '',
      photoUrl: '',
      secret: secret ?? (password === undefined ? '' : secretOf(password)),
      disabled: false,
      claims: claims ?? {},
      session: 0,
      createdAt: new Date(),
      lastLoginAt: undefined,
    };
    this.byUid.set(account.uid, account);
    return account;
  }
}

export const isEmail = (text: string): boolean => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text);

export function requireEmail(email: unknown): string {
  const given = emailKey(String(email ?? ''));
  if (!isEmail(given)) throw refusal('INVALID_EMAIL');
  return given;
}

export function requirePassword(password: unknown): string {
  if (typeof password !== 'string' || password === '') throw refusal('MISSING_PASSWORD');
  if (password.length < 6) throw refusal('WEAK_PASSWORD : Password should be at least 6 characters');
  return password;
}

export function setPassword(account: Account, password: string): void {
  account.secret = secretOf(password);
  endSessions(account);
}

export function endSessions(account: Account): void {
  account.session += 1;
}

export function hasPassword({ secret }: Account, password: string): boolean {
  const [salt, digest] = secret.split(':');
  if (!salt || !digest) return false;
  return timingSafeEqual(Buffer.from(digest, 'hex'), digestOf(password, salt));
}

export function secretOf(password: string): string {
  const salt = randomBytes(16).toString('hex');
  return `${salt}:${digestOf(password, salt).toString('hex')}`;
}

// The hash is cheap on purpose: each reset in a test creates a dozen accounts.
const digestOf = (password: string, salt: string) => scryptSync(password, salt, 32, { cost: 1024 });

export interface AccountWorld {
  readonly projectId: string;
  readonly accounts: Accounts;
  readonly mails: SentMail[];
}
