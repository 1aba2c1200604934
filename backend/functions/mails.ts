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
      // Check the limits before looking for the account: the response must not reveal whether the address has one.
      requireWithinLimits(draft, call, 'resetPassword', to);
      const account = call.world.accounts.findByEmail(to);
      if (account) sendMail(draft, { to, kind: 'resetPassword', link: codePage(call.origin, 'resetPassword') });
    });
  },

  sendBrandedVerificationEmail(call) {
    const { uid } = requireCaller(call);
    call.world.serve((draft) => {
      const account = call.world.accounts.get(uid);
      if (!account) throw refuse('not-found', 'accountGone');
      requireWithinLimits(draft, call, 'verifyEmail', account.email);
      // Older apps don't send a language.
      const language = textOf(call.data, 'language') && normalizeAppLanguage(textOf(call.data, 'language'));
      const link = codePage(call.origin, 'verifyEmail');
      sendMail(draft, { to: account.email, kind: 'verifyEmail', link, ...(language && { language }) });
    });
  },
} satisfies Readonly<Record<string, Callable>>;

const day = 24 * 60;
const perMailbox = [
  { most: 5, minutes: 15 },
  { most: 20, minutes: day },
];
/** The limits per network. They are high, because a whole club may sign up from one network. */
const perNetwork = [
  { most: 60, minutes: 15 },
  { most: 200, minutes: day },
];
/**
 * The limits for a tenth of all addresses. Common providers send 2,000 mails a day. Password and confirmation mails get
 * 500 each, which leaves half for invites.
 */
const perPart = [{ most: 500 / 10, minutes: day }];

/**
 * Limits mails that can be requested for any address, separately for each kind. For invited players, only the limit per
 * mailbox applies: a new club may bring hundreds of them in one evening.
 */
function requireWithinLimits(draft: Draft, { from }: Call, kind: CodeMail, to: string): void {
  const isInvited = draft.find('clubInvites', { normalizedEmail: to, status: 'pending' }).length > 0;
  const forUninvited: readonly (readonly [string, readonly Limit[]])[] = [
    [`from ${from}`, perNetwork],
    // All addresses are counted in ten groups, so that simultaneous sign-ups don't wait for one document.
    [`of all, part ${partOf(to)}`, perPart],
  ];
  const counts = [[`to ${to}`, perMailbox] as const, ...(isInvited ? [] : forUninvited)];
  const isOver = counts.map(([by, limits]) => isOverLimit(draft, `${kind} ${by}`, limits)).some(Boolean);
  if (isOver) throw refuse('resource-exhausted', 'tooManyMails');
}

const partOf = (address: string): number => createHash('sha256').update(address).digest()[0]! % 10;
