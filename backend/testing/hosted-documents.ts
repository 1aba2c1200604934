import { isDeepStrictEqual } from 'node:util';

import { inject } from 'vitest';

import type { Caller } from '../accounts/account-world';
import type { DocumentChange, DocumentReader, Documents } from '../documents/documents';
import { Timestamp, type Fields, type FieldValue } from '../documents/values';
import { Names, writtenFields, type Json } from '../documents/wire';
import { answering } from './document-emulator';

/** One project for each test file, because all files share the emulator. */
export const hostedProject = `demo-rules-${crypto.randomUUID()}`;
const names = new Names(hostedProject);

interface Write {
  readonly path: string;
  readonly fields: Fields | undefined;
  /** The time of a client's write. Fields with this value become server timestamps. */
  readonly now?: Date | undefined;
}

/** The documents and access rules of a local world on the emulator, so that tests can compare the two. */
export class HostedDocuments {
  private readonly held = new Map<string, Fields>();
  private followed: readonly [documents?: Documents, version?: number] = [];

  private constructor(private readonly address: string) {}

  /** Resolves with undefined if the emulator isn't installed. */
  static async open(rules: string): Promise<HostedDocuments | undefined> {
    const address = inject('hostedDatabase');
    if (!address) return undefined;
    const hosted = new HostedDocuments(address);
    await answering(address);
    await hosted.judgeBy(rules);
    return hosted;
  }

  async judgeBy(content: string): Promise<void> {
    const rules = { rules: { files: [{ name: 'firestore.rules', content }] } };
    const { isAllowed, answer } = await this.call('PUT', `/emulator/v1/projects/${hostedProject}:securityRules`, rules);
    if (!isAllowed) throw new Error(`The emulator rejects the rules: ${answer}`);
  }

  /** Copies the world's changes since the last call. */
  async keepUp(documents: Documents): Promise<void> {
    const [world, version] = this.followed;
    if (world === documents && version === documents.version) return;
    this.followed = [documents, documents.version];
    const paths = documents.paths();
    const stored = new Set(paths);
    const writes = [
      ...paths.flatMap((path) => {
        const fields = documents.get(path)?.fields ?? {};
        return isDeepStrictEqual(this.held.get(path), fields) ? [] : [{ path, fields }];
      }),
      ...[...this.held.keys()].filter((path) => !stored.has(path)).map((path) => ({ path, fields: undefined })),
    ];
    if (writes.length > 0) await this.put(writes);
  }

  async get(caller: Caller | undefined, path: string): Promise<boolean> {
    const { isAllowed, status } = await this.call('GET', `/v1/${names.nameOf(path)}`, undefined, tokenOf(caller));
    return isAllowed || status === 404;
  }

  async find(caller: Caller | undefined, parent: string, structuredQuery: Json): Promise<boolean> {
    const path = `/v1/${parent ? names.nameOf(parent) : names.root}:runQuery`;
    return (await this.call('POST', path, { structuredQuery }, tokenOf(caller))).isAllowed;
  }

  /** Tries the write, then restores the documents. */
  async write(
    caller: Caller | undefined,
    changes: readonly DocumentChange[],
    stored: DocumentReader,
  ): Promise<boolean> {
    const writes = changes.map(({ path, after }) => ({ path, fields: after?.fields, now: after?.updatedAt }));
    const { isAllowed } = await this.commit(writes, tokenOf(caller));
    if (isAllowed) await this.put(writes.map(({ path }) => ({ path, fields: stored.get(path)?.fields })));
    return isAllowed;
  }

  private async put(writes: readonly Write[]): Promise<void> {
    const { isAllowed, answer } = await this.commit(writes, 'owner');
    if (!isAllowed) throw new Error(`The emulator rejects the documents: ${answer}`);
    for (const { path, fields } of writes) {
      if (fields) this.held.set(path, fields);
      else this.held.delete(path);
    }
  }

  private commit(writes: readonly Write[], token: string | undefined) {
    const body = writes.map(({ path, fields, now }) => {
      const name = names.nameOf(path);
      if (!fields) return { delete: name };
      // The draft's own time becomes a server timestamp.
      const isTime = (value: FieldValue | undefined) =>
        now !== undefined && isDeepStrictEqual(value, Timestamp.at(now));
      const [timed, given] = [true, false].map((wanted) =>
        Object.entries(fields).filter(([, value]) => isTime(value) === wanted),
      );
      const updateTransforms = timed!.map(([fieldPath]) => ({ fieldPath, setToServerValue: 'REQUEST_TIME' }));
      return { update: { name, fields: writtenFields(Object.fromEntries(given!)) }, updateTransforms };
    });
    return this.call('POST', `/v1/${names.root}:commit`, { writes: body }, token);
  }

  private async call(method: string, path: string, body?: object, token?: string) {
    const headers = { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) };
    const response = await fetch(`http://${this.address}${path}`, {
      method,
      headers,
      ...(body && { body: JSON.stringify(body) }),
    });
    const answer = await response.text();
    // The emulator fails with this error when a refusal contains a very long value.
    const isCutOff = answer.includes('RST_STREAM');
    if ((response.status >= 500 && !isCutOff) || response.status === 400)
      throw new Error(`${method} ${path}: ${answer}`);
    return { isAllowed: response.ok, status: response.status, answer };
  }
}

/** The emulator accepts unsigned tokens. */
function tokenOf(caller: Caller | undefined): string | undefined {
  if (!caller) return undefined;
  const now = Math.floor(Date.now() / 1000);
  const encode = (part: object) => Buffer.from(JSON.stringify(part)).toString('base64url');
  const claims = {
    ...caller.claims,
    sub: caller.uid,
    user_id: caller.uid,
    aud: hostedProject,
    iss: `https://securetoken.google.com/${hostedProject}`,
    iat: now - 10,
    exp: now + 3600,
    email: caller.email,
    email_verified: caller.emailVerified,
  };
  return `${encode({ alg: 'none', typ: 'JWT' })}.${encode(claims)}.`;
}
