import { codeOf } from '../../core/connection/failure.rules';
import type { Translate } from '../../core/language/app-language.service';

/** The code of a failed call, and its message if it is a text for users. */
export function readFailure(failure: unknown): { readonly code: string; readonly message: string } {
  const { message } = Object(failure) as { readonly message?: unknown };
  const words = String(message ?? '')
    .replace(/^firebase:\s*/i, '')
    .trim();
  // A message of a single word is an error code, not a text for users.
  return { code: codeOf(failure), message: /^internal\b|^\S*$/i.test(words) ? '' : words };
}

/** Says in the list of clubs why a call has failed. */
export function getErrorMessage(failure: unknown, fallback: string, translate: Translate): string {
  const { code, message } = readFailure(failure);
  if (code.includes('already-exists')) {
    return translate(
      'Já existe um clube com este identificador.',
      'A club with this identifier already exists.',
      'Ya existe un club con este identificador.',
    );
  }
  if (code.includes('permission-denied')) {
    return translate(
      'A tua sessão não tem autorização para esta operação.',
      'Your session is not authorised for this operation.',
      'Tu sesión no está autorizada para esta operación.',
    );
  }
  if (code.includes('unauthenticated')) {
    return translate(
      'A sessão expirou. Inicia sessão novamente.',
      'The session has expired. Sign in again.',
      'La sesión ha caducado. Vuelve a iniciar sesión.',
    );
  }
  if (message) return message;
  return code.includes('failed-precondition')
    ? translate(
        'O clube precisa de estar suspenso e sem ligas ou jogadores.',
        'The club must be suspended and have no leagues or players.',
        'El club debe estar suspendido y no tener ligas ni jugadores.',
      )
    : fallback;
}
