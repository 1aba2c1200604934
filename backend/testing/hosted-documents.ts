import { isDeepStrictEqual } from 'node:util';

import { inject } from 'vitest';

import type { Caller } from '../accounts/account-world';
import type { DocumentChange, DocumentReader, Documents } from '../documents/documents';
import { Timestamp, type Fields, type FieldValue } from '../documents/values';
import { Names, writtenFields, type Json } from '../documents/wire';
import { answering } from './document-emulator';

/** Its own for each test file: they share the emulator. */
export const hostedProject = `demo-rules-${crypto.randomUUID()}`;
const names = new Names(hostedProject);

interface Write {
  readonly path: string;
  readonly fields: Fields | undefined;
  /** When a client writes it. */
  readonly now?: Date | undefined;
}

/** Keeps the same documents as a world here, and answers by the same rules, each in its own way. */
export class HostedDocuments {
  private readonly held = new Map<string, Fields>();
  private followed: readonly [documents?: Documents, version?: number] = [];

  private constructor(private readonly address: string) {}

  /** Undefined where the emulator is not installed. */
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
    if (!isAllowed) throw new Error(`The rules are not taken: ${answer}`);
  }

  /** Brings over what has changed in the world since the last question. */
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

  /** Leaves everything as it was. */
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
    if (!isAllowed) throw new Error(`The emulator does not take the documents: ${answer}`);
    for (const { path, fields } of writes) {
      if (fields) this.held.set(path, fields);
      else this.held.delete(path);
    }
  }

  private commit(writes: readonly Write[], token: string | undefined) {
    const body = writes.map(({ path, fields, now }) => {
      const name = names.nameOf(path);
      if (!fields) return { delete: name };
      // Where the draft has its own time, the service is to put its own.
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
    // A refusal that repeats a very long value is more than the emulator's own answer can hold.
    const isCutOff = answer.includes('RST_STREAM');
    if ((response.status >= 500 && !isCutOff) || response.status === 400)
      throw new Error(`${method} ${path}: ${answer}`);
    return { isAllowed: response.ok, status: response.status, answer };
  }
}

/** The emulator takes tokens without a signature. */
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
