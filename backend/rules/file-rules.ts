import type { Caller } from '../accounts/account-world';
import type { DocumentReader } from '../documents/documents';
import { Timestamp } from '../documents/values';
import type { FileDetails, StoredFile } from '../files/files';
import { Judge, type RuleMethod } from './language/judge';
import type { RuleMap } from './language/rule-values';
import { authOf, readRules, resourceOf } from './rules-file';

const rules = readRules('storage.rules');

/** The number of documents that rules for files can read in the hosted service. */
const mostReads = 2;

interface FileQuestion {
  readonly method: RuleMethod;
  readonly path: string;
  readonly stored: StoredFile | undefined;
  /** The file that is being uploaded. */
  readonly sent?: FileDetails & { readonly size: number };
}

export function mayUseFile(
  caller: Caller | undefined,
  documents: DocumentReader,
  { method, path, stored, sent }: FileQuestion,
): boolean {
  const reads = new Set<string>();
  const isAllowed = new Judge(rules).allows({
    method,
    path: ['b', 'bucket', 'o', ...path.split('/')],
    request: {
      auth: authOf(caller),
      time: Timestamp.at(new Date()),
      resource: sent ? fileOf(sent, sent.size) : null,
    },
    resource: stored ? fileOf(stored, stored.bytes.length) : null,
    read: (document) => {
      reads.add(document);
      return resourceOf(documents.get(document)) ?? undefined;
    },
  });
  return isAllowed && reads.size <= mostReads;
}

const fileOf = ({ path, contentType, metadata }: FileDetails, size: number): RuleMap => ({
  name: path,
  contentType,
  metadata,
  size,
});
