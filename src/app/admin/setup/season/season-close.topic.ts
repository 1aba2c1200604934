import { inject, signal, untracked } from '@angular/core';

import { judgeFailure } from '../../../core/connection/failure.rules';
import { Refusal } from '../../../core/connection/refusal';
import type { SeasonTransitionSummary } from '../../../core/data/competition/season-transition.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { leagueRefusals } from '../../../core/data/leagues/league-refusals.texts';
import { formatLeagueRankingPoints } from '../../../core/language/points.rules';
import { AppLanguageService } from '../../../core/language/app-language.service';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { ChatService } from '../../../domain/chat/chat.service';
import { LeagueDataSyncService } from '../../../domain/league-sync/league-data-sync.service';
import { SeasonContextService } from '../../../domain/seasons/season-context.service';
import { SeasonTransitionService } from '../../../domain/season-changes/season-transition.service';
import { refusalText } from '../../shared/refusal-text';
import type { SetupLeagueListItem } from '../leagues/league-row.rules';
import type { LeagueRowsTopic } from '../leagues/league-rows.topic';
import { seasonClosedBefore, setupRefusals } from '../setup.texts';

const noActiveSeason = 'Não foi possível encerrar a época. Confirma que existe uma época ativa.';
const closedNow = 'Época encerrada. As subidas, descidas e ranking geral foram atualizados.';
const notStarted = 'Erro ao iniciar a nova época.';

export type SeasonCloseTopic = ReturnType<typeof seasonCloseTopic>;

/** Ends a season once all is played, and goes on with the next one. */
export function seasonCloseTopic(rows: LeagueRowsTopic) {
  const seasons = inject(SeasonContextService);
  const transitions = inject(SeasonTransitionService);
  const chat = inject(ChatService);
  const leagueData = inject(LeagueDataSyncService);
  const leagues = inject(LeagueContextService);
  const backend = inject(FirebaseReadService);
  const { language } = inject(AppLanguageService);

  /** As it was when the question was asked: the close changes the row at once. */
  const pendingSeasonCloseItem = signal<SetupLeagueListItem | null>(null);
  const savingIds = signal<ReadonlySet<string>>(new Set());
  const isSeasonActionSaving = (id: string): boolean => savingIds().has(id);

  const markClosed = (id: string, closed: boolean): void =>
    rows.recentlyClosed.update(
      (ids) => new Set([...[...ids].filter((other) => other !== id), ...(closed ? [id] : [])]),
    );

  /** One at a time for each league; its outcome stands in the list's line. */
  async function run(id: string, failed: string, work: () => Promise<string>): Promise<void> {
    rows.tell();
    savingIds.update((ids) => new Set([...ids, id]));
    try {
      rows.tell({ message: await work() });
    } catch (failure) {
      rows.tell({ error: refusalText(failure, { ...setupRefusals, other: failed }) });
    } finally {
      savingIds.update((ids) => new Set([...ids].filter((other) => other !== id)));
    }
  }

  async function reload(id: string): Promise<void> {
    leagueData.markLeagueStale(id);
    await leagueData.refreshLeague(id);
  }

  async function readAnew(id: string): Promise<void> {
    const failed = 'Failed to read a season that others have changed:';
    const league = await backend.getLeagueById(id).catch((failure) => console.error(failed, id, failure));
    if (league) leagues.updateLeague(league);
    await rows.refresh(id, failed);
  }

  /** Not at all once somebody has reset the season, or added a match. */
  function askAnew(id: string): void {
    const item = rows.itemOfLeague(id);
    pendingSeasonCloseItem.set(item?.canCloseSeason ? item : null);
  }

  /** False when it had been closed before; then it is known how. */
  async function close(asked: SetupLeagueListItem): Promise<boolean> {
    const { id } = asked.league;
    const now = rows.itemOfLeague(id);
    if (!now?.activeSeason) throw new Error(noActiveSeason);
    // Another one runs when an earlier try has reached the backend after all, or somebody else was quicker.
    if (now.activeSeason.id !== asked.activeSeason?.id) {
      await transitions
        .refreshLeagueSummary(id)
        .catch((failure) => console.error('Failed to read how a season has ended:', id, failure));
      return false;
    }
    if (!now.canCloseSeason) {
      askAnew(id);
      throw now.matchCount > 0 ? new Error(now.seasonActionHint) : new Refusal(leagueRefusals, 'resultChanged');
    }
    try {
      // This device may have read it anew behind the question.
      if (JSON.stringify(now.champions) !== JSON.stringify(asked.champions))
        throw new Refusal(leagueRefusals, 'resultChanged');
      if (!transitions.closeSeasonAndCreateNextWithTransitions(id)) throw new Error(noActiveSeason);
      return await transitions.whenStored(id);
    } catch (failure) {
      if (judgeFailure(failure).sentence) {
        // Others have changed who plays, a result or what comes next: the next try decides on what there is now.
        await readAnew(id);
        askAnew(id);
      }
      throw failure;
    }
  }

  /** An earlier try closed it as the question said; somebody else may have had another table before them. */
  function wordsOfEarlierClose({ league, activeSeason, champions }: SetupLeagueListItem): string {
    const summary = transitions.getLastSummaryForLeague(league.id);
    const winners = summary?.fromSeasonId === activeSeason?.id ? championsOf(summary) : [];
    const asAsked = winners.join() === champions.map(({ playerName }) => playerName).join();
    return asAsked ? closedNow : seasonClosedBefore[language()](winners.join(', '));
  }

  async function confirmCloseSeason(): Promise<void> {
    const asked = pendingSeasonCloseItem();
    if (!asked || isSeasonActionSaving(asked.league.id)) return;
    const { id } = asked.league;
    await run(id, 'Erro ao encerrar a época.', async () => {
      const message = (await close(asked)) ? closedNow : wordsOfEarlierClose(asked);
      markClosed(id, true);
      pendingSeasonCloseItem.set(null);
      rows.tell({ message });
      // The season is closed, also where the next one can't be read just now, or takes its time.
      await rows.refresh(id, 'Failed to read the league after closing its season:');
      return message;
    });
  }

  async function startNewSeasonForLeague({ league: { id } }: SetupLeagueListItem): Promise<void> {
    if (isSeasonActionSaving(id)) return;
    await run(id, notStarted, async () => {
      chat.stopRealtimeChatForLeague(id);
      await reload(id);
      if (!untracked(() => seasons.getActiveSeasonForLeague(id))) throw new Error(notStarted);
      markClosed(id, false);
      return 'Nova época iniciada.';
    });
  }

  return {
    pendingSeasonCloseItem: pendingSeasonCloseItem.asReadonly(),
    isSeasonActionSaving,
    writtenPoints: (points: number): string => formatLeagueRankingPoints(points, language()),
    requestCloseSeasonForLeague: (item: SetupLeagueListItem) => {
      if (!item.canCloseSeason || isSeasonActionSaving(item.league.id)) return;
      rows.tell();
      pendingSeasonCloseItem.set(item);
    },
    cancelCloseSeasonModal: () => {
      if (!isSeasonActionSaving(pendingSeasonCloseItem()?.league.id ?? '')) pendingSeasonCloseItem.set(null);
    },
    confirmCloseSeason,
    startNewSeasonForLeague,
    getCloseSeasonDialogTitle: ({ league, seasonLabel }: SetupLeagueListItem) => `${league.name} · ${seasonLabel}`,
    getCloseSeasonButtonLabel: ({ league }: SetupLeagueListItem) =>
      isSeasonActionSaving(league.id) ? 'A encerrar...' : 'Encerrar Época',
  };
}

/** The first of each division's table. */
const championsOf = (summary: SeasonTransitionSummary | undefined): string[] =>
  (summary?.divisions ?? []).flatMap(({ promoted, stayed, relegated }) =>
    [...promoted, ...stayed, ...relegated].slice(0, 1).map(({ playerName }) => playerName),
  );
