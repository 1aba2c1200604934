import { createTransport } from 'nodemailer';

import type { Letter } from './letter';

/** "smtps://user:password@smtp.example.com?from=Tovalo <clube@example.com>", with everything in it percent-encoded. */
export type MailServerAddress = string;

export interface Delivery {
  readonly to: string;
  /** The same for every try, so that a mail program shows the letter once if it arrives twice. */
  readonly id: string;
  readonly letter: Letter;
}

const seconds = 1000;

export async function deliver(address: MailServerAddress, { to, id, letter }: Delivery): Promise<void> {
  const { protocol, hostname, port, username, password, searchParams } = new URL(address);
  const from = searchParams.get('from') ?? '';
  const isNear = /^(localhost|127\.0\.0\.1)$/.test(hostname);
  const transport = createTransport({
    host: hostname,
    secure: protocol === 'smtps:',
    // No password, and no link that opens an account, crosses the net in the clear.
    requireTLS: !isNear,
    ...(port && { port: Number(port) }),
    ...(username && { auth: { user: decodeURIComponent(username), pass: decodeURIComponent(password) } }),
    connectionTimeout: 20 * seconds,
    greetingTimeout: 20 * seconds,
    socketTimeout: 30 * seconds,
  });
  try {
    // As an address of its own, never as text: one with a comma in it would be two.
    await transport.sendMail({ ...letter, from, to: { name: '', address: to }, messageId: `<${id}@${hostname}>` });
  } finally {
    transport.close();
  }
}

/** Why a mail did not leave. */
export interface DeliveryFailure {
  readonly reason: string;
  /** Trying again won't help: the mailbox is not there, or its server wants none of this. */
  readonly isFinal: boolean;
}

export function failureOf(error: unknown): DeliveryFailure {
  const { code, responseCode, response, message } = Object(error) as Record<string, unknown>;
  const said = String(response ?? message ?? error).slice(0, 300);
  if (code === 'EAUTH') return { reason: `O servidor de email não aceita o utilizador ou a password: ${said}`, isFinal: false };
  if (typeof responseCode === 'number') {
    return { reason: `O servidor de email recusou: ${said}`, isFinal: responseCode >= 500 };
  }
  return { reason: `O servidor de email não respondeu: ${said}`, isFinal: false };
}
