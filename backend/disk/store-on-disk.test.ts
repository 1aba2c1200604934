import { spawn, type ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { afterEach, expect, it } from 'vitest';

const folder = mkdtempSync(join(tmpdir(), 'tovalo-kept-'));
const running: ChildProcess[] = [];
afterEach(() => {
  for (const backend of running) backend.kill('SIGKILL');
  rmSync(folder, { recursive: true });
});

/** Runs the backend in a process of its own, which can be killed. */
async function startBackend(): Promise<{ address: string; kill: () => Promise<unknown> }> {
  const backend = spawn(process.execPath, ['--import', 'tsx', join(import.meta.dirname, '../main.ts')], {
    env: { ...process.env, TOVALO_BACKEND_PORT: '0', TOVALO_SEED: 'clube', TOVALO_DATA: folder },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  running.push(backend);
  const [said] = (await once(backend.stdout, 'data')) as [Buffer];
  const address = /http:\S+/.exec(said.toString())?.[0] ?? '';
  return {
    address,
    kill: () => {
      backend.kill('SIGKILL');
      return once(backend, 'exit');
    },
  };
}

async function ask<T>(address: string, body: string | object, headers: Record<string, string> = {}): Promise<T> {
  const text = typeof body === 'string' ? body : JSON.stringify(body);
  const response = await fetch(address, { method: 'POST', headers, body: text });
  if (!response.ok) throw new Error(`${address}: ${await response.text()}`);
  return (await response.json()) as T;
}

const accounts = 'identitytoolkit.googleapis.com/v1/accounts';
const owner = { email: 'ana@clube.test', password: 'Padel2026', returnSecureToken: true };
const documents = 'projects/tovalo-local/databases/(default)/documents';

it('keeps every confirmed write when the process is killed during writes', async () => {
  const first = await startBackend();
  const ana = await ask<{ idToken: string; localId: string }>(
    `${first.address}/${accounts}:signInWithPassword?key=local`,
    owner,
  );
  const Authorization = `Bearer ${ana.idToken}`;
  const file = encodeURIComponent(`profile-avatars/${ana.localId}/photo.png`);
  const type = 'Content-Type: image/png';
  const parts = `--part\r\n${type}\r\n\r\n{"contentType":"image/png"}\r\n--part\r\n${type}\r\n\r\nLOOKS\r\n--part--`;
  const upload = await ask<{ downloadTokens: string }>(`${first.address}/v0/b/tovalo-local/o?name=${file}`, parts, {
    Authorization,
    'Content-Type': 'multipart/related; boundary=part',
  });

  // Each commit writes the same number to two documents.
  const nameOf = (writer: number, half: string) => `${documents}/chatReadStates/${writer}-${half}__${ana.localId}`;
  const readState = (channelId: string, count: number) => ({
    ...Object.fromEntries(
      Object.entries({ userId: ana.localId, channelId, leagueId: 'l', counterEpoch: 'e', updatedAt: 'x' }).map(
        ([name, stringValue]) => [name, { stringValue }],
      ),
    ),
    schemaVersion: { integerValue: '2' },
    readCount: { integerValue: String(count) },
  });
  const stored = Array<number>(8).fill(0);
  const writing = stored.map(async (_, writer) => {
    for (let count = 1; ; count += 1) {
      const writes = ['a', 'b'].map((half) => ({
        update: { name: nameOf(writer, half), fields: readState(`${writer}-${half}`, count) },
      }));
      await ask(`${first.address}/v1/${documents}:commit`, { writes }, { Authorization });
      stored[writer] = count;
    }
  });
  const ending = Promise.allSettled(writing);
  await expect.poll(() => Math.min(...stored), { timeout: 30_000 }).toBeGreaterThan(20);
  await first.kill();
  await ending;

  const again = await startBackend();
  const found = await ask<{ found: { fields: { readCount: { integerValue: string } } } }[]>(
    `${again.address}/v1/${documents}:batchGet`,
    { documents: stored.flatMap((_, writer) => [nameOf(writer, 'a'), nameOf(writer, 'b')]) },
    { Authorization },
  );
  const counts = found.map((answer) => Number(answer.found.fields.readCount.integerValue));
  stored.forEach((count, writer) => {
    expect(counts[2 * writer]).toBeGreaterThanOrEqual(count);
    expect(counts[2 * writer + 1]).toBe(counts[2 * writer]);
  });
  expect(await ask(`${again.address}/${accounts}:signInWithPassword?key=local`, owner)).toMatchObject({
    localId: ana.localId,
  });
  const photo = await fetch(`${again.address}/v0/b/tovalo-local/o/${file}?alt=media&token=${upload.downloadTokens}`);
  expect(await photo.text()).toBe('LOOKS');
});
