import { inject, Injectable } from '@angular/core';

import { getLeagueIdFromDivisionId } from '../../core/names/competition-id.rules';
import { personIdOf } from '../../core/names/person-id.rules';
import type { Match } from '../../core/data/matches/match.record';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { derivedByKey } from '../../core/data/loaded/derived-by-key';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { divisionPenalties } from '../divisions/division-penalties';
import { getMatchScoringImpact, scoringRulesOf, type MatchScoringImpact } from '../matches/match-impact.rules';
import { MatchService } from '../matches/match.service';
import { rankDivision } from './standings.rules';

/** The standings. They are not stored, but computed from the members, final matches and adjustments of a division. */
@Injectable({ providedIn: 'root' })
export class StandingsService {
  private readonly leagues = inject(LeagueContextService);
  private readonly memberships = inject(DivisionMembershipService);
  private readonly matches = inject(MatchService);
  private readonly penalties = divisionPenalties();

  /** Returns a function that computes the points of a match. It caches them until the rules of the league change. */
  private readonly impactsIn = derivedByKey((divisionId) => {
    const settings = this.leagues.getLeagueById(getLeagueIdFromDivisionId(divisionId))?.structureSettings;
    const rules = scoringRulesOf(settings);
    const known = new WeakMap<Match, readonly MatchScoringImpact[]>();
    const impactOf = (match: Match): readonly MatchScoringImpact[] => {
      const result = this.matches.validateResultScoreForMatch(match, match.score);
      return getMatchScoringImpact(match, result, rules);
    };
    return (match: Match) => {
      const impacts = known.get(match) ?? impactOf(match);
      known.set(match, impacts);
      return impacts;
    };
  });

  readonly getStandingsForDivision = derivedByKey((divisionId) =>
    rankDivision({
      divisionId,
      members: this.memberships.getMembersForDivision(divisionId),
      impacts: this.matches
        .getMatchesForDivision(divisionId)
        .filter(({ status }) => status === 'final')
        .flatMap((match) => this.getMatchScoringImpact(match)),
      penaltyOf: (member) => this.getPenaltyForPlayer(divisionId, personIdOf(member)),
    }),
  );

  readonly getPenaltyForPlayer = this.penalties.getPenaltyForPlayer;
  /** The adjustments of a division, or the reason why they failed to load. Undefined while they load. */
  readonly answerPenalties = this.penalties.answerForDivision;
  readonly getSourceForDivision = this.penalties.getSourceForDivision; // no page calls this
  readonly getErrorForDivision = this.penalties.getErrorForDivision; // no page calls this
  readonly refreshDivisionPenalties = this.penalties.refreshDivisionPenalties;
  readonly clearDivisionPenaltyState = this.penalties.clearDivisionPenaltyState;

  private readonly penaltyEdits = this.penalties.edits;
  readonly getAdjustmentsForPlayer = this.penaltyEdits.getAdjustmentsForPlayer; // no page calls this
  readonly hasPendingPenaltyChanges = this.penaltyEdits.hasPendingPenaltyChanges; // no page calls this
  readonly applyAdjustmentRule = this.penaltyEdits.applyAdjustmentRule; // no page calls this
  readonly removeAppliedAdjustment = this.penaltyEdits.removeAppliedAdjustment; // no page calls this
  readonly applyAdjustmentOverride = this.penaltyEdits.applyAdjustmentOverride; // no page calls this
  readonly clearPenalty = this.penaltyEdits.clearPenalty; // no page calls this
  readonly applyLatePenalty = this.penaltyEdits.applyLatePenalty; // no page calls this
  readonly applyNoShowPenalty = this.penaltyEdits.applyNoShowPenalty; // no page calls this
  readonly saveDivisionPenaltyChanges = this.penaltyEdits.saveDivisionPenaltyChanges; // no page calls this

  /** The points of each player in a match. Until the match is final, they are a projection. */
  getMatchScoringImpact(match: Match): readonly MatchScoringImpact[] {
    return this.impactsIn(match.divisionId)(match);
  }
}
