import { idOf } from '../documents/documents';
import { text } from '../documents/values';
import { writeLetter, type Letter } from '../mails/letter';
import { readLetterFacts } from '../mails/letter-facts';
import { beginDelivery, noteFailedMail, noteSentMail, type WaitingMail } from '../mails/waiting-mails';
import { failureOf } from './mail-server';
import type { Work } from './replay';

export interface MailService {
  /** The link of the mail, with a code if necessary. */
  linkOf(mail: WaitingMail): Promise<string>;
  deliver(id: string, mail: WaitingMail, link: string, letter: Letter): Promise<void>;
}

type Serve = <T>(work: Work<T>) => Promise<T>;

/** How long a mail is retried, in milliseconds. After twelve hours, it is outdated. */
const retryTime = 12 * 3_600_000;

const unanswered = { cause: 'silence', reason: 'The mail server did not confirm the mail.', isUnclear: true } as const;

/** Sends a waiting mail. If this throws, the service retries with a backoff. */
export async function sendWaitingMail(path: string, service: MailService, serve: Serve): Promise<void> {
  const waiting = await serve((world, draft) => {
    const stored = draft.get(path);
    if (stored?.fields['status'] !== 'waiting') return undefined;
    const mail = stored.fields as unknown as WaitingMail;
    const facts = readLetterFacts(draft, world.accounts, mail);
    const state = beginDelivery(draft, stored);
    if (state === 'over') noteFailedMail(draft, path, unanswered, true);
    return { mail, state, queuedAt: text(stored.fields['queuedAt']), facts };
  });
  if (!waiting || waiting.state === 'over') return;
  // Another event is already sending this mail. This one must be retried, because the running attempt may still fail.
  if (waiting.state === 'busy') throw new Error(`${path} is being sent.`);

  const { mail, queuedAt, facts } = waiting;
  try {
    const link = await service.linkOf(mail);
    await service.deliver(idOf(path), mail, link, writeLetter({ ...facts, link }));
  } catch (error) {
    const { isFinal, ...failure } = failureOf(error);
    const isOver = isFinal || Date.now() - Date.parse(queuedAt) > retryTime;
    await serve((_, draft) => noteFailedMail(draft, path, failure, isOver));
    if (isOver) return;
    throw error;
  }
  await serve((_, draft) => noteSentMail(draft, path));
}
