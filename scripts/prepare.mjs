// Prepares the machine for every command: installs the packages and, for tests, Chromium. Needs only Node itself.
import { execFileSync, spawn, spawnSync } from 'node:child_process';
import { accessSync, constants, existsSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { delimiter, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));

// Angular merges small chunks: half the requests, and a tenth less to load before the first screen.
process.env.NG_BUILD_OPTIMIZE_CHUNKS ??= 'true';

/**
 * Ends a child process when this process ends, even after a crash or a `kill -9`: the system then closes the pipe to a
 * guard shell, which kills the child.
 */
export function endWithThis(child, { group = false } = {}) {
  if (!child.pid) return;
  const target = String(group ? -child.pid : child.pid);
  // In its own session, so that neither Ctrl+C nor a closed terminal ends the shell.
  const options = { stdio: ['pipe', 'ignore', 'ignore'], detached: true };
  const guard = spawn('sh', ['-c', 'read -r _; kill -s TERM -- "$0"', target], options);
  guard.unref();
  guard.stdin.unref();
  child.once('exit', () => guard.kill('SIGKILL'));
}

/** Installs the packages of a folder if they are missing or its lock file has changed. */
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

/** Like Node, finds a dependency in the package's own `node_modules`, or in the nearest one above. */
function placeOf(name, user, packages) {
  const place = `${user && `${user}/`}node_modules/${name}`;
  if (user === '' || packages[place]) return place;
  return placeOf(name, user.slice(0, Math.max(0, user.lastIndexOf('/node_modules/'))), packages);
}

/** Whether npm skips a package on this platform. A package skipped by an older Node because of `engines` is still needed. */
const isForOthers = ({ os = process.platform, cpu = process.arch, libc }) =>
  libc !== undefined || !os.includes(process.platform) || !cpu.includes(process.arch);

const noChromium = 'No Chromium found. Install one, or name it in CHROME_BIN.';

// Tests prefer the headless shell, which needs half the resources. Benchmarks use the full browser, as users do.
const forTests = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
const asPeopleHave = forTests.slice(1);

const findChromium = (browsers) => process.env.CHROME_BIN || findProgram(browsers);

function findProgram(names) {
  for (const folder of (process.env.PATH ?? '').split(delimiter)) {
    for (const name of names) {
      try {
        accessSync(join(folder, name), constants.X_OK);
        return join(folder, name);
      } catch {
        // This folder has no such program.
      }
    }
  }
  return undefined;
}

/** Returns the path of Chromium and installs it if it is missing. `whole` requires the full browser. */
export function ensureChromium({ whole = false } = {}) {
  const browsers = whole ? asPeopleHave : forTests;
  const found = findChromium(browsers);
  if (found) return found;
  console.log('Installing Chromium…');
  return hasApt() ? installWithApt(browsers) : installWithPlaywright();
}

const hasApt = () => spawnSync('apt-get', ['--version'], { stdio: 'ignore' }).status === 0;

function apt(...args) {
  const [command, ...rest] = [...(process.getuid?.() === 0 ? [] : ['sudo']), 'apt-get', ...args];
  return spawnSync(command, rest, { stdio: 'inherit' }).status === 0;
}

function installWithApt(browsers) {
  // Older systems have no package for the headless shell.
  apt('update');
  if (!apt('install', '-y', browsers[0])) apt('install', '-y', 'chromium');
  const installed = findChromium(browsers);
  if (!installed) throw new Error(noChromium);
  return installed;
}

/** For macOS and Linux systems without apt. Playwright downloads Chromium only once. */
function installWithPlaywright() {
  if (spawnSync('playwright', ['install', 'chromium'], { cwd: root, stdio: 'inherit' }).status !== 0) {
    throw new Error(noChromium);
  }
  return createRequire(import.meta.url)('playwright').chromium.executablePath();
}

/**
 * Returns the command that starts the driver of WebKit, the engine of iPhones, and installs it if it is missing. Returns
 * undefined where that fails. On Linux, WebKit needs a screen: Xvfb is one in memory.
 */
export function ensureWebKit() {
  if (process.platform === 'darwin') return ['safaridriver'];
  const isInstalled = () => findProgram(['WebKitWebDriver']) && findProgram(['xvfb-run']);
  if (!isInstalled() && hasApt()) {
    console.log('Installing WebKit…');
    apt('update');
    apt('install', '-y', 'webkit2gtk-driver', 'xvfb', 'xauth');
  }
  return isInstalled() ? ['xvfb-run', '--auto-servernum', 'WebKitWebDriver'] : undefined;
}
