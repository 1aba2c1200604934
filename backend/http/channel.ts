import { randomUUID } from 'node:crypto';
import type { ServerResponse } from 'node:http';

import { BackendError } from '../errors';
import { errorReply, type LocalRequest, type Reply, type Route } from './route';

/** The server's side of a channel: what it does with the messages that arrive. */
export interface Conversation {
  receive(message: unknown): void;
  end(): void;
}

/** Begins a conversation; `token` tells who opened the channel. */
export type Converse = (channel: Channel, request: LocalRequest, token: string) => Conversation;

const keepAlive = 30_000;
/** A response that never ends would grow in the browser for ever, and what it carried is confirmed only by the next. */
const longestResponse = 1000;
const largestBody = 40 * 1024 * 1024;

/**
 * One of the SDK's two-way streams: the client posts its messages, and the server's come on a response that
 * stays open. Both sides number their messages, so a lost connection loses none and doubles none.
 */
export class Channel {
  readonly id = randomUUID();
  private readonly heartbeat = setInterval(() => this.send('noop'), keepAlive);
  private farewell: NodeJS.Timeout | undefined;
  private conversation: Conversation | undefined;
  private back: ServerResponse | undefined;
  private endsAfterFrame = false;
  private received = 0;
  private sent = 0;
  /** Kept until the client tells that they arrived. */
  private pending: (readonly [number: number, content: readonly unknown[]])[] = [];
  private unwritten = 0;

  constructor(
    private readonly patience: number,
    private readonly closed: () => void,
  ) {
    this.awaitClient();
  }

  begin(conversation: Conversation): void {
    this.conversation = conversation;
  }

  /** Messages of one turn travel in one frame. */
  send(message: unknown): void {
    this.sent += 1;
    this.pending.push([this.sent, [message]]);
    this.unwritten += 1;
    if (this.unwritten === 1) queueMicrotask(() => this.write());
  }

  /** Tells the client why, and hears nothing more from it. */
  refuse(error: unknown): void {
    this.send(errorReply(error).body);
    this.stop();
  }

  /** Takes the messages of one post. Those that came before are skipped. */
  receive(form: URLSearchParams): void {
    const first = Number(form.get('ofs') ?? 0);
    const count = Number(form.get('count') ?? 0);
    for (let index = Math.max(0, this.received - first); index < count && this.conversation; index += 1) {
      this.received = first + index + 1;
      this.hear(form.get(`req${index}___data__`));
    }
  }

  private hear(data: string | null): void {
    try {
      this.conversation?.receive(JSON.parse(data ?? ''));
    } catch (error) {
      this.refuse(
        error instanceof SyntaxError ? new BackendError('invalid-argument', 'Invalid JSON received.') : error,
      );
    }
  }

  /** What the client has is no longer kept. */
  confirm(number: number): void {
    this.pending = this.pending.filter(([sent]) => sent > number);
  }

  /** From now on messages go out on this response, first those that the client has missed. */
  answerOn(response: ServerResponse, endsAfterFrame: boolean): void {
    this.back?.end();
    this.back = response;
    this.endsAfterFrame = endsAfterFrame;
    clearTimeout(this.farewell);
    response.on('close', () => {
      if (this.back !== response) return;
      this.back = undefined;
      this.awaitClient();
    });
    response.writeHead(200, { 'Content-Type': 'text/plain; charset=utf-8', 'Cache-Control': 'no-cache' });
    response.flushHeaders();
    this.unwritten = this.pending.length;
    this.write();
  }

  /** Whether a response is open, the last message sent, and how much of what was sent may still be on its way. */
  state(): readonly [number, number, number] {
    return [this.back ? 1 : 0, this.sent, this.back?.writableLength ?? 0];
  }

  close(): void {
    this.stop();
    clearInterval(this.heartbeat);
    clearTimeout(this.farewell);
    this.back?.end();
    this.closed();
  }

  private stop(): void {
    const ending = this.conversation;
    this.conversation = undefined;
    ending?.end();
  }

  private write(): void {
    if (!this.back || this.unwritten === 0) return;
    this.back.write(framed(this.pending.slice(-this.unwritten)));
    this.unwritten = 0;
    if (!this.endsAfterFrame && this.pending.length < longestResponse) return;
    this.back.end();
    this.back = undefined;
    this.awaitClient();
  }

  private awaitClient(): void {
    clearTimeout(this.farewell);
    this.farewell = setTimeout(() => this.close(), this.patience);
  }
}

/** Each frame begins with its length, so that the client can read a response while it grows. */
function framed(content: unknown): string {
  const text = JSON.stringify(content);
  return `${text.length}\n${text}`;
}

/** A client whose connection broke has `patience` milliseconds to come back to its channel. */
export function channelRoutes(path: RegExp, patience: number, converse: Converse): readonly Route[] {
  const channels = new Map<string, Channel>();

  async function post(request: LocalRequest): Promise<Reply> {
    const known = request.query.get('SID');
    if (known === null) return open(request);
    const channel = channels.get(known);
    if (!channel) return unknownChannel;
    if (request.query.get('TYPE') === 'terminate') {
      channel.close();
      return {};
    }
    channel.confirm(Number(request.query.get('AID') ?? 0));
    try {
      channel.receive(new URLSearchParams(await request.text(largestBody)));
    } catch (error) {
      channel.refuse(error);
    }
    return { body: framed(channel.state()) };
  }

  async function open(request: LocalRequest): Promise<Reply> {
    const form = new URLSearchParams(await request.text(largestBody));
    const channel: Channel = new Channel(patience, () => channels.delete(channel.id));
    channels.set(channel.id, channel);
    const token = /^authorization: *bearer +(\S+)/im.exec(form.get('headers') ?? '')?.[1] ?? '';
    try {
      channel.begin(converse(channel, request, token));
      channel.receive(form);
    } catch (error) {
      channel.refuse(error);
    }
    return {
      headers: { 'X-HTTP-Session-Id': channel.id },
      body: framed([[0, ['c', channel.id, '', 8, 12, keepAlive]]]),
    };
  }

  function answer(request: LocalRequest): Reply | undefined {
    const channel = channels.get(request.query.get('SID') ?? '');
    if (!channel) return unknownChannel;
    if (request.query.get('TYPE') === 'terminate') {
      channel.close();
      return {};
    }
    channel.confirm(Number(request.query.get('AID') ?? 0));
    channel.answerOn(request.response, request.query.get('CI') === '1');
    return undefined;
  }

  return [
    { method: 'POST', path, answer: post },
    { method: 'GET', path, answer },
  ];
}

/** The client knows these words: it opens a new channel at once. */
const unknownChannel: Reply = { status: 400, body: { error: 'Unknown SID' } };
