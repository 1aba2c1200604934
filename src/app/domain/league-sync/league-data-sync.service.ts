import { computed, effect, inject, Injectable, untracked } from '@angular/core';

import { isBackendConfigured } from '../../core/connection/backend-connection';
import { failureText } from '../../core/connection/failure-text';
import { isConnectionLost } from '../../core/connection/retries';
import { allOf, failureOf, isKnown, LoadFailure, type Answer } from '../../core/data/live-records';
import { loadRefusals } from '../../core/data/loaded/load-refusals.texts';
import { preferredLanguage } from '../../core/language/preferred-language';
import { cellOfUser } from '../../core/session/cell-of-user';
import { CurrentUserService } from '../../core/session/current-user.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { LeagueMembershipService } from '../../core/rights/league-membership.service';
import { clock } from '../../core/tools/clock';
import { ChatService } from '../chat/chat.service';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { DivisionService } from '../divisions/division.service';
import { MatchService } from '../matches/match.service';
import { RoundService } from '../matches/round.service';
import { SeasonContextService } from '../seasons/season-context.service';
import { SeasonTransitionService } from '../season-changes/season-transition.service';
import { StandingsService } from '../standings/standings.service';

export interface LeagueSyncState {
  readonly loading: boolean;
  readonly loaded: boolean;
  readonly error?: string;
  readonly updatedAt?: number;
}

export interface RefreshOptions {
  readonly force?: boolean;
  /** Has no effect: listeners keep loaded data up to date. */
  readonly maxAgeMs?: number;
}

const nothingYet: LeagueSyncState = { loading: false, loaded: false };

/** Loads a league in the order in which its pages need the data. Listeners then keep it up to date. */
@Injectable({ providedIn: 'root' })
export class LeagueDataSyncService {
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly leagues = inject(LeagueContextService);
  private readonly leagueMemberships = inject(LeagueMembershipService);
  private readonly chat = inject(ChatService);
  private readonly seasons = inject(SeasonContextService);
  private readonly divisions = inject(DivisionService);
  private readonly members = inject(DivisionMembershipService);
  private readonly rounds = inject(RoundService);
  private readonly matches = inject(MatchService);
  private readonly standings = inject(StandingsService);
  private readonly transitions = inject(SeasonTransitionService);

  /** Loads in progress, by league or division: concurrent callers share them. */
  private readonly running = cellOfUser(() => new Map<string, Promise<void>>());
  /** How far the last load of each league came. */
  private readonly loads = cellOfUser<ReadonlyMap<string, LeagueSyncState>>(() => new Map());
  private readonly loadingDivisions = cellOfUser<ReadonlySet<string>>(() => new Set());
  /** Leagues of which a page has shown the whole active season. */
  private readonly shownInFull = cellOfUser<ReadonlySet<string>>(() => new Set());
  readonly syncState = computed(
    (): ReadonlyMap<string, LeagueSyncState> =>
      new Map([...this.loads()].map(([leagueId, load]) => [leagueId, this.withArrived(leagueId, load)])),
  );

  constructor() {
    const leagueId = computed(() => this.leagues.selectedLeague()?.id);
    const isOpen = computed(() => this.currentUser() !== null || !isBackendConfigured());
    const seasonId = computed(() => this.seasons.getActiveSeasonForLeague(leagueId() ?? '')?.id);
    const ownDivisionId = computed(
      () => this.members.getMembershipForUserInLeague(this.currentUser()?.id ?? '', leagueId() ?? '')?.divisionId,
    );
    effect(() => {
      const id = leagueId();
      seasonId();
      ownDivisionId();
      if (!id || !isOpen()) return;
      untracked(() => this.ensureLeagueFresh(id, { silent: this.hasLeagueLoaded(id) })).catch((error: unknown) =>
        console.error('Failed to sync selected league data:', error),
      );
    });
    // Load new seasons and divisions that another admin has created, also in leagues that are not selected.
    effect(() => {
      if (!isOpen()) return;
      for (const { id } of this.leagues.availableLeagues()) {
        if (!this.shownInFull().has(id) || !this.partsOfActiveSeason(id).includes(undefined)) continue;
        untracked(() => this.ensureActiveSeasonOverviewFresh(id, { silent: true })).catch((error: unknown) =>
          console.error('Failed to load the divisions of a new season:', error),
        );
      }
    });
  }

  isLeagueLoading(leagueId: string): boolean {
    return this.stateOf(leagueId).loading;
  }

  hasLeagueLoaded(leagueId: string): boolean {
    return this.stateOf(leagueId).loaded;
  }

  getLeagueError(leagueId: string): string | undefined {
    return this.stateOf(leagueId).error;
  }

  /** Undefined until the league is loaded. It stays loaded if it fails to load again. */
  answerForLeague(leagueId: string): Answer<true> {
    const { loaded, error } = this.stateOf(leagueId);
    return loaded || (error === undefined ? undefined : new LoadFailure(error));
  }

  /** Undefined until all data of the active season is loaded. Until then, an empty list doesn't mean that it has none. */
  answerForActiveSeason(leagueId: string): Answer<readonly unknown[]> {
    return allOf(this.partsOfActiveSeason(leagueId));
  }

  /** Undefined until all data of the division is loaded. */
  answerForDivision(divisionId: string): Answer<readonly unknown[]> {
    return allOf<unknown>([
      this.members.answerForDivision(divisionId),
      this.rounds.answerForDivision(divisionId),
      this.matches.answerForDivision(divisionId),
      this.standings.answerPenalties(divisionId),
    ]);
  }

  isDivisionLoading(divisionId: string): boolean {
    return this.loadingDivisions().has(divisionId);
  }

  async ensureLeagueFresh(
    leagueId: string,
    { force = false, silent = false }: RefreshOptions & { readonly silent?: boolean } = {},
  ): Promise<void> {
    const before = untracked(() => this.stateOf(leagueId));
    const season = untracked(() => this.seasons.getActiveSeasonForLeague(leagueId));
    return this.share(`${leagueId} ${season?.id}`, async () => {
      if (!silent && (force || !before.loaded)) this.setState(leagueId, { ...before, loading: true, error: undefined });
      try {
        const error = await this.loadLeague(leagueId);
        this.setState(leagueId, {
          loading: false,
          loaded: before.loaded || !error,
          error,
          updatedAt: clock.now().getTime(),
        });
      } catch (failure) {
        // A loaded league stays as it is while the connection is lost.
        const isStale = before.loaded && isConnectionLost(failure);
        const error = isStale ? before.error : failureText(failure, loadRefusals[preferredLanguage()].league);
        this.setState(leagueId, { ...before, loading: false, error, updatedAt: clock.now().getTime() });
        throw failure;
      }
    });
  }

  refreshLeague(leagueId: string): Promise<void> {
    return this.ensureLeagueFresh(leagueId, { force: true });
  }

  /** No page calls this. */
  async refreshSelectedLeague(options?: RefreshOptions & { readonly silent?: boolean }): Promise<void> {
    const league = untracked(this.leagues.selectedLeague);
    if (league) await this.ensureLeagueFresh(league.id, options);
  }

  /** Loads the league, and then all divisions of its active season. */
  async ensureActiveSeasonOverviewFresh(
    leagueId: string,
    options: RefreshOptions & { readonly silent?: boolean } = {},
  ): Promise<void> {
    await this.ensureLeagueFresh(leagueId, options);
    const season = untracked(() => this.seasons.getActiveSeasonForLeague(leagueId));
    const divisions = season ? untracked(() => this.divisions.getDivisionsForSeason(season.id)) : [];
    await Promise.all(divisions.map(({ id }) => this.ensureDivisionFresh(id)));
    if (!untracked(this.shownInFull).has(leagueId)) this.shownInFull.update((ids) => new Set(ids).add(leagueId));
  }

  async ensureDivisionFresh(divisionId: string, _options: RefreshOptions = {}): Promise<void> {
    if (!divisionId) return;
    await this.share(divisionId, async () => {
      this.markLoading(divisionId, true);
      try {
        await Promise.all([
          this.members.refreshDivisionMembers(divisionId),
          this.rounds.refreshDivisionRounds(divisionId),
          this.matches.refreshDivisionMatches(divisionId),
          this.standings.refreshDivisionPenalties(divisionId),
        ]);
      } finally {
        this.markLoading(divisionId, false);
      }
    });
  }

  /** Resets the load state of a league, so that the next `ensureLeagueFresh` shows it as loading. */
  markLeagueStale(leagueId: string): void {
    this.loads.update((loads) => new Map([...loads].filter(([id]) => id !== leagueId)));
  }

  private async share(key: string, load: () => Promise<void>): Promise<void> {
    const running = untracked(this.running);
    const known = running.get(key);
    if (known) return known;
    const started = load().finally(() => running.delete(key));
    running.set(key, started);
    return started;
  }

  /** Loads the data of a league. Resolves with an error text if some of it could not be loaded. */
  private async loadLeague(leagueId: string): Promise<string | undefined> {
    try {
      const [failure] = await Promise.all([
        this.loadActiveSeason(leagueId),
        this.leagueMemberships.refreshOwnMembership(leagueId),
        this.transitions.refreshLeagueSummary(leagueId),
      ]);
      return failure;
    } finally {
      // Load the chat last: it is not visible at first.
      void this.chat.refreshLeagueMessages(leagueId);
    }
  }

  private async loadActiveSeason(leagueId: string): Promise<string | undefined> {
    await this.seasons.refreshLeagueSeasons(leagueId);
    const season = untracked(() => this.seasons.getActiveSeasonForLeague(leagueId));
    if (!season) return untracked(() => failureOf(this.answerForStart(leagueId)));

    const user = untracked(this.currentUser);
    await Promise.all([
      this.divisions.refreshSeasonDivisions(season.id),
      user && this.members.refreshMembershipForUserInLeague(user.id, leagueId),
    ]);
    await this.ensureDivisionFresh(untracked(() => this.firstDivisionId(leagueId, season.id)));
    const mayPlay = (userId: string) =>
      this.members.getMembershipForUserInLeague(userId, leagueId) ||
      this.members.isGeneralSubstitute(userId, season.id);
    if (user && untracked(() => mayPlay(user.id))) void this.matches.refreshMatchesOfSubstitute(season.id);
    return untracked(() => failureOf(this.answerForStart(leagueId)));
  }

  /** The division of the user, or else the first one. */
  private firstDivisionId(leagueId: string, seasonId: string): string {
    const user = this.currentUser();
    const own = user && this.members.getMembershipForUserInLeague(user.id, leagueId);
    return own?.divisionId ?? this.divisions.getDivisionsForSeason(seasonId)[0]?.id ?? '';
  }

  /** The data that `loadActiveSeason` loads. */
  private answerForStart(leagueId: string): Answer<readonly unknown[]> {
    const season = this.seasons.getActiveSeasonForLeague(leagueId);
    if (!season) return this.seasons.answerForLeague(leagueId);
    const divisionId = this.firstDivisionId(leagueId, season.id);
    return allOf<unknown>([
      this.divisions.answerForSeason(season.id),
      divisionId && this.answerForDivision(divisionId),
    ]);
  }

  /** After a failed load, the live queries go on. The league is loaded as soon as they have its data. */
  private withArrived(leagueId: string, load: LeagueSyncState): LeagueSyncState {
    const hasArrived = load.error !== undefined && isKnown(this.answerForStart(leagueId));
    return hasArrived ? { ...load, loaded: true, error: undefined } : load;
  }

  private partsOfActiveSeason(leagueId: string): readonly Answer<unknown>[] {
    const season = this.seasons.getActiveSeasonForLeague(leagueId);
    if (!season) return [this.answerForLeague(leagueId), this.seasons.answerForLeague(leagueId)];
    const ofDivisions = this.divisions.getDivisionsForSeason(season.id).flatMap(({ id }) => [
      this.members.answerForDivision(id),
      this.matches.answerForDivision(id),
      // A season is complete without its adjustments, so wait for them, but ignore a failure.
      this.standings.answerPenalties(id) && true,
    ]);
    return [this.divisions.answerForSeason(season.id), ...ofDivisions];
  }

  private stateOf(leagueId: string): LeagueSyncState {
    return this.syncState().get(leagueId) ?? nothingYet;
  }

  private setState(leagueId: string, state: LeagueSyncState): void {
    this.loads.update((loads) => new Map(loads).set(leagueId, state));
  }

  private markLoading(divisionId: string, loading: boolean): void {
    this.loadingDivisions.update((ids) => {
      const others = [...ids].filter((id) => id !== divisionId);
      return new Set(loading ? [...others, divisionId] : others);
    });
  }
}
