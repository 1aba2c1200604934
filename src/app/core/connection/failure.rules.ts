import type { failureTexts } from './failure.texts';

export type FailureKind = Exclude<keyof (typeof failureTexts)['pt-PT'], 'release'>;

/** An error with a code like those of the SDKs. `failureText` has the text for users. */
export class CodedError extends Error {
  override readonly name = 'CodedError';
  constructor(readonly code: string) {
    super(code);
  }
}

/** The error code if a script did not load because a new release has removed it. */
export const newReleaseCode = 'new-release';

const kindOfCode: Readonly<Record<string, FailureKind>> = {
  [newReleaseCode]: 'download',
  unavailable: 'connection',
  'network-request-failed': 'connection',
  'deadline-exceeded': 'late',
  'retry-limit-exceeded': 'late',
  timeout: 'late',
  cancelled: 'late',
  canceled: 'late',
  unauthenticated: 'session',
  'user-token-expired': 'session',
  'invalid-user-token': 'session',
  'requires-recent-login': 'session',
  'user-mismatch': 'session',
  'user-disabled': 'session',
  'null-user': 'session',
  'permission-denied': 'rights',
  unauthorized: 'rights',
  'not-found': 'gone',
  'object-not-found': 'gone',
  aborted: 'changed',
  'already-exists': 'changed',
  'failed-precondition': 'changed',
  'resource-exhausted': 'busy',
  'too-many-requests': 'busy',
  'quota-exceeded': 'busy',
  internal: 'busy',
  unknown: 'busy',
};

const failedDownload = /dynamically imported module|importing a module script|loading chunk/i;
const failedRequest = /failed to fetch|load failed|networkerror|client is offline/i;
const missingRight = /missing or insufficient permissions/i;
/** Matches generic messages of Firebase and its SDK, which are not written for users. */
const platformWords = /^(backend error|unknown backend|response is |internal error|request timed? ?out|firebase)/i;

/** Returns the code of an error, or an empty text. Some errors of this app have the code as their message. */
export const codeOf = (failure: unknown): string => {
  const { code, message } = Object(failure) as { readonly code?: unknown; readonly message?: unknown };
  const named = typeof code === 'string' ? code : String(message ?? '');
  return /^[\w-]+(\/[\w-]+)?$/.test(named) ? named.toLowerCase().replaceAll('_', '-') : '';
};

/**
 * Finds the kind of an error. `sentence` is the error's message, if a server function or this app wrote it for users.
 */
export function judgeFailure(failure: unknown): { readonly kind: FailureKind; readonly sentence?: string } {
  if (typeof failure !== 'object' || failure === null) return { kind: 'unknown' };
  const code = codeOf(failure);
  const message = String((failure as { message?: unknown }).message ?? '').trim();
  if (failedDownload.test(message)) return { kind: 'download' };
  if (failedRequest.test(message)) return { kind: 'connection' };
  if (missingRight.test(message)) return { kind: 'rights' };

  const kind = kindOfCode[code.replace(/^.*\//, '')] ?? 'unknown';
  const isSentence = /\S\s\S/.test(message) && !platformWords.test(message);
  const isForPeople = code ? code.startsWith('functions/') : isOwnError(failure);
  return isSentence && isForPeople ? { kind, sentence: message } : { kind };
}

export const isAccessRefused = (failure: unknown): boolean => judgeFailure(failure).kind === 'rights';

/** Whether a failed call may have succeeded on the server, because only its response was lost. */
export function mayHaveHappened(failure: unknown): boolean {
  const { kind, sentence } = judgeFailure(failure);
  return !sentence && ['connection', 'late', 'busy', 'unknown'].includes(kind);
}

/** Whether this app has thrown the error. Messages of the browser are written for developers. */
const isOwnError = (failure: object): boolean =>
  failure instanceof Error &&
  !(failure instanceof TypeError) &&
  !['RangeError', 'ReferenceError', 'SyntaxError', 'EvalError', 'URIError'].includes(failure.name) &&
  !(failure instanceof DOMException);
