import { initializeApp } from 'firebase-admin/app';
import { getAuth } from 'firebase-admin/auth';
import { FieldPath, getFirestore, type DocumentSnapshot } from 'firebase-admin/firestore';
import { setGlobalOptions } from 'firebase-functions';
import { onDocumentCreated, onDocumentWritten } from 'firebase-functions/firestore';
import { HttpsError, onCall, onRequest } from 'firebase-functions/https';

import type { DocumentChange } from '../documents/documents';
import { BackendError } from '../errors';
import type { Callable } from '../functions/call';
import { callables } from '../functions/callables';
import { invalid, isPayload } from '../functions/payload';
import { waitingMails } from '../mails/waiting-mails';
import { forgetDevice } from '../records/pushes';
import type { SentPush } from '../records/record-world';
import { keepRecords, sources } from '../records/records';
import { storedOf, transact } from './firestore';
import { followsNothing, keepFollowing } from './following';
import type { Work } from './replay';
import { sendWaitingMail } from './send-mail';
import { accounts, emptyFolder, mailSecrets, mailService, sendPushes, takesMails } from './services';
import { appointAdmin, keepRowsAnew, maySign } from './set-up';

initializeApp();
setGlobalOptions({ region: 'europe-west1', maxInstances: 20, memory: '512MiB' });
const database = getFirestore();

/** Stores what the work writes, then does what nobody could take back. */
async function serve<T>(work: Work<T>): Promise<T> {
  const { answer, pushes, folders } = await transact(database, accounts, work);
  const after = await Promise.allSettled([tell(pushes), ...folders.map(emptyFolder)]);
  for (const one of after) if (one.status === 'rejected') console.error('Stored, but then:', one.reason);
  return answer;
}

async function tell(pushes: readonly SentPush[]): Promise<void> {
  const gone = await sendPushes(pushes);
  if (gone.length === 0) return;
  await transact(database, accounts, (_, draft) => {
    for (const push of gone) forgetDevice(draft, push);
  });
}

const callable = (call: Callable) =>
  onCall({ cors: true }, async ({ auth, data, rawRequest }) => {
    const { email = '', email_verified: emailVerified = false } = auth?.token ?? {};
    const caller = auth && { uid: auth.uid, email, emailVerified, claims: auth.token };
    try {
      const payload: unknown = data ?? {};
      if (!isPayload(payload)) throw invalid('Pedido inválido.');
      const answer = await serve((world, draft) => {
        const result = call({ world, caller, data: payload, origin: rawRequest.headers.origin ?? '' });
        keepRecords(draft, world);
        return result;
      });
      return answer ?? null;
    } catch (error) {
      throw error instanceof BackendError ? new HttpsError(error.code, error.message) : error;
    }
  });

/** What keeps failing for an hour is a fault that trying again won't mend. */
const patience = 3_600_000;

async function follow(change: DocumentChange, time: string): Promise<void> {
  if (followsNothing(change)) return;
  if (Date.now() - Date.parse(time) < patience) await serve(keepFollowing(change));
  else console.error(`Gave up keeping what follows from ${change.path}.`);
}

const documentIn = (snapshot: DocumentSnapshot | undefined) => snapshot && storedOf(snapshot);

const keepers = sources.map((source) => [
  `keep_${source.replaceAll('/', '_')}`,
  onDocumentWritten({ document: patternOf(source), retry: true }, ({ document: path, time, data }) =>
    follow({ path, before: documentIn(data?.before), after: documentIn(data?.after) }, time),
  ),
]);

const idsAfter = async (collection: string, id: string, count: number): Promise<string[]> => {
  const all = database.collection(collection).orderBy(FieldPath.documentId()).select().limit(count);
  return (await (id ? all.startAfter(id) : all).get()).docs.map((document) => document.id);
};

/** "users/pushTokens" stands for "users/{a}/pushTokens/{b}". */
function patternOf(source: string): string {
  return source
    .split('/')
    .map((collection, index) => `${collection}/{id${index}}`)
    .join('/');
}

const minute = 60_000;
let found: { readonly signing: string; readonly mails: string; readonly at: number } | undefined;

/** Asked again within a minute it answers the same: nobody should keep the mail server busy with sign-ins. */
async function findings() {
  if (!found || Date.now() - found.at > minute) {
    found = { signing: await maySign(getAuth()), mails: await takesMails(), at: Date.now() };
  }
  return { signing: found.signing, mails: found.mails };
}

/** By the names under which the app calls them, and the service runs them. */
export const functions = {
  ...Object.fromEntries([...callables].map(([name, call]) => [name, callable(call)])),
  ...Object.fromEntries(keepers),
  send_mails: onDocumentCreated(
    { document: `${waitingMails}/{id}`, retry: true, secrets: mailSecrets },
    ({ document }) => sendWaitingMail(document, mailService, serve),
  ),
  /** Each deploy asks until everything is done. It does what the deploy has said, whoever asks. */
  set_up: onRequest(
    { maxInstances: 1, concurrency: 1, timeoutSeconds: 120, secrets: mailSecrets },
    async (_, response) => {
      const { PLATFORM_ADMIN: admin, ROWS_ASKED: asked = '' } = process.env;
      const isDone = await keepRowsAnew({ idsAfter, serve }, serve, asked, Date.now() + minute);
      response.json({
        rows: isDone ? 'ready' : 'going on',
        admin: admin ? await appointAdmin(getAuth(), serve, admin) : 'ready',
        ...(await findings()),
      });
    },
  ),
};
