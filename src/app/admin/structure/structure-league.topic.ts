import { computed, effect, inject, linkedSignal, untracked } from '@angular/core';

import type { Season } from '../../core/data/competition/season.record';
import { countSubstitutes, takesPlace } from '../../core/data/competition/taken-places.rules';
import { allOf, failureOf, isKnown, LoadFailure } from '../../core/data/live-records';
import type { League } from '../../core/data/leagues/league.record';
import { buildPlayerPoolId } from '../../core/names/competition-id.rules';
import { injectClubLeagues, injectLeagueName } from '../../core/selection/club-leagues';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { sameContent } from '../../core/tools/lists';
import { DivisionMembershipService } from '../../domain/divisions/division-membership.service';
import { DivisionService } from '../../domain/divisions/division.service';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { MatchService } from '../../domain/matches/match.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';

interface SeasonReading {
  readonly leagueId: string | undefined;
  readonly season: Season | undefined;
  readonly failed: boolean;
}

/** How far a season is: its rosters are open, or locked, or it has matches. */
type SeasonStage = 'open' | 'locked' | 'running';

interface StageReading {
  readonly seasonId: string | undefined;
  /** Undefined while the matches are loading. */
  readonly stage: SeasonStage | undefined;
}

export type StructureLeagueTopic = ReturnType<typeof structureLeagueTopic>;

/** Follows the league that is selected when this topic is created, with its active season and players. */
export function structureLeagueTopic() {
  const leagues = inject(LeagueContextService);
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const members = inject(DivisionMembershipService);
  const matches = inject(MatchService);
  const leagueData = inject(LeagueDataSyncService);
  const id = untracked(leagues.selectedLeague)?.id ?? '';
  const selectedLeague = computed(
    () => {
      const selected = leagues.selectedLeague();
      return selected?.id === id ? selected : leagues.getLeagueById(id);
    },
    { equal: sameContent },
  );

  const availableLeagues = injectClubLeagues();

  /** The active season. It stays the same if reloading fails, so that no edits are lost. */
  const activeSeason = linkedSignal<SeasonReading, Season | undefined>({
    source: () => {
      const leagueId = selectedLeague()?.id;
      return {
        leagueId,
        season: leagueId === undefined ? undefined : seasons.getActiveSeasonForLeague(leagueId),
        failed: leagueId !== undefined && seasons.answerForLeague(leagueId) instanceof LoadFailure,
      };
    },
    computation: ({ leagueId, season, failed }, before) =>
      failed && before?.source.leagueId === leagueId ? before?.value : season,
  }).asReadonly();
  const seasonsAreRead = computed(() => {
    const league = selectedLeague();
    return league !== null && seasons.answerForLeague(league.id) !== undefined;
  });

  /** The error if the season was never loaded. Later errors don't hide the form, so that edits remain. */
  const whyNotLoaded = computed(() => {
    const id = selectedLeague()?.id ?? '';
    return leagueData.hasLeagueLoaded(id) ? undefined : failureOf(leagueData.answerForActiveSeason(id));
  });

  effect(() => {
    const season = activeSeason();
    if (season) void members.refreshDivisionMembers(buildPlayerPoolId(season.id));
  });

  const activeDivisions = computed(() => {
    const season = activeSeason();
    return season ? divisions.getDivisionsForSeason(season.id) : [];
  });
  const placesOf = (divisionId: string) => members.getMembersForDivision(divisionId);
  const players = computed(() => allOf(activeDivisions().map(({ id }) => members.answerForDivision(id))));
  const divisionCounts = computed(() => activeDivisions().map(({ id }) => placesOf(id).filter(takesPlace).length));

  const stage = linkedSignal<StageReading, SeasonStage | undefined>({
    source: () => {
      const season = activeSeason();
      const leagueId = selectedLeague()?.id ?? '';
      const answer = leagueData.answerForActiveSeason(leagueId);
      const isRead = season !== undefined && answer !== undefined;
      const isEmpty = () => activeDivisions().every(({ id }) => matches.getMatchesForDivision(id).length === 0);
      const stageNow = (): SeasonStage => {
        // If matches failed to load, the season may have begun: don't change its rules.
        if (!isKnown(answer) || !isEmpty()) return 'running';
        return season?.rosterLockedAt ? 'locked' : 'open';
      };
      return { seasonId: season?.id, stage: isRead ? stageNow() : undefined };
    },
    computation: (now, before) => now.stage ?? (before?.source.seasonId === now.seasonId ? before?.value : undefined),
  }).asReadonly();

  /** The error if only the players could not be loaded. */
  const whyPlayersNotLoaded = computed(() => (whyNotLoaded() ? undefined : failureOf(players())));

  function readAgain(): void {
    leagueData
      .ensureActiveSeasonOverviewFresh(id, { force: true })
      .catch((reason: unknown) => console.warn('Failed to refresh structure overview for league:', reason));
  }
  effect(() => {
    if (id) untracked(readAgain);
  });

  return {
    selectedLeague,
    availableLeagues,
    leagueName: injectLeagueName(),
    activeSeason,
    hasActiveSeason: computed(() => activeSeason() !== undefined),
    seasonsAreRead,
    whyNotLoaded,
    whyPlayersNotLoaded,
    activeDivisions,
    placesOf,
    /** Whether it is known if new rules apply to this season or the next one. */
    isLoaded: computed(() => seasonsAreRead() && (activeSeason() === undefined || stage() !== undefined)),
    /** New rules apply at once to a season without matches and with open rosters. */
    takesRulesAtOnce: computed(() => activeSeason() !== undefined && stage() === 'open'),
    /** With locked rosters, only courts and scheduling apply at once, until there are matches. */
    takesCalendarAtOnce: computed(() => activeSeason() !== undefined && stage() === 'locked'),
    activeDivisionCount: computed(() => activeDivisions().length),
    divisionCounts,
    substituteCount: computed(() => countSubstitutes(members.members(), activeSeason()?.id ?? '')),
    activePlayerCount: computed(() => divisionCounts().reduce((sum, count) => sum + count, 0)),
    isCounted: computed(
      () => leagueData.answerForActiveSeason(selectedLeague()?.id ?? '') !== undefined && isKnown(players()),
    ),
    readAgain,
    /** Returns the league if the selection has changed. */
    selectStructureLeagueById(leagueId: string): League | undefined {
      const league = availableLeagues().find(({ id }) => id === leagueId);
      if (!league || league.id === leagues.selectedLeague()?.id) return undefined;
      leagues.selectLeague(league);
      return league;
    },
  };
}
