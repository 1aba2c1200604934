import { callerOf } from '../accounts/tokens';
import { channelRoutes, type Channel, type Conversation } from '../http/channel';
import { BackendError } from '../errors';
import type { LocalRequest, Reply, Route } from '../http/route';
import type { World } from '../world';
import { checkNewQuery, checkQuery, Listening, tokenOf } from './listen';
import { queryDocuments } from './live-queries';
import { documentQuery, readQuery } from './query';
import { invalid, isJson, listIn, Names, partOf, timeOf } from './wire';
import { storeWrites } from './writes';

/** Returns the database of a stream. The SDK names it in a query parameter. */
function databaseOf(request: LocalRequest): { world: World; names: Names } {
  const [, projectId] = /^projects\/([^/]+)\/databases\/\(default\)$/.exec(request.query.get('database') ?? '') ?? [];
  if (!projectId) throw invalid('The parameter "database" is missing.');
  return { world: request.world(projectId), names: new Names(projectId) };
}

function listen(channel: Channel, request: LocalRequest, token: string): Conversation {
  const { world, names } = databaseOf(request);
  return new Listening(channel, world, names, callerOf(world, token));
}

function write(channel: Channel, request: LocalRequest, token: string): Conversation {
  const { world, names } = databaseOf(request);
  const caller = callerOf(world, token);
  let isGreeted = false;
  return {
    receive(message) {
      const writes = isJson(message) ? listIn(message, 'writes') : [];
      const result = isGreeted ? storeWrites(world, names, caller, writes) : { streamId: channel.id };
      isGreeted = true;
      channel.send({ ...result, streamToken: tokenOf(world.documents.version) });
    },
    end: () => undefined,
  };
}

async function batchGet(request: LocalRequest): Promise<Reply> {
  const { world, names, caller } = askedBy(request);
  const { documents } = await request.json();
  const readTime = timeOf(world.documents.version);
  const paths = listIn({ documents }, 'documents').map((name) => names.pathOf(name));
  const body = paths.map((path) => {
    checkQuery(world, caller, documentQuery(path));
    const stored = world.documents.get(path);
    return stored ? { found: names.written(stored), readTime } : { missing: names.nameOf(path), readTime };
  });
  world.usage.read += paths.length;
  return { body };
}

async function commit(request: LocalRequest): Promise<Reply> {
  const { world, names, caller } = askedBy(request);
  return { body: storeWrites(world, names, caller, listIn(await request.json(), 'writes')) };
}

async function runQuery(request: LocalRequest): Promise<Reply> {
  const { world, names, caller } = askedBy(request);
  const query = readQuery(names, request.part('parent'), partOf(await request.json(), 'structuredQuery'));
  checkNewQuery(world, caller, query);
  const found = queryDocuments(world.documents, query).sort(query.compare).slice(0, query.limit);
  world.usage.read += Math.max(1, found.length);
  const readTime = timeOf(world.documents.version);
  return {
    body:
      found.length > 0 ? found.map((document) => ({ document: names.written(document), readTime })) : [{ readTime }],
  };
}

/** Counts the results of a query. This costs one read for each thousand documents. */
async function runCount(request: LocalRequest): Promise<Reply> {
  const { world, names, caller } = askedBy(request);
  const counting = partOf(await request.json(), 'structuredAggregationQuery');
  const [aggregation, ...others] = listIn(counting, 'aggregations');
  if (!isJson(aggregation) || !('count' in aggregation) || others.length > 0) {
    throw new BackendError('unimplemented', 'The local backend only counts.');
  }
  const query = readQuery(names, request.part('parent'), partOf(counting, 'structuredQuery'));
  checkNewQuery(world, caller, query);
  const found = queryDocuments(world.documents, query).slice(0, query.limit);
  world.usage.read += Math.max(1, Math.ceil(found.length / 1000));
  const aggregateFields = { [String(aggregation['alias'])]: { integerValue: String(found.length) } };
  return { body: [{ result: { aggregateFields }, readTime: timeOf(world.documents.version) }] };
}

function askedBy(request: LocalRequest) {
  const world = request.world(request.part('project'));
  return { world, names: new Names(world.projectId), caller: callerOf(world, request.token) };
}

const documents = String.raw`^/v1/projects/(?<project>[^/]+)/databases/\(default\)/documents`;
const stream = String.raw`^/google\.firestore\.v1\.Firestore`;

export const documentRoutes: readonly Route[] = [
  // Write channels wait longer for their client. If they were closed, the SDK would repeat writes without a response.
  ...channelRoutes(new RegExp(`${stream}/Listen/channel$`), 10_000, listen),
  ...channelRoutes(new RegExp(`${stream}/Write/channel$`), 60_000, write),
  { method: 'POST', path: new RegExp(`${documents}:batchGet$`), answer: batchGet },
  { method: 'POST', path: new RegExp(`${documents}:commit$`), answer: commit },
  { method: 'POST', path: new RegExp(`${documents}(/(?<parent>.+))?:runQuery$`), answer: runQuery },
  { method: 'POST', path: new RegExp(`${documents}(/(?<parent>.+))?:runAggregationQuery$`), answer: runCount },
];
