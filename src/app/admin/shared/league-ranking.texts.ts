import type { AppLanguage, InLanguages } from '../../core/language/app-language';
import { clock } from '../../core/tools/clock';

const ptPT = {
  getLeagueRankingOpenLabel: 'Ver ranking da liga',
  getLeagueRankingEyebrow: 'Ranking geral',
  getLeagueRankingTitle: 'Ranking da Liga',
  getLeagueRankingBody: 'Ranking calculado pela ordem atual das divisões e dos jogadores.',
  getLeagueRankingColumnRankingLabel: 'Ranking',
  getLeagueRankingColumnNameLabel: 'Nome',
  getLeagueRankingColumnPointsLabel: 'Pontos',
  getLeagueRankingEmptyLabel: 'Ainda não existem jogadores elegíveis para ranking.',
  getLeagueRankingExportSpreadsheetLabel: 'Exportar folha de cálculo',
  getLeagueRankingExportPdfLabel: 'Exportar PDF',
  getLeagueRankingSpreadsheetExportSuccessMessage: 'Folha de cálculo do ranking exportada.',
  getLeagueRankingPdfExportSuccessMessage: 'PDF do ranking preparado para impressão.',
  getLeagueRankingPdfExportPopupBlockedMessage:
    'O browser bloqueou a janela de impressão. Permite pop-ups para exportar o PDF.',
  getLeagueRankingPdfFooterLabel: (): string => `Ranking exportado em ${todayIn('pt-PT')}.`,
  getLeagueRankingPointsValue: (points: number | null): string => pointsIn('pt-PT', points),
};
const enGB: typeof ptPT = {
  getLeagueRankingOpenLabel: 'View league ranking',
  getLeagueRankingEyebrow: 'General ranking',
  getLeagueRankingTitle: 'League Ranking',
  getLeagueRankingBody: 'Ranking calculated from the current division and player order.',
  getLeagueRankingColumnRankingLabel: 'Ranking',
  getLeagueRankingColumnNameLabel: 'Name',
  getLeagueRankingColumnPointsLabel: 'Points',
  getLeagueRankingEmptyLabel: 'There are no players eligible for ranking yet.',
  getLeagueRankingExportSpreadsheetLabel: 'Export spreadsheet',
  getLeagueRankingExportPdfLabel: 'Export PDF',
  getLeagueRankingSpreadsheetExportSuccessMessage: 'Ranking spreadsheet exported.',
  getLeagueRankingPdfExportSuccessMessage: 'Ranking PDF prepared for printing.',
  getLeagueRankingPdfExportPopupBlockedMessage:
    'The browser blocked the print window. Allow pop-ups to export the PDF.',
  getLeagueRankingPdfFooterLabel: () => `Ranking exported on ${todayIn('en-GB')}.`,
  getLeagueRankingPointsValue: (points) => pointsIn('en-GB', points),
};
const esES: typeof ptPT = {
  getLeagueRankingOpenLabel: 'Ver ranking de la liga',
  getLeagueRankingEyebrow: 'Ranking general',
  getLeagueRankingTitle: 'Ranking de la Liga',
  getLeagueRankingBody: 'Ranking calculado por el orden actual de las divisiones y los jugadores.',
  getLeagueRankingColumnRankingLabel: 'Ranking',
  getLeagueRankingColumnNameLabel: 'Nombre',
  getLeagueRankingColumnPointsLabel: 'Puntos',
  getLeagueRankingEmptyLabel: 'Todavía no hay jugadores elegibles para ranking.',
  getLeagueRankingExportSpreadsheetLabel: 'Exportar hoja de cálculo',
  getLeagueRankingExportPdfLabel: 'Exportar PDF',
  getLeagueRankingSpreadsheetExportSuccessMessage: 'Hoja de cálculo del ranking exportada.',
  getLeagueRankingPdfExportSuccessMessage: 'PDF del ranking preparado para impresión.',
  getLeagueRankingPdfExportPopupBlockedMessage:
    'El navegador bloqueó la ventana de impresión. Permite pop-ups para exportar el PDF.',
  getLeagueRankingPdfFooterLabel: () => `Ranking exportado el ${todayIn('es-ES')}.`,
  getLeagueRankingPointsValue: (points) => pointsIn('es-ES', points),
};

/** Texts of the league ranking, on screen and in print. */
export const leagueRankingTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };

const todayIn = (language: AppLanguage): string => clock.now().toLocaleDateString(language);

const pointsIn = (language: AppLanguage, points: number | null): string =>
  points === null ? '—' : Math.round(points).toLocaleString(language, { maximumFractionDigits: 0 });
