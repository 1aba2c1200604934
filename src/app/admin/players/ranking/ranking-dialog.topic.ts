import { computed, signal } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import { isPlayerPoolDivisionId } from '../../../core/names/competition-id.rules';
import { sessionKeep } from '../../../core/tools/storage';
import { localDate } from '../../../core/tools/calendar.rules';
import { getLeagueRankingStep, leagueRankingBasePoints } from '../../../domain/standings/league-ranking.rules';
import { downloadRanking, printRanking, type ExportOutcome } from '../../shared/ranking/league-ranking-export';
import { leagueRankingFormulaTexts } from '../../shared/ranking/league-ranking-formula.texts';
import {
  buildLeagueRankingExportFileName,
  previewRanking,
  type RankingTable,
} from '../../shared/ranking/ranking-table.rules';
import type { DirectoryTopic } from '../people/directory.topic';
import type { PlayersHost } from '../players-host';

/** If the session storage has "1" under this key, the ranking opens together with the section. */
const wantedKey = 'tovalo-open-league-ranking-preview';

export function rankingDialogTopic(
  { context, language, setMessage, setError, allows }: PlayersHost,
  directory: DirectoryTopic,
) {
  const isOpen = signal(false);
  const items = computed(() =>
    previewRanking(
      directory.currentItems().filter(({ divisionId }) => !isPlayerPoolDivisionId(divisionId)),
      ({ id }) => id,
    ),
  );
  const formula = computed(() => {
    const { formula, noPlayers } = leagueRankingFormulaTexts[language()];
    const shown = (points: number) => context().labels.getLeagueRankingPointsValue(points);
    const step = getLeagueRankingStep(items().length);
    return step > 0 ? formula(shown(leagueRankingBasePoints), shown(step)) : noPlayers;
  });
  const table = computed((): RankingTable => {
    const { labels } = context();
    return {
      columns: [
        labels.getLeagueRankingColumnRankingLabel(),
        labels.getLeagueRankingColumnNameLabel(),
        labels.getLeagueRankingColumnPointsLabel(),
      ],
      rows: items().map(({ ranking, name, points }) => ({
        ranking,
        name,
        points: labels.getLeagueRankingPointsValue(points),
      })),
    };
  });
  const brand = computed(() => {
    const league = context().selectedLeague();
    return league ? { name: league.name, imageUrl: context().getLeagueRankingBrandAssetUrl(league) } : undefined;
  });

  function openLeagueRankingModal(): void {
    if (allows(context().canViewLeagueRanking())) isOpen.set(true);
  }

  async function showOutcome(exported: Promise<ExportOutcome>, success: string): Promise<void> {
    try {
      const outcome = await exported;
      if (outcome === 'done') setMessage(success);
      if (outcome === 'blocked') setError(context().labels.getLeagueRankingPdfExportPopupBlockedMessage());
    } catch (failure) {
      setError(failureText(failure));
    }
  }

  return {
    isOpen: isOpen.asReadonly(),
    table,
    brand,
    texts: computed(() => ({
      eyebrow: context().labels.getLeagueRankingEyebrow(),
      title: context().labels.getLeagueRankingTitle(),
      body: context().labels.getLeagueRankingBody(),
      formula: formula(),
      empty: context().labels.getLeagueRankingEmptyLabel(),
      spreadsheet: context().labels.getLeagueRankingExportSpreadsheetLabel(),
      pdf: context().labels.getLeagueRankingExportPdfLabel(),
      close: context().labels.getPlayerDetailsCloseLabel(),
    })),
    openLeagueRankingModal,
    closeLeagueRankingModal: (): void => isOpen.set(false),
    openPendingLeagueRankingModalIfRequested(): void {
      if (sessionKeep.read(wantedKey) !== '1') return;
      sessionKeep.keep(wantedKey, undefined);
      openLeagueRankingModal();
    },

    async exportLeagueRankingSpreadsheet(): Promise<void> {
      if (items().length === 0) return setError(context().labels.getLeagueRankingEmptyLabel());
      await showOutcome(
        downloadRanking(table(), buildLeagueRankingExportFileName(brand()?.name, localDate())),
        context().labels.getLeagueRankingSpreadsheetExportSuccessMessage(),
      );
    },
    async exportLeagueRankingPdf(): Promise<void> {
      const league = brand();
      if (items().length === 0 || !league) return setError(context().labels.getLeagueRankingEmptyLabel());
      const heading = context().labels.getLeagueRankingTitle();
      const page = {
        ...table(),
        windowTitle: `${heading} · ${league.name}`,
        heading,
        formula: formula(),
        brand: league,
        footer: context().labels.getLeagueRankingPdfFooterLabel(),
      };
      await showOutcome(
        printRanking(page, buildLeagueRankingExportFileName(league.name, localDate())),
        context().labels.getLeagueRankingPdfExportSuccessMessage(),
      );
    },
  };
}
