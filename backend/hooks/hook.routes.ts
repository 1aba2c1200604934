import type { StoredDocument } from '../documents/documents';
import { isFields, Timestamp, type Fields, type FieldValue } from '../documents/values';
import { BackendError, statusOf, type BackendErrorCode } from '../errors';
import type { LocalRequest, Reply, Route } from '../http/route';
import { laySeed } from '../seeds/cached-seeds';
import { isSeed } from '../seeds/seeds';
import { Usage, type World } from '../world';

type Hook = (world: World, request: LocalRequest) => Reply | Promise<Reply>;

const route = (method: Route['method'], path: string, hook: Hook): Route => ({
  method,
  path: new RegExp(`^/__local/${path}$`),
  answer: (request) => hook(request.world(request.query.get('project')), request),
});

const asked = (what: string) => new BackendError('invalid-argument', what);
const isCode = (code: unknown): code is BackendErrorCode => typeof code === 'string' && Object.hasOwn(statusOf, code);

/** Test hooks that bypass the app. Without `?project=…` they act on the world in which the app runs. */
export const hookRoutes: readonly Route[] = [
  route('POST', 'reset', async (world, request) => {
    const { seed = 'clube' } = await request.json();
    if (!isSeed(seed)) throw asked(`Unknown seed "${String(seed)}".`);
    world.reset();
    laySeed(world, seed);
    return { body: {} };
  }),

  route('GET', 'documents/(?<path>.+)', (world, request) => {
    const document = world.documents.get(request.part('path'));
    if (!document) throw new BackendError('not-found', `There is no document ${request.part('path')}.`);
    return { body: plainDocument(document) };
  }),

  route('PUT', 'documents/(?<path>[^/]+/[^/]+(/[^/]+/[^/]+)*)', async (world, request) => {
    const fields = await request.json();
    world.serve((draft) => draft.set(request.part('path'), storedFields(fields)));
    return { body: {} };
  }),

  route('GET', 'collections/(?<path>.+)', (world, request) => ({
    body: world.documents.list(request.part('path')).map(plainDocument),
  })),

  route('PATCH', 'accounts/(?<uid>[^/]+)', async (world, request) => {
    const account = world.accounts.get(request.part('uid'));
    if (!account) throw new BackendError('not-found', `There is no account ${request.part('uid')}.`);
    const { emailVerified, claims, disabled } = await request.json();
    if (typeof emailVerified === 'boolean') account.emailVerified = emailVerified;
    if (typeof disabled === 'boolean') account.disabled = disabled;
    if (typeof claims === 'object' && claims !== null) account.claims = { ...claims };
    return { body: {} };
  }),

  route('POST', 'playground', async (world, request) => {
    world.playground = String((await request.json())['collection']);
    return { body: {} };
  }),

  route('GET', 'mails', ({ mails }) => ({ body: mails })),
  route('GET', 'pushes', ({ pushes }) => ({ body: pushes })),

  route('POST', 'fail', async (world, request) => {
    const { call, code, times = 1 } = await request.json();
    if (typeof call !== 'string' || !isCode(code)) throw asked('A "call" and a valid error "code" are required.');
    world.failNext(call, code, Number(times));
    return { body: {} };
  }),

  /** Sets how long triggers wait after a write. In the hosted project they always run late. */
  route('POST', 'late-rows', async (world, request) => {
    world.rowsLate = Number((await request.json())['milliseconds']);
    return { body: {} };
  }),

  route('GET', 'usage', ({ usage, liveQueries }) => ({ body: { ...usage, liveQueries: liveQueries.counts() } })),
  /**
   * Resets the counts. Also simulates that some hours have passed: the service then bills the full results of listeners
   * that reconnect.
   */
  route('POST', 'usage/reset', (world) => {
    world.liveQueries.expireInactive();
    world.usage = new Usage();
    return { body: {} };
  }),
];

export const plainDocument = ({ id, fields }: StoredDocument) => ({ id, data: plainValue(fields) });

function plainValue(value: FieldValue): unknown {
  if (value instanceof Timestamp) return value.toDate().toISOString();
  if (Array.isArray(value)) return value.map(plainValue);
  if (!isFields(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([name, inner]) => [name, plainValue(inner)]));
}

export const storedFields = (fields: object): Fields =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, storedValue(name, value)]));

/**
 * Converts a JSON value to a stored value. JSON has no timestamps, but the database sorts by some: texts in these
 * fields are converted back.
 */
function storedValue(name: string, value: unknown): FieldValue {
  if (typeof value === 'string') return /^firestore.*At$/.test(name) ? Timestamp.at(new Date(value)) : value;
  if (Array.isArray(value)) return value.map((item) => storedValue('', item));
  if (typeof value === 'object' && value !== null) return storedFields(value);
  return value as FieldValue;
}
