import { inject, Injectable, untracked } from '@angular/core';
import { clock } from '../../core/tools/clock';
import { beforeWrite } from '../../core/connection/patience';
import { Refusal } from '../../core/connection/refusal';

import type {
  DivisionMember,
  PlacedBy,
  RosterExitDestination,
} from '../../core/data/competition/division-member.record';
import type { Season } from '../../core/data/competition/season.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { injectDataService } from '../../core/data/lazy-data-service';
import type { League } from '../../core/data/leagues/league.record';
import type { Match } from '../../core/data/matches/match.record';
import type { LeaguePlacementWrite } from '../../core/data/people/club-player.writes';
import { normalizeAppLanguage } from '../../core/language/app-language';
import { translateDivisionLabel } from '../../core/language/competition-label.rules';
import {
  buildPlayerPoolId,
  getSeasonIdFromDivisionId,
  isPlayerPoolDivisionId,
  parentsOf,
} from '../../core/names/competition-id.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { nowText } from '../../core/tools/time';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { DivisionService } from '../divisions/division.service';
import { MatchService } from '../matches/match.service';
import type { Newcomer } from './new-player.rules';
import { RosterNewsService } from './roster-news.service';
import { rosterRefusals } from './roster-refusal.texts';
import {
  admitPlayer,
  changeRulesBeforeMatches,
  comeBack,
  judgePlacement,
  leaveLostPlace,
  lockSeason,
  movePlayer,
  replacePlayer,
  reshapeSeason,
  withdraw,
  type Placement,
  type RosterScene,
  type SeasonShape,
} from './roster-steps';
import {
  analyzeMember,
  requireFullDivisions,
  eligibleReplacements,
  getRosterCapacityState,
  getRosterLockState,
  needsSubstitute,
  placeholderIdOf,
  rosterLockOf,
  type RosterCapacityState,
  type RosterLockState,
  type RosterMemberAnalysis,
} from './season-roster.rules';

interface SeasonWithdrawalResult {
  readonly withdrawnMember: DivisionMember;
  readonly placeholderMember: DivisionMember;
  readonly requestsCreated: number;
  readonly requestFailures: number;
}

interface DirectReplacementResult {
  readonly withdrawnMember: DivisionMember;
  readonly replacementMember: DivisionMember;
}

/**
 * The players of a season, and the only way to change them. Only the server adds the players of a pasted list.
 *
 * Each operation decides on the stored roster, and stores all dependent changes in one transaction. Changes only show
 * once they are stored. Operations are idempotent. If another admin was faster, an error says who, and what they
 * changed. New steps belong in `roster-steps.ts`.
 */
@Injectable({ providedIn: 'root' })
export class SeasonRosterService {
  private readonly backend = inject(FirebaseReadService);
  private readonly dataService = injectDataService();
  private readonly leagues = inject(LeagueContextService);
  private readonly divisions = inject(DivisionService);
  private readonly memberships = inject(DivisionMembershipService);
  private readonly matches = inject(MatchService);
  private readonly news = inject(RosterNewsService);
  private readonly currentUser = inject(CurrentUserService).currentUser;

  getRosterLockState(season: Season | undefined): RosterLockState {
    if (!season) return { locked: false, source: 'open' };
    return getRosterLockState(season, this.matchesOf(season), clock.now().toISOString());
  }

  getRosterCapacityState(season: Season | undefined): RosterCapacityState {
    if (!season) return { divisionCount: 0, missingSlots: 0, excessPlayers: 0, complete: false };
    return getRosterCapacityState(
      this.divisions.getDivisionsForSeason(season.id).map((division) => ({
        division,
        members: this.memberships.getMembersForDivision(division.id),
      })),
    );
  }

  analyzeMember(member: DivisionMember): RosterMemberAnalysis {
    return analyzeMember(member, this.matches.getMatchesForDivision(member.divisionId));
  }

  getEligibleDirectReplacements(member: DivisionMember): DivisionMember[] {
    return eligibleReplacements(member, this.memberships.getMembersForDivision(poolIdOf(member)));
  }

  /**
   * Moves a player within the season. Throws if its rosters are locked. `mayOverflow` allows more players than the
   * maximum of the division.
   */
  async movePlayer(member: DivisionMember, to: Placement, mayOverflow = false): Promise<DivisionMember> {
    const seasonId = parentsOf(member.divisionId)?.seasonId ?? '';
    const divisions = untracked(() => this.divisions.getDivisionsForSeason(seasonId));
    return this.change(member.divisionId, (scene) => movePlayer(scene, member, to, divisions, mayOverflow));
  }

  /** Takes a disabled player out of the division if another player got the place before the season began. */
  async leaveLostPlace(member: DivisionMember): Promise<void> {
    const matches = await beforeWrite(this.backend.getMatchesForDivision(member.divisionId));
    // Needs no transaction then. If its answer got lost, the player would stay disabled.
    if (!analyzeMember(member, matches).hasLostPlace) return;
    const by = this.performer();
    await (await this.dataService()).changeRecords((records) => leaveLostPlace({ records, by }, member));
  }

  /**
   * Adds a new player and their card. `knownCardIds` are the cards that the user has seen: throws if another admin has
   * just added a player with the same name.
   */
  async admitPlayer(newcomer: Newcomer, mayOverflow: boolean, knownCardIds: ReadonlySet<string>): Promise<void> {
    const { divisionId } = newcomer.place;
    const divisions = untracked(() => this.divisions.getDivisionsForSeason(parentsOf(divisionId)?.seasonId ?? ''));
    await this.change(divisionId, (scene) => admitPlayer(scene, newcomer, divisions, mayOverflow, knownCardIds));
  }

  /**
   * Moves a player into a league of the club, within it or, without a `place`, out of it. Changes the card, the access
   * and the place together. `seen` is the place that the user saw.
   */
  async placeInLeague(placement: LeaguePlacementWrite, seen: DivisionMember | undefined): Promise<void> {
    const { place, membership } = placement;
    await this.decide(buildPlayerPoolId(membership.seasonId ?? ''), async (scene) => {
      const judged: LeaguePlacementWrite = {
        ...placement,
        place: place && { ...place, placedBy: scene.by },
        judge: (stored) => judgePlacement(scene, stored, seen, place),
      };
      const data = await this.dataService();
      if (place) await data.saveClubPlayerLeagueMembership(judged);
      else await data.removeClubPlayerLeagueMembership(judged);
    });
  }

  async lockRoster(season: Season): Promise<Season> {
    const divisions = untracked(() => this.divisions.getDivisionsForSeason(season.id));
    const pool = buildPlayerPoolId(season.id);
    return this.change(pool, (scene) => lockSeason(scene, season, divisions));
  }

  /** Changes the divisions of a season and the rules of its league, as long as there are no matches. */
  async reshapeSeason(season: Season, shape: SeasonShape): Promise<League> {
    const divisions = untracked(() => this.divisions.getDivisionsForSeason(season.id));
    const pool = buildPlayerPoolId(season.id);
    return this.change(pool, (scene) => reshapeSeason(scene, season, divisions, shape));
  }

  /** Changes the rules of the league as long as the season has no matches, also if its rosters are locked. */
  async changeRulesBeforeMatches(season: Season, withRules: SeasonShape['withRules']): Promise<League> {
    const divisions = untracked(() => this.divisions.getDivisionsForSeason(season.id));
    const pool = buildPlayerPoolId(season.id);
    return this.change(pool, (scene) => changeRulesBeforeMatches(scene, season, divisions, withRules));
  }

  /**
   * The locked season, to be stored together with its calendar. Throws if a division has too few or too many players.
   */
  buildRosterLock(season: Season): Season {
    requireFullDivisions(untracked(() => this.getRosterCapacityState(season)));
    if (season.rosterLockedAt) return season;
    const matches = untracked(() => this.matchesOf(season));
    return { ...season, ...rosterLockOf(season, matches, this.performer()) };
  }

  /** Takes a player out of the season. The place stays open, and a substitute is requested in each open match. */
  async withdrawPlayer(
    member: DivisionMember,
    destination: RosterExitDestination,
    reason?: string,
    annulHistoricalPoints = false,
  ): Promise<SeasonWithdrawalResult> {
    if (member.seasonPlaceholder) throw new Refusal(rosterRefusals, 'openPlace');
    if (member.seasonRosterExit) throw new Refusal(rosterRefusals, 'leftAlready');
    const wanted = { destination, reason, annulHistoricalPoints };
    const done = await this.change(member.divisionId, (scene) => withdraw(scene, member, wanted));
    const failed = await this.news.askForSubstitutes(done.matches);
    return {
      withdrawnMember: done.withdrawn,
      placeholderMember: done.placeholder,
      requestsCreated: done.matches.filter((match) => needsSubstitute(match) && !failed.includes(match)).length,
      requestFailures: failed.length,
    };
  }

  /** Whether a "Sub" still keeps the place of a withdrawn player. */
  canReturn(member: DivisionMember): boolean {
    const division = this.memberships.getMembersForDivision(member.divisionId);
    return !!member.seasonRosterExit && division.some(({ id }) => id === placeholderIdOf(member));
  }

  /** Finds the withdrawn player whose place is kept by this placeholder, which users see as "Sub". */
  getReplacedMember({ divisionId, seasonPlaceholder }: DivisionMember): DivisionMember | undefined {
    const division = this.memberships.getMembersForDivision(divisionId);
    return division.find(({ id }) => id === seasonPlaceholder?.replacedMemberId);
  }

  /** Gives the player the place back, as long as a "Sub" keeps it. */
  async returnPlayer(member: DivisionMember): Promise<DivisionMember> {
    const done = await this.change(member.divisionId, (scene) => comeBack(scene, member));
    await this.news.welcomeBack(done.matches, done.returned);
    return done.returned;
  }

  async directReplacePlayer(
    member: DivisionMember,
    replacement: DivisionMember,
    destination: RosterExitDestination,
    reason?: string,
  ): Promise<DirectReplacementResult> {
    if (!untracked(() => this.analyzeMember(member)).canDirectReplace) throw new Refusal(rosterRefusals, 'hasPlayed');
    if (replacement.seasonPlaceholder) throw new Refusal(rosterRefusals, 'noRealPlayer');
    if (replacement.divisionId !== poolIdOf(member)) {
      throw new Refusal(rosterRefusals, 'playsAlready');
    }
    const wanted = { destination, reason, annulHistoricalPoints: false };
    const done = await this.change(member.divisionId, (scene) => replacePlayer(scene, member, replacement, wanted));
    await this.news.replaceInChannels(done.matches, done.withdrawn, done.replacement);
    return { withdrawnMember: done.withdrawn, replacementMember: done.replacement };
  }

  private matchesOf({ id: seasonId }: Season): Match[] {
    return this.divisions.getDivisionsForSeason(seasonId).flatMap(({ id }) => this.matches.getMatchesForDivision(id));
  }

  private performer(): PlacedBy {
    const user = untracked(this.currentUser);
    return { userId: user?.id ?? '', name: user?.name.trim() || 'Administrador', at: nowText() };
  }

  private change<T>(divisionId: string, step: (scene: RosterScene) => Promise<T>): Promise<T> {
    return this.decide(divisionId, async (scene) =>
      (await this.dataService()).changeRecords((records) => step({ ...scene, records })),
    );
  }

  private async decide<T>(divisionId: string, act: (scene: Omit<RosterScene, 'records'>) => Promise<T>): Promise<T> {
    const user = untracked(this.currentUser);
    const league = untracked(this.leagues.selectedLeague);
    const language = normalizeAppLanguage(user?.language || league?.defaultLanguage);
    const texts = rosterRefusals[language];
    const fail = (sentence: string): never => {
      throw new Error(sentence);
    };
    const whereOf = ({ divisionId: id, leagueStatus }: Placement): string => {
      if (leagueStatus === 'substitute') return texts.places.substitute;
      const division = leagueStatus === 'active' && untracked(() => this.divisions.getDivisionById(id));
      return division ? translateDivisionLabel(division.name, language) : texts.places.outside;
    };
    return act({ by: this.performer(), texts, whereOf, fail });
  }
}

const poolIdOf = ({ divisionId }: DivisionMember): string =>
  isPlayerPoolDivisionId(divisionId) ? divisionId : buildPlayerPoolId(getSeasonIdFromDivisionId(divisionId));
