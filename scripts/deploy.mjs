// `npm run deploy -- my-project` deploys the rules, indexes, functions and web app to a Firebase project. Later,
// `npm run deploy` is enough. `--admin=rui@example.com` adds a platform admin, `--rows` makes the server rebuild all its
// rows. Other options go to `firebase deploy`, such as `--only hosting`.
import { cpSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './prepare.mjs';
import { finish } from './processes.mjs';
import { checkProject, prepareSecrets, runTool } from './project-checks.mjs';

/** There are more than sixty functions, and the quota of a new project may allow twenty per attempt. */
const mostTries = 6;

const fail = (...sentences) => {
  for (const sentence of sentences) console.error(`\n  ${sentence}`);
  console.error();
  process.exit(1);
};

const [named, ...options] = process.argv[2]?.startsWith('--')
  ? [undefined, ...process.argv.slice(2)]
  : process.argv.slice(2);
const admin = options.find((option) => option.startsWith('--admin='))?.slice('--admin='.length) ?? '';
/** Without `--rows`, the server continues a rebuild that was interrupted. With it, all would begin again. */
const again = ['npm run deploy --', named, ...options.filter((option) => option !== '--rows')]
  .filter(Boolean)
  .join(' ');
const passedOn = options.filter((option) => !/^--(admin=|rows$)/.test(option));
const aliases = join(root, '.firebaserc');
const project = named ?? JSON.parse(readFileSync(aliases, 'utf8')).projects.default;

// Before the first deploy, the file names a project of the emulators.
if (project.startsWith('demo-')) fail('Name your Firebase project: npm run deploy -- my-project');
if (!/^[a-z][a-z0-9-]{4,29}$/.test(project)) fail(`"${project}" is not the id of a Firebase project.`);
if (admin && !/^[^\s@=]+@[^\s@]+\.[^\s@]+$/.test(admin)) fail(`"${admin}" is not an email address.`);

console.log(`Checking ${project}…`);
const { missing, app, account } = checkProject(project);
if (missing.length > 0) fail(...missing);

const word = readSetUpWord();
writeFileSync(aliases, `${JSON.stringify({ projects: { default: project } }, undefined, 2)}\n`);
writeProjectConfig(app);

// Before anything is deployed, because a build can fail.
for (const script of ['build-functions.mjs', 'build.mjs']) {
  if (await finish('node', [`scripts/${script}`])) fail('The build failed: see above.');
}
// A deploy takes minutes. Tests that start meanwhile build their own app in the same folder.
const hosted = join(root, 'dist/hosting');
rmSync(hosted, { recursive: true, force: true });
cpSync(join(root, 'dist/tovalo/browser'), hosted, { recursive: true });
const asked = new Date().toISOString();
const settings = {
  ...(admin && { PLATFORM_ADMIN: admin, ADMIN_ASKED: asked }),
  ...(options.includes('--rows') && { ROWS_ASKED: asked }),
};
const lines = Object.entries(settings).map(([name, value]) => `${name}=${value}\n`);
writeFileSync(join(root, 'dist/functions/.env'), lines.join(''));

if (options.some((option) => /^--(only|except)\b/.test(option))) {
  await deployParts();
} else {
  // The rules and the web app need the data as the new functions leave it, and older apps can call new functions.
  await deployParts('--only', 'auth,functions,firestore:indexes');
  await waitForRows('?rows');
  await deployParts('--except', 'auth,functions');
}
await reportState();

function readSetUpWord() {
  try {
    return prepareSecrets(project);
  } catch ({ message }) {
    return fail(`The project's secrets can't be set up: ${message}`);
  }
}

/**
 * Firebase's tool exits with 2 when some functions failed to deploy: the service accounts of a new project may lack their
 * roles at first, and a quota limits changes. The next attempt skips the functions that are already deployed.
 */
async function deployParts(...parts) {
  // By itself, `firebase deploy` would publish what was built last. So `firebase.json` requires this.
  process.env.TOVALO_DEPLOY = 'yes';
  for (let tries = 1; ; tries += 1) {
    const code = runTool('deploy', '--project', project, ...parts, ...passedOn);
    if (code === 0) return;
    if (code !== 2 || tries === mostTries) fail('The deploy is incomplete: see the errors above.');
    console.log('\n  Some functions failed to deploy. That is normal in a new project. Retrying in a minute…\n');
    await pause(60);
  }
}

function pause(seconds) {
  return new Promise((resolve) => setTimeout(resolve, seconds * 1000));
}

/** Writes the project's addresses to `src/config`, for the web app and the phone apps, and to `firebase.json`. */
function writeProjectConfig({ apiKey, authDomain, projectId, storageBucket, messagingSenderId, appId }) {
  const folder = join(root, 'src/config');
  const values = { apiKey, authDomain, projectId, storageBucket, messagingSenderId, appId };
  const lines = Object.entries(values).map(([name, value]) => `    ${name}: '${value}',\n`);
  const declaration = 'export const projectConnection: ProjectConnection | undefined =';
  replaceIn(
    join(folder, 'firebase.config.ts'),
    new RegExp(`${declaration.replace('|', '\\|')}[^;]*;`),
    () => `${declaration} {\n  options: {\n${lines.join('')}  },\n};`,
  );
  // The content policy allows only the functions and files of this project. All projects share the database's address.
  replaceIn(
    join(root, 'firebase.json'),
    /europe-west1-[a-z0-9-]+(?=\.cloudfunctions\.net)/g,
    `europe-west1-${projectId}`,
  );
  replaceIn(join(root, 'firebase.json'), /(?<=googleapis\.com\/v0\/b\/)[a-z0-9.-]+/g, storageBucket);
  // Keep a custom domain.
  replaceIn(
    join(folder, 'hosts.config.ts'),
    /(appWebHost = ')(?:app\.tovalo\.example|[a-z0-9-]+\.web\.app)'/,
    (_, start) => `${start}${projectId}.web.app'`,
  );
}

function replaceIn(file, pattern, replacement) {
  const text = readFileSync(file, 'utf8');
  const replaced = text.replace(pattern, replacement);
  if (replaced !== text) writeFileSync(file, replaced);
}

/** Retries, because a new function becomes public only after a while. */
async function askFunctions(address) {
  for (let tries = 1; tries <= mostTries; tries += 1) {
    if (tries > 1) await pause(20);
    const response = await fetch(address, { headers: { 'X-Set-Up-Word': word } }).catch(() => undefined);
    if (response?.ok) return response.json();
  }
  return undefined;
}

/**
 * Waits until the server has brought the stored data up to date, and shows how far it is. Returns its last answer. With
 * "?rows", it doesn't appoint the platform admin yet.
 */
async function waitForRows(only = '') {
  const address = `${process.env.TOVALO_SET_UP ?? `https://europe-west1-${project}.cloudfunctions.net/set_up`}${only}`;
  for (;;) {
    const state = await askFunctions(address);
    if (!state) fail(`The functions do not respond at ${address}. Run "${again}" in a minute. It continues there.`);
    if (state.rows === 'ready') return state;
    const { pass, done, total } = state.progress;
    console.log(`Bringing the stored data up to date: ${pass}, ${done} of ${total} documents…`);
  }
}

async function reportState() {
  const state = await waitForRows();
  const cloud = `https://console.cloud.google.com`;
  const rest = {
    'no service': `Support sessions can't begin yet: turn on ${cloud}/apis/library/iamcredentials.googleapis.com?project=${project}.`,
    'no right': `Support sessions can't begin yet: at ${cloud}/iam-admin/iam?project=${project}, give ${account} the role "Service Account Token Creator".`,
    'no password':
      'Mails are not sent: the mail server rejects the user or the password in the secret MAIL_SERVER. Correct the secret and deploy again.',
    'no answer':
      'Mails are not sent: the mail server in the secret MAIL_SERVER does not respond. Correct the secret and deploy again.',
  };
  const host = /appWebHost = '(.+)'/.exec(readFileSync(join(root, 'src/config/hosts.config.ts'), 'utf8'))[1];
  console.log(`\n  Tovalo is ready: https://${host}`);
  console.log(`  Platform admins sign in at https://${host}/platform/login`);
  if (state.admin === 'written') console.log(`  ${admin} gets a mail to choose a password.`);
  if (state.admin === 'none') {
    console.log(
      '\n  There is no platform admin yet, so no club can be created: run `npm run deploy -- --admin=you@example.com`.',
    );
  }
  if (state.setAside.length > 0) {
    console.log(`\n  The server could not bring these records up to date: ${state.setAside.join(', ')}.`);
    console.log('  `npx firebase-tools functions:log --only set_up` says why. Then run `npm run deploy -- --rows`.');
  }
  for (const finding of [state.signing, state.mails]) if (rest[finding]) console.log(`\n  ${rest[finding]}`);
  console.log();
}
