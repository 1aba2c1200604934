/*
 * Closes the active season of a league and opens the next in two phases. First it reads the
 * closing tables, then changes the league, seasons, divisions and members locally without waiting,
 * and keeps a summary. If a backend is configured, it then writes the same records from a
 * snapshot, and `whenStored` waits for those writes. The order matters: the tables must be read
 * before the league's settings change.
 */
import { inject, Injectable, untracked } from '@angular/core';

import { cellOfUser } from '../../core/session/cell-of-user';
import type { DivisionMember } from '../../core/data/competition/division-member.record';
import type { Division } from '../../core/data/competition/division.record';
import type { SeasonTransitionSummary } from '../../core/data/competition/season-transition.record';
import type { Season } from '../../core/data/competition/season.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { injectDataService } from '../../core/data/lazy-data-service';
import type { League } from '../../core/data/leagues/league.record';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { nowText } from '../../core/tools/time';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { DivisionService } from '../divisions/division.service';
import { MatchService } from '../matches/match.service';
import { SeasonContextService } from './season-context.service';
import { buildNextSeasonMembers, withNextSeasonSettings, type MovementSettings } from './season-transition.rules';
import { StandingsService } from '../standings/standings.service';

/**
 * Used only if the league record is not found; otherwise the league's own settings count.
 */
const defaultMovement: MovementSettings = { promotedPerDivision: 3, relegatedPerDivision: 3 };

const notRead = 'Não foi possível ler todas as divisões da época. Atualiza a liga e tenta outra vez.';

/**
 * What one close has produced, gathered so that the later writes need not read the services again.
 */
interface Transition {
  readonly league: League | undefined;
  readonly seasons: readonly Season[];
  readonly divisions: readonly Division[];
  readonly members: readonly DivisionMember[];
  readonly summary: SeasonTransitionSummary;
}

/** Closes a season and opens the next one, with everybody where the tables put them. */
@Injectable({ providedIn: 'root' })
export class SeasonTransitionService {
  private readonly backend = inject(FirebaseReadService);
  private readonly dataService = injectDataService();
  private readonly leagues = inject(LeagueContextService);
  private readonly seasons = inject(SeasonContextService);
  private readonly divisions = inject(DivisionService);
  private readonly memberships = inject(DivisionMembershipService);
  private readonly matches = inject(MatchService);
  private readonly standings = inject(StandingsService);
  private readonly summaries = cellOfUser<ReadonlyMap<string, SeasonTransitionSummary>>(() => new Map());
  /**
   * The writes of the last close per league. An entry stays after it settles, so a late
   * `whenStored` still learns of a failure.
   */
  private readonly storing = new Map<string, Promise<void>>();

  getLastSummaryForLeague(leagueId: string): SeasonTransitionSummary | undefined {
    return this.summaries().get(leagueId);
  }

  async refreshLeagueSummary(leagueId: string): Promise<void> {
    if (!this.backend.isConfigured()) return;
    const stored = await this.backend.getSeasonTransitionSummaryForLeague(leagueId);
    this.keepSummary(leagueId, stored);
  }

  /** Answers at once. The writes follow: wait for `whenStored` before reading the league again. */
  closeSeasonAndCreateNextWithTransitions(leagueId: string): SeasonTransitionSummary | undefined {
    // `untracked` keeps a reactive caller, such as an effect, from depending on the signals read
    // during the close and running again when the close changes them.
    const transition = untracked(() => this.openNextSeason(leagueId));
    if (!transition) return undefined;
    this.keepSummary(leagueId, transition.summary);
    if (this.backend.isConfigured()) {
      const storing = this.store(leagueId, transition);
      // This handles only a branch of the promise: a failure nobody waits for is logged instead of
      // left unhandled, while `storing` itself still rejects for `whenStored`.
      storing.catch((error) => console.error('Failed to persist season transition to Firestore:', error));
      this.storing.set(leagueId, storing);
    }
    return transition.summary;
  }

  /** When the last close of the league's season is stored; fails with the write that failed. */
  async whenStored(leagueId: string): Promise<void> {
    // Without an earlier close there is no entry, and this resolves at once.
    await this.storing.get(leagueId);
  }

  private openNextSeason(leagueId: string): Transition | undefined {
    const closing = this.seasons.getActiveSeasonForLeague(leagueId);
    if (!closing) return undefined;
    // Thrown before anything is changed, so the user can reload and try again.
    if (!this.isWhollyRead(closing.id)) throw new Error(notRead);
    const league = this.leagues.getLeagueById(leagueId);
    // Read while the old settings still apply. If `pointsPerSet` went from 1 to 2 first, a win in
    // two sets with one point for playing would count 5 instead of 3, and other players could
    // move.
    const closingDivisions = this.divisions.getDivisionsForSeason(closing.id).map(({ id, order }) => ({
      order,
      standings: this.standings.getStandingsForDivision(id),
      members: this.memberships.getMembersForDivision(id),
    }));

    const changedLeague = league ? withNextSeasonSettings(league, nowText()) : undefined;
    if (changedLeague) this.leagues.updateLeague(changedLeague);
    const opened = this.seasons.closeActiveSeasonAndCreateNext(leagueId);
    if (!opened) return undefined;

    const preferences = league?.nextSeasonDivisionSchedulingPreferences ?? [];
    if (preferences.length > 0) {
      const preferred = this.divisions.getDivisionsForSeason(opened.id).map((division) => {
        // Matched by order, which is what a preference names. One for order 2 with `[5]` changes
        // the second division; the first, without a preference, keeps its own days.
        const preference = preferences.find(({ divisionOrder }) => divisionOrder === division.order);
        return { ...division, preferredDaysOfWeek: [...(preference ?? division).preferredDaysOfWeek] };
      });
      this.divisions.setSeasonDivisions(opened.id, preferred);
    }

    const divisions = this.divisions.getDivisionsForSeason(opened.id);
    // `league` was read before the update, so a pending change from 3 promotions to 4 does not
    // affect this close.
    const movement = league?.structureSettings ?? defaultMovement;
    const { members, ...movements } = buildNextSeasonMembers(closingDivisions, divisions, movement);
    this.memberships.setSeasonMembers(opened.id, members);
    // Fetched again to get both seasons as they are after the close. The list below puts the
    // closed season before the opened one, and `store` writes them in that order.
    const seasons = this.seasons.getSeasonsForLeague(leagueId);
    return {
      league: changedLeague,
      seasons: [closing.id, opened.id].flatMap((id) => seasons.filter((season) => season.id === id)),
      divisions,
      members,
      summary: { fromSeasonId: closing.id, toSeasonId: opened.id, ...movements },
    };
  }

  /** Tables of half-read divisions would leave players behind for good, or put them in the wrong place. */
  private isWhollyRead(seasonId: string): boolean {
    if (!this.backend.isConfigured()) return true;
    // `every` also holds for a season without divisions. With two divisions, one failed match read
    // is enough for `false`.
    return this.divisions.getDivisionsForSeason(seasonId).every(
      ({ id }) =>
        // Members also arrive alone, a user's own or a whole division's: matches and adjustments tell of a full read.
        [this.matches, this.standings].every((service) => service.getSourceForDivision(id) === 'firestore') &&
        [this.memberships, this.matches, this.standings].every((service) => !service.getErrorForDivision(id)),
    );
  }

  /** Takes what it writes along: a reload in the meantime may change the cells. */
  private async store(leagueId: string, { league, seasons, divisions, members, summary }: Transition): Promise<void> {
    const data = await this.dataService();
    // Each step waits for the one before, so a failed write stops the later steps. The summary
    // goes last: it is stored only once the records it describes are.
    if (league) await data.upsertLeague(league);
    for (const season of seasons) await data.upsertSeason(season);
    await Promise.all(divisions.map((division) => data.upsertDivision(division)));
    await Promise.all(members.map((member) => data.upsertDivisionMember(member, { isNew: true })));
    await data.upsertSeasonTransitionSummary(leagueId, summary);
  }

  private keepSummary(leagueId: string, summary: SeasonTransitionSummary | undefined): void {
    this.summaries.update((kept) => {
      // A copy, so that readers of the earlier map do not see it change.
      const summaries = new Map(kept);
      if (summary) summaries.set(leagueId, summary);
      else summaries.delete(leagueId);
      return summaries;
    });
  }
}
