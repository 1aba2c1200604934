import type { InLanguages } from '../../core/language/app-language';
import type { MatchStatus } from '../../core/data/matches/match.record';

export interface AdminReviewTexts {
  readonly statusLabel: string;
  readonly divisionLabel: string;
  readonly roundLabel: string;
  readonly courtLabel: string;
  readonly submittedByLabel: string;
  readonly confirmedByLabel: string;
  readonly finalizedByLabel: string;
  readonly getMatchDetailPlayersLabel: string;
  readonly getMatchDetailOpenMatchPageLabel: string;
  readonly getMatchDetailConflictBody: string;
  /** Returns an unknown status unchanged. */
  readonly formatStatus: (status?: string | null) => string;
}

const statusNames =
  (names: Readonly<Record<MatchStatus, string>>) =>
  (status?: string | null): string =>
    Object.entries(names).find(([name]) => name === status)?.[1] ?? status ?? '';

export const adminReviewTexts: InLanguages<AdminReviewTexts> = {
  'pt-PT': {
    statusLabel: 'Estado',
    divisionLabel: 'Divisão',
    roundLabel: 'Jornada',
    courtLabel: 'Court',
    submittedByLabel: 'Submetido por',
    confirmedByLabel: 'Confirmado por',
    finalizedByLabel: 'Fechado por',
    getMatchDetailPlayersLabel: 'Jogadores',
    getMatchDetailOpenMatchPageLabel: 'Abrir página do jogo',
    getMatchDetailConflictBody:
      'Este jogo foi marcado com conflito. Podes aceitar o resultado atual e passar o jogo para confirmado, ou abrir a página do jogo para corrigir o score antes de aceitar.',
    formatStatus: statusNames({
      submitted: 'Submetido',
      conflict: 'Conflito',
      confirmed: 'Confirmado',
      final: 'Final',
      scheduled: 'Agendado',
    }),
  },
  'en-GB': {
    statusLabel: 'Status',
    divisionLabel: 'Division',
    roundLabel: 'Round',
    courtLabel: 'Court',
    submittedByLabel: 'Submitted by',
    confirmedByLabel: 'Confirmed by',
    finalizedByLabel: 'Finalized by',
    getMatchDetailPlayersLabel: 'Players',
    getMatchDetailOpenMatchPageLabel: 'Open match page',
    getMatchDetailConflictBody:
      'This match was marked with a conflict. You can accept the current result and move it to confirmed, or open the match page to correct the score before accepting it.',
    formatStatus: statusNames({
      submitted: 'Submitted',
      conflict: 'Conflict',
      confirmed: 'Confirmed',
      final: 'Final',
      scheduled: 'Scheduled',
    }),
  },
  'es-ES': {
    statusLabel: 'Estado',
    divisionLabel: 'División',
    roundLabel: 'Jornada',
    courtLabel: 'Pista',
    submittedByLabel: 'Enviado por',
    confirmedByLabel: 'Confirmado por',
    finalizedByLabel: 'Cerrado por',
    getMatchDetailPlayersLabel: 'Jugadores',
    getMatchDetailOpenMatchPageLabel: 'Abrir página del partido',
    getMatchDetailConflictBody:
      'Este partido fue marcado con conflicto. Puedes aceptar el resultado actual y pasarlo a confirmado, o abrir la página del partido para corregir el marcador antes de aceptar.',
    formatStatus: statusNames({
      submitted: 'Enviado',
      conflict: 'Conflicto',
      confirmed: 'Confirmado',
      final: 'Final',
      scheduled: 'Programado',
    }),
  },
};
