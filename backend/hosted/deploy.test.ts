import { execFile } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { afterAll, afterEach, describe, expect, it, vi } from 'vitest';

import { isDeploy } from './services';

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

/** Stands in for the vendor's tool: a text is a refusal, and nothing may be deployed. It keeps the secrets it is given. */
function runWithTool(
  answers: Answers,
  args: readonly string[],
): Promise<{ ended: boolean; out: string; told: string }> {
  const tool = join(folder, 'tool.cjs');
  writeFileSync(
    tool,
    `const { appendFileSync, existsSync, readFileSync } = require('node:fs');
     const [, , command, name] = process.argv;
     const [answers, kept] = [${JSON.stringify(answers)}, ${JSON.stringify(kept)}];
     if (command === 'functions:secrets:set') appendFileSync(kept, name + '=' + readFileSync(0, 'utf8') + '\\n');
     if (command === 'functions:secrets:access') {
       console.log(existsSync(kept) ? readFileSync(kept, 'utf8').split(name + '=')[1] : answers[command]);
       process.exit();
     }
     const answer = answers[command + ' ' + name] ?? answers[command];
     const isRefusal = typeof answer === 'string';
     console.log(JSON.stringify(isRefusal ? { status: 'error', error: answer } : { status: 'success', result: answer }));
     process.exit(isRefusal ? 1 : 0);`,
  );
  const env = { ...process.env, TOVALO_FIREBASE_TOOLS: `${process.execPath} ${tool}` };
  return new Promise((resolve) => {
    execFile(process.execPath, args, { env }, (error, out, told) => resolve({ ended: !error, out, told }));
  });
}

const kept = join(folder, 'secrets');
const scripts = join(import.meta.dirname, '../../scripts');

async function deploy(answers: Answers, ...options: readonly string[]): Promise<string> {
  const { ended, told } = await runWithTool(answers, [join(scripts, 'deploy.mjs'), ...options]);
  return ended ? 'deployed' : told;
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
  ['the secrets can’t be read', { 'functions:secrets:get': 'HTTP Error: 503, try later' }, 'HTTP Error: 503'],
  ['the database can’t be looked at', { 'firestore:databases:get': 'HTTP Error: 503, try later' }, 'HTTP Error: 503'],
  ['the web app can’t be looked at', { 'apps:list': 'HTTP Error: 503, try later' }, 'HTTP Error: 503'],
  ['a secret can’t be looked at', { 'functions:secrets:get YOUTUBE_KEY': 'socket hang up' }, 'socket hang up'],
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

describe('secrets', () => {
  afterEach(() => rmSync(kept, { force: true }));
  const prepare = (answers: Answers) =>
    runWithTool({ ...ready, ...answers }, [
      '--input-type=module',
      '--eval',
      `import { prepareSecrets } from ${JSON.stringify(join(scripts, 'project-checks.mjs'))};
       console.log(prepareSecrets('my-club'));`,
    ]);
  const word = 'w'.repeat(43);
  const stored = () => (existsSync(kept) ? readFileSync(kept, 'utf8') : '');

  it('are made where there are none, and the word of the deploy is another one each time', async () => {
    const none = { 'functions:secrets:get': 'HTTP Error: 404, Secret not found' };
    const { out } = await prepare(none);
    expect(out.trim()).toMatch(/^[\w-]{43}$/);
    expect(stored()).toBe(`YOUTUBE_KEY=none\nSET_UP_WORD=${out.trim()}\n`);
    rmSync(kept);
    expect((await prepare(none)).out).not.toBe(out);
  });

  it('stay as they are where they are, and where nobody can tell', async () => {
    expect((await prepare({ 'functions:secrets:access': word })).out.trim()).toBe(word);
    const address = 'https://secretmanager.googleapis.com/v1/projects/404040/secrets/YOUTUBE_KEY/versions';
    for (const refusal of [
      'HTTP Error: 403, The caller does not have permission',
      'socket hang up',
      `Failed to make request to ${address}`,
      `Request to ${address} had HTTP Error: 503, try later`,
    ]) {
      expect((await prepare({ 'functions:secrets:get': refusal })).ended).toBe(false);
    }
    expect(stored()).toBe('');
  });
});

it('tells the state of the project to deploys alone', () => {
  vi.stubEnv('SET_UP_WORD', 'w');
  expect([undefined, '', 'x', 'w'].map((word) => isDeploy(word))).toEqual([false, false, false, true]);
  vi.stubEnv('SET_UP_WORD', '');
  expect(isDeploy('')).toBe(false);
  vi.unstubAllEnvs();
});
