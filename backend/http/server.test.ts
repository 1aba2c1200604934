import type { AddressInfo } from 'node:net';

import { afterAll, beforeAll, expect, test } from 'vitest';

import { createBackend, openAppWorld } from '../backend';

const world = openAppWorld();
const backend = createBackend(world);
const root = 'projects/tovalo-local/databases/(default)/documents';
let address: string;

beforeAll(async () => {
  await new Promise<void>((resolve) => backend.listen(0, '127.0.0.1', resolve));
  address = `http://127.0.0.1:${(backend.address() as AddressInfo).port}`;
});
afterAll(() => backend.close());

const write = (name: string, fields: object = {}) => ({ update: { name: `${root}/${name}`, fields } });
const nested = (depth: number): object =>
  depth === 0 ? { nullValue: null } : { mapValue: { fields: { in: nested(depth - 1) } } };

test.each<[string, string, unknown]>([
  ['is not JSON', 'INVALID_ARGUMENT', '{"writes": ['],
  ['is not an object', 'INVALID_ARGUMENT', []],
  [
    'is larger than 10 MB',
    'INVALID_ARGUMENT',
    { writes: [write('users/ana', { bio: { stringValue: 'x'.repeat(11e6) } })] },
  ],
  ['has more than 500 writes', 'INVALID_ARGUMENT', { writes: Array(501).fill(write('users/ana')) }],
  ['has an unknown kind of write', 'INVALID_ARGUMENT', { writes: [write('users/ana'), {}] }],
  ['names a collection', 'INVALID_ARGUMENT', { writes: [write('users')] }],
  ['has an empty path segment', 'INVALID_ARGUMENT', { writes: [write('users//ana/x')] }],
  [
    'names another project',
    'INVALID_ARGUMENT',
    { writes: [{ delete: 'projects/other/databases/(default)/documents/users/ana' }] },
  ],
  [
    'has the field "__proto__"',
    'INVALID_ARGUMENT',
    `{"writes": [{"update": {"name": "${root}/users/ana", "fields": {"__proto__": {"nullValue": null}}}}]}`,
  ],
  ['is nested too deeply', 'INVALID_ARGUMENT', { writes: [write('users/ana', { deep: nested(30) })] }],
  ['has an unknown kind of value', 'INVALID_ARGUMENT', { writes: [write('users/ana', { bio: { textValue: 'x' } })] }],
])('rejects a commit that %s without storing anything', async (_what, status, body) => {
  const before = world.documents.version;
  const answer = await fetch(`${address}/v1/${root}:commit`, {
    method: 'POST',
    body: typeof body === 'string' ? body : JSON.stringify(body),
  });
  expect(answer.ok).toBe(false);
  expect(await answer.json()).toMatchObject({ error: { code: answer.status, status } });
  expect(world.documents.version).toBe(before);
});

test('rejects requests from pages of other hosts', async () => {
  const ask = (origin: string) =>
    fetch(`${address}/__local/documents/users/ana`, { method: 'PUT', headers: { Origin: origin }, body: '{}' });
  const before = world.documents.version;
  expect((await ask('https://elsewhere.test')).status).toBe(403);
  expect((await ask('null')).status).toBe(403);
  expect(world.documents.version).toBe(before);
  expect((await ask('http://admin.localhost:4200')).status).toBe(200);
});

test('answers all messages of a client, also if one overtakes another', async () => {
  const database = 'projects/tovalo-local/databases/(default)';
  const channel = `${address}/google.firestore.v1.Firestore/Listen/channel?database=${encodeURIComponent(database)}`;
  const post = async (path: string, ofs: number) => {
    const documents = [`${root}/userStatus/user-${ofs}`];
    const req0___data__ = JSON.stringify({ database, addTarget: { documents: { documents }, targetId: ofs } });
    const body = new URLSearchParams({ count: '1', ofs: `${ofs}`, req0___data__ });
    return (await fetch(`${channel}${path}`, { method: 'POST', body })).text();
  };
  const [, id] = /"c","([^"]+)"/.exec(await post('', 0))!;
  for (const ofs of [2, 1, 3]) await post(`&SID=${id}&AID=0`, ofs);
  const answer = await (await fetch(`${channel}&SID=${id}&AID=0&CI=1&RID=rpc`)).text();
  expect([0, 1, 2, 3].filter((target) => answer.includes(`"targetIds":[${target}]`))).toEqual([0, 1, 2, 3]);
});
