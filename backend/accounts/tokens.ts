import { BackendError } from '../errors';
import type { Account, Caller } from './account-world';
import type { AccountWorld } from './accounts';

/** One sign-in. All ID tokens that are created from its refresh token share it. */
export interface Session {
  readonly uid: string;
  readonly session: number;
  readonly provider: 'password' | 'custom';
  /** The time of the sign-in, in seconds, like all times in tokens. */
  readonly signedInAt: number;
}

export const lifetime = 3600;
export const nowInSeconds = (): number => Math.floor(Date.now() / 1000);

type Payload = Readonly<Record<string, unknown>>;

/**
 * Creates an unsigned token. It needs no signature, because the local backend only accepts connections from this
 * machine.
 */
const encode = (payload: Payload): string =>
  [{ alg: 'none', typ: 'JWT' }, payload]
    .map((part) => Buffer.from(JSON.stringify(part)).toString('base64url'))
    .join('.') + '.';

function decode(token: string, audience: string): Payload | undefined {
  try {
    const payload: unknown = JSON.parse(Buffer.from(token.split('.')[1] ?? '', 'base64url').toString('utf8'));
    if (typeof payload !== 'object' || payload === null || !('aud' in payload)) return undefined;
    return payload.aud === audience ? (payload as Payload) : undefined;
  } catch {
    return undefined;
  }
}

const isOver = ({ exp }: Payload): boolean => typeof exp !== 'number' || exp <= nowInSeconds();

export function idToken({ projectId }: AccountWorld, account: Account, session: Session): string {
  const issuedAt = nowInSeconds();
  return encode({
    ...account.claims,
    iss: `https://securetoken.google.com/${projectId}`,
    aud: projectId,
    sub: account.uid,
    user_id: account.uid,
    auth_time: session.signedInAt,
    iat: issuedAt,
    exp: issuedAt + lifetime,
    email: account.email,
    email_verified: account.emailVerified,
    ...(account.displayName && { name: account.displayName }),
    ...(account.photoUrl && { picture: account.photoUrl }),
    firebase: { sign_in_provider: session.provider, identities: { email: [account.email] } },
    session,
  });
}

/** Returns the user of an ID token, or undefined if the token is empty. */
export function callerOf({ projectId }: AccountWorld, token: string): Caller | undefined {
  if (token === '') return undefined;
  const claims = decode(token, projectId);
  if (!claims || isOver(claims)) throw new BackendError('unauthenticated', 'Invalid or expired ID token.');
  return {
    uid: String(claims['sub']),
    email: String(claims['email']),
    emailVerified: claims['email_verified'] === true,
    claims,
  };
}

/** Returns the session of an ID token that has not expired, or of a refresh token, which never expires. */
export function sessionOf({ projectId }: AccountWorld, token: string): Session | undefined {
  const payload = decode(token, projectId);
  return payload && !('exp' in payload && isOver(payload)) ? (payload['session'] as Session | undefined) : undefined;
}

export const refreshToken = ({ projectId }: AccountWorld, session: Session): string =>
  encode({ aud: projectId, session });

/** Creates a token for signing in without a password. It expires after an hour, as in the hosted service. */
export const customToken = ({ projectId }: AccountWorld, uid: string): string =>
  encode({ aud: projectId, uid, exp: nowInSeconds() + lifetime });

export function uidOfCustomToken({ projectId }: AccountWorld, token: string): string | undefined {
  const payload = decode(token, projectId);
  return payload && !isOver(payload) && typeof payload['uid'] === 'string' ? payload['uid'] : undefined;
}
