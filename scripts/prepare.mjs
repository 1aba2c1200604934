// What every command needs first, with nothing but Node: the packages, and for tests a Chromium.
import { execFileSync, spawn, spawnSync } from 'node:child_process';
import { accessSync, constants, existsSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { delimiter, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));

// Every build joins its small scripts: half the requests, and a tenth less to load before the first screen.
process.env.NG_BUILD_OPTIMIZE_CHUNKS ??= 'true';

/**
 * Ends a program with this one, however this one ends: the system closes the pipe between this process and the shell that
 * waits for it, even after a crash or a `kill -9`.
 */
export function endWithThis(child, { group = false } = {}) {
  if (!child.pid) return;
  const target = String(group ? -child.pid : child.pid);
  // In a session of its own: neither Ctrl+C nor a closed terminal ends the shell.
  const options = { stdio: ['pipe', 'ignore', 'ignore'], detached: true };
  const guard = spawn('sh', ['-c', 'read -r _; kill -s TERM -- "$0"', target], options);
  guard.unref();
  guard.stdin.unref();
  child.once('exit', () => guard.kill('SIGKILL'));
}

/** Installs the packages of a folder when there are none, or when its lock file has changed since. */
export function ensurePackages(folder) {
  const installed = join(root, folder, 'node_modules/.package-lock.json');
  const wanted = join(root, folder, 'package-lock.json');
  if (existsSync(installed) && samePackages(readJson(wanted), readJson(installed))) return;
  console.log(folder === '.' ? 'Installing the packages…' : 'Installing the Node that Tovalo runs on…');
  execFileSync('npm', ['ci', '--no-audit', '--no-fund'], { cwd: join(root, folder), stdio: 'inherit' });
}

const readJson = (file) => JSON.parse(readFileSync(file, 'utf8'));

const samePackages = ({ packages: wanted }, { packages: present }) =>
  Object.entries(wanted).every(([path, entry]) => {
    if (path !== '' && !present[path]) return entry.optional;
    if (path !== '' && present[path].version !== entry.version) return false;
    return Object.keys({ ...entry.dependencies, ...entry.optionalDependencies }).every((name) => {
      const place = placeOf(name, path, wanted);
      return present[place] || !wanted[place] || isForOthers(wanted[place]);
    });
  });

/** Where a package finds another one: in its own folder, or in the nearest one around it. */
function placeOf(name, user, packages) {
  const place = `${user && `${user}/`}node_modules/${name}`;
  if (user === '' || packages[place]) return place;
  return placeOf(name, user.slice(0, Math.max(0, user.lastIndexOf('/node_modules/'))), packages);
}

/** An older Node also leaves out what only wants a newer one, and that is needed. */
const isForOthers = ({ os = process.platform, cpu = process.arch, libc }) =>
  libc !== undefined || !os.includes(process.platform) || !cpu.includes(process.arch);

const noChromium = 'No Chromium found. Install one, or name it in CHROME_BIN.';

// Without windows it needs half of the machine that the whole one does; people have the whole one.
const forTests = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
const asPeopleHave = forTests.slice(1);

function findChromium(browsers) {
  if (process.env.CHROME_BIN) return process.env.CHROME_BIN;
  for (const folder of (process.env.PATH ?? '').split(delimiter)) {
    for (const name of browsers) {
      try {
        accessSync(join(folder, name), constants.X_OK);
        return join(folder, name);
      } catch {
        // Not here.
      }
    }
  }
  return undefined;
}

/** Answers where Chromium is, and brings Debian's when there is none. */
export function ensureChromium({ whole = false } = {}) {
  const browsers = whole ? asPeopleHave : forTests;
  const found = findChromium(browsers);
  if (found) return found;
  console.log('Installing Chromium…');
  return hasApt() ? installWithApt(browsers) : installWithPlaywright();
}

const hasApt = () => spawnSync('apt-get', ['--version'], { stdio: 'ignore' }).status === 0;

function installWithApt(browsers) {
  const apt = (...args) => {
    const [command, ...rest] = [...(process.getuid?.() === 0 ? [] : ['sudo']), 'apt-get', ...args];
    return spawnSync(command, rest, { stdio: 'inherit' }).status === 0;
  };
  // Older systems have the whole one only.
  apt('update');
  if (!apt('install', '-y', browsers[0])) apt('install', '-y', 'chromium');
  const installed = findChromium(browsers);
  if (!installed) throw new Error(noChromium);
  return installed;
}

/** On a Mac, and on systems of other makers. It stays where Playwright looks for it, and is only fetched once. */
function installWithPlaywright() {
  if (spawnSync('playwright', ['install', 'chromium'], { cwd: root, stdio: 'inherit' }).status !== 0) {
    throw new Error(noChromium);
  }
  return createRequire(import.meta.url)('playwright').chromium.executablePath();
}
