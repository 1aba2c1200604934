import { initializeApp } from 'firebase-admin/app';
import { getAuth } from 'firebase-admin/auth';
import { getFirestore, type DocumentSnapshot } from 'firebase-admin/firestore';
import { setGlobalOptions } from 'firebase-functions';
import { onDocumentCreated, onDocumentWritten, onDocumentWrittenWithAuthContext } from 'firebase-functions/firestore';
import { HttpsError, onCall, onRequest } from 'firebase-functions/https';
import { onSchedule } from 'firebase-functions/scheduler';
import { onObjectFinalized } from 'firebase-functions/storage';

import { BackendError } from '../errors';
import { checkUpload, noteUpload, uploads } from '../files/unused-files';
import type { Callable } from '../functions/call';
import { callables } from '../functions/callables';
import { networkOf } from '../functions/networks';
import { invalid, isPayload } from '../functions/payload';
import { waitingMails } from '../mails/waiting-mails';
import { forgetDevice } from '../records/pushes';
import type { SentPush } from '../records/record-world';
import { newRemovals, removals } from '../removals/removals';
import { keepRecords, sources } from '../records/records';
import { clearAway } from './clear-away';
import { followDueBroadcasts } from './due-broadcasts';
import { idsIn, storedOf, transact } from './firestore';
import { follow, type News } from './following';
import { PeopleWriter } from './people-writer';
import type { Outcome, Work } from './replay';
import { laySampleClub } from './sample-club';
import { sendWaitingMail } from './send-mail';
import {
  accounts,
  eventCollectionTime,
  emptyFolder,
  isDeploy,
  latestVideos,
  mailSecrets,
  mailService,
  originFor,
  secretsOf,
  sendPushes,
  setUpSecrets,
  takesMails,
} from './services';
import { appointAdmin, findAdmin, maySign, rebuildRows } from './set-up';

laySampleClub();
initializeApp();
// New projects have a quota of ten instances. A higher number would make the deploy fail.
setGlobalOptions({ region: 'europe-west1', maxInstances: 10, memory: '512MiB', timeoutSeconds: 120 });
const database = getFirestore();

/** Commits the writes, then sends the pushes, which can't be undone. */
async function store<T>(work: Work<T>): Promise<Outcome<T>> {
  const outcome = await transact(database, accounts, work);
  await send(outcome.pushes).catch((error: unknown) => console.error('Sending pushes failed:', error));
  return outcome;
}

const serve = async <T>(work: Work<T>): Promise<T> => (await store(work)).answer;

async function send(pushes: readonly SentPush[]): Promise<void> {
  const gone = await sendPushes(pushes);
  if (gone.length === 0) return;
  await transact(database, accounts, (_, draft) => {
    for (const push of gone) forgetDevice(draft, push);
  });
}

const callable = (name: string, call: Callable) =>
  onCall({ cors: true, secrets: secretsOf(name) }, async ({ auth, data, rawRequest }) => {
    const { email = '', email_verified: emailVerified = false } = auth?.token ?? {};
    const caller = auth && { uid: auth.uid, email, emailVerified, claims: auth.token };
    try {
      const payload: unknown = data ?? {};
      if (!isPayload(payload)) throw invalid('request');
      const origin = originFor(rawRequest.headers.origin);
      const from = senderOf(rawRequest.headers['x-forwarded-for']);
      const { answer, changes } = await store((world, draft) => {
        const result = call({ world, caller, data: payload, origin, from });
        keepRecords(draft, world);
        return result;
      });
      const isClearing = !(await areGone(newRemovals(changes)));
      return isClearing ? { ...Object(answer), isClearing } : (answer ?? null);
    } catch (error) {
      throw error instanceof BackendError ? new HttpsError(error.code, error.message, error.details) : error;
    }
  });

/** How long a call waits for the removal in the background, in milliseconds. */
const clearingTime = 20_000;

async function areGone(removals: readonly { readonly path: string }[]): Promise<boolean> {
  for (const end = Date.now() + clearingTime; removals.length > 0;) {
    const left = await database.getAll(...removals.map(({ path }) => database.doc(path)));
    if (left.every(({ exists }) => !exists)) return true;
    if (Date.now() > end) return false;
    await new Promise((resolve) => setTimeout(resolve, 500));
  }
  return true;
}

/** The timeout of the background functions, in seconds. Functions that can be resumed stop a minute earlier. */
const longestRun = 540;

async function clear(removal: DocumentSnapshot | undefined): Promise<void> {
  if (!removal?.exists) return;
  const end = Date.now() + (longestRun - 60) * 1000;
  await clearAway(removal, { serve, emptyFolder, isTimeUp: () => Date.now() > end });
}

/** Returns the client's network address. The service appends it to the header, whose other parts can be forged. */
const senderOf = (forwarded: string | readonly string[] = ''): string =>
  networkOf(String(forwarded).split(',').at(-1)?.trim() ?? '');

/**
 * How long events are retried, in milliseconds. The service retries a failed event with a backoff. After an hour, more
 * retries won't help.
 */
const retryTime = 3_600_000;

const people = new PeopleWriter(serve, eventCollectionTime);

async function handleChange(news: News, time: string): Promise<void> {
  if (Date.now() - Date.parse(time) < retryTime) await follow(news, { serve, writePeople: people.write });
  else console.error(`Gave up updating rows after a change of ${news.change.path}.`);
}

const documentIn = (snapshot: DocumentSnapshot | undefined) => snapshot && storedOf(snapshot);

const keepers = sources.map((source) => [
  `keep_${source.replaceAll('/', '_')}`,
  onDocumentWrittenWithAuthContext(
    { document: patternOf(source), retry: true },
    async ({ id, document: path, time, data, authType }) => {
      // Writes by server functions already include the derived rows.
      if (authType === 'service_account') return;
      await handleChange(
        { id, change: { path, before: documentIn(data?.before), after: documentIn(data?.after) } },
        time,
      );
    },
  ),
]);

const count = async (collection: string): Promise<number> =>
  (await database.collection(collection).count().get()).data().count;

/** Converts "users/pushTokens" to "users/{id0}/pushTokens/{id1}". */
function patternOf(source: string): string {
  return source
    .split('/')
    .map((collection, index) => `${collection}/{id${index}}`)
    .join('/');
}

/** How long a call of `set_up` rebuilds rows, in milliseconds. Between the calls, the deploy shows the progress. */
const rebuildTime = 20_000;

const minute = 60_000;
let found: { readonly signing: string; readonly mails: string; readonly at: number } | undefined;

/**
 * Checks whether the project can create tokens and send mails. The result is cached for a minute, to limit sign-ins to
 * the mail server.
 */
async function findings() {
  if (!found || Date.now() - found.at > minute) {
    found = { signing: await maySign(getAuth()), mails: await takesMails(), at: Date.now() };
  }
  return { signing: found.signing, mails: found.mails };
}

export const functions = {
  ...Object.fromEntries([...callables].map(([name, call]) => [name, callable(name, call)])),
  ...Object.fromEntries(keepers),
  clear_removals: onDocumentWritten(
    { document: `${removals}/{id}`, retry: true, timeoutSeconds: longestRun },
    ({ data }) => clear(data?.after),
  ),
  check_uploads: onObjectFinalized({ retry: true }, async ({ data: { name, size, metadata = {} } }) => {
    await serve((_, draft) => noteUpload(draft, { path: name, size: Number(size), metadata }));
    const due = database.collection(uploads).where('checkAt', '<', new Date().toISOString()).limit(20);
    for (const { ref } of (await due.get()).docs) await serve((_, draft) => checkUpload(draft, ref.path));
  }),
  send_mails: onDocumentCreated(
    { document: `${waitingMails}/{id}`, retry: true, secrets: mailSecrets, timeoutSeconds: longestRun },
    ({ document }) => sendWaitingMail(document, mailService, serve),
  ),
  follow_broadcasts: onSchedule(
    { schedule: 'every 5 minutes', maxInstances: 1, secrets: secretsOf('follow_broadcasts') },
    () => followDueBroadcasts(database, serve, latestVideos),
  ),
  /** The deploy calls this function until everything is done. Other callers are rejected. */
  set_up: onRequest(
    { maxInstances: 1, concurrency: 1, timeoutSeconds: 120, secrets: setUpSecrets },
    async (request, response) => {
      if (!isDeploy(request.get('X-Set-Up-Word'))) return void response.status(403).end();
      const { PLATFORM_ADMIN: email, ADMIN_ASKED = '', ROWS_ASKED = '' } = process.env;
      const rows = { idsAfter: idsIn(database), count, serve };
      const { isDone, progress, setAside } = await rebuildRows(rows, serve, ROWS_ASKED, Date.now() + rebuildTime);
      // The mail to the admin links to the web app, which the deploy uploads after the rows are done.
      const isAppointed = email && !('rows' in request.query);
      response.json({
        rows: isDone ? 'ready' : 'going on',
        progress,
        setAside,
        admin: isAppointed
          ? await appointAdmin(getAuth(), serve, { email, asked: ADMIN_ASKED })
          : await findAdmin(serve),
        ...(await findings()),
      });
    },
  ),
};
