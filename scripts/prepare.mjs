// Prepares the machine for every command: installs the packages and, for tests, Chromium. Needs only Node itself.
import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { accessSync, constants, existsSync, readFileSync, statfsSync } from 'node:fs';
import { createRequire } from 'node:module';
import { delimiter, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));

// Angular merges small chunks: half the requests, and a tenth less to load before the first screen.
process.env.NG_BUILD_OPTIMIZE_CHUNKS ??= 'true';

const parents = String.raw`ps -A -o pid=,ppid= || sed -n 's/^\([0-9]*\) (.*) . \([0-9]*\) .*/\1 \2/p' /proc/[0-9]*/stat`;
const isInTree = 'up = id; while (up > 1 && up != root) up = parent[up]; if (up == root) print id';
const descendants = `{ ${parents}; } | awk -v root="$0" '{ parent[$1] = $2 } END { for (id in parent) { ${isInTree} } }'`;
const endings = {
  process: 'kill -s TERM -- "$0"',
  group: 'kill -s TERM -- "-$0"',
  tree: `kill -s KILL -- $(${descendants})`,
};

/**
 * Ends a child process when this process ends, even after a crash or a `kill -9`: the system then closes the pipe to a
 * guard shell, which ends the child, its process group, or at once all that it has started.
 */
export function endWithThis(child, what = 'process') {
  if (!child.pid) return;
  // In its own session, so that neither Ctrl+C nor a closed terminal ends the shell.
  const options = { stdio: ['pipe', 'ignore', 'ignore'], detached: true };
  const guard = spawn('sh', ['-c', `read -r _; ${endings[what]}`, String(child.pid)], options);
  guard.unref();
  guard.stdin.unref();
  child.once('exit', () => guard.kill('SIGKILL'));
}

/** Installs the packages of a folder if they are missing or its lock file has changed. */
export async function ensurePackages(folder) {
  const installed = join(root, folder, 'node_modules/.package-lock.json');
  const wanted = join(root, folder, 'package-lock.json');
  if (existsSync(installed) && samePackages(readJson(wanted), readJson(installed))) return;
  const { bavail, bsize } = statfsSync(root);
  // On a full disk, npm prints thousands of warnings.
  if (!existsSync(join(root, folder, 'node_modules')) && bavail * bsize < 1e9) {
    giveUp('The disk is too full: the packages need 1 GB, and their cache another 0.5 GB.');
  }
  console.log(folder === '.' ? 'Installing the packages…' : 'Installing the Node that Tovalo runs on…');
  const options = { cwd: join(root, folder), stdio: 'inherit', detached: true };
  // With NODE_ENV=production, npm would leave out the packages that build the app.
  const npm = spawn('npm', ['ci', '--include=dev', '--include=optional', '--no-audit', '--no-fund'], options);
  // After Ctrl+C, npm alone would go on for a minute, and disturb the next installation.
  endWithThis(npm, 'tree');
  const [code] = await once(npm, 'exit');
  if (code === 0) return;
  process.exit(code ?? 1);
}

function giveUp(message) {
  console.error(message);
  process.exit(1);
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
  const found = findChromium(browsers) ?? downloadedChromium();
  if (found) return found;
  if (!hasApt()) return downloadChromium() ?? giveUp('Install Chromium, or set CHROME_BIN.');
  if (!isRoot()) {
    // A download needs no password, but may lack libraries.
    const downloaded = downloadChromium();
    if (downloaded) return downloaded;
    if (!canUseSudo()) giveUp(`${askAdmin('chromium')}, or set CHROME_BIN.`);
  }
  // Older systems have no package for the headless shell.
  if (!install('Chromium', [browsers[0]])) install('Chromium', ['chromium']);
  // Ubuntu has no package for Chromium.
  return findChromium(browsers) ?? downloadChromium('--with-deps') ?? giveUp('Install Chromium, or set CHROME_BIN.');
}

const hasApt = () => findProgram(['apt-get']) !== undefined;
const isRoot = () => process.getuid?.() === 0;
/** `sudo` may exist, but refuse this user. Asked once, because every further command would ask for the password again. */
const canUseSudo = () =>
  spawnSync('sudo', ['-p', 'Password of %p, to install Chromium: ', 'true'], { stdio: 'inherit' }).status === 0;
const askAdmin = (packages) => `Ask an admin to run \`apt-get install ${packages}\``;

/** Installs Debian packages. Returns false if that fails. */
function install(name, packages, sudo = ['sudo']) {
  console.log(`Installing ${name}…`);
  const apt = (...args) => {
    const [command, ...rest] = [...(isRoot() ? [] : sudo), 'apt-get', ...args];
    return spawnSync(command, rest, { stdio: 'inherit' }).status === 0;
  };
  apt('update');
  return apt('install', '-y', ...packages);
}

/** The Chromium that Playwright has downloaded for this version of the project, if it starts. */
function downloadedChromium() {
  const path = createRequire(import.meta.url)('playwright').chromium.executablePath();
  return spawnSync(path, ['--version']).status === 0 ? path : undefined;
}

function downloadChromium(...options) {
  console.log('Downloading Chromium…');
  spawnSync('playwright', ['install', ...options, 'chromium'], { cwd: root, stdio: 'inherit' });
  return downloadedChromium();
}

const webKitPackages = ['webkit2gtk-driver', 'xvfb', 'xauth'];

/**
 * Returns the command that starts the driver of WebKit, the engine of iPhones, or else what the user has to do. Installs
 * it if that needs no password. On Linux, WebKit needs a screen: Xvfb is one in memory.
 */
export function ensureWebKit() {
  if (process.platform === 'darwin') return { command: ['safaridriver'] };
  const isInstalled = () => ['WebKitWebDriver', 'xvfb-run', 'xauth'].every((name) => findProgram([name]));
  const needsNoPassword = () => isRoot() || spawnSync('sudo', ['-n', 'true']).status === 0;
  if (!isInstalled() && hasApt() && needsNoPassword()) install('WebKit', webKitPackages, ['sudo', '-n']);
  if (isInstalled()) return { command: ['xvfb-run', '--auto-servernum', 'WebKitWebDriver'] };
  return { missing: hasApt() ? askAdmin(webKitPackages.join(' ')) : 'Install WebKitWebDriver, xvfb-run and xauth' };
}
