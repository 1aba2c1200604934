import type { IncomingMessage, ServerResponse } from 'node:http';

import { BackendError, statusOf, toldError } from '../errors';
import { appProjectId, type World } from '../world';

export interface Reply {
  readonly status?: number;
  readonly headers?: Readonly<Record<string, string>>;
  /** Bytes and texts are sent as they are, everything else as JSON. */
  readonly body?: unknown;
}

export interface Route {
  readonly method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** The route handles requests whose decoded path matches. Named groups become the `parts` of the request. */
  readonly path: RegExp;
  /** Returns undefined if it handles the response itself. */
  readonly answer: (request: LocalRequest) => Reply | undefined | Promise<Reply | undefined>;
}

const megabyte = 1024 * 1024;

export class LocalRequest {
  constructor(
    readonly incoming: IncomingMessage,
    readonly response: ServerResponse,
    readonly parts: Readonly<Record<string, string | undefined>>,
    readonly query: URLSearchParams,
    private readonly worldOf: (projectId: string) => World,
  ) {}

  /** Returns the world of a project id; by default, the one in which the app runs. */
  world(projectId?: string | null): World {
    return this.worldOf(projectId || appProjectId);
  }

  /**
   * The world of a request about accounts. Such requests have no project id, only an API key: the project id, or
   * "local" for the app's own project.
   */
  get accountWorld(): World {
    const key = this.query.get('key');
    return this.world(key === 'local' ? undefined : key);
  }

  part(name: string): string {
    return this.parts[name] ?? '';
  }

  header(name: string): string {
    const value = this.incoming.headers[name];
    return typeof value === 'string' ? value : '';
  }

  /** The token of the "Authorization" header, for any scheme. */
  get token(): string {
    return /^\w+ +(\S+)$/.exec(this.header('authorization'))?.[1] ?? '';
  }

  async bytes(limit = 10 * megabyte): Promise<Buffer> {
    const chunks: Buffer[] = [];
    let size = 0;
    for await (const chunk of this.incoming as AsyncIterable<Buffer>) {
      size += chunk.length;
      // The rest is read and dropped, because clients don't read the response before they have sent everything.
      if (size <= limit) chunks.push(chunk);
      else chunks.length = 0;
    }
    if (size > limit) {
      throw new BackendError('invalid-argument', `Request payload size exceeds the limit: ${limit} bytes.`);
    }
    return Buffer.concat(chunks);
  }

  async text(limit?: number): Promise<string> {
    return (await this.bytes(limit)).toString('utf8');
  }

  /** Returns the body as a JSON object. Its fields are not validated. */
  async json(limit?: number): Promise<Readonly<Record<string, unknown>>> {
    const body = await this.text(limit);
    if (body === '') return {};
    let parsed: unknown;
    try {
      parsed = JSON.parse(body);
    } catch {
      throw new BackendError('invalid-argument', 'Invalid JSON payload received.');
    }
    if (typeof parsed !== 'object' || parsed === null || Array.isArray(parsed)) {
      throw new BackendError('invalid-argument', 'Invalid JSON payload received: expected an object.');
    }
    return parsed as Record<string, unknown>;
  }
}

/** Converts an error to a response in the format of the hosted service. */
export function errorReply(error: unknown): Reply {
  const { code, message, details } = toldError(error);
  return {
    status: statusOf[code],
    body: { error: { code: statusOf[code], message, details, status: statusName(code) } },
  };
}

const statusName = (code: string): string => code.toUpperCase().replaceAll('-', '_');
