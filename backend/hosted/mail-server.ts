import { createTransport } from 'nodemailer';

import type { Letter } from '../mails/letter';
import type { FailedTry } from '../mails/waiting-mails';

/** The settings of the mail server, from the project's secret MAIL_SERVER. */
export interface MailServer {
  readonly host: string;
  /** Port 465 uses TLS from the start, others use STARTTLS. */
  readonly port?: number;
  readonly user?: string;
  readonly password?: string;
  /** The sender, such as "Tovalo <tovalo@example.com>". */
  readonly from: string;
}

const seconds = 1000;
const isNear = ({ host }: MailServer): boolean => host === 'localhost' || host === '127.0.0.1';

/** How long to wait for the server's answer. Some servers check a mail for minutes before they accept it. */
const longestAnswer = 480 * seconds;

const connect = (server: MailServer, answerTime = longestAnswer) =>
  createTransport({
    host: server.host,
    port: server.port ?? 465,
    secure: (server.port ?? 465) === 465,
    // Passwords and sign-in links must be encrypted on their way.
    requireTLS: !isNear(server),
    ...(server.user && { auth: { user: server.user, pass: server.password ?? '' } }),
    connectionTimeout: 20 * seconds,
    greetingTimeout: 20 * seconds,
    socketTimeout: answerTime,
  });

/** The error if the server has received the whole mail, but has not confirmed it. */
class Unanswered extends Error {}

/** Sends a mail. `id` is the same for each attempt, so that mail programs recognise duplicates. */
export async function deliver(
  server: MailServer,
  id: string,
  to: string,
  letter: Letter,
  answerTime?: number,
): Promise<void> {
  const transport = connect(server, answerTime);
  let isHandedOver = false;
  transport.use('stream', ({ message }, done) => {
    const read = message.createReadStream.bind(message);
    message.createReadStream = (...options) => read(...options).once('end', () => (isHandedOver = true));
    done();
  });
  try {
    await transport.sendMail({
      ...letter,
      from: server.from,
      // The recipient is an object, because a comma in a text would separate two addresses.
      to: { name: '', address: to },
      messageId: `<${id}@${server.host}>`,
    });
  } catch (error) {
    throw isHandedOver && Object(error).responseCode === undefined ? new Unanswered(String(error)) : error;
  } finally {
    transport.close();
  }
}

/** Checks the settings by signing in to the mail server, without sending a mail. */
export async function tryMailServer(server: MailServer): Promise<void> {
  // A short timeout, because the deploy waits for the result.
  const transport = connect(server, 30 * seconds);
  try {
    await transport.verify();
  } finally {
    transport.close();
  }
}

export interface DeliveryFailure extends FailedTry {
  /** Whether retries are useless: the mailbox or account doesn't exist, or the server rejects the mail permanently. */
  readonly isFinal: boolean;
  /** Whether the mail may have been delivered in spite of the error. */
  readonly isUnclear: boolean;
}

export function failureOf(error: unknown): DeliveryFailure {
  const { code, responseCode, response, message } = Object(error) as Readonly<Record<string, unknown>>;
  const reason = String(response ?? message ?? error).slice(0, 300);
  const isUnclear = error instanceof Unanswered;
  const isAccountGone = code === 'auth/user-not-found' || code === 'auth/email-not-found';
  if (isAccountGone) return { cause: 'account', reason, isFinal: true, isUnclear };
  if (code === 'EAUTH') return { cause: 'login', reason, isFinal: false, isUnclear };
  if (typeof responseCode === 'number') return { cause: 'refused', reason, isFinal: responseCode >= 500, isUnclear };
  return { cause: 'silence', reason, isFinal: false, isUnclear };
}
