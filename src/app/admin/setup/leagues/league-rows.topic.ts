import { computed, effect, inject, signal, untracked } from '@angular/core';

import { buildPlayerPoolId } from '../../../core/names/competition-id.rules';
import { failureOf } from '../../../core/data/live-records';
import type { League } from '../../../core/data/leagues/league.record';
import { injectClubLeagues } from '../../../core/selection/club-leagues';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { clock } from '../../../core/tools/clock';
import { sameContent } from '../../../core/tools/lists';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { DivisionService } from '../../../domain/divisions/division.service';
import { LeagueDataSyncService } from '../../../domain/league-sync/league-data-sync.service';
import { MatchPeopleService } from '../../../domain/matches/match-people.service';
import { MatchService } from '../../../domain/matches/match.service';
import { SeasonContextService } from '../../../domain/seasons/season-context.service';
import { SeasonTransitionService } from '../../../domain/season-changes/season-transition.service';
import { SeasonRosterService } from '../../../domain/season-changes/season-roster.service';
import { leaderOf } from '../../../domain/standings/standings.rules';
import { StandingsService } from '../../../domain/standings/standings.service';
import { sectionResult } from '../../shared/section-result';
import { buildSetupLeagueListItem, type SetupLeagueListItem, type SetupProgressStep } from './league-row.rules';

export type LeagueRowsTopic = ReturnType<typeof leagueRowsTopic>;

/** The leagues of the club with their progress, and the message after the last action. */
export function leagueRowsTopic(sectionRequested: (section: SetupProgressStep['section']) => void) {
  const leagues = inject(LeagueContextService);
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const members = inject(DivisionMembershipService);
  const matches = inject(MatchService);
  const standings = inject(StandingsService);
  const people = inject(MatchPeopleService);
  const rosters = inject(SeasonRosterService);
  const transitions = inject(SeasonTransitionService);
  const leagueData = inject(LeagueDataSyncService);

  const result = sectionResult();
  /** By league, the season that the user closes here, until they start the next one. */
  const closedSeasonIds = signal<ReadonlyMap<string, string | undefined>>(new Map());

  const availableLeagues = injectClubLeagues();
  const setupLeagueItems = computed(() => availableLeagues().map(itemOf));

  function itemOf(league: League): SetupLeagueListItem {
    const activeSeason = seasons.getActiveSeasonForLeague(league.id);
    const closedSeasonId = closedSeasonIds().get(league.id);
    return buildSetupLeagueListItem({
      league,
      activeSeason,
      hasClosedSeasons: seasons.getClosedSeasonsForLeague(league.id).length > 0,
      // The live query shows the next season before the app knows that the old one is closed.
      recentlyClosed: closedSeasonId !== undefined && closedSeasonId !== activeSeason?.id,
      loaded: leagueData.hasLeagueLoaded(league.id),
      rosterLocked: rosters.getRosterLockState(activeSeason).locked,
      now: clock.now(),
      poolCount: activeSeason ? members.getMembersForDivision(buildPlayerPoolId(activeSeason.id)).length : 0,
      divisions: (activeSeason ? divisions.getDivisionsForSeason(activeSeason.id) : []).map((division) => {
        const leader = leaderOf(standings.getStandingsForDivision(division.id));
        return {
          division,
          members: members.getMembersForDivision(division.id),
          matches: matches.getMatchesForDivision(division.id),
          leader: leader && {
            name: people.callerIn(division.id)(leader.playerId, leader.playerName),
            points: leader.totalPoints,
          },
        };
      }),
    });
  }

  function read(leagueId: string, force = false): void {
    leagueData
      .ensureActiveSeasonOverviewFresh(leagueId, { force })
      .catch((reason: unknown) => console.error('Failed to refresh setup league summary:', leagueId, reason));
  }
  const leagueIds = computed(() => availableLeagues().map(({ id }) => id), { equal: sameContent });
  effect(() => {
    for (const id of leagueIds()) untracked(() => read(id));
  });
  function readPool(leagueId: string): void {
    const season = seasons.getActiveSeasonForLeague(leagueId);
    if (season) void members.refreshDivisionMembers(buildPlayerPoolId(season.id));
  }
  // Each season has its own player pool.
  effect(() => leagueIds().forEach(readPool));

  function selectSetupLeague(league: League): void {
    leagues.selectLeague(league);
    result.showResult();
  }

  function openSetupProgressStep({ league }: SetupLeagueListItem, step: SetupProgressStep): void {
    selectSetupLeague(league);
    sectionRequested(step.section);
  }

  return {
    availableLeagues,
    selectedLeague: leagues.selectedLeague,
    setupLeagueItems,
    lastSeasonOf: transitions.getLastSummaryForLeague.bind(transitions),
    isCounted: (leagueId: string): boolean => leagueData.answerForActiveSeason(leagueId) !== undefined,
    whyNotLoaded: (leagueId: string) => failureOf(leagueData.answerForActiveSeason(leagueId)),
    readAgain(leagueId: string): void {
      read(leagueId, true);
      readPool(leagueId);
    },
    itemOfLeague: (leagueId: string | null) => setupLeagueItems().find(({ league }) => league.id === leagueId) ?? null,
    ...result,
    markClosed: (leagueId: string, seasonId: string | undefined): void =>
      closedSeasonIds.update((ids) => new Map(ids).set(leagueId, seasonId)),
    selectSetupLeague,
    openSetupProgressStep,
    continueSeasonPreparation: (item: SetupLeagueListItem) => {
      const next = item.progressSteps.find(({ done }) => !done);
      if (next) openSetupProgressStep(item, next);
    },
  };
}
