import { computed, effect, inject, untracked } from '@angular/core';

import type { Division } from '../../core/data/competition/division.record';
import { allOf, failureOf, isKnown } from '../../core/data/live-records';
import { naturalOrder } from '../../core/language/text-order';
import { getSeasonPhase } from '../../core/names/season-phase.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { DivisionMembershipService } from '../../domain/divisions/division-membership.service';
import { DivisionService } from '../../domain/divisions/division.service';
import { derivedByKey } from '../../core/data/loaded/derived-by-key';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { MatchService } from '../../domain/matches/match.service';
import { RoundService } from '../../domain/matches/round.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';
import { SeasonRosterService } from '../../domain/season-changes/season-roster.service';
import { injectSectionLanguage } from '../shared/section-language';
import { listMatches, type ListedMatch } from './lists/match-lists.rules';

export type MatchesSeasonTopic = ReturnType<typeof matchesSeasonTopic>;

/** The active season of the selected league, the source of all lists in the section. */
export function matchesSeasonTopic() {
  const leagues = inject(LeagueContextService);
  const leagueData = inject(LeagueDataSyncService);
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const members = inject(DivisionMembershipService);
  const rounds = inject(RoundService);
  const matches = inject(MatchService);
  const rosters = inject(SeasonRosterService);
  const { currentUser } = inject(CurrentUserService);

  const { selectedLeague } = leagues;
  const leagueId = computed(() => selectedLeague()?.id);
  const activeSeason = computed(() => {
    const id = leagueId();
    return id ? seasons.getActiveSeasonForLeague(id) : undefined;
  });
  const activeSeasonDivisions = computed((): readonly Division[] => {
    const season = activeSeason();
    return season ? divisions.getDivisionsForSeason(season.id) : [];
  });
  const activeSeasonMatches = computed(() =>
    activeSeasonDivisions().flatMap(({ id }) => matches.getMatchesForDivision(id)),
  );
  const seasonWorkflowPhase = computed(() =>
    getSeasonPhase({
      seasonStatus: activeSeason()?.status,
      matchCount: activeSeasonMatches().length,
      rosterLocked: rosters.getRosterLockState(activeSeason()).locked,
    }),
  );

  const listedIn = derivedByKey((divisionId): readonly ListedMatch[] => {
    const division = activeSeasonDivisions().find(({ id }) => id === divisionId);
    if (!division) return [];
    return listMatches(
      division,
      matches.getMatchesForDivision(divisionId),
      members.getMembersForDivision(divisionId),
      currentUser(),
      (roundId) => rounds.getRoundById(roundId)?.name ?? roundId,
    );
  });

  const matchesAvailableLeagues = computed(() =>
    leagues
      .availableLeagues()
      .filter(({ active }) => active)
      .sort((a, b) => naturalOrder(a.name, b.name)),
  );

  const seasonMatches = computed(() => allOf(activeSeasonDivisions().map(({ id }) => matches.answerForDivision(id))));
  const seasonError = computed(() => leagueData.getLeagueError(leagueId() ?? '') ?? failureOf(seasonMatches()));
  /** False while the season is loading: without matches, it may still have a calendar. */
  const isSeasonRead = computed(() => {
    const id = leagueId();
    if (!id) return true;
    return leagueData.hasLeagueLoaded(id) && isKnown(seasonMatches());
  });

  const readSeason = (force = false): void => {
    const id = untracked(leagueId);
    if (!id) return;
    leagueData
      .ensureActiveSeasonOverviewFresh(id, { force })
      .catch((error: unknown) => console.warn('Failed to load the matches of the season:', error));
  };
  effect(() => {
    if (leagueId()) untracked(() => readSeason());
  });

  return {
    language: injectSectionLanguage(),
    selectedLeague,
    activeSeason,
    activeSeasonDivisions,
    activeSeasonMatches,
    listedMatches: computed(() => activeSeasonDivisions().flatMap(({ id }) => listedIn(id))),
    hasCalendarStarted: computed(() => activeSeasonMatches().length > 0),
    seasonWorkflowPhase,
    matchesAvailableLeagues,
    shouldShowMatchesLeagueTabs: computed(() => matchesAvailableLeagues().length > 1),
    isSeasonRead,
    /** Whether the lists can show counts: all divisions are loaded, or some are and the others failed. */
    isCounted: computed(() => isSeasonRead() || (seasonError() !== undefined && activeSeasonMatches().length > 0)),
    seasonError,
    readSeasonAgain: () => readSeason(true),
    isMatchDivisionInActiveLeague: (divisionId: string): boolean =>
      untracked(activeSeasonDivisions).some(({ id }) => id === divisionId),
  };
}
