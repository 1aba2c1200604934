import type { Caller } from '../accounts/account-world';
import type { DocumentReader } from '../documents/documents';
import { Timestamp } from '../documents/values';
import type { FileDetails, StoredFile } from '../files/files';
import { Judge, type RuleMethod } from './language/judge';
import type { Bag } from './language/rule-values';
import { authOf, readRules, resourceOf } from './rules-file';

// Who may do what with files is said in `storage.rules` at the root.
const rules = readRules('storage.rules');

/** The hosted service lets rules for files look at no more documents than these. */
const mostReads = 2;

interface FileQuestion {
  readonly method: RuleMethod;
  readonly path: string;
  readonly stored: StoredFile | undefined;
  /** What is to be stored, with its size. */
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

const fileOf = ({ path, contentType, metadata }: FileDetails, size: number): Bag => ({
  name: path,
  contentType,
  metadata,
  size,
});
