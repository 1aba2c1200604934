import { computed, effect, inject, signal, untracked, type Signal } from '@angular/core';

import { allOf, failureOf, LoadFailure } from '../../core/data/live-records';
import type { League } from '../../core/data/leagues/league.record';
import { injectClubLeagues } from '../../core/selection/club-leagues';
import { showsLastVisit } from '../../core/start/last-visit';
import { clock } from '../../core/tools/clock';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { leagueMark, type LeagueMark } from '../shared/league-mark.rules';
import { averageHealth, rateSeason, type LeagueHealth } from './league-health.rules';
import type { SeasonsTopic } from './seasons.topic';

export interface LeagueHealthCard extends LeagueHealth, LeagueMark {
  readonly league: League;
  readonly leagueId: string;
  readonly leagueName: string;
}

/** Rates the active season of each league. */
export function healthTopic(selectedLeague: Signal<League>, seasons: SeasonsTopic) {
  const clubLeagues = injectClubLeagues();
  const leagueData = inject(LeagueDataSyncService);
  const healthDataReady = signal(false);

  const visibleLeagues = computed(() => clubLeagues().filter(({ active }) => active !== false));
  const ratedLeagues = computed(() => (visibleLeagues().length > 0 ? visibleLeagues() : [selectedLeague()]));

  const buildLeagueHealthCard = (league: League): LeagueHealthCard => ({
    ...rateSeason(seasons.activeSeasonOf(league.id), seasons.activeMatchesOf(league.id), clock.now()),
    league,
    leagueId: league.id,
    leagueName: league.name,
    ...leagueMark(league),
  });
  const answerOf = ({ id }: League) => leagueData.answerForActiveSeason(id);
  /**
   * Whether the league's season could be read. Otherwise it has no rating, because it must look neither healthy nor
   * empty.
   */
  const isRead = (league: League): boolean => !(answerOf(league) instanceof LoadFailure);
  /** Whether to show a league's rating: as soon as its season is loaded, without waiting for the other leagues. */
  const isRated = (league: League): boolean => isRead(league) && (healthDataReady() || answerOf(league) !== undefined);
  const leagueHealthCards = computed(() => ratedLeagues().filter(isRated).map(buildLeagueHealthCard));
  const problem = computed(() => failureOf(allOf(ratedLeagues().map(answerOf))));
  const healthAverageScore = computed(() => averageHealth(leagueHealthCards().map(({ score }) => score)));

  /** Loads the seasons of all rated leagues. Never rejects: `problem` has the reason of a failure. */
  async function readLeagues(force = false): Promise<void> {
    const read = (id: string) =>
      leagueData
        .ensureActiveSeasonOverviewFresh(id, { silent: true, force })
        .catch((error: unknown) => console.warn('Não foi possível atualizar o resumo das ligas:', error));
    const openId = selectedLeague().id;
    // On a slow connection, the other leagues would delay the open one.
    await read(openId);
    await Promise.all(ratedLeagues().map(({ id }) => id !== openId && read(id)));
  }

  /** Identifies the latest refresh. An earlier one, for another club, may still be running. */
  let latestRefresh: object | undefined;
  async function refreshSummaryLeagueData(force = false): Promise<void> {
    healthDataReady.set(false);
    const refresh = (latestRefresh = {});
    await readLeagues(force);
    if (refresh === latestRefresh) healthDataReady.set(true);
  }

  // Each refresh emits new league objects. Read again only if their ids change.
  const wanted = computed(() => [selectedLeague(), ...ratedLeagues()].map(({ id }) => id).join('\n'));
  effect(() => {
    wanted();
    void untracked(() => refreshSummaryLeagueData());
  });
  // After a start with cached data, the page only refreshes the open league. Then refresh the other leagues, too.
  if (untracked(showsLastVisit)) {
    effect(() => {
      if (!showsLastVisit()) void untracked(() => readLeagues());
    });
  }

  return {
    visibleLeagues,
    ratedLeagues,
    leagueHealthCards,
    cardOf: (leagueId: string) => leagueHealthCards().find((card) => card.leagueId === leagueId),
    problem,
    isSelectedRead: computed(() => isRead(selectedLeague())),
    readAgain: () => refreshSummaryLeagueData(true),
    healthAverageScore,
    isHealthCheckLoading: computed(() => !healthDataReady()),
    isHealthAverageWarning: computed(() => (healthAverageScore() ?? 100) < 70),
    isHealthAverageDanger: computed(() => (healthAverageScore() ?? 100) < 50),
  };
}
