import { computed, inject, linkedSignal, signal, untracked } from '@angular/core';

import { caughtUp } from '../../../core/connection/caught-up';
import { judgeFailure } from '../../../core/connection/failure.rules';
import { oneAtATime } from '../../../core/connection/one-at-a-time';
import { beforeWrite, usualPatience, withPatience } from '../../../core/connection/patience';
import { Refusal } from '../../../core/connection/refusal';
import type { SeasonTransitionSummary } from '../../../core/data/competition/season-transition.record';
import { leagueRefusals } from '../../../core/data/leagues/league-refusals.texts';
import type { Match } from '../../../core/data/matches/match.record';
import {
  translateDivisionLabel,
  translateRoundAndDivisionLabels,
} from '../../../core/language/competition-label.rules';
import { formatLeagueRankingPoints } from '../../../core/language/points.rules';
import { AppLanguageService } from '../../../core/language/app-language.service';
import { withoutMark } from '../../../core/names/alike-names.rules';
import { calledPairs } from '../../../core/names/called-names.rules';
import { onCourtLabel } from '../../../core/names/match-player-name.rules';
import { ChatService } from '../../../domain/chat/chat.service';
import { DivisionService } from '../../../domain/divisions/division.service';
import { LeagueDataSyncService } from '../../../domain/league-sync/league-data-sync.service';
import { MatchPeopleService } from '../../../domain/matches/match-people.service';
import { RoundService } from '../../../domain/matches/round.service';
import { SeasonContextService } from '../../../domain/seasons/season-context.service';
import type { LevelPlayers } from '../../../domain/season-changes/level-players.rules';
import { SeasonTransitionService } from '../../../domain/season-changes/season-transition.service';
import { refusalText } from '../../shared/refusal-text';
import { namedPlayers, unevenNextSeason } from '../../shared/uneven-divisions.texts';
import type { SetupLeagueListItem } from '../leagues/league-row.rules';
import type { LeagueRowsTopic } from '../leagues/league-rows.topic';
import { finalTables, seasonClosedBefore, setupRefusals } from '../setup.texts';
import { seasonTexts } from './season.texts';
import { shownIn } from '../../../i18n/static-ui/translations';

interface CloseSource {
  readonly item: SetupLeagueListItem | null;
  readonly plan: ReturnType<SeasonTransitionService['previewNextSeason']>;
}

interface SeasonCloseWarning {
  readonly heading: string;
  readonly rows: readonly { readonly about: string; readonly names: string }[];
  readonly note: string;
}

export type SeasonCloseTopic = ReturnType<typeof seasonCloseTopic>;

/** Closes a season after its last match, and starts the next one. */
export function seasonCloseTopic(rows: LeagueRowsTopic) {
  const seasons = inject(SeasonContextService);
  const transitions = inject(SeasonTransitionService);
  const chat = inject(ChatService);
  const people = inject(MatchPeopleService);
  const rounds = inject(RoundService);
  const divisions = inject(DivisionService);
  const leagueData = inject(LeagueDataSyncService);
  const { language } = inject(AppLanguageService);
  const texts = () => seasonTexts[language()];

  /** A copy of the row from when the dialog opened, because the row itself changes as soon as the season is closed. */
  const pendingSeasonCloseItem = signal<SetupLeagueListItem | null>(null);
  /** The next season as it was planned at that time. After closing, the plan would be for the season after it. */
  const next = linkedSignal<CloseSource, CloseSource['plan']>({
    source: () => {
      const item = pendingSeasonCloseItem();
      return { item, plan: item ? transitions.previewNextSeason(item.league.id) : undefined };
    },
    computation: ({ item, plan }, previous) => (previous?.source.item === item && previous.value) || plan,
  });
  const savingIds = signal<ReadonlySet<string>>(new Set());
  const isSeasonActionSaving = (id: string): boolean => savingIds().has(id);

  /** Runs an action and shows its result above the list of leagues. */
  async function run(id: string, failed: string, work: () => Promise<string>): Promise<void> {
    savingIds.update((ids) => new Set([...ids, id]));
    // Actions for several leagues may run at once.
    const message = await oneAtATime(rows.showError).run(work, (failure) =>
      refusalText(failure, { ...setupRefusals[language()], other: failed }),
    );
    savingIds.update((ids) => new Set([...ids].filter((other) => other !== id)));
    if (message) rows.showResult({ message });
  }

  /** Updates the dialog. Closes it if the season can no longer be closed, for example after a reset. */
  function updateDialog(id: string): void {
    const item = rows.itemOfLeague(id);
    pendingSeasonCloseItem.set(item?.canCloseSeason ? item : null);
  }

  /** Closes the season. If it was already closed, loads its summary and returns false. */
  async function close(asked: SetupLeagueListItem): Promise<boolean> {
    const { id } = asked.league;
    const now = rows.itemOfLeague(id);
    if (!now?.activeSeason) throw new Refusal(seasonTexts, 'noActiveSeason');
    // Another season is active: an earlier attempt has succeeded after all, or another admin has closed the season.
    if (now.activeSeason.id !== asked.activeSeason?.id) {
      await beforeWrite(transitions.refreshLeagueSummary(id)).catch((failure) =>
        console.error('Failed to read how a season has ended:', id, failure),
      );
      return false;
    }
    if (!now.canCloseSeason) {
      updateDialog(id);
      throw now.matchCount > 0
        ? new Error(shownIn(language(), now.seasonActionHint))
        : new Refusal(leagueRefusals, 'resultChanged');
    }
    try {
      // The standings and matches may have been reloaded while the dialog was open.
      const asShown = ({ champions, unplayed }: SetupLeagueListItem) =>
        JSON.stringify([champions, unplayed.map(({ id }) => id)]);
      if (asShown(now) !== asShown(asked)) throw new Refusal(leagueRefusals, 'resultChanged');
      if (!transitions.closeSeasonAndCreateNextWithTransitions(id)) throw new Refusal(seasonTexts, 'noActiveSeason');
      return await transitions.whenStored(id);
    } catch (failure) {
      if (judgeFailure(failure).sentence) {
        // Another admin has changed players, results or the next rules. Show the changes before the next attempt.
        await caughtUp(undefined, usualPatience);
        updateDialog(id);
      }
      throw failure;
    }
  }

  /** The message if the season was already closed. Names the champions if they differ from those in the dialog. */
  function earlierCloseMessage({ league, activeSeason, champions }: SetupLeagueListItem): string {
    const summary = transitions.getLastSummaryForLeague(league.id);
    const winners = summary?.fromSeasonId === activeSeason?.id ? championsOf(summary) : [];
    const asked = champions.map(({ playerName }) => withoutMark(playerName)).filter(Boolean);
    return winners.map(withoutMark).join() === asked.join()
      ? texts().closed
      : seasonClosedBefore[language()](winners.join(', '));
  }

  async function confirmCloseSeason(): Promise<void> {
    const asked = pendingSeasonCloseItem();
    if (!asked || isSeasonActionSaving(asked.league.id)) return;
    const { id } = asked.league;
    rows.markClosed(id, asked.activeSeason?.id);
    await run(id, texts().notClosed, async () => {
      const message = (await close(asked)) ? texts().closed : earlierCloseMessage(asked);
      pendingSeasonCloseItem.set(null);
      return message;
    });
  }

  async function startNewSeasonForLeague({ league: { id } }: SetupLeagueListItem): Promise<void> {
    if (isSeasonActionSaving(id)) return;
    await run(id, texts().notStarted, async () => {
      chat.stopRealtimeChatForLeague(id);
      await withPatience(leagueData.refreshLeague(id));
      if (!untracked(() => seasons.getActiveSeasonForLeague(id))) throw new Refusal(seasonTexts, 'notStarted');
      rows.markClosed(id, undefined);
      return texts().started;
    });
  }

  /** The players who win a title, go up or go down only because of the order of their names. */
  function levelPlayers(level: readonly LevelPlayers[]): SeasonCloseWarning {
    const { level: heading, outcomes, canMovePlayers } = texts();
    const rows = level.map(({ divisionName, names, decides }) => ({
      about: [translateDivisionLabel(divisionName, language()), ...decides.map((one) => outcomes[one])].join(' · '),
      names: new Intl.ListFormat(language()).format(names),
    }));
    const movesPlayers = level.some(({ decides }) => decides.some((outcome) => outcome !== 'title'));
    return { heading, rows, note: movesPlayers ? canMovePlayers : '' };
  }

  function unplayedMatches({ unplayed }: SetupLeagueListItem): SeasonCloseWarning {
    const placeOf = ({ divisionId, roundId }: Match) =>
      [divisions.getDivisionById(divisionId)?.name, rounds.getRoundById(roundId)?.name].filter(Boolean).join(' · ');
    const rows = unplayed.map((match) => ({
      about: translateRoundAndDivisionLabels(placeOf(match), language()),
      names: calledPairs(onCourtLabel(people.withNamesOfNow(match))),
    }));
    return { heading: texts().unplayed(rows.length), rows, note: texts().closeAnyway };
  }

  return {
    pendingSeasonCloseItem: pendingSeasonCloseItem.asReadonly(),
    /** What the admin has to know about the final tables before they close the season. */
    warnings: computed((): readonly SeasonCloseWarning[] => {
      const item = pendingSeasonCloseItem();
      const found = item ? [levelPlayers(next()?.level ?? []), unplayedMatches(item)] : [];
      return found.filter(({ rows }) => rows.length > 0);
    }),
    /** What the tables don't show: how long they remain, and which players and divisions of the next season differ. */
    notices: computed((): readonly string[] => {
      const plan = next();
      if (!plan) return [];
      return [
        finalTables[language()],
        namedPlayers(plan.leaving, language(), 'leaving'),
        namedPlayers(plan.displaced, language(), 'displaced'),
        unevenNextSeason(plan.divisions, language()),
      ].filter(Boolean);
    }),
    isSeasonActionSaving,
    writtenPoints: (points: number): string => formatLeagueRankingPoints(points, language()),
    requestCloseSeasonForLeague: (item: SetupLeagueListItem) => {
      if (!item.canCloseSeason || isSeasonActionSaving(item.league.id)) return;
      rows.showResult();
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

/** The champions of a closed season: the first player of each division. */
const championsOf = (summary: SeasonTransitionSummary | undefined): string[] =>
  (summary?.divisions ?? []).flatMap(({ promoted, stayed, relegated }) =>
    [...promoted, ...stayed, ...relegated].slice(0, 1).map(({ playerName }) => playerName),
  );
