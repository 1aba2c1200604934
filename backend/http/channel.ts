import { randomUUID } from 'node:crypto';
import type { ServerResponse } from 'node:http';

import { BackendError } from '../errors';
import { errorReply, type LocalRequest, type Reply, type Route } from './route';

export interface Conversation {
  receive(message: unknown): void;
  end(): void;
}

/** Starts a conversation. `token` is the ID token of the client that opened the channel. */
export type Converse = (channel: Channel, request: LocalRequest, token: string) => Conversation;

const keepAlive = 30_000;
/**
 * The maximum number of messages in a response. The browser keeps a response in memory until it ends, so a long one is
 * replaced.
 */
const longestResponse = 1000;
const largestBody = 40 * 1024 * 1024;

/**
 * The server side of the SDK's WebChannel. The client posts its messages; those of the server arrive on a response that
 * stays open. Both sides number their messages, so none is lost or doubled when the connection breaks.
 */
export class Channel {
  readonly id = randomUUID();
  private readonly heartbeat = setInterval(() => this.send('noop'), keepAlive);
  private closeTimer: NodeJS.Timeout | undefined;
  private conversation: Conversation | undefined;
  private response: ServerResponse | undefined;
  private endsAfterFrame = false;
  private received = 0;
  /** Messages that arrived before an earlier one. */
  private readonly early = new Map<number, string>();
  private sent = 0;
  /** Messages that the client has not confirmed yet. */
  private pending: (readonly [number: number, content: readonly unknown[]])[] = [];
  private unwritten = 0;

  constructor(
    private readonly timeout: number,
    private readonly closed: () => void,
  ) {
    this.awaitClient();
  }

  begin(conversation: Conversation): void {
    this.conversation = conversation;
  }

  /** Sends the messages of one tick in one frame. */
  send(message: unknown): void {
    this.sent += 1;
    this.pending.push([this.sent, [message]]);
    this.unwritten += 1;
    if (this.unwritten === 1) queueMicrotask(() => this.write());
  }

  refuse(error: unknown): void {
    this.send(errorReply(error).body);
    this.stop();
  }

  /** Handles the messages of one post in their order, and each only once. Posts can overtake each other. */
  receive(form: URLSearchParams): void {
    const first = Number(form.get('ofs') ?? 0);
    for (const [key, data] of form) {
      const number = first + Number(/^req(\d+)___data__$/.exec(key)?.[1] ?? NaN);
      if (number >= this.received) this.early.set(number, data);
    }
    for (; this.early.has(this.received) && this.conversation; this.received += 1) {
      this.handle(this.early.get(this.received)!);
      this.early.delete(this.received);
    }
  }

  private handle(data: string): void {
    try {
      this.conversation?.receive(JSON.parse(data));
    } catch (error) {
      this.refuse(
        error instanceof SyntaxError ? new BackendError('invalid-argument', 'Invalid JSON received.') : error,
      );
    }
  }

  confirm(number: number): void {
    this.pending = this.pending.filter(([sent]) => sent > number);
  }

  /** Sends all further messages on this response, and first those that the client has missed. */
  answerOn(response: ServerResponse, endsAfterFrame: boolean): void {
    this.response?.end();
    this.response = response;
    this.endsAfterFrame = endsAfterFrame;
    clearTimeout(this.closeTimer);
    response.on('close', () => {
      if (this.response !== response) return;
      this.response = undefined;
      this.awaitClient();
    });
    response.writeHead(200, { 'Content-Type': 'text/plain; charset=utf-8', 'Cache-Control': 'no-cache' });
    response.flushHeaders();
    this.unwritten = this.pending.length;
    this.write();
  }

  /**
   * Returns whether a response is open (1 or 0), the number of the last message, and the number of bytes still in the
   * buffer.
   */
  state(): readonly [number, number, number] {
    return [this.response ? 1 : 0, this.sent, this.response?.writableLength ?? 0];
  }

  close(): void {
    this.stop();
    clearInterval(this.heartbeat);
    clearTimeout(this.closeTimer);
    this.response?.end();
    this.closed();
  }

  private stop(): void {
    const ending = this.conversation;
    this.conversation = undefined;
    ending?.end();
  }

  private write(): void {
    if (!this.response || this.unwritten === 0) return;
    this.response.write(framed(this.pending.slice(-this.unwritten)));
    this.unwritten = 0;
    if (!this.endsAfterFrame && this.pending.length < longestResponse) return;
    this.response.end();
    this.response = undefined;
    this.awaitClient();
  }

  private awaitClient(): void {
    clearTimeout(this.closeTimer);
    this.closeTimer = setTimeout(() => this.close(), this.timeout);
  }
}

/**
 * Returns a frame of the response. It starts with its length, so that the client can parse a response that is still
 * open.
 */
function framed(content: unknown): string {
  const text = JSON.stringify(content);
  return `${text.length}\n${text}`;
}

/** Returns the routes for channels. A channel is closed if its client stays disconnected for `timeout` milliseconds. */
export function channelRoutes(path: RegExp, timeout: number, converse: Converse): readonly Route[] {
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
    const channel: Channel = new Channel(timeout, () => channels.delete(channel.id));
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

/** The SDK reacts to this text by opening a new channel. */
const unknownChannel: Reply = { status: 400, body: { error: 'Unknown SID' } };
