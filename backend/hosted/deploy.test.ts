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

/**
 * Runs a deploy with a fake command line tool, which stores secrets but deploys nothing. `answers` are the responses of
 * the project; a text is an error message.
 */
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
  const env = { ...process.env, TOVALO_FIREBASE_TOOLS: `node ${tool}` };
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
    'the user is not signed in',
    { 'projects:list': 'Failed to authenticate, have you run firebase login?' },
    'firebase-tools login',
  ],
  ['the user has no access to the project', { 'projects:list': [] }, 'You have no project "my-club"'],
  [
    'the project is on the free plan',
    { 'functions:secrets:get': 'Your project must be on the Blaze plan' },
    'the plan "Blaze"',
  ],
  [
    'there is no mail server',
    { 'functions:secrets:get': 'HTTP Error: 404, Secret not found' },
    'secrets:set MAIL_SERVER',
  ],
  ['reading secrets fails', { 'functions:secrets:get': 'HTTP Error: 503, try later' }, 'HTTP Error: 503'],
  [
    'reading the database settings fails',
    { 'firestore:databases:get': 'HTTP Error: 503, try later' },
    'HTTP Error: 503',
  ],
  ['reading the web app fails', { 'apps:list': 'HTTP Error: 503, try later' }, 'HTTP Error: 503'],
  ['reading a single secret fails', { 'functions:secrets:get YOUTUBE_KEY': 'socket hang up' }, 'socket hang up'],
  [
    'the database is in a distant region',
    { 'firestore:databases:get': { locationId: 'nam5' } },
    'The database lies in "nam5"',
  ],
  [
    'there is no storage bucket',
    { 'apps:sdkconfig': { sdkConfig: { projectId: 'my-club' } } },
    'Pictures have no place yet',
  ],
])('stops with a one-line message if %s', async (_, answers, sentence) => {
  const told = await deploy({ ...ready, ...answers }, 'my-club');
  expect(told).toContain(sentence);
  expect(told.trim().split('\n')).toHaveLength(1);
});

it('rejects invalid project ids and email addresses', async () => {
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

  it('are created if missing, with a random SET_UP_WORD', async () => {
    const none = { 'functions:secrets:get': 'HTTP Error: 404, Secret not found' };
    const { out } = await prepare(none);
    expect(out.trim()).toMatch(/^[\w-]{43}$/);
    expect(stored()).toBe(`YOUTUBE_KEY=none\nSET_UP_WORD=${out.trim()}\n`);
    rmSync(kept);
    expect((await prepare(none)).out).not.toBe(out);
  });

  it('stay unchanged if they exist, or if reading them fails', async () => {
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

it('accepts only the word of the deploy', () => {
  vi.stubEnv('SET_UP_WORD', 'w');
  expect([undefined, '', 'x', 'w'].map((word) => isDeploy(word))).toEqual([false, false, false, true]);
  vi.stubEnv('SET_UP_WORD', '');
  expect(isDeploy('')).toBe(false);
  vi.unstubAllEnvs();
});
