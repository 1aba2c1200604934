import type { Firestore } from 'firebase/firestore';

import { localBackend, requireAuth } from '../connection/backend-connection';
import { withPatience } from '../connection/patience';
import type { StoredDocument, StoredFields } from './document';

type Value = Readonly<Record<string, unknown>>;
interface Answer {
  readonly found?: { readonly name: string; readonly fields?: Readonly<Record<string, Value>> };
}

const host = localBackend ? `http://${localBackend.host}:${localBackend.port}` : 'https://firestore.googleapis.com';

/**
 * The SDK asks for one document at a time: a club's people took it many seconds. The database itself answers for all of
 * them at once. Those that are not there are left out.
 */
export async function readJointly(database: Firestore, paths: readonly string[]): Promise<StoredDocument[]> {
  const documents = `projects/${database.app.options.projectId}/databases/(default)/documents`;
  const token = await requireAuth().currentUser?.getIdToken();
  const asking = fetch(`${host}/v1/${documents}:batchGet`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
    body: JSON.stringify({ documents: paths.map((path) => `${documents}/${path}`) }),
  });
  const response = await withPatience(asking);
  if (!response.ok) throw new Error(`The documents were not given: ${response.status}`);
  const answers = (await response.json()) as readonly Answer[];
  return answers.flatMap(({ found }) =>
    found ? [{ id: found.name.slice(found.name.lastIndexOf('/') + 1), fields: plainFields(found.fields) }] : [],
  );
}

const plainFields = (fields: Readonly<Record<string, Value>> = {}): StoredFields =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, plainValue(value)]));

/** Times stay texts, which the mappers read as well. */
function plainValue(value: Value): unknown {
  const [kind, content] = Object.entries(value)[0] ?? [];
  if (kind === 'nullValue') return null;
  if (kind === 'integerValue' || kind === 'doubleValue') return Number(content);
  if (kind === 'arrayValue') return ((content as { values?: readonly Value[] }).values ?? []).map(plainValue);
  if (kind === 'mapValue') return plainFields((content as { fields?: Readonly<Record<string, Value>> }).fields);
  return content;
}
