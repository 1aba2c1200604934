// What a Firebase project needs before Tovalo can be brought there. Each thing that is missing is told in a sentence.
import { spawnSync } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import { root } from './prepare.mjs';

const [program, ...programArgs] = (process.env.TOVALO_FIREBASE_TOOLS ?? 'npx --yes firebase-tools@15').split(' ');

/** Runs a command of the vendor's tool, which talks to the person at the keyboard, and answers its exit code. */
export const runTool = (...args) =>
  spawnSync(program, [...programArgs, ...args], { cwd: root, stdio: 'inherit' }).status;

/** Asks the tool for something. A refusal is thrown with its reason. */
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
    throw new Error(stderr.trim() || stdout.trim() || `"${args.join(' ')}" was not answered.`);
  }
  if (answer.status !== 'success') throw new Error(String(answer.error));
  return answer.result;
}

export const mailServerHint =
  '{"host": "smtp.example.com", "port": 465, "user": "…", "password": "…", "from": "Tovalo <clube@example.com>"}';

/** Answers the values of the project's web app, and what is still missing. */
export function checkProject(project) {
  const console_ = `https://console.firebase.google.com/project/${project}`;
  const missing = [];

  let found;
  try {
    found = ask('projects:list').find(({ projectId }) => projectId === project);
  } catch (error) {
    const isStranger = /authenticat|login/i.test(error.message);
    const sentence = isStranger ? 'Nobody is signed in: run "npx firebase-tools login".' : error.message;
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
      missing.push(`Nobody carries the mails yet: run "${command}" and enter, in one line, ${mailServerHint}`);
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
        `The database lies in "${locationId}", the functions run in "europe-west1", and a database can't move: take a new project.`,
      );
    }
  } catch ({ message }) {
    // Where there is none yet, the deploy makes it, as `firebase.json` says.
    const isNone = isMissing(message) || /does not exist|has not been used|is disabled/i.test(message);
    if (!isNone) missing.push(`The database can't be looked at: ${message}`);
  }

  let app;
  try {
    app = appOf(project);
    if (!app.storageBucket) missing.push(`Pictures have no place yet: press "Get started" at ${console_}/storage.`);
  } catch ({ message }) {
    missing.push(`The project's web app can't be looked at: ${message}`);
  }
  return { missing, app, account: `${found.projectNumber}-compute@developer.gserviceaccount.com` };
}

/** Failures name the address that was asked, and a project's id or number may hold a 404 as well. */
const isMissing = (message) => /HTTP Error: 404\b/.test(message);

/** Any other refusal is thrown: it says nothing about the secret, and what is there must stay. */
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
 * Functions only start when all their secrets are there, and not every club shows its broadcasts. Answers the word by
 * which `set_up` knows a deploy: whoever may read the project's secrets may deploy, too.
 */
export function prepareSecrets(project) {
  ensureSecret('YOUTUBE_KEY', 'none', project);
  ensureSecret('SET_UP_WORD', randomBytes(32).toString('base64url'), project);
  // As JSON the tool keeps the value to itself.
  const args = [...programArgs, 'functions:secrets:access', 'SET_UP_WORD', '--project', project];
  const { stdout, stderr } = spawnSync(program, args, { cwd: root, encoding: 'utf8' });
  const word = stdout?.trim().split('\n').at(-1);
  if (!/^[\w-]{43}$/.test(word ?? ''))
    throw new Error(stderr?.trim() || 'SET_UP_WORD is not what a deploy has stored.');
  return word;
}

/** The values by which the web app finds its project; the first time, the app is registered there. */
function appOf(project) {
  const [app] = ask('apps:list', 'WEB', '--project', project);
  const { appId } = app ?? ask('apps:create', 'WEB', 'Tovalo', '--project', project);
  return ask('apps:sdkconfig', 'WEB', appId, '--project', project).sdkConfig;
}
