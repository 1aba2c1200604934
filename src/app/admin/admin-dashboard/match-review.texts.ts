import type { AppLanguage } from '../../core/language/app-language';
import type { MatchStatus } from '../../core/data/matches/match.record';

interface DecisionTexts {
  /** Why a match in this state can't be decided so. */
  readonly refused: Readonly<Partial<Record<MatchStatus, string>>>;
  readonly refusedOtherwise: string;
  readonly failed: string;
  readonly done: (players: string) => string;
}

interface ReviewTexts {
  readonly missing: string;
  readonly confirm: DecisionTexts;
  readonly finalize: DecisionTexts;
}

export const matchReviewTexts: Readonly<Record<AppLanguage, ReviewTexts>> = {
  'pt-PT': {
    missing: 'Jogo não encontrado.',
    confirm: {
      refused: {
        conflict: 'Este jogo tem conflito. Resolve o conflito antes de confirmar.',
        confirmed: 'Este jogo já está confirmado. Pode agora ser fechado.',
      },
      refusedOtherwise: 'Só jogos submetidos podem ser confirmados.',
      failed: 'Erro ao confirmar jogo.',
      done: (players) => `Jogo validado e fechado: ${players}.`,
    },
    finalize: {
      refused: {
        conflict: 'Este jogo tem conflito. Resolve o conflito antes de fechar.',
        submitted: 'Este jogo ainda precisa de confirmação antes de poder ser fechado.',
      },
      refusedOtherwise: 'Só jogos confirmados podem ser fechados.',
      failed: 'Erro ao fechar jogo.',
      done: (players) => `Jogo fechado: ${players}.`,
    },
  },
  'en-GB': {
    missing: 'Match not found.',
    confirm: {
      refused: {
        conflict: 'This match has a conflict. Resolve it before confirming.',
        confirmed: 'This match is already confirmed. It can now be finalized.',
      },
      refusedOtherwise: 'Only submitted matches can be confirmed.',
      failed: 'Error confirming match.',
      done: (players) => `Match validated and finalized: ${players}.`,
    },
    finalize: {
      refused: {
        conflict: 'This match has a conflict. Resolve it before finalizing.',
        submitted: 'This match still needs confirmation before it can be finalized.',
      },
      refusedOtherwise: 'Only confirmed matches can be finalized.',
      failed: 'Error finalizing match.',
      done: (players) => `Match finalized: ${players}.`,
    },
  },
  'es-ES': {
    missing: 'Partido no encontrado.',
    confirm: {
      refused: {
        conflict: 'Este partido tiene conflicto. Resuelve el conflicto antes de confirmar.',
        confirmed: 'Este partido ya está confirmado. Ahora puede cerrarse.',
      },
      refusedOtherwise: 'Solo partidos enviados pueden confirmarse.',
      failed: 'Error al confirmar partido.',
      done: (players) => `Partido validado y cerrado: ${players}.`,
    },
    finalize: {
      refused: {
        conflict: 'Este partido tiene conflicto. Resuelve el conflicto antes de cerrarlo.',
        submitted: 'Este partido todavía necesita confirmación antes de poder cerrarse.',
      },
      refusedOtherwise: 'Solo partidos confirmados pueden cerrarse.',
      failed: 'Error al cerrar partido.',
      done: (players) => `Partido cerrado: ${players}.`,
    },
  },
};
