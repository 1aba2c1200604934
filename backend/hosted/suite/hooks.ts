// The hooks of the local backend that browser tests use (`tests/club.ts`), over the emulators.
import { getAuth } from 'firebase-admin/auth';
import { getFirestore, Timestamp, type DocumentSnapshot } from 'firebase-admin/firestore';

import { isSeed, type SeedName } from '../../seeds/seeds';
import type { World } from '../../world';
import { allowPage, type Hooks } from './one-port';
import { noteQueries, unservedQueries } from './queries';

/** What a test asks for. It is ours, so nobody checks it. */
type Body = any; // eslint-disable-line @typescript-eslint/no-explicit-any

const httpOf: Readonly<Record<string, number>> = {
  'permission-denied': 403,
  'resource-exhausted': 429,
  unavailable: 503,
  internal: 500,
};

export function hooks(projectId: string, reset: (seed: SeedName) => Promise<World>): Hooks {
  const database = getFirestore();
  /** By the name of a function: what its next calls fail with. */
  const failures = new Map<string, string[]>();
  let files: World | undefined;

  const hook = async (method: string, path: string, body: Body): Promise<unknown> => {
    const [kind = '', ...rest] = path.split('/');
    const place = rest.join('/');
    switch (`${method} ${kind}`) {
      case 'POST reset':
        if (!isSeed(body.seed)) throw new Error(`There is no seed "${body.seed}".`);
        failures.clear();
        files = await reset(body.seed);
        return {};
      case 'GET documents': {
        const document = await database.doc(place).get();
        return document.exists ? plainDocument(document) : undefined;
      }
      case 'PUT documents':
        return void (await database.doc(place).set(storedFields(body)));
      case 'GET collections':
        return (await database.collection(place).get()).docs.map(plainDocument);
      case 'PATCH accounts': {
        const { claims, ...changes } = body;
        if (claims) await getAuth().setCustomUserClaims(place, claims);
        return void (await getAuth().updateUser(place, changes));
      }
      case 'GET pushes':
      case 'GET mails': {
        const sent = await database.collection(kind === 'mails' ? 'sentMails' : 'sentPushes').get();
        const own = sent.docs
          .map((one) => plainDocument(one).data as Body)
          .sort((a, b) => (a.sentAt < b.sentAt ? -1 : 1));
        return kind === 'mails' ? [...own, ...(await serviceMails(projectId))] : own;
      }
      case 'GET indexes':
        return unservedQueries();
      case 'POST fail':
        if (body.call === 'upload') files?.failNext('upload', body.code, body.times ?? 1);
        else failures.set(body.call, Array(body.times ?? 1).fill(body.code));
        return {};
    }
    return undefined;
  };

  const respond: Hooks['answer'] = (asked, response) => {
    noteQueries(asked);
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
    } else if (pathname.startsWith('/__local/')) {
      hook(method, decodeURIComponent(pathname.slice('/__local/'.length)), JSON.parse(body.toString() || '{}'))
        .then((found) => (found === undefined && method === 'GET' ? send(404, {}) : send(200, found ?? {})))
        .catch((error: unknown) => send(500, { error: String(error) }));
    } else return false;
    return true;
  };

  /** One write more, where nobody may write: the rules refuse the whole commit. */
  const forbidden = `{"update":{"name":"projects/${projectId}/databases/(default)/documents/nobody/writes","fields":{}}},`;
  const change: Hooks['change'] = ({ path, body }) => {
    const text = path.includes(':commit') && failures.get('commit')?.length ? body.toString() : '';
    if (!text.includes('"writes":[{')) return body;
    failures.get('commit')!.shift();
    return Buffer.from(text.replace('"writes":[', `"writes":[${forbidden}`));
  };
  return { answer: respond, change };
}

/** The one mail that the accounts service sends itself: to a new address. */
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

const plainDocument = (one: DocumentSnapshot) => ({ id: one.id, data: plain(one.data()) });

function plain(value: unknown): unknown {
  if (value instanceof Timestamp) return value.toDate().toISOString();
  if (Array.isArray(value)) return value.map(plain);
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([name, inner]) => [name, plain(inner)]));
}

/** JSON has no times: these fields are the ones by which the database orders. */
const storedFields = (fields: object): Record<string, unknown> =>
  Object.fromEntries(
    Object.entries(fields).map(([name, value]) => [
      name,
      typeof value === 'string' && /^firestore.*At$/.test(name)
        ? Timestamp.fromDate(new Date(value))
        : typeof value === 'object' && value !== null && !Array.isArray(value)
          ? storedFields(value)
          : value,
    ]),
  );
