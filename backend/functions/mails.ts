import { createHash } from 'node:crypto';

import { isEmail, normalizeEmail } from '../accounts/accounts';
import type { Draft } from '../documents/documents';
import { normalizeAppLanguage } from '../../src/app/core/language/app-language';
import { refuse } from '../errors';
import { codePage, sendMail, type CodeMail } from '../mails/waiting-mails';
import { isOverLimit, type Limit } from '../records/use-counts';
import type { Call, Callable } from './call';
import { invalid, textOf } from './payload';
import { requireCaller } from './permissions';

export const mails = {
  sendBrandedPasswordResetEmail(call) {
    const to = normalizeEmail(textOf(call.data, 'email'));
    if (!isEmail(to)) throw invalid('email');
    call.world.serve((draft) => {
      // Answers alike whether or not somebody has an account under this address.
      requireCalm(draft, call, 'resetPassword', to);
      const account = call.world.accounts.findByEmail(to);
      if (account) sendMail(draft, { to, kind: 'resetPassword', link: codePage(call.origin, 'resetPassword') });
    });
  },

  sendBrandedVerificationEmail(call) {
    const { uid } = requireCaller(call);
    call.world.serve((draft) => {
      const account = call.world.accounts.get(uid);
      if (!account) throw refuse('not-found', 'accountGone');
      requireCalm(draft, call, 'verifyEmail', account.email);
      // Earlier apps don't say it.
      const language = textOf(call.data, 'language') && normalizeAppLanguage(textOf(call.data, 'language'));
      const link = codePage(call.origin, 'verifyEmail');
      sendMail(draft, { to: account.email, kind: 'verifyEmail', link, ...(language && { language }) });
    });
  },
} satisfies Readonly<Record<string, Callable>>;

const day = 24 * 60;
const ofMailbox = [
  { most: 5, minutes: 15 },
  { most: 20, minutes: day },
];
/** A whole club may sign up, or have forgotten its passwords, over one line. */
const ofLine = [
  { most: 60, minutes: 15 },
  { most: 200, minutes: day },
];
/** Common mailboxes send 2,000 mails a day: half of them are kept for invitations. */
const ofAll = [{ most: 500 / 10, minutes: day }];

/**
 * Anybody may ask for these mails, for any address. Each kind has its own counts: none uses up the other's. People whom a
 * club has invited don't share the counts of strangers: a new club brings hundreds of them in one evening.
 */
function requireCalm(draft: Draft, { from }: Call, kind: CodeMail, to: string): void {
  const isInvited = draft.find('clubInvites', { normalizedEmail: to, status: 'pending' }).length > 0;
  const ofStrangers: readonly (readonly [string, readonly Limit[]])[] = [
    [`from ${from}`, ofLine],
    // In ten parts, so that people who sign up at once don't wait for one document.
    [`of all, part ${partOf(to)}`, ofAll],
  ];
  const counts = [[`to ${to}`, ofMailbox] as const, ...(isInvited ? [] : ofStrangers)];
  const isOver = counts.map(([by, limits]) => isOverLimit(draft, `${kind} ${by}`, limits)).some(Boolean);
  // Pages know the code at the end and have a text of their own for it.
  if (isOver) throw refuse('resource-exhausted', 'tooManyMails');
}

const partOf = (address: string): number => createHash('sha256').update(address).digest()[0]! % 10;
