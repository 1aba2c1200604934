import { computed, DestroyRef, DOCUMENT, effect, inject, Injectable, signal, untracked } from '@angular/core';

import { isBackendConfigured } from '../../core/connection/backend-connection';
import { failureText } from '../../core/connection/failure-text';
import type { Unsubscribe } from '../../core/data/document';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { rememberedAnswers } from '../../core/data/remembered-answers';
import { getSeasonIdFromDivisionId } from '../../core/names/competition-id.rules';
import { cellOfUser } from '../../core/session/cell-of-user';
import { CurrentUserService } from '../../core/session/current-user.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { LeagueMembershipService } from '../../core/rights/league-membership.service';
import { ChatService } from '../chat/chat.service';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { DivisionService } from '../divisions/division.service';
import { refreshToldMatches } from '../match-workflow/told-matches';
import { MatchService } from '../matches/match.service';
import { Refreshes } from './refreshes';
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
  readonly maxAgeMs?: number;
}

const freshForMs = 180_000;
const foregroundRefreshMs = 30_000;
/** Several changes in a row are read once. */
const newsComeWithinMs = 500;
const nothingYet: LeagueSyncState = { loading: false, loaded: false };

/** Decides when a league's data is read again, and in which order. */
@Injectable({ providedIn: 'root' })
export class LeagueDataSyncService {
  private readonly page = inject(DOCUMENT);
  private readonly backend = inject(FirebaseReadService);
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

  // The next user reads everything anew.
  private readonly leagueLoads = cellOfUser(() => new Refreshes());
  private readonly divisionLoads = cellOfUser(() => new Refreshes());
  private readonly overviewLoads = cellOfUser(() => new Refreshes());
  private readonly seenWhole = cellOfUser(() => new Set<string>());
  private readonly followedTables = cellOfUser(() => new Set<string>());
  /** Is another one each time that a table may have changed. */
  readonly tableNews = signal(0);
  /** Leagues of which somebody waits for every division. */
  private readonly wholeSeasons = new Set<string>();
  private readonly states = cellOfUser<ReadonlyMap<string, LeagueSyncState>>(() => new Map());
  private readonly loadingDivisions = cellOfUser<ReadonlySet<string>>(() => new Set());
  readonly syncState = this.states.asReadonly();

  constructor() {
    refreshToldMatches();
    if (rememberedAnswers.isOpen()) void rememberedAnswers.whenClosed().then(() => this.markAllStale());
    const leagueId = computed(() => this.leagues.selectedLeague()?.id);
    const userId = computed(() => this.currentUser()?.id);
    effect(() => {
      const id = leagueId();
      const isOpen = userId() !== undefined || !isBackendConfigured();
      if (id && isOpen) void untracked(() => this.refreshInBackground(id, 'Failed to sync selected league data:'));
    });
    effect((onCleanup) => {
      const id = leagueId();
      if (id && userId() !== undefined && isBackendConfigured()) onCleanup(untracked(() => this.followLeague(id)));
    });

    const refreshVisible = () => {
      const id = untracked(leagueId);
      if (this.page.hidden || !id || !untracked(userId) || untracked(() => this.isLeagueLoading(id))) return;
      void this.refreshInBackground(id, 'Failed to refresh selected league data:', true);
    };
    const timer = setInterval(refreshVisible, foregroundRefreshMs);
    this.page.addEventListener('visibilitychange', refreshVisible);
    inject(DestroyRef).onDestroy(() => {
      clearInterval(timer);
      this.page.removeEventListener('visibilitychange', refreshVisible);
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

  /** Whether the running season has been read as far as it can be; until then, what is counted in it is too little. */
  isActiveSeasonCounted(leagueId: string): boolean {
    if (!isBackendConfigured()) return true;
    const season = this.seasons.getActiveSeasonForLeague(leagueId);
    if (!season) return this.hasLeagueLoaded(leagueId) || this.getLeagueError(leagueId) !== undefined;
    const divisions = this.divisions.getDivisionsForSeason(season.id);
    const isListed = this.divisions.getSourceForSeason(season.id) === 'firestore' || divisions.length > 0;
    if (!isListed) return this.divisions.getErrorForSeason(season.id) !== undefined;
    const services = [this.members, this.matches, this.standings];
    return divisions.every(({ id }) =>
      services.every(
        (service) => service.getSourceForDivision(id) === 'firestore' || service.getErrorForDivision(id) !== undefined,
      ),
    );
  }

  /** Whether all of the running season is here: only then may anything in it be called empty. */
  isActiveSeasonKnown(leagueId: string): boolean {
    return this.isActiveSeasonCounted(leagueId) && this.whyUnread(leagueId) === undefined;
  }

  /** Why nothing can be said of the running season: what could not be read looks empty. */
  whyUnread(leagueId: string): string | undefined {
    const season = this.seasons.getActiveSeasonForLeague(leagueId);
    if (!season) {
      const unreadLeague = this.hasLeagueLoaded(leagueId) ? undefined : this.getLeagueError(leagueId);
      return unreadLeague ?? this.seasons.getErrorForLeague(leagueId);
    }
    const divisions = this.divisions.getDivisionsForSeason(season.id);
    const errors = divisions.flatMap(({ id }) => [
      this.members.getErrorForDivision(id),
      this.matches.getErrorForDivision(id),
    ]);
    return [this.divisions.getErrorForSeason(season.id), ...errors].find((error) => error !== undefined);
  }

  /** Why one division looks empty, or has no table: another one may be there. */
  whyDivisionUnread(divisionId: string): string | undefined {
    return [this.members, this.rounds, this.matches, this.standings]
      .map((service) => service.getErrorForDivision(divisionId))
      .find((error) => error !== undefined);
  }

  isDivisionLoading(divisionId: string): boolean {
    return this.loadingDivisions().has(divisionId);
  }

  async ensureLeagueFresh(
    leagueId: string,
    { force = false, silent = false, maxAgeMs = freshForMs }: RefreshOptions & { readonly silent?: boolean } = {},
  ): Promise<void> {
    const loads = untracked(this.leagueLoads);
    const isCurrent = () => untracked(this.leagueLoads) === loads;
    const running = loads.runningFor(leagueId);
    if (running) return running;
    const before = untracked(() => this.stateOf(leagueId));
    if (!force && before.loaded && loads.isYoungerThan(leagueId, maxAgeMs)) return;

    if (!silent) this.setState(leagueId, { ...before, loading: true, error: undefined });
    const settle = (error?: string) => {
      const loaded = error === undefined || before.loaded;
      if (isCurrent()) this.setState(leagueId, { loading: false, loaded, error, updatedAt: Date.now() });
    };
    await loads.run(leagueId, async () => {
      try {
        const unread = await this.loadLeague(leagueId);
        settle(unread);
        return unread === undefined;
      } catch (error) {
        settle(failureText(error, 'Erro ao sincronizar dados da liga.'));
        throw error;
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

  /** The league, and then all divisions of its active season. */
  async ensureActiveSeasonOverviewFresh(
    leagueId: string,
    { force = false, maxAgeMs = freshForMs, silent = false }: RefreshOptions & { readonly silent?: boolean } = {},
  ): Promise<void> {
    const askedAt = Date.now();
    this.wholeSeasons.add(leagueId);
    untracked(this.seenWhole).add(leagueId);
    await this.ensureLeagueFresh(leagueId, { force, maxAgeMs, silent }).finally(() =>
      this.wholeSeasons.delete(leagueId),
    );
    const season = untracked(() => this.seasons.getActiveSeasonForLeague(leagueId));
    if (!season) return;
    const loads = untracked(this.overviewLoads);
    if (!loads.runningFor(season.id) && !force && loads.isYoungerThan(season.id, maxAgeMs)) return;
    await loads.run(season.id, async () => {
      const divisions = untracked(() => this.divisions.getDivisionsForSeason(season.id));
      // The league may have brought some of them along.
      const divisionAge = force ? Date.now() - askedAt : freshForMs;
      await Promise.all(divisions.map(({ id }) => this.ensureDivisionFresh(id, { maxAgeMs: divisionAge })));
      return divisions.length > 0 && divisions.every(({ id }) => this.isRead(id));
    });
  }

  async ensureDivisionFresh(
    divisionId: string,
    { force = false, maxAgeMs = freshForMs }: RefreshOptions = {},
  ): Promise<void> {
    const loads = untracked(this.divisionLoads);
    const running = loads.runningFor(divisionId);
    if (running || !divisionId || (!force && loads.isYoungerThan(divisionId, maxAgeMs))) return running;
    this.followTable(divisionId);
    this.markLoading(divisionId, true);
    try {
      await loads.run(divisionId, async () => {
        await Promise.all([
          this.members.refreshDivisionMembers(divisionId),
          this.rounds.refreshDivisionRounds(divisionId),
          this.matches.refreshDivisionMatches(divisionId),
          this.standings.refreshDivisionPenalties(divisionId),
        ]);
        return this.isRead(divisionId);
      });
    } finally {
      this.markLoading(divisionId, false);
    }
  }

  markLeagueStale(leagueId: string): void {
    untracked(this.leagueLoads).markStale(leagueId);
  }

  /** What the device remembered has opened the page. Whoever asks from now on hears how things stand. */
  private markAllStale(): void {
    for (const loads of [this.leagueLoads, this.divisionLoads, this.overviewLoads]) untracked(loads).markAllStale();
  }

  /**
   * When a season begins, everybody looks at their phones at once. What they hold, or remember from the last time, is from
   * before, and the server's word of it may come a moment later than they do.
   */
  private followLeague(leagueId: string): Unsubscribe {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const readSoon = () => {
      timer ??= setTimeout(() => {
        timer = undefined;
        this.readAnew(leagueId).catch((error: unknown) => console.error('Failed to read the news of a league:', error));
      }, newsComeWithinMs);
    };
    const stops = [
      this.backend.followSeasons(leagueId, readSoon),
      // Who keeps the records of a division asks for them again by themselves.
      rememberedAnswers.whenOutdated((places) => {
        const season = untracked(() => this.seasons.getActiveSeasonForLeague(leagueId));
        if (places.some((place) => place === leagueId || place === season?.id)) readSoon();
      }),
    ];
    return () => {
      stops.forEach((stop) => stop());
      clearTimeout(timer);
    };
  }

  /** Others go on playing: whoever looks at a table again, or still does, asks for it anew. */
  private followTable(divisionId: string): void {
    const followed = untracked(this.followedTables);
    if (!isBackendConfigured() || followed.has(divisionId)) return;
    followed.add(divisionId);
    const [divisions, overviews] = [untracked(this.divisionLoads), untracked(this.overviewLoads)];
    // What the device remembers is asked for again in any case, once the server can be heard.
    this.backend.followTable(divisionId, !rememberedAnswers.isOpen(), () => {
      divisions.markStale(divisionId);
      overviews.markStale(getSeasonIdFromDivisionId(divisionId));
      this.tableNews.update((times) => times + 1);
    });
  }

  /** The league, and all of its season if somebody has looked at that. */
  private readAnew(leagueId: string): Promise<void> {
    this.markAllStale();
    void this.readNewRules(leagueId);
    return untracked(this.seenWhole).has(leagueId)
      ? this.ensureActiveSeasonOverviewFresh(leagueId, { silent: true })
      : this.ensureLeagueFresh(leagueId, { silent: true });
  }

  /** Answers why something could not be read, if so. */
  private async loadLeague(leagueId: string): Promise<string | undefined> {
    // Until a season that was just closed is stored, the database still has the old one.
    await this.transitions.whenStored(leagueId).catch(() => undefined);
    try {
      const [unread] = await Promise.all([
        this.loadActiveSeason(leagueId),
        this.leagueMemberships.refreshOwnMembership(leagueId),
        this.transitions.refreshLeagueSummary(leagueId),
      ]);
      return unread;
    } finally {
      // What people look at first neither waits for the chat nor shares the line with it.
      void this.chat.refreshLeagueMessages(leagueId);
    }
  }

  private async loadActiveSeason(leagueId: string): Promise<string | undefined> {
    const before = untracked(() => this.seasons.getActiveSeasonForLeague(leagueId));
    await this.seasons.refreshLeagueSeasons(leagueId);
    const season = untracked(() => this.seasons.getActiveSeasonForLeague(leagueId));
    if (before && season && before.id !== season.id) await this.readNewRules(leagueId);
    if (!season) return untracked(() => this.seasons.getErrorForLeague(leagueId));

    const user = untracked(this.currentUser);
    await Promise.all([
      this.divisions.refreshSeasonDivisions(season.id),
      user && this.members.refreshMembershipForUserInLeague(user.id, leagueId),
    ]);
    const seasonDivisions = untracked(() => this.divisions.getDivisionsForSeason(season.id));
    const own = user && untracked(() => this.members.getMembershipForUserInLeague(user.id, leagueId));
    // Players see their own division first. To others it is one of all that they wait for, if they look at the league.
    const others = !own && this.wholeSeasons.has(leagueId) ? seasonDivisions : [];
    const shown = own?.divisionId ?? others[0]?.id;
    let unread: string | undefined;
    if (shown && seasonDivisions.length > 0) {
      await Promise.all([
        this.ensureDivisionFresh(shown, { force: true }),
        ...others.map(({ id }) => this.ensureDivisionFresh(id)),
      ]);
      // The line can die half-way: a league without the division that people see first is read again.
      unread = untracked(() => this.whyDivisionUnread(shown));
    }
    // Nobody waits for what few have. The league's general substitutes have no division of their own.
    if (user && (own || untracked(() => this.members.isGeneralSubstitute(user.id, season.id)))) {
      const ids = seasonDivisions.map(({ id }) => id);
      void this.matches.refreshMatchesOfSubstitute(season.id, user.id, ids);
    }
    return untracked(() => this.divisions.getErrorForSeason(season.id)) ?? unread;
  }

  /** A new season may have other rules, and more divisions. */
  private async readNewRules(leagueId: string): Promise<void> {
    const reader = untracked(this.currentUser)?.id;
    const league = await this.backend.getLeagueById(leagueId).catch(() => undefined);
    if (league && untracked(this.currentUser)?.id === reader) this.leagues.updateLeague(league);
  }

  private isRead(divisionId: string): boolean {
    return untracked(() => this.whyDivisionUnread(divisionId)) === undefined;
  }

  private async refreshInBackground(leagueId: string, failure: string, silent = false): Promise<void> {
    try {
      await this.ensureLeagueFresh(leagueId, { silent });
    } catch (error) {
      console.error(failure, error);
    }
  }

  private stateOf(leagueId: string): LeagueSyncState {
    return this.syncState().get(leagueId) ?? nothingYet;
  }

  private setState(leagueId: string, state: LeagueSyncState): void {
    this.states.update((states) => new Map(states).set(leagueId, state));
  }

  private markLoading(divisionId: string, loading: boolean): void {
    this.loadingDivisions.update((ids) => {
      const others = [...ids].filter((id) => id !== divisionId);
      return new Set(loading ? [...others, divisionId] : others);
    });
  }
}
