/*
 * Applies the writes of a commit request to a draft of the world and builds the answer for the
 * SDK. `storeWrites` passes the writes in order to `applyWrite`, which checks the precondition,
 * works out the new fields and changes the draft. Malformed input throws at once, whereas failed
 * preconditions are collected in `late` until the access rules have judged the draft.
 */
import { BackendError } from '../errors';
import type { Caller } from '../accounts/account-world';
import type { World } from '../world';
import type { Draft } from './documents';
import { fieldAt, isFields, Timestamp, withField, type FieldValue } from './values';
import {
  invalid,
  isJson,
  listIn,
  partOf,
  readFieldPath,
  readFields,
  timeOf,
  writtenValue,
  type Json,
  type Names,
} from './wire';

const mostWrites = 500;
const largestDocument = 1024 * 1024;

/** Commits the writes of one request atomically, and returns the response for the SDK. */
export function storeWrites(world: World, names: Names, caller: Caller | undefined, writes: readonly unknown[]): Json {
  if (writes.length > mostWrites) throw invalid(`maximum ${mostWrites} writes allowed per request`);
  world.attempt('commit');
  const written = world.write(caller, (draft) => {
    const late: BackendError[] = [];
    const transforms = writes.map((write) => applyWrite(draft, names, isJson(write) ? write : {}, late));
    // With several failed preconditions, the client hears of the first. If `judge` throws, its
    // error takes precedence.
    if (late[0]) {
      // The hosted service checks the access rules first, so a denied write gets their error instead.
      world.judge(caller, draft);
      throw late[0];
    }
    return { time: timeOf(draft.version), transforms };
  });
  // There is one result for each write, in the order of the request, and they share one time.
  // Deletes and checks have an empty list of transforms.
  return {
    commitTime: written.time,
    writeResults: written.transforms.map((transformResults) => ({ updateTime: written.time, transformResults })),
  };
}

/** Adds a write to the draft, and returns the values of the server's transforms. Failed preconditions go to `late`. */
function applyWrite(draft: Draft, names: Names, write: Json, late: BackendError[]): readonly Json[] {
  const path = names.pathOf(write['delete'] ?? write['verify'] ?? partOf(write, 'update')['name']);
  // This looks at the draft before the write changes it. The write is applied even after a
  // failure, because the rules judge the whole draft.
  late.push(...failedPrecondition(draft, path, write['currentDocument']));
  if ('verify' in write) return [];
  if ('delete' in write) {
    draft.remove(path);
    return [];
  }

  const given = readFields(partOf(write, 'update')['fields']);
  const transforms = listIn(write, 'updateTransforms').map(readTransform);
  // Without a mask, the given fields replace the whole document.
  let fields = given;
  if (write['updateMask'] !== undefined) {
    fields = draft.get(path)?.fields ?? {};
    for (const masked of listIn(partOf(write, 'updateMask'), 'fieldPaths')) {
      const field = readFieldPath(masked);
      // A masked field that was not given is removed: with { a: 1, b: 2 } stored, the mask a, b
      // and the given { a: 5 } leave { a: 5 }.
      fields = withField(fields, field, fieldAt(given, field));
    }
  }
  const now = Timestamp.at(draft.now);
  // Transforms come after the mask, so the server's time wins over a value sent for the same
  // field.
  for (const field of transforms) fields = withField(fields, field, now);
  if (sizeOf(fields) > largestDocument) {
    throw invalid(
      `Document '${names.nameOf(path)}' cannot be written because its size exceeds ${largestDocument} bytes.`,
    );
  }
  draft.set(path, fields);
  return transforms.map(() => writtenValue(now));
}

function failedPrecondition(draft: Draft, path: string, precondition: unknown): BackendError[] {
  if (!isJson(precondition)) return [];
  const stored = draft.get(path);
  const { exists, updateTime } = precondition as { exists?: unknown; updateTime?: unknown };
  if (exists === true && !stored) return [new BackendError('not-found', `No document to update: ${path}`)];
  if (exists === false && stored) return [new BackendError('already-exists', `Document already exists: ${path}`)];
  // The `exists` condition holds by now. A given `updateTime` needs a stored document with exactly
  // this version, so a deleted document also ends in "aborted".
  if (updateTime === undefined || (stored && updateTime === timeOf(stored.version))) return [];
  // The SDK retries a transaction on this code.
  return [new BackendError('aborted', `The document has changed since it was read: ${path}`)];
}

function readTransform(transform: unknown): readonly string[] {
  if (!isJson(transform) || transform['setToServerValue'] !== 'REQUEST_TIME') {
    throw new BackendError('unimplemented', 'The local backend only supports the transform "REQUEST_TIME".');
  }
  return readFieldPath(transform['fieldPath']);
}

/**
 * Counts texts in UTF-8 bytes plus one, names likewise, and other plain values as 8. For { name:
 * 'Olá' } that is 4 + 1 for the name and 4 + 1 for the text, so 10.
 */
function sizeOf(value: FieldValue): number {
  if (typeof value === 'string') return Buffer.byteLength(value) + 1;
  if (Array.isArray(value)) return value.reduce((size: number, item: FieldValue) => size + sizeOf(item), 0);
  if (!isFields(value)) return 8;
  return Object.entries(value).reduce((size, [name, inner]) => size + Buffer.byteLength(name) + 1 + sizeOf(inner), 0);
}
