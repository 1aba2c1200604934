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

const connect = (server: MailServer) =>
  createTransport({
    host: server.host,
    port: server.port ?? 465,
    secure: (server.port ?? 465) === 465,
    // No password, and no link that opens an account, crosses the net in the clear.
    requireTLS: !isNear(server),
    ...(server.user && { auth: { user: server.user, pass: server.password ?? '' } }),
    connectionTimeout: 20 * seconds,
    greetingTimeout: 20 * seconds,
    socketTimeout: 30 * seconds,
  });

/** `id` is the same for every try, so that a mail program shows a letter once that arrives twice. */
export async function deliver(server: MailServer, id: string, to: string, letter: Letter): Promise<void> {
  const transport = connect(server);
  try {
    await transport.sendMail({
      ...letter,
      from: server.from,
      // Never as text, where a comma would make two addresses of one.
      to: { name: '', address: to },
      messageId: `<${id}@${server.host}>`,
    });
  } finally {
    transport.close();
  }
}

/** Signs in there, and sends nothing. */
export async function tryMailServer(server: MailServer): Promise<void> {
  const transport = connect(server);
  try {
    await transport.verify();
  } finally {
    transport.close();
  }
}

export interface DeliveryFailure extends FailedTry {
  /** Trying again won't help: there is no such mailbox or account, or its server wants none of this. */
  readonly isFinal: boolean;
}

export function failureOf(error: unknown): DeliveryFailure {
  const { code, responseCode, response, message } = Object(error) as Readonly<Record<string, unknown>>;
  const reason = String(response ?? message ?? error).slice(0, 300);
  const isAccountGone = code === 'auth/user-not-found' || code === 'auth/email-not-found';
  if (isAccountGone) return { cause: 'account', reason, isFinal: true };
  if (code === 'EAUTH') return { cause: 'login', reason, isFinal: false };
  if (typeof responseCode === 'number') return { cause: 'refused', reason, isFinal: responseCode >= 500 };
  return { cause: 'silence', reason, isFinal: false };
}
