import { isEmail } from '../accounts/accounts';
import type { Draft } from '../documents/documents';
import { normalizeAppLanguage } from '../../src/app/core/language/app-language';
import { emailKey } from '../../src/app/core/names/text-keys';
import { refuse } from '../errors';
import { codePage, mailsOfDay, mostADay, sendMail, type CodeMail } from '../mails/waiting-mails';
import { isOverLimit, nextUse } from '../records/use-counts';
import type { Call, Callable } from './call';
import { wideNetworkOf } from './networks';
import { invalid, textOf } from './payload';
import { requireCaller } from './permissions';

interface Ignored {
  /** The app sends a page to return to, but the server chooses the link itself. */
  readonly continueUrl?: string;
}

export const mails = {
  sendBrandedPasswordResetEmail(call: Call<{ email: string } & Ignored>) {
    const to = emailKey(textOf(call.data, 'email'));
    if (!isEmail(to)) throw invalid('email');
    call.world.serve((draft) => {
      const account = call.world.accounts.findByEmail(to);
      // Every address takes the same steps: neither the response nor its time may reveal who has an account.
      const isDue = takeTurn(draft, call, { kind: 'resetPassword', to, isSent: account !== undefined });
      // If no mail is due, the link of the last one still works.
      if (account && isDue)
        sendMail(draft, { to, kind: 'resetPassword', link: codePage(call.origin, 'resetPassword') });
    });
  },

  sendBrandedVerificationEmail(call: Call<{ language?: string } & Ignored>) {
    const { uid } = requireCaller(call);
    call.world.serve((draft) => {
      const account = call.world.accounts.get(uid);
      if (!account) throw refuse('not-found', 'accountGone');
      const isInvited = draft.find('clubInvites', { normalizedEmail: account.email, status: 'pending' }).length > 0;
      const mail = { kind: 'verifyEmail', to: account.email, isSent: true, isInvited } as const;
      if (!takeTurn(draft, call, mail)) throw tooManyMails();
      // Older apps don't send a language.
      const language = textOf(call.data, 'language') && normalizeAppLanguage(textOf(call.data, 'language'));
      const link = codePage(call.origin, 'verifyEmail');
      sendMail(draft, { to: account.email, kind: 'verifyEmail', link, ...(language && { language }) });
    });
  },
} satisfies Readonly<Record<string, Callable>>;

const tooManyMails = () => refuse('resource-exhausted', 'tooManyMails');

const day = 24 * 60;
/** A mail is due if one of these allows it. A link for a password lasts an hour, so the last one always works. */
const toMailbox = [
  { most: 5, minutes: day },
  { most: 1, minutes: 45 },
];
/** The number of requests after which a network counts as busy. */
const fromNetwork = [{ most: 30, minutes: day }];
/** The number of mails that a busy network can cause. */
const mailsFromNetwork = [{ most: 250, minutes: day }];

interface AskedMail {
  readonly kind: CodeMail;
  readonly to: string;
  /** False if the address has no account. */
  readonly isSent: boolean;
  readonly isInvited?: boolean;
}

/**
 * Counts a request for a mail that strangers can cause, and returns whether the mail is due. A member must get one
 * however many requests strangers send, also with the member's address. So the address is no reason to refuse, and a
 * network only after many mails, not after many requests. All busy networks together can use up half of the platform's
 * daily limit, and invited people get mails beyond it.
 */
function takeTurn(draft: Draft, { from }: Call, { kind, to, isSent, isInvited = false }: AskedMail): boolean {
  const network = wideNetworkOf(from);
  const mail = nextUse(draft, `${kind} to ${to}`, toMailbox);
  const isBusy = !isInvited && isOverLimit(draft, `${kind} from ${network}`, fromNetwork);
  const ofNetwork = nextUse(draft, `${kind} sent for ${network}`, mailsFromNetwork);
  const [sent, most] = [mailsOfDay(draft, kind), mostADay(draft)];
  if (mail.shortestWait > 0) return false;
  if (isBusy && ofNetwork.wait > 0) throw tooManyMails();
  if (sent >= most * (isInvited ? 2 : isBusy ? 0.5 : 1)) throw tooManyMails();
  mail.count();
  if (isSent) ofNetwork.count();
  return true;
}
