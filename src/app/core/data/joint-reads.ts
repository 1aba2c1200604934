import type { Firestore } from 'firebase/firestore';

import { requireAuth } from '../connection/accounts';
import { localBackend } from '../connection/backend-connection';
import { CodedError } from '../connection/failure.rules';
import { withPatience } from '../connection/patience';
import type { DocumentQuery, Filter, StoredDocument, StoredFields } from './document';

type Value = Readonly<Record<string, unknown>>;
interface WrittenDocument {
  readonly name: string;
  readonly fields?: Readonly<Record<string, Value>>;
}
interface Answer {
  readonly found?: WrittenDocument;
  readonly document?: WrittenDocument;
}

const host = localBackend ? `http://${localBackend.host}:${localBackend.port}` : 'https://firestore.googleapis.com';

/**
 * The SDK asks for one document at a time: a club's people took it many seconds. The database itself answers for all of
 * them at once. Those that are not there are left out.
 */
export async function readJointly(database: Firestore, paths: readonly string[]): Promise<StoredDocument[]> {
  const documents = documentsOf(database);
  const answers = await ask(database, ':batchGet', { documents: paths.map((path) => `${documents}/${path}`) });
  return answers.flatMap(({ found }) => (found ? [plainDocument(found)] : []));
}

const operators: Readonly<Record<Filter[1], string>> = {
  '==': 'EQUAL',
  in: 'IN',
  'array-contains': 'ARRAY_CONTAINS',
  '>': 'GREATER_THAN',
};

/** Knows only texts as values. The SDK would write each document down on the device, one by one, before it gives them. */
export async function findJointly(
  database: Firestore,
  { collection, where = [] }: DocumentQuery,
): Promise<StoredDocument[]> {
  const filters = where.map(([fieldPath, operator, value]) => ({
    fieldFilter: { field: { fieldPath }, op: operators[operator], value: writtenText(value) },
  }));
  const end = collection.lastIndexOf('/');
  const owner = end < 0 ? '' : `/${collection.slice(0, end)}`;
  const structuredQuery = {
    from: [{ collectionId: collection.slice(end + 1) }],
    ...(filters.length > 0 && { where: { compositeFilter: { op: 'AND', filters } } }),
  };
  const answers = await ask(database, `${owner}:runQuery`, { structuredQuery });
  return answers.flatMap(({ document }) => (document ? [plainDocument(document)] : []));
}

const documentsOf = (database: Firestore): string =>
  `projects/${database.app.options.projectId}/databases/(default)/documents`;

async function ask(database: Firestore, path: string, question: object): Promise<readonly Answer[]> {
  const token = await requireAuth().currentUser?.getIdToken();
  const asking = fetch(`${host}/v1/${documentsOf(database)}${path}`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
    body: JSON.stringify(question),
  });
  const response = await withPatience(asking).catch(() => undefined);
  if (!response?.ok) throw new CodedError(response?.status === 403 ? 'permission-denied' : 'unavailable');
  return response.json();
}

const plainDocument = ({ name, fields }: WrittenDocument): StoredDocument => ({
  id: name.slice(name.lastIndexOf('/') + 1),
  fields: plainFields(fields),
});

const writtenText = (value: unknown): Value =>
  Array.isArray(value) ? { arrayValue: { values: value.map(writtenText) } } : { stringValue: value };

const plainFields = (fields: Readonly<Record<string, Value>> = {}): StoredFields =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, plainValue(value)]));

/** Times become texts, in the one form in which they can be compared. */
function plainValue(value: Value): unknown {
  const [kind, content] = Object.entries(value)[0] ?? [];
  if (kind === 'timestampValue') return new Date(String(content)).toISOString();
  if (kind === 'nullValue') return null;
  if (kind === 'integerValue' || kind === 'doubleValue') return Number(content);
  if (kind === 'arrayValue') return ((content as { values?: readonly Value[] }).values ?? []).map(plainValue);
  if (kind === 'mapValue') return plainFields((content as { fields?: Readonly<Record<string, Value>> }).fields);
  return content;
}
