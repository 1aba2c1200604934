import type { failureTexts } from './failure.texts';

type FailureKind = Exclude<keyof (typeof failureTexts)['pt-PT'], 'release'>;

/** An error that says in one word what is wrong, as the SDKs' do. People read the sentence that belongs to it. */
export class CodedError extends Error {
  override readonly name = 'CodedError';
  constructor(readonly code: string) {
    super(code);
  }
}

/** A part of the app did not load because a newer app has taken its place. */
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
};

const failedDownload = /dynamically imported module|importing a module script|loading chunk/i;
const failedRequest = /failed to fetch|load failed|networkerror|client is offline/i;
const missingRight = /missing or insufficient permissions/i;
/** What the hosted platform and its SDK say in place of a function's own sentence. */
const platformWords = /^(backend error|unknown backend|response is |internal error|request timed? ?out|firebase)/i;

/** What the SDKs call it; this app throws some of their codes as the whole message. */
export const codeOf = (failure: { readonly code?: unknown; readonly message?: unknown }): string => {
  const named = typeof failure.code === 'string' ? failure.code : String(failure.message ?? '');
  return /^[\w-]+(\/[\w-]+)?$/.test(named) ? named.toLowerCase().replaceAll('_', '-') : '';
};

/**
 * Sorts whatever was thrown. A sentence comes back whole when somebody wrote it for people to read: one of the
 * server functions, or this app.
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

/** Nobody has refused: the call may have been carried out, and only its answer got lost. */
export function mayHaveHappened(failure: unknown): boolean {
  const { kind, sentence } = judgeFailure(failure);
  return !sentence && ['connection', 'late', 'busy', 'unknown'].includes(kind);
}

/** The browser's own errors have other names: they speak to developers. */
const isOwnError = (failure: object): boolean =>
  failure instanceof Error &&
  !(failure instanceof TypeError) &&
  !['RangeError', 'ReferenceError', 'SyntaxError', 'EvalError', 'URIError'].includes(failure.name) &&
  !(failure instanceof DOMException);
