import type { LocalRequest, Reply, Route } from '../http/route';
import { refusal } from './account-error';
import type { Account } from './account-world';
import type { Action } from './action-code';
import { hasPassword, requireEmail, requirePassword, setPassword, type AccountWorld } from './accounts';
import {
  applyActionCode,
  readActionCode,
  requestActionCode,
  requestPasswordReset,
  resetPassword,
} from './action-codes';
import { nearOrigin } from '../mails/links';
import { idToken, lifetime, nowInSeconds, refreshToken, sessionOf, uidOfCustomToken, type Session } from './tokens';

interface AccountCall {
  readonly world: AccountWorld;
  readonly body: Readonly<Record<string, unknown>>;
  /** The address with which the links in mails start. */
  readonly origin: string;
}

const calls = {
  signUp({ world, body }) {
    if (!body['email']) throw refusal('OPERATION_NOT_ALLOWED');
    const email = requireEmail(body['email']);
    const password = requirePassword(body['password']);
    if (world.accounts.findByEmail(email)) throw refusal('EMAIL_EXISTS');
    return signIn(world, world.accounts.create({ email, password }), 'password');
  },

  signInWithPassword({ world, body }) {
    const email = requireEmail(body['email']);
    const { failedSignIns } = world.accounts;
    if (failedSignIns.isExhausted(email)) throw refusal('TOO_MANY_ATTEMPTS_TRY_LATER');
    const account = world.accounts.findByEmail(email);
    if (!account || !hasPassword(account, String(body['password']))) {
      failedSignIns.add(email);
      // An unknown address gets the same error as a wrong password, so that the error doesn't reveal who has an
      // account.
      throw refusal('INVALID_LOGIN_CREDENTIALS');
    }
    failedSignIns.forget(email);
    return signIn(world, account, 'password');
  },

  signInWithCustomToken({ world, body }) {
    const account = world.accounts.get(uidOfCustomToken(world, String(body['token'])) ?? '');
    if (!account) throw refusal('INVALID_CUSTOM_TOKEN');
    return signIn(world, account, 'custom');
  },

  lookup({ world, body }) {
    const { account } = requireSession(world, body['idToken']);
    const { uid, email, emailVerified, displayName, photoUrl, createdAt, lastLoginAt } = account;
    return {
      users: [
        {
          localId: uid,
          email,
          emailVerified,
          displayName,
          photoUrl,
          providerUserInfo: [{ providerId: 'password', rawId: email, email, displayName, photoUrl }],
          createdAt: String(createdAt.getTime()),
          lastLoginAt: String((lastLoginAt ?? createdAt).getTime()),
        },
      ],
    };
  },

  update({ world, body, origin }) {
    if (body['oobCode']) {
      const { uid, email, emailVerified } = applyActionCode(world, body['oobCode'], origin);
      return { localId: uid, email, emailVerified };
    }
    // A new address must be confirmed by a mail first.
    if (body['email']) throw refusal('OPERATION_NOT_ALLOWED');
    const { account, session } = requireSession(world, body['idToken']);
    const { displayName, photoUrl, password } = body;
    if (displayName !== undefined) account.displayName = String(displayName ?? '');
    if (photoUrl !== undefined) account.photoUrl = String(photoUrl ?? '');
    if (password !== undefined) {
      requireRecentSignIn(session);
      setPassword(account, requirePassword(password));
    }
    const { email, emailVerified } = account;
    const tokens = tokensOf(world, account, { ...session, session: account.session });
    return { email, emailVerified, displayName: account.displayName, photoUrl: account.photoUrl, ...tokens };
  },

  sendOobCode({ world, body, origin }) {
    if (body['requestType'] === 'PASSWORD_RESET') {
      requestPasswordReset(world, body['email'], origin);
      return { email: body['email'] };
    }
    const { account, session } = requireSession(world, body['idToken']);
    if (body['requestType'] === 'VERIFY_EMAIL') {
      requestActionCode(world, account, 'verifyEmail', origin);
    } else if (body['requestType'] === 'VERIFY_AND_CHANGE_EMAIL') {
      requireRecentSignIn(session);
      const newEmail = requireEmail(body['newEmail']);
      if (world.accounts.findByEmail(newEmail)) throw refusal('EMAIL_EXISTS');
      requestActionCode(world, account, 'verifyAndChangeEmail', origin, newEmail);
    } else throw refusal('OPERATION_NOT_ALLOWED');
    return { email: account.email };
  },

  resetPassword({ world, body }) {
    const { action, email, newEmail } = readActionCode(world, body['oobCode']);
    if (body['newPassword'] !== undefined) resetPassword(world, body['oobCode'], body['newPassword']);
    // When an address is recovered, the SDK shows `email`: the address that the account gets back.
    const addresses = action === 'recoverEmail' ? { email: newEmail, newEmail: email } : { email, newEmail };
    return { requestType: requestTypes[action], ...addresses };
  },
} satisfies Readonly<Record<string, (call: AccountCall) => object>>;

const callsByName = new Map<string, (call: AccountCall) => object>(Object.entries(calls));

const requestTypes: Readonly<Record<Action, string>> = {
  resetPassword: 'PASSWORD_RESET',
  verifyEmail: 'VERIFY_EMAIL',
  verifyAndChangeEmail: 'VERIFY_AND_CHANGE_EMAIL',
  recoverEmail: 'RECOVER_EMAIL',
};

function signIn(world: AccountWorld, account: Account, provider: Session['provider']): object {
  if (account.disabled) throw refusal('USER_DISABLED');
  account.lastLoginAt = new Date();
  const { uid, email, session } = account;
  const tokens = tokensOf(world, account, { uid, session, provider, signedInAt: nowInSeconds() });
  return { localId: uid, email, ...tokens };
}

const tokensOf = (world: AccountWorld, account: Account, session: Session) => ({
  idToken: idToken(world, account, session),
  refreshToken: refreshToken(world, session),
  expiresIn: String(lifetime),
});

function requireSession(world: AccountWorld, token: unknown): { account: Account; session: Session } {
  const session = sessionOf(world, String(token));
  if (!session) throw refusal('INVALID_ID_TOKEN');
  const account = world.accounts.get(session.uid);
  // On this error, the SDK signs the user out.
  if (!account || account.session !== session.session) throw refusal('TOKEN_EXPIRED');
  if (account.disabled) throw refusal('USER_DISABLED');
  return { account, session };
}

function requireRecentSignIn({ signedInAt }: Session): void {
  if (nowInSeconds() - signedInAt > 300) throw refusal('CREDENTIAL_TOO_OLD_LOGIN_AGAIN');
}

async function answerCall(request: LocalRequest): Promise<Reply> {
  const call = callsByName.get(request.part('call'));
  if (!call) throw refusal('OPERATION_NOT_ALLOWED');
  const body = await request.json();
  const origin = nearOrigin(body['continueUrl'], request.header('origin'));
  return { body: call({ world: request.accountWorld, body, origin }) };
}

async function answerRefresh(request: LocalRequest): Promise<Reply> {
  const world = request.accountWorld;
  const form = new URLSearchParams(await request.text());
  const { account, session } = requireSession(world, form.get('refresh_token'));
  const tokens = tokensOf(world, account, session);
  return {
    body: {
      access_token: tokens.idToken,
      id_token: tokens.idToken,
      refresh_token: tokens.refreshToken,
      expires_in: tokens.expiresIn,
      token_type: 'Bearer',
      user_id: account.uid,
      project_id: world.projectId,
    },
  };
}

export const accountRoutes: readonly Route[] = [
  { method: 'POST', path: /^\/identitytoolkit\.googleapis\.com\/v1\/accounts:(?<call>\w+)$/, answer: answerCall },
  { method: 'POST', path: /^\/securetoken\.googleapis\.com\/v1\/token$/, answer: answerRefresh },
];
