import { inject, Injectable, untracked } from '@angular/core';
import { leagueRefusals } from '../../core/data/leagues/league-refusals.texts';
import { codeOf } from '../../core/connection/failure.rules';
import { beforeWrite } from '../../core/connection/patience';
import { Refusal } from '../../core/connection/refusal';

import {
  getLeagueIdFromDivisionId,
  getLeagueIdFromSeasonId,
  getSeasonIdFromDivisionId,
} from '../../core/names/competition-id.rules';
import type { DivisionMember } from '../../core/data/competition/division-member.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { injectDataService } from '../../core/data/lazy-data-service';
import { differences, type NewsToStore } from '../../core/data/matches/match-change.writes';
import type { Match, MatchSetScore } from '../../core/data/matches/match.record';
import { whenKnown, type Answer } from '../../core/data/live-records';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { nowText } from '../../core/tools/time';
import { findSharedTime } from './availability.rules';
import { buildMockMatches, getMockScore } from './demo-matches.rules';
import { derivedByKey } from '../../core/data/loaded/derived-by-key';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { DivisionService } from '../divisions/division.service';
import {
  refuseOvertaken,
  withAssignedSubstitute,
  withChatPublication,
  withReplacedPlayer,
  withScheduleChange,
  withScheduleChangeRequest,
  withSubstituteRequest,
  type ChatPublication,
  type MatchReference,
  type MatchRule,
  type PlayerReplacement,
  type ScheduleChange,
  type ScheduleChangeRequest,
  type SubstituteAssignment,
  type SubstituteSearch,
} from './match-changes.rules';
import { sortMatches } from './match-list.rules';
import { matchRefusals } from './match-refusal.texts';
import {
  getPadelSetScoreError,
  validateResultScore,
  validScore,
  type ScoreValidationResult,
} from './match-score.rules';
import { matchSettingsOf } from './match-settings.rules';
import { PlayerAvailabilityService } from './player-availability.service';
import { RecordsByKey, type RecordSource } from '../../core/data/loaded/records-by-key';
import {
  isSameScore,
  withFinalResult,
  withSubmittedResult,
  type ResultSubmission,
  type ResultValidation,
} from './result-changes.rules';
import { RoundService } from './round.service';
import { SeasonContextService } from '../seasons/season-context.service';

/**
 * The matches of each division, the check of their scores, and the only way to change them.
 *
 * To change a match, call `change` with the changed fields:
 *
 *     await matches.change({ divisionId, matchId }, (stored) => ({ entryCode: '4711' }));
 *
 * `change` runs in a transaction on the stored match, perhaps several times, and affects no other fields. To reject a
 * change, call `refuseOvertaken(stored)`: it throws an error that says who has changed the match. The page then shows the stored
 * match. Changes only show once they are stored. Never write back a match that was read earlier.
 *
 * `MatchStepsService` does the same, and posts the change in the match's channel.
 */
@Injectable({ providedIn: 'root' })
export class MatchService {
  private readonly backend = inject(FirebaseReadService);
  private readonly dataService = injectDataService();
  private readonly leagues = inject(LeagueContextService);
  private readonly memberships = inject(DivisionMembershipService);
  private readonly divisions = inject(DivisionService);
  private readonly rounds = inject(RoundService);
  private readonly availability = inject(PlayerAvailabilityService);
  private readonly seasons = inject(SeasonContextService);
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly loaded = new RecordsByKey<Match>(
    'jogos',
    ({ divisionId }) => divisionId,
    this.backend.followMatches,
  );

  /** All matches of the user, by season. They include matches in divisions that are not loaded. */
  private readonly elsewhere = new RecordsByKey<Match>(
    'jogos',
    ({ seasonId }) => seasonId,
    (seasonIds, found, failed) =>
      this.backend.followMatchesOfPlayer(
        untracked(this.currentUser)?.id ?? '',
        seasonIds.flatMap((id) => this.divisions.getDivisionsForSeason(id).map((division) => division.id)),
        (matches) => {
          found(matches);
          // Load the places of these divisions: they have the current names, and distinguish players with the same
          // name.
          for (const { divisionId } of matches) void this.memberships.refreshDivisionMembers(divisionId);
        },
        failed,
      ),
  );

  private readonly settingsOf = derivedByKey((divisionId) =>
    matchSettingsOf(this.leagues.getLeagueById(getLeagueIdFromDivisionId(divisionId))),
  );
  readonly getMatchesForDivision = derivedByKey((divisionId): readonly Match[] =>
    sortMatches(this.loaded.of(divisionId)),
  );
  /** The matches of a division, or the reason why they failed to load. Undefined while they load. */
  readonly answerForDivision = (divisionId: string): Answer<readonly Match[]> =>
    whenKnown(this.loaded.answerOf(divisionId), () => this.getMatchesForDivision(divisionId));
  readonly getSourceForDivision = this.loaded.sourceOf; // no page calls this
  readonly getErrorForDivision = this.loaded.errorOf; // no page calls this

  readonly getPadelSetScoreError = getPadelSetScoreError;
  readonly getMockScore = getMockScore; // no page calls this

  getMatchById(divisionId: string, matchId: string): Match | undefined {
    const isWanted = ({ id }: Match) => id === matchId;
    return (
      this.getMatchesForDivision(divisionId).find(isWanted) ??
      this.elsewhere.of(getSeasonIdFromDivisionId(divisionId)).find(isWanted)
    );
  }

  /** Whether the season of a division is closed. Its matches without a result were not played. */
  isSeasonOver(divisionId: string): boolean {
    const closed = this.seasons.getClosedSeasonsForLeague(getLeagueIdFromDivisionId(divisionId));
    return closed.some(({ id }) => id === getSeasonIdFromDivisionId(divisionId));
  }

  /** The matches in which the user plays as a substitute, in all divisions. */
  getMatchesOfSubstitute(seasonId: string, userId: string): Match[] {
    const loaded = this.loaded.all().filter((match) => match.seasonId === seasonId);
    const others = this.elsewhere.of(seasonId).filter(({ divisionId }) => !this.loaded.has(divisionId));
    const ids = this.memberships.getPersonIdsOfUser(userId, getLeagueIdFromSeasonId(seasonId));
    return [...loaded, ...others].filter((match) => isSubstituteIn(match, ids));
  }

  async refreshMatchesOfSubstitute(seasonId: string): Promise<void> {
    await this.elsewhere.load(seasonId);
  }

  async refreshDivisionMatches(divisionId: string): Promise<void> {
    await this.loaded.load(divisionId);
  }

  /** No page calls this. */
  setSeasonMatches(seasonId: string, matches: readonly Match[], source: RecordSource = 'firestore'): void {
    this.loaded.replace((match) => match.seasonId === seasonId, matches, source === 'firestore');
  }

  /** Adds or updates a match on this device only. No page calls this. */
  upsertLocalMatch(match: Match): void {
    this.loaded.upsert(match);
  }

  /** Stores a changed copy of a match. Throws if the match has changed since it was read. No page calls this. */
  async persistMatchUpdate(match: Match): Promise<void> {
    await this.change({ divisionId: match.divisionId, matchId: match.id }, (stored) => {
      if (stored.updatedAt !== match.updatedAt) refuseOvertaken(stored);
      const emptied: Partial<Match> = Object.fromEntries(Object.keys(stored).map((name) => [name, undefined]));
      return { ...emptied, ...match };
    });
  }

  /** Loads in advance the code that stores changes, because there may be no connection on the court. */
  prepareChanges(): void {
    this.dataService().catch(() => undefined);
  }

  /**
   * Changes the stored match: see the example in the comment of `MatchService`. `news` is the message for the match's
   * channel, stored in the same transaction.
   */
  async change({ divisionId, matchId }: MatchReference, change: MatchRule, news?: NewsToStore): Promise<Match> {
    const now = nowText();
    let found: Match | undefined;
    try {
      const { changeMatch } = await this.dataService();
      const changed = (stored: Match) => {
        found = stored;
        return differences(stored, change(stored, now, this.settingsOf(divisionId)));
      };
      return await changeMatch(matchId, changed, news);
    } catch (error) {
      if (!found || codeOf(error) !== 'permission-denied') throw error;
      // Only admins may change a match that is final, or whose season is closed.
      if (found.status === 'final') refuseOvertaken(found);
      await beforeWrite(this.seasons.refreshLeagueSeasons(getLeagueIdFromDivisionId(divisionId)));
      if (untracked(() => this.isSeasonOver(divisionId))) throw new Refusal(matchRefusals, 'seasonClosed');
      throw error;
    }
  }

  validateResultScoreForMatch(
    match: Pick<Match, 'divisionId'>,
    score: readonly (MatchSetScore | undefined)[] | undefined,
  ): ScoreValidationResult {
    return validateResultScore(score, this.settingsOf(match.divisionId));
  }

  async recordChatPublication(publication: ChatPublication): Promise<Match> {
    return this.change(publication, (match, now) => withChatPublication(match, publication, now));
  }

  // No page calls the operations below. They change matches by the same rules as `MatchStepsService`, but post nothing.

  async submitResultFromChat(submission: MatchReference & ResultSubmission): Promise<Match> {
    return this.change(submission, (match, now, settings) => withSubmittedResult(match, submission, now, settings));
  }

  /** Throws if the result was rejected or replaced since. */
  async finalizeResultFromChat(validation: MatchReference & ResultValidation): Promise<Match> {
    return this.change(validation, (match, now, settings) => {
      const score = validScore(validation.score?.length ? validation.score : match.score, settings);
      const isSame = isSameScore(score, match.score);
      if (match.status === 'final' && isSame) return {};
      if (match.status === 'final' || match.status === 'conflict') refuseOvertaken(match);
      if (match.status !== 'scheduled' && !isSame) refuseOvertaken(match);
      return withFinalResult(match, score, validation, now);
    });
  }

  async registerSubstituteRequest(request: MatchReference & SubstituteSearch): Promise<Match> {
    return this.change(request, (match, now) => withSubstituteRequest(match, request, now));
  }

  async assignSubstitute(assignment: MatchReference & SubstituteAssignment): Promise<Match> {
    return this.change(assignment, (match, now) => withAssignedSubstitute(match, assignment, now));
  }

  async requestScheduleChangeFromChat(request: MatchReference & ScheduleChangeRequest): Promise<Match> {
    return this.change(request, (match, now, settings) => withScheduleChangeRequest(match, request, now, settings));
  }

  async applyScheduleChangeFromChat(change: MatchReference & ScheduleChange): Promise<Match> {
    return this.change(change, (match, now, settings) => withScheduleChange(match, change, now, settings));
  }

  /** Replaces a player in the open matches, but not in the division: `SeasonRosterService` does both. */
  async replacePlayerInOpenMatches({ divisionId, replacedPlayerId, replacement }: PlayerReplacement): Promise<Match[]> {
    if (!replacedPlayerId || !replacement.id) throw new Refusal(leagueRefusals, 'substituteMissing');
    const replace = (match: Match) => withReplacedPlayer(match, replacedPlayerId, replacement);
    const open = untracked(() => this.getMatchesForDivision(divisionId)).filter(replace);
    return Promise.all(
      open.map(({ id: matchId }) => this.change({ divisionId, matchId }, (match) => replace(match) ?? {})),
    );
  }

  /** Generates the matches of a demo division. */
  buildMockMatchesForDivision(divisionId: string): Match[] {
    const seasonId = getSeasonIdFromDivisionId(divisionId);
    const leagueId = getLeagueIdFromDivisionId(divisionId);
    return buildMockMatches({
      rounds: this.rounds.getRoundsForDivision(divisionId),
      members: this.memberships.getMembersForDivision(divisionId),
      settings: this.settingsOf(divisionId),
      otherMatches: this.loaded.all().filter((match) => match.seasonId === seasonId && match.divisionId !== divisionId),
      hoursOf: ({ userId }, weekday) => this.availability.getFreeHours(leagueId, seasonId, userId, weekday),
    });
  }

  findAvailabilityScheduleForPlayers(
    leagueId: string,
    seasonId: string,
    weekday: number,
    players: readonly DivisionMember[],
    earliestStart: string,
    minutes: number,
  ) {
    const hours = players.map(({ userId }) => this.availability.getFreeHours(leagueId, seasonId, userId, weekday));
    return findSharedTime(hours, earliestStart, minutes);
  }
}

const isSubstituteIn = ({ substitutions = [] }: Match, ids: readonly string[]): boolean =>
  substitutions.some(
    ({ status, substitutePlayerId, substitutePlayerUserId = '' }) =>
      status === 'assigned' && ids.includes(substitutePlayerId ?? substitutePlayerUserId),
  );
