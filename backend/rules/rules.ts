import type { Caller } from '../accounts/account-world';
import { idOf, type DocumentChange, type DocumentReader, type Draft } from '../documents/documents';
import { documentName, type KnownField } from '../documents/query';
import { Timestamp } from '../documents/values';
import { missingPermission } from '../errors';
import { Judge, type Question, type RuleMethod } from './language/judge';
import { PartialList, type RuleMap } from './language/rule-values';
import { authOf, readRules, resourceOf } from './rules-file';

// Evaluates `firestore.rules`, the same file that the hosted service uses, for every read, query and write.
//
// To add a rule, write it there beside its collection. Add a line to the table of `rules.test.ts` with everyone who has
// access, and the write of the app to `app-lines.fixture.ts`. Rules can't run queries: what they need, the server
// stores in rows (`backend/records/rights.ts`). Queries are checked by their filters, so they must filter by each field
// that their rule uses. `TOVALO_EXPLAIN=1` logs the reason of each refusal.

const rules = readRules('firestore.rules');

export interface Verdict {
  readonly isAllowed: boolean;
  /** The numbers of other documents that were read, and of evaluated expressions. The hosted service limits both. */
  readonly reads: number;
  readonly expressions: number;
  readonly reason: string;
  /** The paths of the other documents that were read. */
  readonly needs: ReadonlySet<string>;
}

/** Counts the documents that rules read. The hosted service bills each once per request. */
export interface RuleBill {
  rules: number;
}

/**
 * The most documents that rules may read in the hosted service for a single write, read or query, and for a whole
 * batch. The emulator allows queries as many reads as batches, which is not documented.
 */
export const mostReads = 10;
export const mostReadsAtOnce = 20;
const tooManyReads = 'it needs too many other documents';
/** The largest number of expressions that the rules may evaluate for one document, in all conditions together. */
export const mostExpressions = 1000;

/** Throws if any write of the draft is denied. */
export function checkWrites(caller: Caller | undefined, draft: Draft, bill?: RuleBill): void {
  const verdicts = judgeWrites(caller, draft);
  if (bill) bill.rules += new Set(verdicts.flatMap(({ needs }) => [...needs])).size;
  for (const { what, ...verdict } of verdicts) {
    if (verdict.isAllowed) continue;
    explain(caller, what, verdict);
    throw missingPermission();
  }
}

/** Checks each write. Rights are read from the state before the batch, so that a batch can't grant its own rights. */
export function judgeWrites(caller: Caller | undefined, draft: Draft): (Verdict & { readonly what: string })[] {
  const changes = draft.asked();
  const batch = { draft, written: new Set(changes.map(({ path }) => path)), reads: new Set<string>() };
  return changes.map((change) => {
    const { path, before, after } = change;
    const method = methodOf(change);
    const question = { method, path: path.split('/'), resource: resourceOf(before) };
    const verdict = judge(caller, draft.stored, question, { batch, after: resourceOf(after) });
    return { ...verdict, what: `${method} ${path}` };
  });
}

const methodOf = ({ before, after }: DocumentChange): RuleMethod => (!after ? 'delete' : before ? 'update' : 'create');

/** Whether the caller can read a document. The document may be missing. */
export function mayGet(caller: Caller | undefined, reader: DocumentReader, path: string, bill?: RuleBill): boolean {
  const verdict = judgeGet(caller, reader, path);
  if (bill) bill.rules += verdict.needs.size;
  explain(caller, `get ${path}`, verdict);
  return verdict.isAllowed;
}

export function judgeGet(caller: Caller | undefined, reader: DocumentReader, path: string): Verdict {
  return judge(caller, reader, { method: 'get', path: path.split('/'), resource: resourceOf(reader.get(path)) });
}

export interface AskedQuery {
  readonly collection: string;
  /** The values that the filters guarantee for each result. */
  readonly known: readonly KnownField[];
}

export function mayFind(
  caller: Caller | undefined,
  reader: DocumentReader,
  query: AskedQuery,
  bill?: RuleBill,
): boolean {
  const verdict = judgeQuery(caller, reader, query);
  if (bill) bill.rules += verdict.needs.size;
  explain(caller, `list ${query.collection} by ${query.known.map(({ name }) => name).join(', ')}`, verdict);
  return verdict.isAllowed;
}

/**
 * Checks a query by its filters, without reading its results. Only a query by id is checked with the stored document. A
 * filter with several values is checked for each of them.
 */
export function judgeQuery(caller: Caller | undefined, reader: DocumentReader, query: AskedQuery): Verdict {
  const reads = new Set<string>();
  const verdicts = choicesOf(query.known).map((choice) => {
    const known = choice.map(({ name, by, value }) => [name, by === 'has' ? new PartialList(value) : value]);
    const { [documentName]: path, ...data } = Object.fromEntries(known) as Record<string, unknown>;
    const named = typeof path === 'string' ? path : undefined;
    const resource = named ? (resourceOf(reader.get(named)) ?? {}) : { data };
    const question = {
      method: 'list',
      path: [...query.collection.split('/'), named && idOf(named)],
      resource,
    } as const;
    return judge(caller, reader, question, { reads });
  });
  return verdicts.find(({ isAllowed }) => !isAllowed) ?? verdicts.reduce((a, b) => (a.reads > b.reads ? a : b));
}

/** All combinations of the values of "in" filters. */
const choicesOf = (known: readonly KnownField[]): readonly (readonly KnownField[])[] =>
  known.reduce<readonly (readonly KnownField[])[]>(
    (choices, field) => {
      const values = field.by === 'in' && Array.isArray(field.value) ? field.value : [field.value];
      return choices.flatMap((choice) => values.map((value) => [...choice, { ...field, value }]));
    },
    [[]],
  );

/** Writes that are checked together. A document that several of them read counts once. */
interface Batch {
  readonly draft: Draft;
  readonly written: ReadonlySet<string>;
  readonly reads: Set<string>;
}

function judge(
  caller: Caller | undefined,
  stored: DocumentReader,
  question: Pick<Question, 'method' | 'path' | 'resource'>,
  { batch, after = null, reads = new Set() }: { batch?: Batch; after?: RuleMap | null; reads?: Set<string> } = {},
): Verdict {
  const judge = new Judge(rules);
  const isAllowed = judge.allows({
    ...question,
    path: ['databases', '(default)', 'documents', ...question.path],
    request: {
      auth: authOf(caller),
      method: question.method,
      time: Timestamp.at(batch?.draft.now ?? new Date()),
      resource: after,
    },
    read: (path, isAfter) => {
      // A document that the batch itself writes is not counted if the rules read its new state.
      if (!isAfter || !batch?.written.has(path)) {
        reads.add(path);
        batch?.reads.add(path);
      }
      return resourceOf((isAfter && batch ? batch.draft : stored).get(path)) ?? undefined;
    },
  });
  const isFarReaching = reads.size > mostReads || (batch?.reads.size ?? 0) > mostReadsAtOnce;
  const isLong = judge.expressions > mostExpressions;
  return {
    isAllowed: isAllowed && !isFarReaching && !isLong,
    reads: reads.size,
    needs: reads,
    expressions: judge.expressions,
    reason: isFarReaching ? tooManyReads : isLong ? 'its conditions are too long' : judge.reason,
  };
}

function explain(caller: Caller | undefined, what: string, { isAllowed, reason }: Verdict): void {
  if (isAllowed || !process.env['TOVALO_EXPLAIN']) return;
  console.warn(`Refused to ${caller?.uid ?? 'nobody'}: ${what}${reason && ` (${reason})`}`);
}
