import { isEmail, normalizeEmail } from '../accounts/accounts';
import { requestActionCode, requestPasswordReset } from '../accounts/action-codes';
import { linkOrigin } from '../accounts/mails';
import { BackendError } from '../errors';
import type { Call, Callable } from './call';
import { invalid, textOf } from './payload';
import { requireCaller } from './rights';

export const mails = {
  sendBrandedPasswordResetEmail(call) {
    const email = textOf(call.data, 'email');
    if (!isEmail(email)) throw invalid('Indica um email válido. (auth/invalid-email)');
    requireQuietMailbox(call, email);
    requestPasswordReset(call.world, email, originOf(call));
  },

  sendBrandedVerificationEmail(call) {
    const account = call.world.accounts.get(requireCaller(call).uid);
    if (!account) throw new BackendError('not-found', 'Esta conta já não existe.');
    requireQuietMailbox(call, account.email);
    requestActionCode(call.world, account, 'verifyEmail', originOf(call));
  },
} satisfies Readonly<Record<string, Callable>>;

const originOf = ({ data, origin }: Call): string => linkOrigin(data['continueUrl'], origin);

function requireQuietMailbox({ world }: Call, email: string): void {
  if (!world.accounts.mailed.isExhausted(normalizeEmail(email))) return;
  // Pages know the code at the end and have a text of their own for it.
  throw new BackendError('resource-exhausted', 'Demasiados pedidos. Tenta mais tarde. (auth/too-many-requests)');
}
