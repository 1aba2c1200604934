import { randomBytes } from 'node:crypto';

import type { Auth } from 'firebase-admin/auth';

import { text, texts, type Fields } from '../documents/values';
import { appOrigin } from '../mails/links';
import { codePage, sendMail, waitingMails } from '../mails/waiting-mails';
import { beginning, isRebuilt, rebuildNextRows, type HostedRows, type Progress } from '../records/rebuild-rows';
import type { Work } from './replay';

type Serve = <T>(work: Work<T>) => Promise<T>;

const platformRole = 'platform_super_admin';

const stateOfAdmin = 'serverState/admin';

/**
 * Makes a user a platform admin, once for each deploy that asks for it. So a right that was removed later stays
 * removed. Returns "written" if the user gets a mail to choose a password.
 */
export async function appointAdmin(
  auth: Auth,
  serve: Serve,
  { email, asked }: { readonly email: string; readonly asked: string },
): Promise<'ready' | 'written'> {
  const state = await serve((_, draft) => draft.get(stateOfAdmin)?.fields);
  if (text(state?.['asked']) >= asked) return 'ready';
  const found = (await auth.getUsers([{ email }])).users[0];
  const { uid, emailVerified, customClaims } = found ?? (await auth.createUser({ email }));
  if (!emailVerified) {
    // An account with an unverified address may be a stranger's: a new password makes sure that only the owner of the
    // mailbox can use it.
    await auth.updateUser(uid, { password: randomBytes(32).toString('base64url') });
    await auth.revokeRefreshTokens(uid);
    const link = codePage(appOrigin, 'resetPassword');
    // With a fixed id, a retry doesn't send a second mail.
    const mailId = `admin ${asked}`;
    await serve((_, draft) => {
      if (!draft.get(`${waitingMails}/${mailId}`)) sendMail(draft, { to: email, kind: 'resetPassword', link }, mailId);
    });
  }
  await auth.setCustomUserClaims(uid, { ...customClaims, platformRole });
  await serve((_, draft) => draft.set(stateOfAdmin, { asked }));
  return emailVerified ? 'ready' : 'written';
}

/** Whether a deploy has appointed a platform admin. Without one, no club can be created. */
export const findAdmin = (serve: Serve): Promise<'ready' | 'none'> =>
  serve((_, draft) => (draft.get(stateOfAdmin) ? 'ready' : 'none'));

const stateOfRows = 'serverState/rows';

/** The maximum number of documents that are named. */
const mostNamed = 100;

interface Rebuilt {
  readonly isDone: boolean;
  /** The current pass, and how many of how many documents it has finished. */
  readonly progress: Pick<Progress, 'pass' | 'done' | 'total'>;
  /** The documents that could not be brought up to date. */
  readonly setAside: readonly string[];
}

/**
 * Runs the passes that are new in this release, until the time is up. For a deploy with a newer date in `asked`, all
 * passes run again.
 */
export async function rebuildRows(
  rows: Omit<HostedRows, 'setAside'>,
  serve: Serve,
  asked: string,
  until: number,
): Promise<Rebuilt> {
  const state = (await serve((_, draft) => draft.get(stateOfRows)?.fields)) ?? {};
  const isAsked = asked > text(state['asked']);
  const since = isAsked ? asked : text(state['asked']);
  const aside = new Set(isAsked ? [] : texts(state['setAside']));
  const setAside = (path: string, error: unknown) => {
    console.error(`Bringing ${path} up to date failed:`, error);
    if (aside.size < mostNamed) aside.add(path);
  };
  let progress = isAsked ? beginning : progressIn(state);
  while (!isRebuilt(progress) && Date.now() < until) {
    progress = await rebuildNextRows({ ...rows, setAside }, progress);
    const next = { asked: since, ...progress, setAside: [...aside] };
    await serve((_, draft) => draft.set(stateOfRows, next));
  }
  const { pass, done, total } = progress;
  return { isDone: isRebuilt(progress), progress: { pass, done, total }, setAside: [...aside] };
}

/** Earlier releases stored the number of the pass, and no names: then all passes run once more. */
const progressIn = ({ ran, pass, after, done, total }: Fields): Progress => ({
  ran: texts(ran),
  pass: text(pass),
  after: text(after),
  done: Number(done ?? 0),
  total: Number(total ?? 0),
});

/** Checks whether the service account may create custom tokens, which support sessions need. */
export async function maySign(auth: Auth): Promise<'ready' | 'no service' | 'no right'> {
  try {
    await auth.createCustomToken('set-up');
    return 'ready';
  } catch (error) {
    console.error('Signing fails:', error);
    return /has not been used|is disabled/.test(String(error)) ? 'no service' : 'no right';
  }
}
