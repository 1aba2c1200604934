import { inject, Injectable, untracked } from '@angular/core';

import { getLeagueIdFromDivisionId, getSeasonIdFromDivisionId } from '../../core/names/competition-id.rules';
import type { DivisionMember } from '../../core/data/competition/division-member.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { injectDataService } from '../../core/data/lazy-data-service';
import type { Match, MatchSetScore } from '../../core/data/matches/match.record';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { playerFinder, playerKey } from '../../core/names/player-names.rules';
import { nowText } from '../../core/tools/time';
import { findSharedTime } from './availability.rules';
import { buildMockMatches, getMockScore } from '../demo/demo-matches.rules';
import { derivedByKey } from '../freshness/derived-by-key';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import {
  withAssignedSubstitute,
  withChatPublication,
  withFinalResult,
  withReplacedPlayer,
  withScheduleChange,
  withScheduleChangeRequest,
  withSubmittedResult,
  withSubstituteRequest,
  type ChatPublication,
  type PlayerIdentity,
  type PlayerReplacement,
  type ResultSubmission,
  type ResultValidation,
  type ScheduleChange,
  type ScheduleChangeRequest,
  type SubstituteAssignment,
  type SubstituteRequest,
} from './match-changes.rules';
import { mergeLoadedMatchesWithMock, sortMatches, withOverrides } from './match-list.rules';
import { MatchResultFlowService } from './match-result-flow.service';
import { getPadelSetScoreError, validateResultScore, type ScoreValidationResult } from './match-score.rules';
import { matchSettingsOf } from './match-settings.rules';
import { PlayerAvailabilityService } from './player-availability.service';
import { RecordsByKey, type RecordSource } from '../freshness/records-by-key';
import { RoundService } from './round.service';

/** The matches of each division, how their scores are checked, and what the chat and the roster change in them. */
@Injectable({ providedIn: 'root' })
export class MatchService {
  private readonly backend = inject(FirebaseReadService);
  private readonly dataService = injectDataService();
  private readonly leagues = inject(LeagueContextService);
  private readonly memberships = inject(DivisionMembershipService);
  private readonly rounds = inject(RoundService);
  private readonly availability = inject(PlayerAvailabilityService);
  private readonly resultFlow = inject(MatchResultFlowService);
  private readonly kept = new RecordsByKey<Match>('jogos', (match) => match.divisionId);

  private readonly settingsOf = derivedByKey((divisionId) =>
    matchSettingsOf(this.leagues.getLeagueById(getLeagueIdFromDivisionId(divisionId))),
  );
  private readonly sortedMatches = derivedByKey((divisionId) => {
    const loaded = this.kept.of(divisionId);
    return sortMatches(this.backend.isConfigured() ? loaded : this.demoMatchesOf(divisionId, loaded));
  });
  readonly getMatchesForDivision = derivedByKey((divisionId) =>
    withOverrides(this.sortedMatches(divisionId), this.resultFlow.overrides()),
  );
  readonly getSourceForDivision = this.kept.sourceOf;
  readonly getErrorForDivision = this.kept.errorOf;

  readonly getPadelSetScoreError = getPadelSetScoreError;
  readonly getMockScore = getMockScore;

  getMatchById(divisionId: string, matchId: string): Match | undefined {
    return this.getMatchesForDivision(divisionId).find(({ id }) => id === matchId);
  }

  /** Without what a page has entered and not sent; in demo mode a sent result is kept nowhere else. */
  getStoredMatch(divisionId: string, matchId: string): Match | undefined {
    const isSentInDemo = !this.backend.isConfigured() && this.resultFlow.getOverride(matchId)?.status !== undefined;
    const matches = isSentInDemo ? this.getMatchesForDivision(divisionId) : this.sortedMatches(divisionId);
    return matches.find(({ id }) => id === matchId);
  }

  async refreshDivisionMatches(divisionId: string): Promise<void> {
    if (this.backend.isConfigured()) {
      await this.kept.load(divisionId, () => this.backend.getMatchesForDivision(divisionId));
    } else {
      this.kept.forget(divisionId);
    }
  }

  /** One match that somebody has changed; a division that is not loaded will bring it. */
  async refreshMatch(divisionId: string, matchId: string): Promise<void> {
    if (!this.backend.isConfigured() || !untracked(() => this.kept.has(divisionId))) return;
    const match = await this.backend.getMatchById(matchId).catch(() => undefined);
    if (match?.divisionId === divisionId && untracked(() => this.kept.has(divisionId))) this.upsertLocalMatch(match);
  }

  setSeasonMatches(
    seasonId: string,
    matches: readonly Match[],
    source: RecordSource = this.backend.isConfigured() ? 'firestore' : 'mock',
  ): void {
    this.kept.replace((match) => match.seasonId === seasonId, matches, source);
  }

  upsertLocalMatch(match: Match): void {
    this.kept.upsert(match);
  }

  /** The change shows at once and stays when it could not be stored, until the division is read again. */
  async persistMatchUpdate(match: Match): Promise<void> {
    this.upsertLocalMatch(match);
    if (this.backend.isConfigured()) await (await this.dataService()).upsertMatch(match);
  }

  validateResultScoreForMatch(
    match: Pick<Match, 'divisionId'>,
    score: readonly (MatchSetScore | undefined)[] | undefined,
  ): ScoreValidationResult {
    return validateResultScore(score, this.settingsOf(match.divisionId));
  }

  async submitResultFromChat(submission: ResultSubmission): Promise<Match> {
    return this.change(submission, (match, now) => {
      if (match.status === 'final') throw new Error('Este jogo já está finalizado.');
      return withSubmittedResult(match, this.validScore(match, submission.score), submission, now);
    });
  }

  async finalizeResultFromChat(validation: ResultValidation): Promise<Match> {
    return this.change(validation, (match, now) => {
      const score = validation.score?.length ? validation.score : match.score;
      return withFinalResult(match, this.validScore(match, score), validation, now);
    });
  }

  async registerSubstituteRequest(request: SubstituteRequest): Promise<Match> {
    return this.change(request, (match, now) =>
      withSubstituteRequest(match, request, this.identitiesIn(match.divisionId), now),
    );
  }

  async assignSubstitute(assignment: SubstituteAssignment): Promise<Match> {
    return this.change(assignment, (match, now) =>
      withAssignedSubstitute(match, assignment, this.identitiesIn(match.divisionId), now),
    );
  }

  async replacePlayerInOpenMatches(replacement: PlayerReplacement): Promise<Match[]> {
    const { divisionId } = replacement;
    const replaced = replacement.replacedPlayerName.trim();
    const replacing = replacement.replacementPlayerName.trim();
    if (!replaced || !replacing) throw new Error('Jogador de origem e substituto são obrigatórios.');
    const identityOf = this.identitiesIn(divisionId);
    const changed = untracked(() => this.getMatchesForDivision(divisionId))
      .map((match) => withReplacedPlayer(match, replaced, replacing, identityOf))
      .filter((match) => match !== undefined);
    await Promise.all(changed.map((match) => this.persistMatchUpdate(match)));
    return changed;
  }

  async requestScheduleChangeFromChat(request: ScheduleChangeRequest): Promise<Match> {
    return this.change(request, (match, now) =>
      withScheduleChangeRequest(match, request, this.settingsOf(match.divisionId).matchDurationMinutes, now),
    );
  }

  async applyScheduleChangeFromChat(change: ScheduleChange): Promise<Match> {
    return this.change(change, (match, now) => {
      const changed = withScheduleChange(match, change, this.settingsOf(match.divisionId).matchDurationMinutes, now);
      if (!changed) throw new Error('A alteração de data não tem uma nova data/hora válida.');
      return changed;
    });
  }

  async recordChatPublication(publication: ChatPublication): Promise<Match> {
    return this.change(publication, (match, now) => withChatPublication(match, publication, now));
  }

  buildMockMatchesForDivision(divisionId: string): Match[] {
    const seasonId = getSeasonIdFromDivisionId(divisionId);
    const leagueId = getLeagueIdFromDivisionId(divisionId);
    return buildMockMatches({
      rounds: this.rounds.getRoundsForDivision(divisionId),
      members: this.memberships.getMembersForDivision(divisionId),
      settings: this.settingsOf(divisionId),
      otherMatches: this.kept
        .all()
        .filter((match) => match.seasonId === seasonId && match.divisionId !== divisionId && match.scheduledDate),
      slotsOf: ({ userId }, weekday) => this.availability.getActiveSlotsForUser(leagueId, seasonId, userId, weekday),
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
    const slots = players.map(({ userId }) =>
      this.availability.getActiveSlotsForUser(leagueId, seasonId, userId, weekday),
    );
    return findSharedTime(slots, earliestStart, minutes);
  }

  private demoMatchesOf(divisionId: string, loaded: readonly Match[]): readonly Match[] {
    const names = this.memberships.getMembersForDivision(divisionId).map(({ displayName }) => displayName);
    return mergeLoadedMatchesWithMock(loaded, this.buildMockMatchesForDivision(divisionId), names);
  }

  private validScore(match: Match, submitted: readonly MatchSetScore[] | undefined) {
    const { score, error } = this.validateResultScoreForMatch(match, submitted);
    if (error !== undefined) throw new Error(error);
    return score;
  }

  private identitiesIn(divisionId: string): PlayerIdentity {
    const find = playerFinder(untracked(() => this.memberships.getMembersForDivision(divisionId)));
    return (name) => find(name)?.id ?? playerKey(name);
  }

  private async change(
    { divisionId, matchId }: { divisionId: string; matchId: string },
    change: (match: Match, now: string) => Match,
  ): Promise<Match> {
    const match = untracked(() => this.getStoredMatch(divisionId, matchId));
    if (!match) throw new Error('Jogo não encontrado.');
    const changed = change(match, nowText());
    await this.persistMatchUpdate(changed);
    return changed;
  }
}
