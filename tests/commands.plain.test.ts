import { execFile, spawn } from 'node:child_process';
import { once } from 'node:events';
import { cpSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { createServer, type AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { promisify } from 'node:util';

import { afterEach, beforeEach, expect, test } from 'vitest';

const scripts = join(import.meta.dirname, '../scripts');
let folder: string;
beforeEach(() => {
  folder = join(mkdtempSync(join(tmpdir(), 'tovalo-commands-')), 'Código de João');
  for (const name of ['run.mjs', 'prepare.mjs']) cpSync(join(scripts, name), join(folder, 'scripts', name));
});
afterEach(() => rmSync(dirname(folder), { recursive: true }));

function write(path: string, text: string): void {
  mkdirSync(dirname(join(folder, path)), { recursive: true });
  writeFileSync(join(folder, path), text, { mode: 0o755 });
}

/** A lock file without packages. */
const lock = '{ "packages": { "": {} } }';

test('runs a command on the project’s Node, although npm has deleted the link to it', async () => {
  for (const place of ['scripts/node', '.']) {
    write(`${place}/package-lock.json`, lock);
    write(`${place}/node_modules/.package-lock.json`, lock);
  }
  write('scripts/node/node_modules/node-for-this-machine/bin/node', '#!/bin/sh\necho the project’s own');
  const { stdout } = await promisify(execFile)(process.execPath, [
    join(folder, 'scripts/run.mjs'),
    'node',
    '--version',
  ]);
  expect(stdout).toBe('the project’s own\n');
});

test('ends an unfinished installation, with all that it has started', async () => {
  write('scripts/node/package-lock.json', lock);
  write(
    'programs/npm',
    `#!/usr/bin/env node
     process.on('SIGINT', () => undefined).on('SIGTERM', () => undefined);
     const options = { detached: true, stdio: 'inherit' };
     require('node:child_process').spawn('sleep', ['60'], options).once('spawn', () => console.log('half done'));`,
  );
  const env = { ...process.env, PATH: `${join(folder, 'programs')}:${process.env['PATH']}` };
  const command = spawn(process.execPath, [join(folder, 'scripts/run.mjs'), 'node'], { env });
  await new Promise<void>((resolve) =>
    command.stdout.on('data', (text) => String(text).includes('half done') && resolve()),
  );
  command.kill('SIGINT');
  // The output closes when no process can write to it any more.
  await once(command, 'close');
}, 30_000);

/** Runs a function of `prepare.mjs` as this user, on a Linux that only has the written programs. */
function ensure(name: 'ensureChromium' | 'ensureWebKit', user: number): Promise<{ stdout: string }> {
  const path = JSON.stringify(join(scripts, 'prepare.mjs'));
  const ask = `import { ${name} } from ${path};
    Object.defineProperty(process, 'platform', { value: 'linux' });
    process.getuid = () => ${user};
    console.log(${name}());`;
  const env = { PATH: join(folder, 'programs'), PLAYWRIGHT_BROWSERS_PATH: join(folder, 'browsers') };
  return promisify(execFile)(process.execPath, ['--input-type=module', '--eval', ask], { env });
}

/** Makes Playwright download a browser that ends with this code, such as 127 if libraries are missing. */
function offerDownload(exitCode: number): void {
  write(
    'programs/playwright',
    `#!/bin/sh
     "${process.execPath}" -e '
       const path = require("${createRequire(import.meta.url).resolve('playwright')}").chromium.executablePath();
       fs.mkdirSync(require("path").dirname(path), { recursive: true });
       fs.writeFileSync(path, "#!/bin/sh\\nexit ${exitCode}", { mode: 0o755 });'`,
  );
}

test.each(['no sudo', 'a sudo that refuses the user'])(
  'says what to do if the downloaded Chromium does not start, with %s',
  async (sudo) => {
    offerDownload(127);
    write('programs/apt-get', '#!/bin/sh\nexit 1');
    if (sudo !== 'no sudo') write('programs/sudo', '#!/bin/sh\necho asked; exit 1');
    await expect(ensure('ensureChromium', 1000)).rejects.toMatchObject({
      code: 1,
      stdout: `Downloading Chromium…\n${sudo === 'no sudo' ? '' : 'asked\n'}`,
      stderr: 'Ask an admin to run `apt-get install chromium`, or set CHROME_BIN.\n',
    });
  },
);

test.each([
  ['for root, if apt has no package for it', 0],
  ['for other users, without sudo', 1000],
])('downloads Chromium once %s', async (_who, user) => {
  offerDownload(0);
  write('programs/apt-get', '#!/bin/sh\nexit 100');
  const downloaded = (await ensure('ensureChromium', user)).stdout.trimEnd().split('\n').at(-1);
  expect(downloaded).toContain(join(folder, 'browsers'));
  expect((await ensure('ensureChromium', user)).stdout).toBe(`${downloaded}\n`);
});

test.each([
  ['installs WebKit if sudo needs no password', '[ "$1" = -n ] && shift && "$@"', "command: [ 'xvfb-run'"],
  ['asks for no password to install WebKit', '[ "$1" = -n ] && exit 1; echo asked', "missing: 'Ask an admin"],
])('%s', async (_title, sudo, expected) => {
  write('programs/sudo', `#!/bin/sh\n${sudo}`);
  const programs = ['WebKitWebDriver', 'xvfb-run', 'xauth'].map((name) => `"${join(folder, 'programs', name)}"`);
  write('programs/apt-get', `#!/bin/sh\nfor name in ${programs.join(' ')}; do /bin/cp "$0" "$name"; done`);
  const { stdout } = await ensure('ensureWebKit', 1000);
  expect(stdout).toContain(expected);
  expect(stdout).not.toContain('asked');
});

test('names other ports if another program uses the port of the app, also on IPv6', async ({ skip }) => {
  const other = createServer().listen(0, '::1');
  await once(other, 'listening').catch(() => skip('This machine has no IPv6.'));
  const { port } = other.address() as AddressInfo;
  const free = await freePort();
  const env = { ...process.env, TOVALO_APP_PORT: String(port), TOVALO_BACKEND_PORT: String(free) };
  const started = promisify(execFile)(process.execPath, [join(scripts, 'start.mjs')], { env });
  const advice = `Port ${port} is in use\\.\\n[^]*TOVALO_APP_PORT=\\d+ TOVALO_BACKEND_PORT=${free} npm start`;
  await expect(started).rejects.toMatchObject({ code: 1, stderr: expect.stringMatching(advice) });
  other.close();
});

async function freePort(): Promise<number> {
  const probe = createServer().listen(0, '127.0.0.1');
  await once(probe, 'listening');
  const { port } = probe.address() as AddressInfo;
  probe.close();
  return port;
}
