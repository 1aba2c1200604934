import { randomUUID } from 'node:crypto';

import { initializeApp } from 'firebase-admin/app';
import { getFirestore, type Firestore } from 'firebase-admin/firestore';
import { afterAll, afterEach, expect, inject, vi } from 'vitest';

import type { KnownAccount } from '../accounts/account-world';
import type { StoredDocument } from '../documents/documents';
import type { Fields } from '../documents/values';
import { BackendError } from '../errors';
import { clearAway } from '../hosted/clear-away';
import { fromHosted, toHosted, transact, type Accounts } from '../hosted/firestore';
import type { Work } from '../hosted/replay';
import { newMails, noteSentMail } from '../mails/waiting-mails';
import { newRemovals } from '../removals/removals';
import { keepRecords } from '../records/records';
import { answering } from '../testing/document-emulator';
import type { World } from '../world';
import type { ReceivedCall } from './call';
import { callables } from './callables';
import { sampleChannel } from './clubs/channel-videos';

type Documents = ReadonlyMap<string, StoredDocument>;

/** A call that the local backend has answered, with the state before and after. */
interface Answered {
  readonly name: string;
  readonly call: ReceivedCall;
  readonly now: Date;
  readonly accounts: readonly KnownAccount[];
  readonly before: Documents;
  readonly after: Documents;
  readonly outcome: string;
}

const address = inject('hostedDatabase');
const answered: Answered[] = [];
let compared = 0;
let database: Firestore | undefined;
/** The current documents in the hosted database. */
const held = new Map<string, Fields>();

/** Calls the function locally. After the test, the same call must have the same result on the hosted database. */
export function callBoth(world: World, name: string, call: ReceivedCall): unknown {
  const run = () => callables.get(name)?.({ ...call, world });
  if (!address) return run();
  const pushCount = world.pushes.length;
  const given = { name, call, now: new Date(), accounts: structuredClone(world.accounts.all()), before: all(world) };
  const note = (outcome: string) => answered.push({ ...given, after: all(world), outcome });
  try {
    const answer = run();
    note(plain([answer ?? null, world.pushes.slice(pushCount)]));
    return answer;
  } catch (error) {
    note(refusalOf(error));
    throw error;
  }
}

const all = ({ documents }: World): Documents => new Map(documents.all().map((one) => [one.path, one]));

afterEach(async () => {
  for (const one of answered.splice(0)) await compare(one);
}, 120_000);

afterAll(() => {
  console.log(
    address
      ? `${compared} function calls had the same result on the hosted database's emulator.`
      : "The hosted database's emulator is not installed: function tests used only the local backend.",
  );
});

async function compare({ name, call, now, accounts, before, after, outcome }: Answered): Promise<void> {
  database ??= await openDatabase();
  await bring(database, before);
  const there = await answerThere(database, accountsOf(accounts), now, name, call);
  const changed = [...new Set([...before.keys(), ...after.keys()])].filter(
    (path) => before.get(path)?.fields !== after.get(path)?.fields,
  );
  const paths = [...new Set([...changed, ...there.paths])];
  const stored = paths.length > 0 ? await database.getAll(...paths.map((path) => database!.doc(path))) : [];
  // Makes `bring` write these documents again before the next call.
  for (const path of paths) held.set(path, {});
  const documents = stored.flatMap((one) => (one.exists ? plain([one.ref.path, fromHosted(one.data())]) : []));
  const expected = paths.flatMap((path) => (after.has(path) ? plain([path, after.get(path)!.fields]) : []));
  expect({ outcome: there.outcome, documents: documents.sort() }, `${name} on the hosted database`).toEqual({
    outcome,
    documents: expected.sort(),
  });
  compared += 1;
}

async function openDatabase(): Promise<Firestore> {
  await answering(address);
  process.env['FIRESTORE_EMULATOR_HOST'] = address;
  return getFirestore(initializeApp({ projectId: `demo-${randomUUID()}` }));
}

async function bring(database: Firestore, documents: Documents): Promise<void> {
  const batch = database.batch();
  for (const [path, { fields }] of documents) {
    if (held.get(path) !== fields) batch.set(database.doc(path), toHosted(fields) as object);
  }
  for (const path of held.keys()) if (!documents.has(path)) batch.delete(database.doc(path));
  await batch.commit();
  held.clear();
  for (const [path, { fields }] of documents) held.set(path, fields);
}

const accountsOf = (known: readonly KnownAccount[]): Accounts => ({
  read: async (keys) =>
    new Map(
      keys.flatMap((key) => {
        const account = known.find(({ uid, email }) => key === uid || key === `mailto:${email}`);
        return account ? [[key, account]] : [];
      }),
    ),
  async make(wish) {
    if (!wish.startsWith('channel ')) return randomUUID().replaceAll('-', '');
    const { page, origin } = JSON.parse(wish.slice('channel '.length));
    return JSON.stringify(sampleChannel(page, origin));
  },
});

/** Runs the function like the hosted project, including its triggers. */
async function answerThere(
  database: Firestore,
  accounts: Accounts,
  now: Date,
  name: string,
  call: ReceivedCall,
): Promise<{ outcome: string; paths: readonly string[] }> {
  vi.useFakeTimers({ toFake: ['Date'], now });
  try {
    const { answer, pushes, changes } = await transact(database, accounts, (world, draft) => {
      const result = callables.get(name)?.({ ...call, world });
      keepRecords(draft, world);
      return result;
    });
    for (const { path } of newMails(changes)) {
      await transact(database, accounts, (_, draft) => noteSentMail(draft, path));
    }
    for (const { path } of newRemovals(changes)) {
      const serve = async <T>(work: Work<T>) => (await transact(database, accounts, work)).answer;
      const clearing = { serve, emptyFolder: async () => undefined, isTimeUp: () => false };
      await clearAway(await database.doc(path).get(), clearing);
    }
    return { outcome: plain([answer ?? null, pushes]), paths: changes.map(({ path }) => path) };
  } catch (error) {
    return { outcome: refusalOf(error), paths: [] };
  } finally {
    vi.useRealTimers();
  }
}

const refusalOf = (error: unknown): string =>
  error instanceof BackendError ? `${error.code}: ${error.message}` : `a fault: ${String(error)}`;

/**
 * Converts a value to text with sorted fields, without values that differ in each run: ids, times, hashes and secrets.
 */
const plain = (value: unknown): string =>
  JSON.stringify(value, (_, inner: unknown) =>
    typeof inner === 'object' && inner !== null && !Array.isArray(inner)
      ? Object.fromEntries(Object.entries(inner).sort(([a], [b]) => (a < b ? -1 : 1)))
      : inner,
  )
    .replace(/[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}|\b[0-9a-f]{32}\b/g, '(id)')
    .replace(/\d{4}-\d\d-\d\dT[\d:.]+Z|"nanos":\d+,"seconds":\d+|(?<!\d)\d{13}(?!\d)/g, '(time)')
    .replace(/"(m\d+|anew)":"[0-9a-f]{8}"/g, '"$1":"(mark)"')
    .replace(/"(handoffDigest|handoffCode|redeemedBy|customToken)":"[^"]+"/g, '"$1":"(secret)"');
