import { createTransport } from 'nodemailer';

import type { Letter } from '../mails/letter';
import type { FailedTry } from '../mails/waiting-mails';

/** The secret of the project that says who carries its mails. */
export interface MailServer {
  readonly host: string;
  /** 465 speaks TLS from the first word, the others change to it. */
  readonly port?: number;
  readonly user?: string;
  readonly password?: string;
  /** "Tovalo <tovalo@example.com>" */
  readonly from: string;
}

const seconds = 1000;
const isNear = ({ host }: MailServer): boolean => host === 'localhost' || host === '127.0.0.1';

/** A server may look at a letter for minutes before it takes it, and only then says so. */
const longestAnswer = 480 * seconds;

const connect = (server: MailServer, answerTime = longestAnswer) =>
  createTransport({
    host: server.host,
    port: server.port ?? 465,
    secure: (server.port ?? 465) === 465,
    // No password, and no link that opens an account, crosses the net in the clear.
    requireTLS: !isNear(server),
    ...(server.user && { auth: { user: server.user, pass: server.password ?? '' } }),
    connectionTimeout: 20 * seconds,
    greetingTimeout: 20 * seconds,
    socketTimeout: answerTime,
  });

/** The server has the whole letter, and nobody knows whether it has taken it. */
class Unanswered extends Error {}

/** `id` is the same for every try, so that a mail program shows a letter once that arrives twice. */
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
      // Never as text, where a comma would make two addresses of one.
      to: { name: '', address: to },
      messageId: `<${id}@${server.host}>`,
    });
  } catch (error) {
    throw isHandedOver && Object(error).responseCode === undefined ? new Unanswered(String(error)) : error;
  } finally {
    transport.close();
  }
}

/** Signs in there, and sends nothing. */
export async function tryMailServer(server: MailServer): Promise<void> {
  // Somebody waits for the answer.
  const transport = connect(server, 30 * seconds);
  try {
    await transport.verify();
  } finally {
    transport.close();
  }
}

export interface DeliveryFailure extends FailedTry {
  /** Trying again won't help: there is no such mailbox or account, or its server wants none of this. */
  readonly isFinal: boolean;
  /** The letter may have arrived all the same. */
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
