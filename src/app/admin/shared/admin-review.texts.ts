import type { AppLanguage } from '../../core/language/app-language';
import type { MatchStatus } from '../../core/data/matches/match.record';

export interface AdminReviewTexts {
  readonly statusLabel: string;
  readonly divisionLabel: string;
  readonly roundLabel: string;
  readonly courtLabel: string;
  readonly submittedByLabel: string;
  readonly confirmedByLabel: string;
  readonly finalizedByLabel: string;
  /** Returns an unknown status unchanged. */
  readonly formatStatus: (status?: string | null) => string;
}

const statusNames =
  (names: Readonly<Record<MatchStatus, string>>) =>
  (status?: string | null): string =>
    Object.entries(names).find(([name]) => name === status)?.[1] ?? status ?? '';

export const adminReviewTexts: Readonly<Record<AppLanguage, AdminReviewTexts>> = {
  'pt-PT': {
    statusLabel: 'Estado',
    divisionLabel: 'Divisão',
    roundLabel: 'Jornada',
    courtLabel: 'Court',
    submittedByLabel: 'Submetido por',
    confirmedByLabel: 'Confirmado por',
    finalizedByLabel: 'Fechado por',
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
    formatStatus: statusNames({
      submitted: 'Enviado',
      conflict: 'Conflicto',
      confirmed: 'Confirmado',
      final: 'Final',
      scheduled: 'Programado',
    }),
  },
};
