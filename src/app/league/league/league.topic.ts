/*
 * Derives from signals which league, season and division the league page shows, and whether their
 * data is loading, read or failed. The focused division is the one the user picked, or else the
 * user's own, or else the first of the season. An effect loads the overview of the active season
 * while the page is shown, and picking a division asks for that division's data. The cards share
 * the returned signals, including the writable match scope and the expanded state of the table.
 */
import { computed, effect, inject, signal, untracked, type Signal } from '@angular/core';

import { translateDivisionLabel } from '../../core/language/competition-label.rules';
import { CurrentUserService } from '../../core/session/current-user.service';
import type { Division } from '../../core/data/competition/division.record';
import { failureOf, isKnown } from '../../core/data/live-records';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { canOpenAdminFromMembership } from '../../core/rights/admin-role.rules';
import { LeagueMembershipService } from '../../core/rights/league-membership.service';
import { DivisionMembershipService } from '../../domain/divisions/division-membership.service';
import { DivisionService } from '../../domain/divisions/division.service';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';
import { firstScreenStands } from '../../core/tools/first-screen';
import { pageLanguage } from '../../i18n/page-language';
import type { MatchScope } from './games/division-games.rules';
import { leaguePageTexts } from './league.texts';

export interface DivisionFocusItem {
  readonly id: string;
  readonly shortName: string;
  readonly isCurrent: boolean;
  readonly isFocused: boolean;
}

export type LeagueTopic = ReturnType<typeof leagueTopic>;

/** The selected league and its focused division, with their loading states. */
export function leagueTopic(shown: Signal<boolean>) {
  const { currentUser } = inject(CurrentUserService);
  const { selectedLeague } = inject(LeagueContextService);
  const leagueMembers = inject(LeagueMembershipService);
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const memberships = inject(DivisionMembershipService);
  const leagueData = inject(LeagueDataSyncService);

  const hasBegun = firstScreenStands();
  // Null stands for the user's own division. The id is not checked when it is set; an id outside
  // the current season is ignored where it is read.
  const focusedDivisionId = signal<string | null>(null);
  const selectedMatchScope = signal<MatchScope>('upcoming');
  const standingsExpanded = signal(false);

  const leagueId = computed(() => selectedLeague()?.id ?? '');
  const language = computed(() => pageLanguage(currentUser()?.language, selectedLeague()?.defaultLanguage));
  const texts = computed(() => leaguePageTexts[language()]);

  const activeSeason = computed(() => (leagueId() ? seasons.getActiveSeasonForLeague(leagueId()) : undefined));
  const allDivisions = computed((): readonly Division[] => {
    const season = activeSeason();
    return season ? divisions.getDivisionsForSeason(season.id) : [];
  });
  // Undefined without a user, without a league, or if the user has no division in this league.
  const currentDivisionMembership = computed(() => {
    const user = currentUser();
    return user && leagueId() ? memberships.getMembershipForUserInLeague(user.id, leagueId()) : undefined;
  });
  // A user without a division gets the first division of the season as the current one.
  const currentDivision = computed(() => {
    const membership = currentDivisionMembership();
    return membership ? divisions.getDivisionById(membership.divisionId) : allDivisions()[0];
  });
  // Falls back in three steps. If verao-season-1-division-1 was picked and season 2 becomes
  // active, that id is no longer in the list, so the focus moves to the user's division, and to
  // the first one if that is not known either.
  const focusedDivision = computed(
    () => allDivisions().find(({ id }) => id === focusedDivisionId()) ?? currentDivision() ?? allDivisions()[0],
  );
  // Also true if neither division exists, because both ids are then undefined.
  const focusedDivisionIsCurrent = computed(() => focusedDivision()?.id === currentDivision()?.id);
  const focusedDivisionName = computed(() => nameOf(focusedDivision()));
  const divisionFocusItems = computed((): readonly DivisionFocusItem[] =>
    allDivisions().map((division) => ({
      id: division.id,
      shortName: getDivisionShortName(division),
      isCurrent: division.id === currentDivision()?.id,
      isFocused: division.id === focusedDivision()?.id,
    })),
  );
  // The creator of a league counts as its admin even if no membership has been read.
  const isCurrentUserLeagueAdmin = computed(() => {
    const [league, user] = [selectedLeague(), currentUser()];
    if (!league || !user) return false;
    const membership = leagueMembers.getMembershipForLeague(league.id, user.id);
    return league.createdBy === user.id || canOpenAdminFromMembership(false, membership);
  });

  // A league that was never loaded also counts as loading, so there is no empty page before the
  // first load begins. An error ends the loading state, as otherwise it would never give way to
  // the message.
  const isLeagueDataLoading = computed(() => {
    const id = leagueId();
    if (!id || leagueData.getLeagueError(id)) return false;
    return leagueData.isLeagueLoading(id) || !leagueData.hasLeagueLoaded(id);
  });
  const isFocusedDivisionLoading = computed(() => leagueData.isDivisionLoading(focusedDivision()?.id ?? ''));
  // Tells whether there is an answer to show, which stays true while a newer one is on its way.
  const isDivisionRead = (divisionId: string): boolean => isKnown(leagueData.answerForDivision(divisionId));
  /**
   * True unless a load of the focused division has failed. Also true before its first load begins, as in a new season.
   */
  const isFocusedDivisionComing = computed(() => {
    const division = focusedDivision();
    return (
      !!division && !leagueData.getLeagueError(leagueId()) && !failureOf(leagueData.answerForDivision(division.id))
    );
  });
  /** Whether to show placeholders. False during a refresh: the old data stays visible and keeps the scroll position. */
  const isWaiting = computed(
    () =>
      !isDivisionRead(focusedDivision()?.id ?? '') &&
      (isLeagueDataLoading() || isFocusedDivisionLoading() || isFocusedDivisionComing()),
  );

  /** Whether the content above the matches is loaded, so that it no longer shifts them. */
  const isLayoutStable = computed(
    () =>
      leagueData.hasLeagueLoaded(leagueId()) ||
      isDivisionRead(focusedDivision()?.id ?? '') ||
      (!!currentDivisionMembership() && allDivisions().length > 0),
  );

  // The error of the division comes before that of the league, as it is closer to what the user
  // looks at. Nothing is reported while placeholders are shown or while the division has data, so
  // a failed refresh does not replace a visible table.
  const failure = computed(() => {
    const divisionId = focusedDivision()?.id ?? '';
    if (isWaiting() || isDivisionRead(divisionId)) return undefined;
    return failureOf(leagueData.answerForDivision(divisionId)) ?? leagueData.getLeagueError(leagueId());
  });

  // Forces both loads, because the failure may lie in the league or in the division. If no
  // division is known yet, only the league is loaded. A rejected load is logged here; the page
  // takes its message from the failure signal.
  function retry(): void {
    const division = focusedDivision()?.id;
    const loads = [leagueData.ensureLeagueFresh(leagueId(), { force: true })];
    if (division) loads.push(leagueData.ensureDivisionFresh(division, { force: true }));
    Promise.all(loads).catch((error: unknown) => console.warn('Failed to reload a league:', error));
  }

  // Runs again when the league, the active season, the shown state or the begin of the page
  // changes. It depends on the season's id and not on its record, so other changes to the season
  // do not start a load.
  effect(() => {
    const [id, season] = [leagueId(), activeSeason()?.id];
    if (!shown() || !hasBegun() || !id || !season) return;
    // The load may read signals itself. Without untracked they would become dependencies of this
    // effect, and its own results could start it again.
    untracked(() => leagueData.ensureActiveSeasonOverviewFresh(id)).catch((error: unknown) =>
      console.warn('Failed to load league overview divisions:', error),
    );
  });

  // Takes the first number in the name, and the order if there is none: "Divisão 2" becomes "Div
  // 2" with the prefix "Div". The computed signals above may use this constant because their
  // bodies do not run before they are read.
  const getDivisionShortName = ({ name, order }: Division): string =>
    `${texts().divisionShortPrefix} ${/\d+/.exec(name)?.[0] ?? order}`;

  // Without a division the fallback text takes the place of the name.
  const nameOf = (division: Division | undefined): string =>
    translateDivisionLabel(division?.name ?? texts().divisionFallback, language());

  // Each change of focus starts with the open matches and a collapsed table, even if the same
  // division is picked again.
  function lookAt(divisionId: string | null): void {
    focusedDivisionId.set(divisionId);
    selectedMatchScope.set('upcoming');
    standingsExpanded.set(false);
    // Read after the signal was set, so this is already the new division. With null it is the
    // user's own one.
    const division = focusedDivision();
    if (division) void leagueData.ensureDivisionFresh(division.id);
  }

  return {
    hasBegun,
    currentUser,
    selectedLeague,
    language,
    texts,
    allDivisions,
    currentDivisionMembership,
    currentDivision,
    focusedDivision,
    focusedDivisionIsCurrent,
    focusedDivisionName,
    divisionFocusItems,
    isCurrentUserLeagueAdmin,
    isDivisionRead,
    isWaiting,
    isLayoutStable,
    failure,
    retry,
    selectedMatchScope,
    standingsExpanded,
    getDivisionShortName,
    nameOf,
    selectFocusedDivision: (divisionId: string) => lookAt(divisionId),
    returnToOwnDivision: () => lookAt(null),
  };
}
