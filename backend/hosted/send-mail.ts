import { idOf } from '../documents/documents';
import { text } from '../documents/values';
import { writeLetter, type Letter } from '../mails/letter';
import { readLetterFacts } from '../mails/letter-facts';
import { noteFailedMail, noteSentMail, type WaitingMail } from '../mails/waiting-mails';
import { failureOf } from './mail-server';
import type { Work } from './replay';

/** What a mail needs of the project that it leaves from. */
export interface MailService {
  /** Where the mail leads, with the code that opens it. */
  linkOf(mail: WaitingMail): Promise<string>;
  deliver(id: string, mail: WaitingMail, link: string, letter: Letter): Promise<void>;
}

type Serve = <T>(work: Work<T>) => Promise<T>;

/** After half a day nobody waits for the mail any more. */
const patience = 12 * 3_600_000;

/** Sends a mail that waits. When it throws, the service calls again, a little later each time. */
export async function sendWaitingMail(path: string, service: MailService, serve: Serve): Promise<void> {
  const waiting = await serve((world, draft) => {
    const fields = draft.get(path)?.fields;
    if (fields?.['status'] !== 'waiting') return undefined;
    const mail = fields as unknown as WaitingMail;
    return { mail, queuedAt: text(fields['queuedAt']), facts: readLetterFacts(draft, world.accounts, mail) };
  });
  if (!waiting) return;

  const { mail, queuedAt, facts } = waiting;
  try {
    const link = await service.linkOf(mail);
    await service.deliver(idOf(path), mail, link, writeLetter({ ...facts, link }));
  } catch (error) {
    const { isFinal, ...failure } = failureOf(error);
    const isOver = isFinal || Date.now() - Date.parse(queuedAt) > patience;
    await serve((_, draft) => noteFailedMail(draft, path, failure, isOver));
    if (isOver) return;
    throw error;
  }
  await serve((_, draft) => noteSentMail(draft, path));
}
