import { failureText } from '../../../core/connection/failure-text';
import { judgeFailure } from '../../../core/connection/failure.rules';

/** Runs a step of the start, such as "guardar os jogos"; a failure says which one it was, and what helps. */
export async function runCalendarInitializationStep<T>(step: string, action: () => Promise<T>): Promise<T> {
  try {
    return await action();
  } catch (error) {
    throw new Error(`Não foi possível ${step}${reasonOf(error)}`, { cause: error });
  }
}

function reasonOf(error: unknown): string {
  switch (judgeFailure(error).kind) {
    case 'rights':
      return ' por falta de permissões. Atualiza a sessão e tenta novamente; se o erro persistir, confirma o acesso de administrador do clube.';
    case 'connection':
    case 'late':
      return ' por falha de ligação. Verifica a ligação e tenta novamente.';
    default:
      return `: ${failureText(error)}`;
  }
}
