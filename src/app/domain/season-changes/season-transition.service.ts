import { inject, Injectable, untracked } from '@angular/core';
import { leagueRefusals } from '../../core/data/leagues/league-refusals.texts';
import { beforeWrite } from '../../core/connection/patience';
import { Refusal } from '../../core/connection/refusal';

import { cellOfUser } from '../../core/session/cell-of-user';
import type { DivisionMember } from '../../core/data/competition/division-member.record';
import type { SeasonTransitionSummary } from '../../core/data/competition/season-transition.record';
import type { SeasonTransition } from '../../core/data/competition/season-transition.writes';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { allOf, isKnown } from '../../core/data/live-records';
import { injectDataService } from '../../core/data/lazy-data-service';
import type { LeagueStructureSettings } from '../../core/data/leagues/league-structure.record';
import { buildPlayerPoolId } from '../../core/names/competition-id.rules';
import { personIdOf } from '../../core/names/person-id.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { nowText } from '../../core/tools/time';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { DivisionService } from '../divisions/division.service';
import { MatchService } from '../matches/match.service';
import { SeasonContextService } from '../seasons/season-context.service';
import type { MovementSettings } from '../standings/movements.rules';
import type { FilledDivision } from './even-divisions.rules';
import { levelPlayers, type LevelPlayers } from './level-players.rules';
import {
  buildNextSeasonMembers,
  buildNextSeasonPool,
  ownDaysOf,
  withNextSeasonSettings,
  type SeasonTransitionPlan,
} from './season-transition.rules';
import { StandingsService } from '../standings/standings.service';

const defaultMovement: MovementSettings = { promotedPerDivision: 3, relegatedPerDivision: 3 };

interface Outlook extends Pick<SeasonTransitionPlan, 'displaced'> {
  readonly level: readonly LevelPlayers[];
}

interface NextSeasonPreview extends Outlook {
  readonly divisions: readonly FilledDivision[];
  /** The names of the players who lose their division, because the club has disabled them. */
  readonly leaving: readonly string[];
}

/** Closes a season and opens the next one, with promotions and relegations. */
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
   * For each league, whether the last attempt to close its season was stored. `running` has the summaries of attempts
   * in progress.
   */
  private readonly outcomes = new Map<string, Promise<boolean>>();
  private readonly running = new Map<string, SeasonTransitionSummary>();

  getLastSummaryForLeague(leagueId: string): SeasonTransitionSummary | undefined {
    return this.summaries().get(leagueId);
  }

  async refreshLeagueSummary(leagueId: string): Promise<void> {
    const stored = await this.backend.getSeasonTransitionSummaryForLeague(leagueId);
    this.setSummary(leagueId, stored);
  }

  /**
   * Starts to close the season, and returns the planned summary at once. Nothing has changed until `whenStored`
   * resolves: wait for it before you report a success, and call this again if it fails.
   */
  closeSeasonAndCreateNextWithTransitions(leagueId: string): SeasonTransitionSummary | undefined {
    const running = this.running.get(leagueId);
    if (running) return running;
    const transition = untracked(() => this.planTransition(leagueId));
    if (!transition) return undefined;
    this.running.set(leagueId, transition.summary);
    const outcome = this.store(transition).finally(() => this.running.delete(leagueId));
    outcome.catch((error) => console.error('Failed to persist season transition to Firestore:', error));
    this.outcomes.set(leagueId, outcome);
    return transition.summary;
  }

  /**
   * Resolves when the last close of the league's season is stored, and rejects if nothing was stored. False if the
   * season was already closed, perhaps with other tables.
   */
  async whenStored(leagueId: string): Promise<boolean> {
    return (await this.outcomes.get(leagueId)) ?? true;
  }

  /**
   * The next season, if this one were closed now, with the planned rules or those in `rules`. Undefined until all
   * divisions are loaded.
   */
  previewNextSeason(leagueId: string, rules?: LeagueStructureSettings): NextSeasonPreview | undefined {
    const season = this.seasons.getActiveSeasonForLeague(leagueId);
    const plan = season && this.isWhollyRead(season.id) ? this.planTransition(leagueId, rules) : undefined;
    if (!plan) return undefined;
    const { divisions, members, played, displaced, level } = plan;
    const staying = new Set(members.map(personIdOf));
    return {
      divisions: divisions.map(({ id, name, maxPlayers }) => ({
        name,
        players: members.filter(({ divisionId }) => divisionId === id).length,
        places: maxPlayers,
      })),
      leaving: played
        .filter((member) => member.leagueStatus === 'active' && !member.seasonPlaceholder)
        .filter((member) => !staying.has(personIdOf(member)))
        .map(({ displayName }) => displayName),
      displaced,
      level,
    };
  }

  private planTransition(leagueId: string, rules?: LeagueStructureSettings): (SeasonTransition & Outlook) | undefined {
    const seasons = this.seasons.planNextSeason(leagueId);
    if (!seasons) return undefined;
    const { closed, opened } = seasons;
    if (!this.isWhollyRead(closed.id)) throw new Refusal(leagueRefusals, 'divisionsNotLoaded');
    const before = this.leagues.getLeagueById(leagueId) ?? undefined;
    const planned = before && rules ? { ...before, nextSeasonStructureSettings: rules } : before;
    const after = planned && withNextSeasonSettings(planned, nowText());

    const closingDivisions = this.divisions.getDivisionsForSeason(closed.id).map(({ id, name, order, maxPlayers }) => ({
      name,
      order,
      maxPlayers,
      standings: this.standings.getStandingsForDivision(id),
      members: this.memberships.getMembersForDivision(id),
      matches: this.matches.getMatchesForDivision(id),
    }));
    const preferences = before?.nextSeasonDivisionSchedulingPreferences ?? [];
    const leagueDays = [before, after].map((league) => league?.structureSettings.scheduling.preferredDaysOfWeek ?? []);
    const divisions = this.divisions.planDivisions(opened.id, after?.structureSettings).map((division) => {
      const preference = preferences.find(({ divisionOrder }) => divisionOrder === division.order);
      return preference ? { ...division, preferredDaysOfWeek: ownDaysOf(preference, leagueDays) } : division;
    });

    const movement = before?.structureSettings ?? defaultMovement;
    const { members, displaced, ...movements } = buildNextSeasonMembers(closingDivisions, divisions, movement);
    return {
      league: before && { before, after },
      closed,
      opened,
      divisions,
      members,
      displaced,
      level: levelPlayers(closingDivisions, movements.divisions),
      played: closingDivisions.flatMap((division) => division.members),
      waiting: [],
      matches: closingDivisions.flatMap((division) => division.matches),
      summary: { fromSeasonId: closed.id, toSeasonId: opened.id, ...movements },
    };
  }

  private async store(plan: SeasonTransition): Promise<boolean> {
    // Read the player pool from the server, because it may not be loaded on this device.
    const waiting = await beforeWrite(this.backend.getDivisionMembersForDivision(buildPlayerPoolId(plan.closed.id)));
    const transition = this.withPool(plan, waiting);
    const isOurs = await (await this.dataService()).storeSeasonTransition(transition);
    // If it is not ours, the season was already closed: by another user, or by an earlier attempt without a response.
    const { leagueId } = transition.closed;
    if (isOurs) this.setSummary(leagueId, transition.summary);
    else await beforeWrite(this.refreshLeagueSummary(leagueId));
    return isOurs;
  }

  private withPool(plan: SeasonTransition, waiting: readonly DivisionMember[]): SeasonTransition {
    const { played, members, opened } = plan;
    const pool = buildNextSeasonPool(waiting, played, members, buildPlayerPoolId(opened.id));
    return { ...plan, waiting, members: [...members, ...pool] };
  }

  /** Whether all divisions of a season are loaded. Otherwise, players would be lost or get into the wrong division. */
  private isWhollyRead(seasonId: string): boolean {
    const answers = this.divisions
      .getDivisionsForSeason(seasonId)
      .flatMap(({ id }) => [
        this.memberships.answerForDivision(id),
        this.matches.answerForDivision(id),
        this.standings.answerPenalties(id),
      ]);
    return isKnown(allOf<unknown>(answers));
  }

  private setSummary(leagueId: string, summary: SeasonTransitionSummary | undefined): void {
    this.summaries.update((kept) => {
      const summaries = new Map(kept);
      if (summary) summaries.set(leagueId, summary);
      else summaries.delete(leagueId);
      return summaries;
    });
  }
}
