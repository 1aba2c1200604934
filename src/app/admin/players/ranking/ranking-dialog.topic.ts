import { computed, signal } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import { known, whenKnown, type Answer } from '../../../core/data/live-records';
import { clock } from '../../../core/tools/clock';
import { safeSessionStorage } from '../../../core/tools/storage';
import { getLeagueRankingStep, leagueRankingBasePoints } from '../../../domain/standings/league-ranking.rules';
import { leagueRankingTexts } from '../../shared/league-ranking.texts';
import { downloadRanking, printRanking, type ExportOutcome } from '../../shared/ranking/league-ranking-export';
import { leagueRankingFormulaTexts } from '../../shared/ranking/league-ranking-formula.texts';
import {
  buildLeagueRankingExportFileName,
  previewRanking,
  type RankingTable,
} from '../../shared/ranking/ranking-table.rules';
import { rankingPlayers } from '../../shared/ranking/ranking-players';
import type { PlayersHost } from '../players-host';
import { getLeagueRankingBrandAssetUrl } from './ranking-brand.rules';

/** If the session storage has "1" under this key, the ranking opens together with the section. */
const wantedKey = 'tovalo-open-league-ranking-preview';

export function rankingDialogTopic(host: PlayersHost) {
  const { selectedLeague, rights, labels, language, setMessage, setError, allows } = host;
  const players = rankingPlayers(host.activeSeason);
  const texts = computed(() => leagueRankingTexts[language()]);
  const isOpen = signal(false);
  const items = computed(() => previewRanking(known(players.answer()) ?? [], ({ id }) => id, language()));
  const formula = computed(() => {
    const { formula, noPlayers } = leagueRankingFormulaTexts[language()];
    const shown = (points: number) => texts().getLeagueRankingPointsValue(points);
    const step = getLeagueRankingStep(items().length);
    return step > 0 ? formula(shown(leagueRankingBasePoints), shown(step)) : noPlayers;
  });
  const table = computed((): RankingTable => ({
    columns: [
      texts().getLeagueRankingColumnRankingLabel,
      texts().getLeagueRankingColumnNameLabel,
      texts().getLeagueRankingColumnPointsLabel,
    ],
    rows: items().map(({ ranking, name, points }) => ({
      ranking,
      name,
      points: texts().getLeagueRankingPointsValue(points),
    })),
  }));
  const brand = computed(() => {
    const league = selectedLeague();
    return league ? { name: league.name, imageUrl: getLeagueRankingBrandAssetUrl(league) } : undefined;
  });

  function openLeagueRankingModal(): void {
    if (!allows(rights.canViewLeagueRanking())) return;
    void players.load();
    isOpen.set(true);
  }

  async function showOutcome(exported: Promise<ExportOutcome>, success: string): Promise<void> {
    try {
      const outcome = await exported;
      if (outcome === 'done') setMessage(success);
      if (outcome === 'blocked') setError(texts().getLeagueRankingPdfExportPopupBlockedMessage);
    } catch (failure) {
      setError(failureText(failure));
    }
  }

  return {
    isOpen: isOpen.asReadonly(),
    table: computed((): Answer<RankingTable> => whenKnown(players.answer(), table)),
    loadPlayers: players.load,
    brand,
    texts: computed(() => ({
      eyebrow: texts().getLeagueRankingEyebrow,
      title: texts().getLeagueRankingTitle,
      body: texts().getLeagueRankingBody,
      formula: formula(),
      empty: texts().getLeagueRankingEmptyLabel,
      spreadsheet: texts().getLeagueRankingExportSpreadsheetLabel,
      pdf: texts().getLeagueRankingExportPdfLabel,
      close: labels().getPlayerDetailsCloseLabel,
    })),
    openLeagueRankingModal,
    closeLeagueRankingModal: (): void => isOpen.set(false),
    openPendingLeagueRankingModalIfRequested(): void {
      if (safeSessionStorage.read(wantedKey) !== '1') return;
      safeSessionStorage.remove(wantedKey);
      openLeagueRankingModal();
    },

    async exportLeagueRankingSpreadsheet(): Promise<void> {
      if (items().length === 0) return setError(texts().getLeagueRankingEmptyLabel);
      await showOutcome(
        downloadRanking(table(), buildLeagueRankingExportFileName(brand()?.name, clock.today())),
        texts().getLeagueRankingSpreadsheetExportSuccessMessage,
      );
    },
    async exportLeagueRankingPdf(): Promise<void> {
      const league = brand();
      if (items().length === 0 || !league) return setError(texts().getLeagueRankingEmptyLabel);
      const heading = texts().getLeagueRankingTitle;
      const page = {
        ...table(),
        windowTitle: `${heading} · ${league.name}`,
        heading,
        formula: formula(),
        brand: league,
        footer: texts().getLeagueRankingPdfFooterLabel(),
      };
      await showOutcome(
        printRanking(page, buildLeagueRankingExportFileName(league.name, clock.today())),
        texts().getLeagueRankingPdfExportSuccessMessage,
      );
    },
  };
}
