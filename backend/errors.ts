import { refusalWords, type RefusalReason } from '../src/app/core/connection/refusals.texts';

/** The names that the hosted service gives its refusals, with the HTTP status of each. */
export const statusOf = {
  'invalid-argument': 400,
  'failed-precondition': 400,
  'out-of-range': 400,
  unauthenticated: 401,
  'permission-denied': 403,
  'not-found': 404,
  aborted: 409,
  'already-exists': 409,
  'resource-exhausted': 429,
  cancelled: 499,
  'data-loss': 500,
  internal: 500,
  unknown: 500,
  unimplemented: 501,
  unavailable: 503,
  'deadline-exceeded': 504,
} as const;

export type BackendErrorCode = keyof typeof statusOf;

export class BackendError extends Error {
  constructor(
    readonly code: BackendErrorCode,
    message: string,
    /** Beside the message, for whoever calls a function. */
    readonly details?: { readonly reason: RefusalReason; readonly value: string },
  ) {
    super(message);
  }
}

/** A function says no: in Portuguese, and with the reason's name, by which the app finds the words of who reads it. */
export const refuse = (code: BackendErrorCode, reason: RefusalReason, value = ''): BackendError =>
  new BackendError(code, refusalWords(reason, value, 'pt-PT') ?? reason, { reason, value });

export const missingPermission = () => new BackendError('permission-denied', 'Missing or insufficient permissions.');

/** What a client may hear of an error: of a fault in the backend itself, only that there was one. */
export function toldError(error: unknown): BackendError {
  if (error instanceof BackendError) return error;
  console.error('A request failed:', error);
  return new BackendError('internal', 'Internal error encountered.');
}
