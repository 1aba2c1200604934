import { computed, inject, signal } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { clock } from '../../core/tools/clock';
import { known, whenKnown, type Answer } from '../../core/data/live-records';
import { getLeagueRankingStep, leagueRankingBasePoints } from '../../domain/standings/league-ranking.rules';
import type { Phrase } from '../../i18n/static-ui/phrase-values';
import { shownIn } from '../../i18n/static-ui/translations';
import { leagueRankingTexts } from '../shared/league-ranking.texts';
import { downloadRanking, printRanking } from '../shared/ranking/league-ranking-export';
import { leagueRankingFormulaTexts } from '../shared/ranking/league-ranking-formula.texts';
import {
  buildLeagueRankingExportFileName,
  previewRanking,
  type RankingTable,
} from '../shared/ranking/ranking-table.rules';
import { rankingPlayers } from '../shared/ranking/ranking-players';
import type { StructureLeagueTopic } from './structure-league.topic';

/** Exports and points are in Portuguese for users of all languages. */
const { getLeagueRankingPointsValue: pointsValue, ...portuguese } = leagueRankingTexts['pt-PT'];

/** A preview of the league ranking, even if players don't see it. */
export function structureRankingTopic({ selectedLeague, activeSeason }: StructureLeagueTopic) {
  const players = rankingPlayers(activeSeason);
  const { language } = inject(AppLanguageService);
  const isOpen = signal(false);

  const leagueRankingPreviewItems = computed(() =>
    previewRanking(known(players.answer()) ?? [], ({ userId, id }) => userId || id, 'pt-PT'),
  );
  const getStructureLeagueRankingFormulaLabel = computed(() => {
    const { formula, noPlayers } = leagueRankingFormulaTexts[language()];
    const step = getLeagueRankingStep(leagueRankingPreviewItems().length);
    return step > 0 ? formula(pointsValue(leagueRankingBasePoints), pointsValue(step)) : noPlayers;
  });
  const rows = computed(() =>
    leagueRankingPreviewItems().map(({ ranking, name, points }) => ({ ranking, name, points: pointsValue(points) })),
  );
  const columnsOf = (texts: typeof portuguese): RankingTable['columns'] => [
    texts.getLeagueRankingColumnRankingLabel,
    texts.getLeagueRankingColumnNameLabel,
    texts.getLeagueRankingColumnPointsLabel,
  ];
  const exported = computed((): RankingTable => ({ columns: columnsOf(portuguese), rows: rows() }));

  const fileName = () => buildLeagueRankingExportFileName(selectedLeague()?.name, clock.today());

  function openLeagueRankingModal(): void {
    void players.load();
    isOpen.set(true);
  }

  return {
    isOpen: isOpen.asReadonly(),
    table: computed((): Answer<RankingTable> =>
      whenKnown(players.answer(), () => ({ columns: columnsOf(leagueRankingTexts[language()]), rows: rows() })),
    ),
    loadPlayers: players.load,
    texts: computed(() => {
      const texts = leagueRankingTexts[language()];
      const translated = (text: Phrase) => shownIn(language(), text);
      return {
        eyebrow: texts.getLeagueRankingEyebrow,
        title: texts.getLeagueRankingTitle,
        body: texts.getLeagueRankingBody,
        criterion: translated('Critério atual'),
        formula: getStructureLeagueRankingFormulaLabel(),
        empty: texts.getLeagueRankingEmptyLabel,
        spreadsheet: texts.getLeagueRankingExportSpreadsheetLabel,
        pdf: texts.getLeagueRankingExportPdfLabel,
        close: translated('Fechar'),
      };
    }),
    requestViewLeagueRanking: openLeagueRankingModal,
    closeLeagueRankingModal: (): void => isOpen.set(false),

    exportStructureLeagueRankingSpreadsheet(): void {
      if (rows().length === 0) return;
      void downloadRanking(exported(), fileName());
    },
    exportStructureLeagueRankingPdf(): void {
      const league = selectedLeague();
      if (rows().length === 0 || !league) return;
      const heading = `${league.name} · ${portuguese.getLeagueRankingTitle}`;
      const formula = getStructureLeagueRankingFormulaLabel();
      void printRanking({ ...exported(), windowTitle: heading, heading, formula }, fileName());
    },
  };
}
