import type { Caller } from '../accounts/account-world';
import { idOf, type DocumentChange, type DocumentReader, type Draft } from '../documents/documents';
import { documentName, type KnownField } from '../documents/query';
import { Timestamp } from '../documents/values';
import { missingPermission } from '../errors';
import { Judge, type Question, type RuleMethod } from './language/judge';
import { Holding, type Bag } from './language/rule-values';
import { authOf, readRules, resourceOf } from './rules-file';

// Who may do what is said in `firestore.rules` at the root, and nowhere else: the hosted service takes that file as it
// is, and here every read, query and write is judged by it.
//
// To add a rule: write it there, beside the collections that it belongs with, and its cases into the table of
// `rules.test.ts`, where each line names everybody who may; what the app writes by it goes into `app-lines.fixture.ts`.
// Rules can't search: what they would have to look for, the server keeps in rows (`backend/records/rights.ts`). Queries
// are judged by their filters, so let each name the fields that its rule asks for. `TOVALO_EXPLAIN=1` makes the backend
// say why it refuses something.

const rules = readRules('firestore.rules');

export interface Verdict {
  readonly isAllowed: boolean;
  /** What the hosted service would count: other documents read, and parts of conditions worked out. */
  readonly reads: number;
  readonly expressions: number;
  readonly reason: string;
  /** The paths of the other documents. */
  readonly needs: ReadonlySet<string>;
}

/** Where somebody counts what the rules read: the hosted service bills it too, each document once for a request. */
export interface RuleBill {
  rules: number;
}

/**
 * The hosted service refuses what needs more: for a write, a document or a whole query, and for all that a batch asks at
 * once. Its emulator lets queries have as many as batches, which is documented nowhere.
 */
export const mostReads = 10;
export const mostReadsAtOnce = 20;
const tooManyReads = 'it needs too many other documents';
/** For each write of a batch, and each answer, by itself; all conditions that are tried for it add up. */
export const mostExpressions = 1000;

/** Refuses the whole draft when any of its writes is not allowed. */
export function checkWrites(caller: Caller | undefined, draft: Draft, bill?: RuleBill): void {
  const verdicts = judgeWrites(caller, draft);
  if (bill) bill.rules += new Set(verdicts.flatMap(({ needs }) => [...needs])).size;
  for (const { what, ...verdict } of verdicts) {
    if (verdict.isAllowed) continue;
    explain(caller, what, verdict);
    throw missingPermission();
  }
}

/** Rights are those from before: a batch must not grant what it needs. */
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

/** One document asked for by its path; it may be missing. */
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
  /** What the filters say of every document that can be found. */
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
 * Nobody looks at what a query finds, but for documents that it names by their ids. Each choice that a filter leaves
 * open is judged alone.
 */
export function judgeQuery(caller: Caller | undefined, reader: DocumentReader, query: AskedQuery): Verdict {
  const reads = new Set<string>();
  const verdicts = choicesOf(query.known).map((choice) => {
    const known = choice.map(({ name, by, value }) => [name, by === 'has' ? new Holding(value) : value]);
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

/** Every way to settle on one value where filters leave several. */
const choicesOf = (known: readonly KnownField[]): readonly (readonly KnownField[])[] =>
  known.reduce<readonly (readonly KnownField[])[]>(
    (choices, field) => {
      const values = field.by === 'in' && Array.isArray(field.value) ? field.value : [field.value];
      return choices.flatMap((choice) => values.map((value) => [...choice, { ...field, value }]));
    },
    [[]],
  );

/** The writes that are judged together, and the documents that they need: each counts once. */
interface Batch {
  readonly draft: Draft;
  readonly written: ReadonlySet<string>;
  readonly reads: Set<string>;
}

function judge(
  caller: Caller | undefined,
  stored: DocumentReader,
  question: Pick<Question, 'method' | 'path' | 'resource'>,
  { batch, after = null, reads = new Set() }: { batch?: Batch; after?: Bag | null; reads?: Set<string> } = {},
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
      // What a batch writes is at hand.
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
