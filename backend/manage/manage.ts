// Changes in a hosted project that no page offers. `npm run manage` lists them, and docs/operations.md explains them.
import { once } from 'node:events';
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { createInterface } from 'node:readline/promises';
import { parseArgs } from 'node:util';

import { initializeApp } from 'firebase-admin/app';
import { getAuth } from 'firebase-admin/auth';
import { getFirestore, type CollectionReference, type Firestore } from 'firebase-admin/firestore';

import type { KnownAccount } from '../accounts/account-world';
import { accounts } from '../hosted/services';
import { mailSettings } from '../mails/waiting-mails';
import { bringBack, documentsOfChannel, documentsOfClub, rebuildRowsOf } from './backup';
import { deleteClub } from './club';
import { changeOwner } from './owner';
import { deleteAgain, deletePerson } from './person';
import { Project, UserError } from './project';

const usage = `npm run manage -- COMMAND [--project=my-project]

  owner CLUB EMAIL                    gives the club to another account
  rows CLUB                           rebuilds what the server derives, after you have changed documents by hand
  delete-club CLUB                    deletes the club with all its data
  delete-person EMAIL                 deletes an account with all its data. Results stay, under another name
  restore-club CLUB DATABASE          brings back what the club has lost since the backup in this database
  restore-channel CHANNEL DATABASE    does the same for one chat channel
  delete-again                        deletes people again after you have imported a whole backup
  mails-a-day NUMBER                  limits the mails of each kind that strangers can cause

CLUB and CHANNEL are ids. Without --project, the project of the last deploy is changed.`;

const root = join(import.meta.dirname, '../..');
const readJson = (path: string): any => JSON.parse(readFileSync(join(root, path), 'utf8')); // eslint-disable-line @typescript-eslint/no-explicit-any -- files of Firebase's tool

function readArguments() {
  try {
    return parseArgs({ options: { project: { type: 'string' } }, allowPositionals: true });
  } catch {
    // Never ignore a misspelt option: the command would change another project.
    throw new UserError(usage);
  }
}

/** Returns the named project, or that of the last deploy. */
function projectId(named: string | undefined): string {
  const deployed: string = readJson('.firebaserc').projects.default;
  const id = named ?? (isInEmulators(deployed) ? '' : deployed);
  if (!id) throw new UserError('Name the project: --project=my-project');
  return id;
}

/** Projects with the prefix "demo-" only exist in the emulators. */
const isInEmulators = (id: string): boolean => id.startsWith('demo-');

/** Uses the emulators that `npm start -- --firebase` has started. */
async function useEmulators(id: string): Promise<void> {
  const config = `dist/suites/${id}/suite.json`;
  const { auth, firestore } = existsSync(join(root, config)) ? readJson(config).emulators : {};
  // The file stays when the emulators stop.
  const isRunning = firestore && (await fetch(`http://127.0.0.1:${firestore.port}`).catch(() => undefined));
  if (!isRunning) throw new UserError('Start the emulators first: npm start -- --firebase');
  process.env['FIREBASE_AUTH_EMULATOR_HOST'] = `127.0.0.1:${auth.port}`;
  process.env['FIRESTORE_EMULATOR_HOST'] = `127.0.0.1:${firestore.port}`;
  process.env['METADATA_SERVER_DETECTION'] = 'none';
}

async function confirm(question: string, expected: string): Promise<void> {
  const terminal = createInterface({ input: process.stdin, output: process.stdout });
  const answer = await Promise.race([
    terminal.question(`${question} Type "${expected}" to go on: `),
    once(terminal, 'close').then(() => ''),
  ]);
  terminal.close();
  if (answer.trim() !== expected) throw new UserError('Nothing was changed.');
}

async function requireClub(database: Firestore, clubId: string): Promise<void> {
  const club = await database.doc(`clubAccounts/${clubId}`).get();
  // The path of a document below a club is not the id of a club.
  if (!club.exists || club.id !== clubId) throw new UserError(`There is no club ${clubId}.`);
}

async function accountOf(email: string): Promise<KnownAccount> {
  const key = `mailto:${email.toLowerCase()}`;
  const account = (await accounts.read([key])).get(key);
  if (!account) throw new UserError(`${email} has no account.`);
  return account;
}

async function copyAll(from: Firestore, to: Firestore): Promise<number> {
  const writer = to.bulkWriter();
  let count = 0;
  const copy = async (collections: readonly CollectionReference[]): Promise<void> => {
    for (const collection of collections) {
      for (const reference of await collection.listDocuments()) {
        const document = await reference.get();
        if (document.exists) void writer.set(to.doc(reference.path), document.data()!);
        count += document.exists ? 1 : 0;
        await copy(await reference.listCollections());
      }
    }
  };
  await copy(await from.listCollections());
  await writer.close();
  return count;
}

async function run(): Promise<string> {
  const { values, positionals } = readArguments();
  const [command = '', first = '', second = ''] = positionals;
  const needed = { owner: 2, 'restore-club': 2, 'restore-channel': 2, 'delete-again': 0 }[command] ?? 1;
  if (positionals.length !== needed + 1) throw new UserError(usage);
  // Without "--" before the command, npm keeps the option for itself.
  const id = projectId(values.project ?? process.env['npm_config_project']);
  if (isInEmulators(id)) await useEmulators(id);
  initializeApp({ projectId: id });
  const database = getFirestore();
  const project = new Project(database, accounts);

  switch (command) {
    case 'owner': {
      await requireClub(database, first);
      const account = await accountOf(second);
      if (!account.emailVerified) throw new UserError(`${second} has not confirmed the address yet.`);
      await project.change((_, draft) => changeOwner(draft, first, account));
      return `${second} owns ${first}.`;
    }
    case 'rows': {
      await requireClub(database, first);
      const aside = await rebuildRowsOf(project, await documentsOfClub(database, first));
      return aside.length > 0 ? `These documents failed: ${aside.join(', ')}` : `The rows of ${first} are up to date.`;
    }
    case 'delete-club': {
      await requireClub(database, first);
      await confirm(`This deletes ${first} in ${id} with all its data.`, first);
      await deleteClub(project, first);
      return `${first} is deleted.`;
    }
    case 'delete-person': {
      const person = await accountOf(first);
      await confirm(`This deletes the account ${first} in ${id} with all its data.`, first);
      await deletePerson(project, person);
      // Last, so that the command can be repeated after a failure.
      await getAuth().deleteUser(person.uid);
      return `${first} is deleted.`;
    }
    case 'restore-club':
    case 'restore-channel': {
      const [backup, find] = [getFirestore(second), command === 'restore-club' ? documentsOfClub : documentsOfChannel];
      const found = await find(backup, first);
      if (found.size === 0) throw new UserError(`The database "${second}" has nothing of ${first}.`);
      const count = await bringBack(database, found);
      await rebuildRowsOf(project, await find(database, first));
      await deleteAgain(project);
      return `${count} of ${found.size} documents were missing and are back.`;
    }
    case 'delete-again':
      return `${await deleteAgain(project)} deleted people have no data.`;
    case 'mails-a-day': {
      if (!/^[1-9]\d*$/.test(first)) throw new UserError(`"${first}" is not a number.`);
      await database.doc(mailSettings).set({ mostADay: Number(first) });
      return `The limit is now ${first} mails of each kind.`;
    }
    case 'copy': {
      // In the emulators, this stands in for a backup.
      if (!isInEmulators(id)) throw new UserError('Only the emulators need this: see "Backups" in docs/operations.md.');
      return `${await copyAll(database, getFirestore(first))} documents are in the database "${first}".`;
    }
    default:
      throw new UserError(usage);
  }
}

// Not with `process.exit`: after a failure, the database's client still has to release its locks.
try {
  console.log(`\n${await run()}\n`);
} catch (error) {
  console.error(error instanceof UserError ? `\n${error.message}\n` : error);
  process.exitCode = 1;
}
