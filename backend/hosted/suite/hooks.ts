// The test hooks of the local backend that `tests/club.ts` uses, for the emulators.
import { getAuth } from 'firebase-admin/auth';
import { getFirestore, type DocumentSnapshot } from 'firebase-admin/firestore';

import { plainDocument, storedFields } from '../../hooks/hook.routes';
import { mailsPage } from '../../mails/mail.routes';
import { keepRecords } from '../../records/records';
import { isSeed, type SeedName } from '../../seeds/seeds';
import type { World } from '../../world';
import { storedOf, transact } from '../firestore';
import { accounts } from '../services';
import { allowPage, type Hooks } from './proxy';

/** The body of a request by a test; not validated. */
type Body = any; // eslint-disable-line @typescript-eslint/no-explicit-any

const httpOf: Readonly<Record<string, number>> = {
  'permission-denied': 403,
  'resource-exhausted': 429,
  unavailable: 503,
  internal: 500,
};

export function hooks(projectId: string, reset: (seed: SeedName) => Promise<World>): Hooks {
  const database = getFirestore();
  /** The errors that the next calls of a function return, by its name. */
  const failures = new Map<string, string[]>();
  let files: World | undefined;

  const sent = async (collection: string): Promise<Body[]> =>
    (await database.collection(collection).get()).docs
      .map((one) => plainOf(one)?.data as Body)
      .sort((a, b) => (a.sentAt < b.sentAt ? -1 : 1));
  const readMails = async () => [...(await sent('sentMails')), ...(await serviceMails(projectId))];

  const hook = async (method: string, path: string, body: Body): Promise<unknown> => {
    const [kind = '', ...rest] = path.split('/');
    const place = rest.join('/');
    switch (`${method} ${kind}`) {
      case 'POST reset':
        if (!isSeed(body.seed)) throw new Error(`Unknown seed "${body.seed}".`);
        failures.clear();
        files = await reset(body.seed);
        return {};
      case 'GET documents':
        return plainOf(await database.doc(place).get());
      case 'PUT documents':
        // Writes the document with all derived rows, as a server function does, so that a page finds both immediately.
        await transact(database, accounts, (world, draft) => {
          draft.set(place, storedFields(body));
          keepRecords(draft, world);
        });
        return;
      case 'GET collections':
        return (await database.collection(place).get()).docs.map(plainOf);
      case 'PATCH accounts': {
        const { claims, ...changes } = body;
        if (claims) await getAuth().setCustomUserClaims(place, claims);
        return void (await getAuth().updateUser(place, changes));
      }
      case 'GET pushes':
        return sent('sentPushes');
      case 'GET mails':
        return readMails();
      case 'POST fail':
        if (body.call === 'upload') files?.failNext('upload', body.code, body.times ?? 1);
        else failures.set(body.call, Array(body.times ?? 1).fill(body.code));
        return {};
    }
    return undefined;
  };

  const respond: Hooks['answer'] = (asked, response) => {
    const { method, body } = asked;
    const { pathname } = new URL(`http://localhost${asked.path}`);
    const send = (status: number, reply: unknown) =>
      response
        .writeHead(status, { 'Content-Type': 'application/json', ...allowPage(asked.origin) })
        .end(JSON.stringify(reply));
    const failure = method === 'POST' && failures.get(pathname.split('/').at(-1)!)?.shift();
    if (failure) {
      const status = failure.toUpperCase().replaceAll('-', '_');
      send(httpOf[failure] ?? 400, { error: { status, message: failure } });
    } else if (pathname === '/mails') {
      readMails()
        .then((mails) => response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' }).end(mailsPage(mails)))
        .catch((error: unknown) => send(500, { error: String(error) }));
    } else if (pathname.startsWith('/__local/')) {
      hook(method, decodeURIComponent(pathname.slice('/__local/'.length)), JSON.parse(body.toString() || '{}'))
        .then((found) => (found === undefined && method === 'GET' ? send(404, {}) : send(200, found ?? {})))
        .catch((error: unknown) => send(500, { error: String(error) }));
    } else return false;
    return true;
  };

  /** A write that the rules always refuse. A commit that contains it fails as a whole. */
  const forbidden = `{"update":{"name":"projects/${projectId}/databases/(default)/documents/nobody/writes","fields":{}}},`;
  const change: Hooks['change'] = ({ path, body }) => {
    const text = path.includes(':commit') && failures.get('commit')?.length ? body.toString() : '';
    if (!text.includes('"writes":[{')) return body;
    failures.get('commit')!.shift();
    return Buffer.from(text.replace('"writes":[', `"writes":[${forbidden}`));
  };
  return { answer: respond, change };
}

/** Returns the mails that confirm a new address. The authentication service sends these itself. */
async function serviceMails(projectId: string): Promise<Body[]> {
  const codes = `http://${process.env['FIREBASE_AUTH_EMULATOR_HOST']}/emulator/v1/projects/${projectId}/oobCodes`;
  const { oobCodes }: Body = await (await fetch(codes)).json();
  return oobCodes
    .filter(({ requestType }: Body) => requestType === 'VERIFY_AND_CHANGE_EMAIL')
    .map(({ newEmail, oobCode }: Body) => ({
      to: newEmail,
      kind: 'verifyAndChangeEmail',
      link: `http://localhost/auth/action?mode=verifyAndChangeEmail&oobCode=${oobCode}`,
    }));
}

function plainOf(snapshot: DocumentSnapshot) {
  const document = storedOf(snapshot);
  return document && plainDocument(document);
}
