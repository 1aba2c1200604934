import { execFile } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { afterAll, expect, it } from 'vitest';

const folder = mkdtempSync(join(tmpdir(), 'tovalo-deploy-'));
afterAll(() => rmSync(folder, { recursive: true }));

type Answers = Readonly<Record<string, unknown>>;

const ready: Answers = {
  'projects:list': [{ projectId: 'my-club', projectNumber: '7' }],
  'functions:secrets:get': { secrets: [{ state: 'ENABLED' }] },
  'firestore:databases:get': { locationId: 'europe-west1' },
  'apps:list': [{ appId: 'a' }],
  'apps:sdkconfig': { sdkConfig: { projectId: 'my-club', storageBucket: 'my-club.appspot.com' } },
};

/** Stands in for the vendor's tool: a text is a refusal, and nothing may be deployed. */
function deploy(answers: Answers, ...options: readonly string[]): Promise<string> {
  const tool = join(folder, 'tool.cjs');
  writeFileSync(
    tool,
    `const answer = ${JSON.stringify(answers)}[process.argv[2]];
     const isRefusal = typeof answer === 'string';
     console.log(JSON.stringify(isRefusal ? { status: 'error', error: answer } : { status: 'success', result: answer }));
     process.exit(isRefusal ? 1 : 0);`,
  );
  const script = join(import.meta.dirname, '../../scripts/deploy.mjs');
  const env = { ...process.env, TOVALO_FIREBASE_TOOLS: `${process.execPath} ${tool}` };
  return new Promise((resolve) => {
    execFile(process.execPath, [script, ...options], { env }, (error, _, told) => resolve(error ? told : 'deployed'));
  });
}

it.each<[string, Answers, string]>([
  [
    'nobody is signed in',
    { 'projects:list': 'Failed to authenticate, have you run firebase login?' },
    'firebase-tools login',
  ],
  ['the project is somebody else’s', { 'projects:list': [] }, 'You have no project "my-club"'],
  [
    'the plan is the free one',
    { 'functions:secrets:get': 'Your project must be on the Blaze plan' },
    'the plan "Blaze"',
  ],
  [
    'nobody carries the mails',
    { 'functions:secrets:get': 'HTTP Error: 404, Secret not found' },
    'secrets:set MAIL_SERVER',
  ],
  ['the database is far away', { 'firestore:databases:get': { locationId: 'nam5' } }, 'The database lies in "nam5"'],
  [
    'pictures have no place',
    { 'apps:sdkconfig': { sdkConfig: { projectId: 'my-club' } } },
    'Pictures have no place yet',
  ],
])('stops and says it in a sentence when %s', async (_, answers, sentence) => {
  const told = await deploy({ ...ready, ...answers }, 'my-club');
  expect(told).toContain(sentence);
  expect(told.trim().split('\n')).toHaveLength(1);
});

it('takes nothing for a project or an address that is none', async () => {
  expect(await deploy(ready, 'My Club')).toContain('is not the id of a Firebase project');
  expect(await deploy(ready, 'my-club', '--admin=rui')).toContain('is not an email address');
});
