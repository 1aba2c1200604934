import { createServer, type AddressInfo, type Server } from 'node:net';

export interface ReceivedMail {
  readonly to: string;
  readonly headers: string;
  readonly text: string;
  readonly html: string;
}

/** A local mail server that accepts all mails, except to the addresses in `refusals`. */
export class Mailbox {
  readonly received: ReceivedMail[] = [];
  /** The server's responses to recipients that it rejects. */
  readonly refusals = new Map<string, string>();
  /** The server confirms a mail only after this promise. */
  answer: Promise<unknown> = Promise.resolve();
  private readonly server: Server;

  constructor() {
    this.server = createServer((socket) => {
      const respond = (line: string) => socket.writable && socket.write(`${line}\r\n`);
      let to = '';
      let letter: string[] | undefined;
      const receive = (line: string) => {
        if (letter && line !== '.') letter.push(line.replace(/^\.\./, '.'));
        else if (letter) {
          this.received.push({ to, ...readLetter(letter.join('\r\n')) });
          letter = undefined;
          void this.answer.then(() => respond('250 taken'));
        } else if (/^RCPT/i.test(line)) {
          to = /<(.+)>/.exec(line)?.[1] ?? '';
          respond(this.refusals.get(to) ?? '250 fine');
        } else if (/^DATA/i.test(line)) {
          letter = [];
          respond('354 go on');
        } else if (/^QUIT/i.test(line)) socket.end('221 bye\r\n');
        else respond('250 fine');
      };
      let rest = '';
      socket.setEncoding('utf8').on('data', (data: string) => {
        const lines = (rest + data).split('\r\n');
        rest = lines.pop() ?? '';
        for (const line of lines) receive(line);
      });
      socket.on('error', () => socket.destroy());
      respond('220 here');
    });
  }

  async open(): Promise<number> {
    await new Promise<void>((resolve) => this.server.listen(0, '127.0.0.1', resolve));
    return (this.server.address() as AddressInfo).port;
  }

  close(): void {
    this.server.close();
  }
}

/** Parses a mail with a text part and an HTML part. */
function readLetter(raw: string): Omit<ReceivedMail, 'to'> {
  const boundary = /boundary="(.+?)"/.exec(raw)?.[1] ?? '';
  const [headers = '', ...parts] = raw.split(`--${boundary}`);
  const contentOf = (type: string): string => {
    const part = parts.find((one) => one.includes(`Content-Type: ${type}`)) ?? '';
    const [head = '', ...body] = part.split('\r\n\r\n');
    const content = body.join('\r\n\r\n');
    const bytes = /base64/.test(head) ? Buffer.from(content, 'base64') : readQuoted(content);
    return bytes.toString('utf8').replaceAll('\r\n', '\n');
  };
  return { headers, text: contentOf('text/plain'), html: contentOf('text/html') };
}

const readQuoted = (content: string): Buffer =>
  Buffer.from(
    content
      .replace(/=\r\n/g, '')
      .replace(/=([0-9A-F]{2})/g, (_, code: string) => String.fromCharCode(parseInt(code, 16))),
    'latin1',
  );
