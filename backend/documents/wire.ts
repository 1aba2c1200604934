/*
 * Translates between the JSON messages of the SDK and the values that the backend stores.
 * `readFields` and `readValue` call each other down through nested maps and lists, and
 * `writtenFields` and `writtenValue` do the same on the way out. Malformed input ends in an
 * `invalid-argument` error. `Names` and `readFieldPath` check document names and field paths
 * before other code uses them.
 */
import { BackendError } from '../errors';
import type { StoredDocument } from './documents';
import { Timestamp, type Fields, type FieldValue } from './values';

export type Json = Readonly<Record<string, unknown>>;

export const isJson = (value: unknown): value is Json =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/**
 * Returns the error without throwing it, so callers write `throw invalid(...)` and TypeScript sees
 * that the code ends there.
 */
export const invalid = (message: string) => new BackendError('invalid-argument', message);

/** Returns an object from a message. Throws if it is missing. */
export function partOf(message: unknown, name: string): Json {
  const part = isJson(message) ? message[name] : undefined;
  if (!isJson(part)) throw invalid(`Invalid value for "${name}".`);
  return part;
}

/** Returns a list from a message, or an empty one if it is missing. */
export function listIn(message: Json, name: string): readonly unknown[] {
  // Null counts as missing too. The items are not checked here, so the caller has to read them as
  // `unknown`.
  const list = message[name] ?? [];
  if (!Array.isArray(list)) throw invalid(`Invalid value for "${name}".`);
  return list;
}

const deepest = 20;

export function readFields(fields: unknown = {}, depth = 0): Fields {
  if (!isJson(fields)) throw invalid('Invalid value for "fields".');
  // The document's own fields have depth 0, and lists on the way down count as well. A map at
  // depth 20 is read, one at depth 21 throws.
  if (depth > deepest) throw invalid(`Maps and lists are nested deeper than ${deepest} levels.`);
  // On this plain object, assigning "__proto__" would change the prototype instead of adding a
  // field, so names are checked before the assignment.
  const read: Record<string, FieldValue> = {};
  for (const [name, value] of Object.entries(fields)) {
    // This also rejects "__proto__".
    if (name === '' || /^__.*__$/.test(name)) throw invalid(`The field name "${name}" is reserved.`);
    read[name] = readValue(value, depth);
  }
  return read;
}

export function readValue(value: unknown, depth = 0): FieldValue {
  // A value is an object with one key that names its type, such as { stringValue: 'a' }. Only the
  // first key is read, and anything but an object gives the kind "none".
  const [kind, content] = Object.entries(isJson(value) ? value : {})[0] ?? [];
  // A `break` means that the kind is known but its content doesn't fit. It leads to the same error
  // as an unknown kind.
  switch (kind) {
    case 'nullValue':
      return null;
    case 'booleanValue':
      if (typeof content === 'boolean') return content;
      break;
    case 'integerValue':
      // `String` accepts the integer both as a text and as a number: '42' and 42 pass, '1.5' does
      // not.
      if (/^-?\d+$/.test(String(content))) return Number(content);
      break;
    case 'doubleValue':
      // JSON has no numbers for NaN and the infinities, so they arrive as texts.
      if (typeof content === 'number' || /^(NaN|-?Infinity)$/.test(String(content))) return Number(content);
      break;
    case 'stringValue':
      if (typeof content === 'string') return content;
      break;
    case 'timestampValue':
      return readTime(content);
    case 'arrayValue':
      if (isJson(content)) return listIn(content, 'values').map((item) => readValue(item, depth + 1));
      break;
    case 'mapValue':
      if (isJson(content)) return readFields(content['fields'], depth + 1);
      break;
  }
  throw invalid(`Invalid value of the kind "${kind ?? 'none'}".`);
}

/** Reads a time. The SDK sends times as texts, or as seconds and nanoseconds if they come from its cache. */
function readTime(time: unknown): Timestamp {
  if (isJson(time)) return new Timestamp(Number(time['seconds'] ?? 0), Number(time['nanos'] ?? 0));
  const [, seconds, fraction = ''] = /^(\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d)(?:\.(\d{1,9}))?Z$/.exec(String(time)) ?? [];
  // Without a match, `seconds` is undefined and the parsed result is NaN, which the next line
  // rejects. So are impossible times such as hour 25.
  const milliseconds = Date.parse(`${seconds}Z`);
  if (Number.isNaN(milliseconds)) throw invalid(`Invalid time: ${String(time)}`);
  // The fraction is filled up on the right: ".5" becomes 500000000 nanoseconds.
  return new Timestamp(milliseconds / 1000, Number(fraction.padEnd(9, '0')));
}

export const writtenFields = (fields: Fields): Json =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, writtenValue(value)]));

export function writtenValue(value: FieldValue): Json {
  if (value === null) return { nullValue: 'NULL_VALUE' };
  if (typeof value === 'boolean') return { booleanValue: value };
  if (typeof value === 'string') return { stringValue: value };
  if (typeof value === 'number') {
    // Integers travel as texts: 3 gives { integerValue: '3' }, 2.5 gives { doubleValue: 2.5 }, and
    // NaN gives { doubleValue: 'NaN' }.
    if (Number.isSafeInteger(value) && !Object.is(value, -0)) return { integerValue: String(value) };
    return { doubleValue: Number.isFinite(value) && !Object.is(value, -0) ? value : String(value) };
  }
  if (value instanceof Timestamp) return { timestampValue: writtenTime(value) };
  if (Array.isArray(value)) return { arrayValue: { values: value.map(writtenValue) } };
  return { mapValue: { fields: writtenFields(value as Fields) } };
}

function writtenTime({ seconds, nanos }: Timestamp): string {
  // `toISOString` writes three decimals, which are replaced by all nine. They are filled up on the
  // left: 7000 nanoseconds become ".000007000Z".
  return new Date(seconds * 1000).toISOString().replace(/\.\d+Z$/, `.${String(nanos).padStart(9, '0')}Z`);
}

/** Converts a version to a timestamp, as the SDK expects: it keeps the document with the later one. */
export const timeOf = (version: number): string =>
  writtenTime(new Timestamp(Math.floor(version / 1_000_000), (version % 1_000_000) * 1000));

/** Converts between paths and full resource names, which include the project. */
export class Names {
  readonly root: string;

  constructor(projectId: string) {
    this.root = `projects/${projectId}/databases/(default)/documents`;
  }

  nameOf(path: string): string {
    return `${this.root}/${path}`;
  }

  pathOf(name: unknown): string {
    const path = this.parentPath(name);
    // Collections and documents alternate in a path, so a document has an even number of parts.
    // The root itself fails here too.
    if (path.split('/').length % 2 !== 0) throw invalid(`Not the name of a document: ${String(name)}`);
    return path;
  }

  /** Returns the path of the parent document, or '' at the root. */
  parentPath(name: unknown): string {
    if (name === this.root) return '';
    if (typeof name !== 'string' || !name.startsWith(`${this.root}/`)) {
      throw invalid(`Not a name in ${this.root}: ${String(name)}`);
    }
    const path = name.slice(this.root.length + 1);
    // Rejects empty parts, "." and "..", and names reserved by double underscores.
    if (path.split('/').some((part) => /^(\.{0,2}|__.*__)$/.test(part))) throw invalid(`Invalid name: ${name}`);
    return path;
  }

  /**
   * Clients send `updateTime` back as a precondition, and `failedPrecondition` compares it as
   * text. Both sides must therefore format it with `timeOf`.
   */
  written({ path, fields, createdAt, version }: StoredDocument): Json {
    return {
      name: this.nameOf(path),
      fields: writtenFields(fields),
      createTime: createdAt.toISOString(),
      updateTime: timeOf(version),
    };
  }
}

/** Parses paths such as "a.`b-c`.d". */
export function readFieldPath(path: unknown): readonly string[] {
  if (typeof path !== 'string') throw invalid('Invalid field path.');
  const parts: string[] = [];
  // The sticky flag makes each match start where the last one ended, so no character is skipped.
  // The first group is a quoted name, the second a plain one: "a.`b-c`.d" gives a, b-c and d.
  const part = /(?:`((?:[^`\\]|\\.)+)`|([^`.]+))(\.|$)/gy;
  while (part.lastIndex < path.length) {
    const match = part.exec(path);
    const name = match?.[1]?.replace(/\\(.)/g, '$1') ?? match?.[2];
    if (!match || name === undefined || /^__.*__$/.test(name)) throw invalid(`Invalid field path: ${path}`);
    parts.push(name);
  }
  // The loop accepts a dot after the last name and doesn't run for an empty path, so both are
  // caught here.
  if (parts.length === 0 || path.endsWith('.')) throw invalid(`Invalid field path: ${path}`);
  return parts;
}
