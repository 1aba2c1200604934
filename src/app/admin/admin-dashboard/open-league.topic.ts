import { computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';

import type { League } from '../../core/data/leagues/league.record';
import { isKnown } from '../../core/data/live-records';
import { getSeasonPhase } from '../../core/names/season-phase.rules';
import { LeagueMembershipService } from '../../core/rights/league-membership.service';
import { ClubContextService } from '../../core/selection/club-context.service';
import { injectClubLeagues } from '../../core/selection/club-leagues';
import { normalizeHex } from '../../core/selection/colour.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { clock } from '../../core/tools/clock';
import { DivisionMembershipService } from '../../domain/divisions/division-membership.service';
import { DivisionService } from '../../domain/divisions/division.service';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { MatchService } from '../../domain/matches/match.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';
import { RosterNewsService } from '../../domain/season-changes/roster-news.service';
import { SeasonRosterService } from '../../domain/season-changes/season-roster.service';

/** The selected league and its active season. */
export function openLeagueTopic() {
  const leagues = inject(LeagueContextService);
  const { selectedClub } = inject(ClubContextService);
  const { currentUser } = inject(CurrentUserService);
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const members = inject(DivisionMembershipService);
  const matches = inject(MatchService);
  const rosters = inject(SeasonRosterService);
  const rosterNews = inject(RosterNewsService);
  const leagueData = inject(LeagueDataSyncService);
  const memberships = inject(LeagueMembershipService);
  const { selectedLeague } = leagues;

  const availableLeagues = injectClubLeagues();
  const activeSeason = computed(() => seasons.getActiveSeasonForLeague(selectedLeague()?.id ?? ''));
  const seasonDivisions = computed(() => {
    const season = activeSeason();
    return season ? divisions.getDivisionsForSeason(season.id) : [];
  });
  const activeSeasonMatches = computed(() => seasonDivisions().flatMap(({ id }) => matches.getMatchesForDivision(id)));
  const seasonWorkflowPhase = computed(() =>
    getSeasonPhase({
      seasonStatus: activeSeason()?.status,
      rosterLocked: rosters.getRosterLockState(activeSeason()).locked,
      matchCount: activeSeasonMatches().length,
    }),
  );
  /** False while a season without matches may still be loading. */
  const isPhaseKnown = computed(
    () => activeSeasonMatches().length > 0 || isKnown(leagueData.answerForActiveSeason(selectedLeague()?.id ?? '')),
  );
  const primaryColor = linkedSignal<League | null, string>({
    source: selectedLeague,
    computation: (league, previous) => (league ? normalizeHex(league.colors.primary) : (previous?.value ?? '#3880ff')),
  });

  const seasonKey = computed(() => {
    const season = activeSeason();
    return (
      season &&
      [
        season.leagueId,
        season.id,
        seasonDivisions()
          .map(({ id }) => id)
          .join('|'),
      ].join(':')
    );
  });
  /** The key of the season whose players and matches are loaded. */
  const loadedSeasonKey = signal<string | undefined>(undefined);
  effect(() => {
    const key = seasonKey();
    if (!key) return;
    void untracked(loadSeason).then(
      () => loadedSeasonKey.set(key),
      () => undefined,
    );
  });
  effect(() => {
    clock.now();
    const seasonMatches = activeSeasonMatches();
    if (loadedSeasonKey() === seasonKey()) untracked(() => void rosterNews.askForThoseLeft(seasonMatches));
  });

  /** Loads all divisions and the player pool. Fresh data isn't loaded again. */
  async function loadSeason(): Promise<void> {
    const leagueId = selectedLeague()?.id;
    const poolId = members.getPlayerPoolDivisionIdForCurrentSeason();
    await Promise.all([
      leagueId && leagueData.ensureActiveSeasonOverviewFresh(leagueId),
      poolId && members.refreshDivisionMembers(poolId),
    ]);
  }

  // A user without a role in the club gets the highest role that they have in any of its leagues. So load the members
  // of all leagues.
  const membershipKey = computed(() => {
    const userId = currentUser()?.id;
    if (!userId || selectedClub()?.currentUserRole) return '';
    return JSON.stringify(openLeagueIds().sort());
  });
  effect(() => {
    if (!membershipKey()) return;
    for (const id of untracked(openLeagueIds)) void untracked(() => memberships.refreshLeagueMemberships(id));
  });
  const openLeagueIds = () =>
    availableLeagues()
      .filter(({ active }) => active !== false)
      .map(({ id }) => id);

  return {
    selectedLeague,
    currentUser,
    availableLeagues,
    activeSeason,
    seasonDivisions,
    activeSeasonMatches,
    primaryColor: primaryColor.asReadonly(),
    seasonWorkflowPhase,
    isPhaseKnown,
  };
}
