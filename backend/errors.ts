import { refusalWords, type RefusalReason } from '../src/app/core/connection/refusals.texts';

/** The error codes of the hosted service, each with its HTTP status. */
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
    readonly details?: { readonly reason: RefusalReason; readonly value: string },
  ) {
    super(message);
  }
}

/** An error of a server function: a message in Portuguese, and a reason that the app translates for its user. */
export const refuse = (code: BackendErrorCode, reason: RefusalReason, value = ''): BackendError =>
  new BackendError(code, refusalWords(reason, value, 'pt-PT') ?? reason, { reason, value });

export const missingPermission = () => new BackendError('permission-denied', 'Missing or insufficient permissions.');

/** The error that a client gets: internal errors are logged, and their details are hidden. */
export function toldError(error: unknown): BackendError {
  if (error instanceof BackendError) return error;
  console.error('A request failed:', error);
  return new BackendError('internal', 'Internal error encountered.');
}
