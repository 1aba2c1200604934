import type { RefusalReason } from '../../src/app/core/connection/refusals.texts';
import { refuse, type BackendError } from '../errors';

export type Payload = Readonly<Record<string, unknown>>;

export const invalid = (reason: RefusalReason, value?: string): BackendError =>
  refuse('invalid-argument', reason, value);

export const isPayload = (value: unknown): value is Payload =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** A text without the white space around it; empty when there is none. */
export function textOf(payload: Payload, name: string): string {
  const value = payload[name];
  return typeof value === 'string' ? value.trim() : '';
}

export function requireText(
  payload: Payload,
  name: string,
  reason: RefusalReason,
  { shortest = 1, longest = 200 } = {},
): string {
  const text = textOf(payload, name);
  if (text.length < shortest || text.length > longest) throw invalid(reason);
  return text;
}

/** Whether the address is that of a file in the project's storage: elsewhere others would learn who looks. */
export const isAddressOf = (url: string, storagePath: string): boolean =>
  /^(https:\/\/firebasestorage\.googleapis\.com|http:\/\/([a-z]+\.)?(localhost|127\.0\.0\.1):\d+)\/v0\/b\/[^/]+\/o\//.test(
    url,
  ) && url.split('/o/')[1]!.startsWith(encodeURIComponent(storagePath));

/** An id becomes part of a document's path, so it must not lead anywhere else. */
export function requireId(payload: Payload, name: string): string {
  return asId(payload[name], name);
}

export const optionalId = (payload: Payload, name: string): string =>
  textOf(payload, name) === '' ? '' : requireId(payload, name);

export function requireIds(payload: Payload, name: string, most: number): string[] {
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

export function requireList(payload: Payload, name: string): readonly unknown[] {
  const value = payload[name];
  if (!Array.isArray(value)) throw invalid('requestField', name);
  return value;
}

export function requireFlag(payload: Payload, name: string): boolean {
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
