import type { InLanguages } from '../../../core/language/app-language';
import type { MatchStatus } from '../../../core/data/matches/match.record';
import { matchQuestionTexts } from '../../../shared/match-questions.texts';

/** Messages of a decision: why the match's status forbids it, and how it ended. */
export type DecisionWords = Partial<Record<MatchStatus, string>> & {
  readonly other: string;
  readonly success: (players: string) => string;
  readonly error: string;
};

const ptPT = {
  notFound: 'Jogo não encontrado.',
  cancel: 'Cancelar',
  resultLine: (score: string) => `Resultado: ${score}`,
  questions: {
    validate: {
      heading: 'Validar este resultado?',
      follows: matchQuestionTexts['pt-PT'].notAgreed,
      confirm: 'Validar e fechar',
    },
    resolve: {
      heading: 'Aceitar resultado em conflito?',
      follows: 'O conflito será limpo, o resultado será aceite e o jogo ficará fechado.',
      confirm: 'Aceitar resultado',
    },
    close: {
      heading: 'Fechar este jogo?',
      follows: 'O resultado fica oficial e já não pode ser corrigido.',
      confirm: 'Fechar jogo',
    },
  },
  validate: {
    conflict: 'Este jogo tem conflito. Resolve o conflito antes de confirmar.',
    confirmed: 'Este jogo já está confirmado. Pode agora ser fechado.',
    other: 'Só jogos submetidos podem ser confirmados.',
    success: (players: string) => `Jogo validado e fechado: ${players}.`,
    error: 'Erro ao confirmar jogo.',
  } satisfies DecisionWords,
  reject: {
    conflict: 'Este resultado já foi recusado.',
    final: 'Este jogo já está fechado.',
    other: 'Só resultados submetidos podem ser recusados.',
    success: (players: string) => `Resultado recusado e devolvido para correção: ${players}.`,
    error: 'Erro ao recusar resultado.',
  } satisfies DecisionWords,
  resolve: {
    confirmed: 'Este jogo já está confirmado.',
    other: 'Só jogos com conflito podem ser resolvidos por esta ação.',
    success: (players: string) => `Conflito resolvido e jogo fechado: ${players}.`,
    error: 'Erro ao resolver conflito.',
  } satisfies DecisionWords,
  close: {
    conflict: 'Este jogo tem conflito. Resolve o conflito antes de fechar.',
    submitted: 'Este jogo ainda precisa de confirmação antes de poder ser fechado.',
    other: 'Só jogos confirmados podem ser fechados.',
    success: (players: string) => `Jogo fechado: ${players}.`,
    error: 'Erro ao fechar jogo.',
  } satisfies DecisionWords,
};

const enGB: typeof ptPT = {
  notFound: 'Match not found.',
  cancel: 'Cancel',
  resultLine: (score) => `Result: ${score}`,
  questions: {
    validate: {
      heading: 'Validate this result?',
      follows: matchQuestionTexts['en-GB'].notAgreed,
      confirm: 'Validate and finalize',
    },
    resolve: {
      heading: 'Accept conflicted result?',
      follows: 'The conflict will be cleared, the result will be accepted, and the match will be finalized.',
      confirm: 'Accept result',
    },
    close: {
      heading: 'Finalize this match?',
      follows: 'The result becomes official and can no longer be corrected.',
      confirm: 'Finalize match',
    },
  },
  validate: {
    conflict: 'This match has a conflict. Resolve it before confirming.',
    confirmed: 'This match is already confirmed. It can now be finalized.',
    other: 'Only submitted matches can be confirmed.',
    success: (players) => `Match validated and finalized: ${players}.`,
    error: 'Error confirming match.',
  },
  reject: {
    conflict: 'This result has already been rejected.',
    final: 'This match is already final.',
    other: 'Only submitted results can be rejected.',
    success: (players) => `Result rejected and sent back for correction: ${players}.`,
    error: 'Error rejecting result.',
  },
  resolve: {
    confirmed: 'This match is already confirmed.',
    other: 'Only conflicted matches can be resolved with this action.',
    success: (players) => `Conflict resolved and match finalized: ${players}.`,
    error: 'Error resolving conflict.',
  },
  close: {
    conflict: 'This match has a conflict. Resolve it before finalizing.',
    submitted: 'This match still needs confirmation before it can be finalized.',
    other: 'Only confirmed matches can be finalized.',
    success: (players) => `Match finalized: ${players}.`,
    error: 'Error finalizing match.',
  },
};

const esES: typeof ptPT = {
  notFound: 'Partido no encontrado.',
  cancel: 'Cancelar',
  resultLine: (score) => `Resultado: ${score}`,
  questions: {
    validate: {
      heading: '¿Validar este resultado?',
      follows: matchQuestionTexts['es-ES'].notAgreed,
      confirm: 'Validar y cerrar',
    },
    resolve: {
      heading: '¿Aceptar resultado en conflicto?',
      follows: 'El conflicto se limpiará, el resultado será aceptado y el partido quedará cerrado.',
      confirm: 'Aceptar resultado',
    },
    close: {
      heading: '¿Cerrar este partido?',
      follows: 'El resultado queda oficial y ya no se puede corregir.',
      confirm: 'Cerrar partido',
    },
  },
  validate: {
    conflict: 'Este partido tiene conflicto. Resuelve el conflicto antes de confirmar.',
    confirmed: 'Este partido ya está confirmado. Ahora puede cerrarse.',
    other: 'Solo partidos enviados pueden confirmarse.',
    success: (players) => `Partido validado y cerrado: ${players}.`,
    error: 'Error al confirmar partido.',
  },
  reject: {
    conflict: 'Este resultado ya fue rechazado.',
    final: 'Este partido ya está cerrado.',
    other: 'Solo resultados enviados pueden rechazarse.',
    success: (players) => `Resultado rechazado y devuelto para corrección: ${players}.`,
    error: 'Error al rechazar resultado.',
  },
  resolve: {
    confirmed: 'Este partido ya está confirmado.',
    other: 'Solo partidos con conflicto pueden resolverse con esta acción.',
    success: (players) => `Conflicto resuelto y partido cerrado: ${players}.`,
    error: 'Error al resolver conflicto.',
  },
  close: {
    conflict: 'Este partido tiene conflicto. Resuelve el conflicto antes de cerrarlo.',
    submitted: 'Este partido todavía necesita confirmación antes de poder cerrarse.',
    other: 'Solo partidos confirmados pueden cerrarse.',
    success: (players) => `Partido cerrado: ${players}.`,
    error: 'Error al cerrar partido.',
  },
};

export const resultDecisionTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
