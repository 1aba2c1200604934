import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';

import { BackendError } from '../errors';
import { isLoopback } from '../mails/links';
import { World } from '../world';
import { errorReply, LocalRequest, type Reply, type Route } from './route';

/** Serves all worlds over HTTP. A new project id creates a new world. */
export function createLocalServer(routes: readonly Route[], worlds = new Map<string, World>()): Server {
  const worldOf = (projectId: string): World => {
    const world = worlds.get(projectId) ?? new World(projectId);
    world.whenAnswered = setImmediate;
    worlds.set(projectId, world);
    return world;
  };

  const beforeAnswer = () => {
    for (const world of worlds.values()) world.beforeAnswer();
  };

  // The server keeps idle connections longer than its clients do. Otherwise it could close one while a request is on
  // its way.
  return createServer({ keepAliveTimeout: 60_000 }, (incoming, response) => {
    // The data may be of a real club, so pages of other hosts are rejected.
    if (!isNear(incoming.headers.origin)) return void response.writeHead(403).end();
    allowPage(incoming, response);
    if (incoming.method === 'OPTIONS') response.writeHead(204).end();
    else void handle(incoming, response, routes, worldOf, beforeAnswer);
  });
}

const isNear = (origin: string | undefined): boolean =>
  origin === undefined || (URL.canParse(origin) && isLoopback(new URL(origin).hostname));

/** Sets the CORS headers, because the app runs on another port. */
function allowPage(incoming: IncomingMessage, response: ServerResponse): void {
  const { origin } = incoming.headers;
  if (!origin) return;
  response.setHeader('Access-Control-Allow-Origin', origin);
  response.setHeader('Access-Control-Allow-Credentials', 'true');
  response.setHeader(
    'Access-Control-Expose-Headers',
    'X-HTTP-Session-Id, X-Goog-Upload-URL, X-Goog-Upload-Status, X-Goog-Upload-Size-Received',
  );
  response.setHeader('Vary', 'Origin');
  if (incoming.method !== 'OPTIONS') return;
  response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, PATCH, DELETE');
  response.setHeader('Access-Control-Allow-Headers', incoming.headers['access-control-request-headers'] ?? '');
  response.setHeader('Access-Control-Max-Age', '3600');
}

async function handle(
  incoming: IncomingMessage,
  response: ServerResponse,
  routes: readonly Route[],
  worldOf: (projectId: string) => World,
  beforeAnswer: () => void,
): Promise<void> {
  try {
    const { path, query } = addressOf(incoming);
    for (const route of routes) {
      const match = route.method === incoming.method ? route.path.exec(path) : null;
      if (!match) continue;
      const request = new LocalRequest(incoming, response, match.groups ?? {}, query, worldOf);
      const reply = await route.answer(request);
      beforeAnswer();
      if (reply) send(response, reply);
      return;
    }
    throw new BackendError('not-found', `No route for ${incoming.method} ${path}.`);
  } catch (error) {
    if (!response.headersSent) send(response, errorReply(error));
    else response.end();
  }
}

function addressOf(incoming: IncomingMessage): { path: string; query: URLSearchParams } {
  try {
    const { pathname, searchParams } = new URL(`http://localhost${incoming.url}`);
    return { path: decodeURIComponent(pathname), query: searchParams };
  } catch {
    throw new BackendError('invalid-argument', 'The URL of the request is malformed.');
  }
}

function send(response: ServerResponse, { status = 200, headers = {}, body }: Reply): void {
  const plain = body === undefined || typeof body === 'string' || body instanceof Uint8Array;
  response.writeHead(status, plain ? headers : { 'Content-Type': 'application/json; charset=utf-8', ...headers });
  response.end(plain ? body : JSON.stringify(body));
}
