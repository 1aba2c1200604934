import { isEmail, normalizeEmail } from '../accounts/accounts';
import type { Draft } from '../documents/documents';
import { normalizeAppLanguage } from '../../src/app/core/language/app-language';
import { refuse } from '../errors';
import { codePage, sendMail } from '../mails/waiting-mails';
import { isTooMuch } from '../records/use-counts';
import type { Callable } from './call';
import { invalid, textOf } from './payload';
import { requireCaller } from './permissions';

export const mails = {
  sendBrandedPasswordResetEmail(call) {
    const to = normalizeEmail(textOf(call.data, 'email'));
    if (!isEmail(to)) throw invalid('email');
    call.world.serve((draft) => {
      // A whole club may have forgotten its passwords over one line.
      requireCalm(draft, `passwords from ${call.from}`, 60);
      requireQuietMailbox(draft, to);
      // Answers alike whether or not somebody has an account under this address.
      const account = call.world.accounts.findByEmail(to);
      if (account) sendMail(draft, { to, kind: 'resetPassword', link: codePage(call.origin, 'resetPassword') });
    });
  },

  sendBrandedVerificationEmail(call) {
    const { uid } = requireCaller(call);
    call.world.serve((draft) => {
      const account = call.world.accounts.get(uid);
      if (!account) throw refuse('not-found', 'accountGone');
      requireQuietMailbox(draft, account.email);
      // Earlier apps don't say it.
      const language = textOf(call.data, 'language') && normalizeAppLanguage(textOf(call.data, 'language'));
      const link = codePage(call.origin, 'verifyEmail');
      sendMail(draft, { to: account.email, kind: 'verifyEmail', link, ...(language && { language }) });
    });
  },
} satisfies Readonly<Record<string, Callable>>;

/** Anybody may ask for these mails, for any address. */
const requireQuietMailbox = (draft: Draft, address: string): void => requireCalm(draft, `mails to ${address}`, 5);

function requireCalm(draft: Draft, by: string, most: number): void {
  if (!isTooMuch(draft, by, [{ most, minutes: 15 }])) return;
  // Pages know the code at the end and have a text of their own for it.
  throw refuse('resource-exhausted', 'tooManyMails');
}
