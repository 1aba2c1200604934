import { judgeFailure } from '../../core/connection/failure.rules';
import { failureText } from '../../core/connection/failure-text';
import type { Translate } from '../../core/language/app-language.service';
import { readFailure } from '../shared/platform-failure.rules';

/** The step that failed. The same error code has a different meaning in each step. */
export type SupportEntryStage =
  'initial' | 'redeem' | 'authenticate' | 'validate-session' | 'bootstrap-profile' | 'load-club';

const clubStages: readonly SupportEntryStage[] = ['bootstrap-profile', 'load-club'];

export function getErrorMessage(failure: unknown, stage: SupportEntryStage, translate: Translate): string {
  if (judgeFailure(failure).kind === 'download') return failureText(failure);
  const { code, message } = readFailure(failure);
  if (code.includes('permission-denied')) return refusal(stage, translate);
  if (code.includes('deadline-exceeded')) {
    return translate(
      'A sessão de suporte expirou.',
      'The support session has expired.',
      'La sesión de soporte ha caducado.',
    );
  }
  if (code.includes('failed-precondition')) {
    return translate(
      'A sessão de suporte já terminou.',
      'The support session has already ended.',
      'La sesión de soporte ya ha terminado.',
    );
  }
  if (code.includes('not-found')) {
    return translate(
      'A sessão de suporte não foi encontrada.',
      'The support session was not found.',
      'No se encontró la sesión de soporte.',
    );
  }
  return (
    message ||
    translate(
      'Não foi possível abrir o clube em modo de suporte.',
      'Could not open the club in support mode.',
      'No se pudo abrir el club en modo soporte.',
    )
  );
}

function refusal(stage: SupportEntryStage, translate: Translate): string {
  if (stage === 'redeem') {
    return translate(
      'Esta ligação de suporte já foi utilizada, expirou ou é inválida. Inicia uma nova sessão de suporte.',
      'This support link has already been used, has expired, or is invalid. Start a new support session.',
      'Este enlace de soporte ya se ha utilizado, ha caducado o no es válido. Inicia una nueva sesión de soporte.',
    );
  }
  if (clubStages.includes(stage)) {
    return translate(
      'A sessão foi validada, mas não foi possível carregar os dados do clube. Tenta novamente.',
      'The session was validated, but the club data could not be loaded. Try again.',
      'La sesión se validó, pero no se pudieron cargar los datos del club. Inténtalo de nuevo.',
    );
  }
  return translate(
    'Esta conta não é o Super Administrador que iniciou a sessão.',
    'This account is not the Super Administrator who started the session.',
    'Esta cuenta no es el Superadministrador que inició la sesión.',
  );
}

export const invalidLink = (translate: Translate): string =>
  translate('A ligação de suporte é inválida.', 'The support link is invalid.', 'El enlace de soporte no es válido.');

export const clubIsGone = (translate: Translate): string =>
  translate(
    'O clube desta sessão já não existe.',
    'The club for this session no longer exists.',
    'El club de esta sesión ya no existe.',
  );
