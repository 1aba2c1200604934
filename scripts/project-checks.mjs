// Checks what a Firebase project needs before a deploy, and describes each missing thing in a sentence.
import { spawnSync } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import { root } from './prepare.mjs';

const [program, ...programArgs] = (process.env.TOVALO_FIREBASE_TOOLS ?? 'npx --yes firebase-tools@15').split(' ');

/** Runs a command of Firebase's tool interactively and returns its exit code. */
export const runTool = (...args) =>
  spawnSync(program, [...programArgs, ...args], { cwd: root, stdio: 'inherit' }).status;

/** Runs a command of Firebase's tool and returns its JSON result. Throws if the command fails. */
function ask(...args) {
  return askWith('', ...args);
}

function askWith(input, ...args) {
  const { stdout, stderr, error } = spawnSync(program, [...programArgs, ...args, '--json'], {
    cwd: root,
    input,
    encoding: 'utf8',
    maxBuffer: 64 * 1024 * 1024,
  });
  if (error) throw error;
  let answer;
  try {
    answer = JSON.parse(stdout.slice(stdout.indexOf('{')));
  } catch {
    throw new Error(stderr.trim() || stdout.trim() || `"${args.join(' ')}" returned no result.`);
  }
  if (answer.status !== 'success') throw new Error(String(answer.error));
  return answer.result;
}

export const mailServerHint =
  '{"host": "smtp.example.com", "port": 465, "user": "…", "password": "…", "from": "Tovalo <clube@example.com>"}';

/** Returns the settings of the project's web app, and a list of what is still missing. */
export function checkProject(project) {
  const console_ = `https://console.firebase.google.com/project/${project}`;
  const missing = [];

  let found;
  try {
    found = ask('projects:list').find(({ projectId }) => projectId === project);
  } catch (error) {
    const isStranger = /authenticat|login/i.test(error.message);
    const sentence = isStranger ? 'You are not signed in: run "npx firebase-tools login".' : error.message;
    return { missing: [...missing, sentence] };
  }
  if (!found) {
    const where = 'https://console.firebase.google.com';
    return {
      missing: [...missing, `You have no project "${project}": create it at ${where}, or sign in as its owner.`],
    };
  }

  try {
    if (!hasSecret('MAIL_SERVER', project)) {
      const command = `npx firebase-tools functions:secrets:set MAIL_SERVER --format json --project ${project}`;
      missing.push(`The mail server is not set: run "${command}" and enter, in one line, ${mailServerHint}`);
    }
  } catch ({ message }) {
    const isFree = /billing|blaze/i.test(message);
    missing.push(
      isFree
        ? `Functions need the plan "Blaze": choose it at ${console_}/usage/details.`
        : `The secrets can't be read: ${message}`,
    );
  }

  try {
    const { locationId } = ask('firestore:databases:get', '(default)', '--project', project);
    if (!/^eur/.test(locationId)) {
      missing.push(
        `The database lies in "${locationId}", but the functions run in "europe-west1". A database can't be moved: create a new project.`,
      );
    }
  } catch ({ message }) {
    // If the database does not exist yet, the deploy creates it (see `firebase.json`).
    const isNone = isMissing(message) || /does not exist|has not been used|is disabled/i.test(message);
    if (!isNone) missing.push(`The database can't be checked: ${message}`);
  }

  let app;
  try {
    app = appOf(project);
    if (!app.storageBucket)
      missing.push(
        `Pictures have no place yet, because Storage is not set up: press "Get started" at ${console_}/storage.`,
      );
  } catch ({ message }) {
    missing.push(`The project's web app can't be read: ${message}`);
  }
  return { missing, app, account: `${found.projectNumber}-compute@developer.gserviceaccount.com` };
}

/** Matches the whole phrase, because error messages contain the URL, and a project id may contain "404". */
const isMissing = (message) => /HTTP Error: 404\b/.test(message);

/** Throws any error other than "not found", so that an existing secret is never overwritten. */
function hasSecret(name, project) {
  try {
    const { secrets } = ask('functions:secrets:get', name, '--project', project);
    return secrets.some(({ state }) => state === 'ENABLED');
  } catch (error) {
    if (isMissing(error.message)) return false;
    throw error;
  }
}

function ensureSecret(name, value, project) {
  if (hasSecret(name, project)) return;
  askWith(value, 'functions:secrets:set', name, '--data-file', '-', '--project', project);
}

/**
 * Creates the missing secrets, because functions only start when all of them exist. Returns the secret that authorises a
 * deploy to call `set_up`.
 */
export function prepareSecrets(project) {
  ensureSecret('YOUTUBE_KEY', 'none', project);
  ensureSecret('SET_UP_WORD', randomBytes(32).toString('base64url'), project);
  // Without `--json`, which omits the value.
  const args = [...programArgs, 'functions:secrets:access', 'SET_UP_WORD', '--project', project];
  const { stdout, stderr } = spawnSync(program, args, { cwd: root, encoding: 'utf8' });
  const word = stdout?.trim().split('\n').at(-1);
  if (!/^[\w-]{43}$/.test(word ?? ''))
    throw new Error(stderr?.trim() || 'SET_UP_WORD does not have the format that a deploy stores.');
  return word;
}

/** The connection settings of the project's web app, which is registered on the first deploy. */
function appOf(project) {
  const [app] = ask('apps:list', 'WEB', '--project', project);
  const { appId } = app ?? ask('apps:create', 'WEB', 'Tovalo', '--project', project);
  return ask('apps:sdkconfig', 'WEB', appId, '--project', project).sdkConfig;
}
