import type { RefusalReason } from '../../src/app/core/connection/refusals.texts';
import type { Caller } from '../accounts/account-world';
import type { Fields } from '../documents/values';
import { refuse, type BackendError } from '../errors';

export type Payload = Readonly<Record<string, unknown>>;
type NameIn<P> = keyof P & string;

export const invalid = (reason: RefusalReason, value?: string): BackendError =>
  refuse('invalid-argument', reason, value);

export const isPayload = (value: unknown): value is Payload =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** The trimmed text, or an empty one if the field isn't a text. */
export function textOf<P extends Payload>(payload: P, name: NameIn<P>): string {
  const value = payload[name];
  return typeof value === 'string' ? value.trim() : '';
}

export function requireText<P extends Payload>(
  payload: P,
  name: NameIn<P>,
  reason: RefusalReason,
  { shortest = 1, longest = 200 } = {},
): string {
  const text = textOf(payload, name);
  if (text.length < shortest || text.length > longest) throw invalid(reason);
  return text;
}

/** Whether the URL is a file in this folder of the project's own storage. Another host could track who opens it. */
export function isStoredIn(folder: string, storagePath: string, url: string, { claims }: Caller): boolean {
  const [, bucket = '', file = ''] = storedFile.exec(url) ?? [];
  const own = String(claims['aud']);
  return (
    [own, `${own}.appspot.com`, `${own}.firebasestorage.app`].includes(bucket) &&
    storagePath.startsWith(`${folder}/`) &&
    file === encodeURIComponent(storagePath)
  );
}

/** The path of the file with this address. Empty if it is not the address of a stored file. */
export function pathOfFile(url: string): string {
  try {
    return decodeURIComponent(storedFile.exec(url)?.[2] ?? '');
  } catch {
    return '';
  }
}

const storedFile =
  /^(?:https:\/\/firebasestorage\.googleapis\.com|http:\/\/(?:[a-z]+\.localhost|localhost|127\.0\.0\.1):\d+)\/v0\/b\/([^/]+)\/o\/([^?#\s]+)(?:\?\S*)?$/;

const year = 366 * 24 * 3_600_000;

export const isWithinFiveYears = (time: number): boolean => time < Date.now() + 5 * year;

/** Whether the text is a valid date such as "2026-08-03", at most five years ahead. */
export function isDate(date: string): boolean {
  const noon = new Date(`${date}T12:00:00.000Z`);
  return /^\d{4}-\d{2}-\d{2}$/.test(date) && isWithinFiveYears(noon.getTime()) && noon.toISOString().startsWith(date);
}

/** Returns the id in a field of the payload. Ids become part of document paths, so they must not contain a slash. */
export function requireId<P extends Payload>(payload: P, name: NameIn<P>): string {
  return asId(payload[name], name);
}

export const optionalId = <P extends Payload>(payload: P, name: NameIn<P>): string =>
  textOf(payload, name) === '' ? '' : requireId(payload, name);

export function requireIds<P extends Payload>(payload: P, name: NameIn<P>, most: number): string[] {
  const ids = requireList(payload, name).map((id) => asId(id, name));
  if (ids.length === 0 || ids.length > most) throw invalid('requestField', name);
  return [...new Set(ids)];
}

function asId(value: unknown, name: string): string {
  const id = typeof value === 'string' ? value.trim() : '';
  if (id === '' || id.length > 400 || id.includes('/') || /^\.{1,2}$|^__.*__$/.test(id)) {
    throw invalid('requestField', name);
  }
  return id;
}

export function requireList<P extends Payload>(payload: P, name: NameIn<P>): readonly unknown[] {
  const value = payload[name];
  if (!Array.isArray(value) || value.length > 2000) throw invalid('requestField', name);
  return value;
}

/**
 * Without the fields that the user hasn't edited: another admin may have changed them meanwhile. Earlier releases don't
 * send `edited`, and replace all fields.
 */
export function onlyEdited(payload: Payload, fields: Fields): Fields {
  if (payload['edited'] === undefined) return fields;
  const edited = requireList(payload, 'edited');
  return Object.fromEntries(Object.entries(fields).filter(([name]) => edited.includes(name)));
}

export function requireFlag<P extends Payload>(payload: P, name: NameIn<P>): boolean {
  const value = payload[name];
  if (typeof value !== 'boolean') throw invalid('requestField', name);
  return value;
}

export function requireOneOf<T>(allowed: readonly T[], value: unknown, reason: RefusalReason): T {
  const found = allowed.find((one) => one === value);
  if (found === undefined) throw invalid(reason);
  return found;
}

export function requireInteger(value: unknown, least: number, most: number, reason: RefusalReason): number {
  if (typeof value !== 'number' || !Number.isInteger(value) || value < least || value > most) throw invalid(reason);
  return value;
}
