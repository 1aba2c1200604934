// `npm run deploy -- my-project`: all of Tovalo in a Firebase project: rules, indexes, functions and the web app.
// Afterwards `npm run deploy` is enough. `--admin=rui@example.com` lets somebody run the platform, `--rows` has the
// server write all its own rows anew. Other options go to `firebase deploy`, such as `--only hosting`.
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './prepare.mjs';
import { finish } from './processes.mjs';
import { checkProject, prepareSecrets, runTool } from './project-checks.mjs';

/** There are more than sixty functions, and a new project may have room to start twenty at once. */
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
const passedOn = options.filter((option) => !/^--(admin=|rows$)/.test(option));
const aliases = join(root, '.firebaserc');
const project =
  named ?? (existsSync(aliases) ? JSON.parse(readFileSync(aliases, 'utf8')).projects?.default : undefined);

if (!project) fail('Name your Firebase project: npm run deploy -- my-project');
if (!/^[a-z][a-z0-9-]{4,29}$/.test(project)) fail(`"${project}" is not the id of a Firebase project.`);
if (admin && !/^[^\s@=]+@[^\s@]+\.[^\s@]+$/.test(admin)) fail(`"${admin}" is not an email address.`);

console.log(`Looking at ${project}…`);
const { missing, app, account } = checkProject(project);
if (missing.length > 0) fail(...missing);

const word = readWord();
writeFileSync(aliases, `${JSON.stringify({ projects: { default: project } }, undefined, 2)}\n`);
nameProject(app);

for (const script of ['build.mjs', 'build-functions.mjs']) {
  if (await finish('node', [`scripts/${script}`])) fail('The build failed: see above.');
}
const asked = new Date().toISOString();
const settings = {
  ...(admin && { PLATFORM_ADMIN: admin, ADMIN_ASKED: asked }),
  ...(options.includes('--rows') && { ROWS_ASKED: asked }),
};
const lines = Object.entries(settings).map(([name, value]) => `${name}=${value}\n`);
writeFileSync(join(root, 'dist/functions/.env'), lines.join(''));

await deployAll();
await lookBack();

function readWord() {
  try {
    return prepareSecrets(project);
  } catch ({ message }) {
    return fail(`The project's secrets can't be looked after: ${message}`);
  }
}

/**
 * The tool ends with 2 when some functions were not taken: a new project gets rights of its own a little later, and only
 * so many functions can change at once. What is there already is left out of the next try.
 */
async function deployAll() {
  for (let tries = 1; ; tries += 1) {
    const code = runTool('deploy', '--project', project, ...passedOn);
    if (code === 0) return;
    if (code !== 2 || tries === mostTries) fail('Not everything is there: what was refused stands above.');
    console.log('\n  Some functions were not taken. That is usual in a new project: trying again in a minute…\n');
    await pause(60);
  }
}

function pause(seconds) {
  return new Promise((resolve) => setTimeout(resolve, seconds * 1000));
}

/** What the app has to know of its project stands in `src/config`, also for the phone apps. */
function nameProject({ apiKey, authDomain, projectId, storageBucket, messagingSenderId, appId }) {
  const folder = join(root, 'src/config');
  const values = { apiKey, authDomain, projectId, storageBucket, messagingSenderId, appId };
  const lines = Object.entries(values).map(([name, value]) => `    ${name}: '${value}',\n`);
  const declaration = 'export const projectConnection: ProjectConnection | undefined =';
  replaceIn(
    join(folder, 'firebase.config.ts'),
    new RegExp(`${declaration.replace('|', '\\|')}[^;]*;`),
    () => `${declaration} {\n  options: {\n${lines.join('')}  },\n};`,
  );
  // A host of your own stays.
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

/** It takes a new function a while until everybody may call it. */
async function askFunctions(address) {
  for (let tries = 1; tries <= mostTries; tries += 1) {
    if (tries > 1) await pause(20);
    const response = await fetch(address, { headers: { 'X-Set-Up-Word': word } }).catch(() => undefined);
    if (response?.ok) return response.json();
  }
  return undefined;
}

/** The functions say what is still missing, and go on with what takes its time. */
async function lookBack() {
  const address = process.env.TOVALO_SET_UP ?? `https://europe-west1-${project}.cloudfunctions.net/set_up`;
  let state;
  do {
    state = await askFunctions(address);
    if (!state) fail(`Everything is there, but the functions do not answer at ${address}: try again in a minute.`);
    if (state.rows !== 'ready') console.log('The server writes its rows…');
  } while (state.rows !== 'ready');

  const cloud = `https://console.cloud.google.com`;
  const rest = {
    'no service': `Support sessions can't begin yet: turn on ${cloud}/apis/library/iamcredentials.googleapis.com?project=${project}.`,
    'no right': `Support sessions can't begin yet: at ${cloud}/iam-admin/iam?project=${project}, give ${account} the role "Service Account Token Creator".`,
    'no password':
      'No mail leaves: the mail server does not take the user or the password in the secret MAIL_SERVER. Set it again, and deploy.',
    'no answer':
      'No mail leaves: the mail server named in the secret MAIL_SERVER does not answer. Set it again, and deploy.',
  };
  const host = /appWebHost = '(.+)'/.exec(readFileSync(join(root, 'src/config/hosts.config.ts'), 'utf8'))[1];
  console.log(`\n  Tovalo is ready: https://${host}`);
  console.log(`  Whoever runs the platform signs in at https://${host}/platform/login`);
  if (state.admin === 'written') console.log(`  ${admin} gets a mail to choose a password.`);
  for (const finding of [state.signing, state.mails]) if (rest[finding]) console.log(`\n  ${rest[finding]}`);
  console.log();
}
