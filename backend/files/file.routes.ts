/*
 * Answers the HTTP requests that upload, read and delete files. A small upload arrives as one
 * multipart body. A resumable one first announces its details and size, gets an address with an
 * `upload_id`, and then sends its pieces there, while `world.files.uploads` keeps its state
 * between requests. The access rules are asked before an upload is accepted, and both kinds end in
 * `store`.
 */
import { randomUUID } from 'node:crypto';

import { callerOf } from '../accounts/tokens';
import { BackendError } from '../errors';
import type { LocalRequest, Reply, Route } from '../http/route';
import type { Caller } from '../accounts/account-world';
import type { World } from '../world';
import { mayUseFile } from '../rules/file-rules';
import type { FileDetails, StoredFile, Upload } from './files';

/**
 * The largest upload that the server accepts. It is larger than the limit in the access rules, so that the rules reject
 * large files.
 */
const largestUpload = 51 * 1024 * 1024;

const refused = () => new BackendError('permission-denied', 'Permission denied.');
const malformed = () => new BackendError('invalid-argument', 'The upload is malformed.');

/** Returns the world of a file. Its bucket has the name of the project. */
const worldOf = (request: LocalRequest): World => request.world(request.part('bucket'));

function requireCaller(world: World, request: LocalRequest): Caller {
  const caller = callerOf(world, request.token);
  if (!caller) throw refused();
  return caller;
}

async function upload(request: LocalRequest): Promise<Reply> {
  const world = worldOf(request);
  const uploadId = request.query.get('upload_id');
  // A continued upload passed the caller and rule checks when it began, so it skips them here.
  if (uploadId) return continueUpload(world, request, uploadId);
  world.attempt('upload');
  const caller = requireCaller(world, request);
  const path = request.query.get('name') ?? '';

  if (request.header('x-goog-upload-protocol') === 'resumable') {
    const details = detailsOf(path, await request.text());
    // No bytes have arrived yet, so the rules judge the announced size. `continueUpload` later
    // insists on exactly this size.
    const size = Number(request.header('x-goog-upload-header-content-length'));
    checkUpload(world, caller, details, size);
    const id = randomUUID();
    world.files.uploads.set(id, { details, size, pieces: [], received: 0, isStored: false });
    // The address uses the host that the client called, so the pieces arrive at the same server.
    const address = `http://${request.header('host')}/v0/b/${world.projectId}/o?upload_id=${id}`;
    return { headers: { 'X-Goog-Upload-URL': address, 'X-Goog-Upload-Status': 'active' } };
  }

  const [details, bytes] = partsOf(await request.bytes(largestUpload), request.header('content-type'));
  const file = detailsOf(path, details.toString('utf8'));
  checkUpload(world, caller, file, bytes.length);
  return { body: store(world, file, bytes) };
}

function checkUpload(world: World, caller: Caller, details: FileDetails, size: number): void {
  // The file now at this path, if there is one, goes along so that the rules can take it into
  // account.
  const question = { method: 'create', path: details.path, stored: world.files.get(details.path) } as const;
  if (!mayUseFile(caller, world.documents, { ...question, sent: { ...details, size } })) throw refused();
}

async function continueUpload(world: World, request: LocalRequest, id: string): Promise<Reply> {
  const upload = world.files.uploads.get(id);
  if (!upload) throw new BackendError('not-found', 'This upload is over.');
  const command = request.header('x-goog-upload-command');
  if (command === 'cancel') {
    world.files.uploads.delete(id);
    return { headers: { 'X-Goog-Upload-Status': 'cancelled' } };
  }
  // The newest request takes over the upload. `receivePiece` compares against it, so an older
  // connection that still delivers bytes can't mix them in.
  upload.request = request;
  // One command can both upload and finalize, so the piece is received before the size is checked.
  // A command with neither just asks for the state.
  if (command.includes('upload')) await receivePiece(upload, request);
  const stateOf = (state: 'active' | 'final') => ({
    'X-Goog-Upload-Status': state,
    'X-Goog-Upload-Size-Received': String(upload.received),
  });
  // The client asks again if the response to the last piece was lost.
  if (!command.includes('finalize')) return { headers: stateOf(upload.isStored ? 'final' : 'active') };
  // The access rules have checked the size that was announced at the start.
  if (upload.received !== upload.size || upload.isStored) throw malformed();
  upload.isStored = true;
  // The upload stays in the map so that a client can still ask for its state. `splice(0)` empties
  // its list of pieces, so it doesn't hold on to the bytes.
  return {
    headers: stateOf('final'),
    body: store(world, upload.details, Buffer.concat(upload.pieces.splice(0))),
  };
}

/** Keeps what arrives before a connection breaks. The client then asks for the received size, and continues there. */
async function receivePiece(upload: Upload, request: LocalRequest): Promise<void> {
  // A piece must start where the last one ended: with 8 bytes received, only offset 8 is accepted.
  let isWanted = Number(request.header('x-goog-upload-offset')) === upload.received;
  for await (const bytes of request.incoming as AsyncIterable<Buffer>) {
    // Once false, this stays false for the rest of the request. With a size of 10 and 8 bytes
    // received, a chunk of 4 is dropped whole, because 12 is too many.
    isWanted &&= upload.request === request && upload.received + bytes.length <= upload.size;
    // The rest is read and dropped, because clients don't read the response before they have sent everything.
    if (!isWanted) continue;
    upload.pieces.push(bytes);
    upload.received += bytes.length;
  }
  // Chunks kept before the failure stay in the upload and count in `received`.
  if (!isWanted) throw malformed();
}

function store(world: World, details: FileDetails, bytes: Uint8Array): object {
  // Storing again at the same path creates a new token, so links with the old one are refused from
  // then on.
  const file = { ...details, bytes, downloadToken: randomUUID(), storedAt: new Date() };
  world.storeFile(file);
  return answerOf(world, file);
}

function detailsOf(path: string, given: string): FileDetails {
  const details = parse(given);
  // A path may have at most 1024 characters, counted as JavaScript does.
  if (path === '' || path.length > 1024) throw malformed();
  return {
    path,
    contentType: String(details['contentType'] ?? 'application/octet-stream'),
    cacheControl: String(details['cacheControl'] ?? ''),
    metadata: Object.fromEntries(
      Object.entries(details['metadata'] ?? {}).map(([name, value]) => [name, String(value)]),
    ),
  };
}

function parse(given: string): Readonly<Record<string, unknown>> {
  try {
    // `Object` turns null into an empty object and wraps plain values, so `detailsOf` can look up
    // properties without a check. Invalid JSON lands in the `catch`.
    return Object(JSON.parse(given)) as Record<string, unknown>;
  } catch {
    throw malformed();
  }
}

/** Returns the two parts of a multipart body, without their headers: the details, and the file. */
function partsOf(body: Buffer, contentType: string): readonly [Buffer, Buffer] {
  const boundary = /boundary=([^;]+)/.exec(contentType)?.[1];
  // The body opens with its first boundary without a line break before it, so this finds the one
  // between the two parts.
  const second = body.indexOf(`\r\n--${boundary}\r\n`);
  // Searching from the end keeps bytes in the file that look like a closing boundary.
  const end = body.lastIndexOf(`\r\n--${boundary}--`);
  if (!boundary || second < 0 || end <= second) throw malformed();
  // A blank line ends the headers of a part. The 4 skips its two line breaks.
  const contentOf = (part: Buffer) => part.subarray(part.indexOf('\r\n\r\n') + 4);
  // The 6 counts the line breaks and dashes around the boundary: "\r\n--abc\r\n" has 3 + 6 = 9
  // bytes. `subarray` shares the memory of the body instead of copying it.
  return [contentOf(body.subarray(0, second)), contentOf(body.subarray(second + boundary.length + 6, end))];
}

function requireFile(world: World, request: LocalRequest): StoredFile {
  const file = world.files.get(request.part('path'));
  if (!file) throw new BackendError('not-found', 'Not Found.');
  return file;
}

function read(request: LocalRequest): Reply {
  const world = worldOf(request);
  const token = request.query.get('token');
  const path = request.part('path');
  const question = { method: 'get', path, stored: world.files.get(path) } as const;
  // A download token takes the place of a signed-in caller. Without one, the rules come before the
  // search for the file, so a refused caller doesn't learn whether it exists.
  if (!token && !mayUseFile(requireCaller(world, request), world.documents, question)) throw refused();
  const file = requireFile(world, request);
  // The token belongs to one file, so it can only be compared once the file is found.
  if (token && token !== file.downloadToken) throw refused();
  // Without `alt=media`, the client gets the details of the file instead of its bytes.
  if (request.query.get('alt') !== 'media') return { body: answerOf(world, file) };
  const { contentType, cacheControl, bytes } = file;
  const caching = cacheControl && { 'Cache-Control': cacheControl };
  return { headers: { 'Content-Type': contentType, 'X-Content-Type-Options': 'nosniff', ...caching }, body: bytes };
}

function remove(request: LocalRequest): Reply {
  const world = worldOf(request);
  const caller = requireCaller(world, request);
  // The rules need the stored file, so a missing one gives "not-found" before they are asked.
  const stored = requireFile(world, request);
  const question = { method: 'delete', path: stored.path, stored } as const;
  if (!mayUseFile(caller, world.documents, question)) throw refused();
  world.files.remove(stored.path);
  return { status: 204 };
}

/**
 * Taking `bytes` and `downloadToken` out first keeps the content out of the answer and gives the
 * token the name that the client expects. Both times are equal because `store` builds a new file
 * each time.
 */
const answerOf = (world: World, { path, bytes, storedAt, downloadToken, ...details }: StoredFile): object => ({
  ...details,
  name: path,
  bucket: world.projectId,
  size: String(bytes.length),
  timeCreated: storedAt.toISOString(),
  updated: storedAt.toISOString(),
  downloadTokens: downloadToken,
});

/**
 * The path takes in everything after "/o/", slashes included. Uploads have no such part and pass
 * the path as the query parameter `name`.
 */
const onePath = /^\/v0\/b\/(?<bucket>[^/]+)\/o\/(?<path>.+)$/;

export const fileRoutes: readonly Route[] = [
  { method: 'POST', path: /^\/v0\/b\/(?<bucket>[^/]+)\/o$/, answer: upload },
  { method: 'GET', path: onePath, answer: read },
  { method: 'DELETE', path: onePath, answer: remove },
];
