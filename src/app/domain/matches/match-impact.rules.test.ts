import {
  getDefaultLeagueStructureSettings,
  type AdjustmentRule,
} from '../../core/data/leagues/league-structure.record';
import { aMatch } from '../../core/data/matches/match.fixture';
import { getMatchScoringImpact, scoringRulesOf } from './match-impact.rules';

it('adds the bonus to the winners and takes the penalty from the losers, and does neither after a draw', () => {
  const rule = (trigger: AdjustmentRule['trigger'], pointsDelta: number): AdjustmentRule => ({
    ...{ id: trigger, name: trigger, description: '', enabled: true },
    ...{ trigger, pointsDelta },
  });
  const rules = scoringRulesOf({
    ...getDefaultLeagueStructureSettings(),
    adjustmentRules: [rule('win_bonus', 2), rule('loss_penalty', -1)],
  });
  const adjustments = (second: { teamA: number; teamB: number }) => {
    const score = [{ teamA: 6, teamB: 4 }, second];
    return getMatchScoringImpact(aMatch({ score }), { valid: true, score }, rules).map((one) => one.adjustmentPoints);
  };
  expect(adjustments({ teamA: 6, teamB: 4 })).toEqual([2, 2, -1, -1]);
  expect(adjustments({ teamA: 4, teamB: 6 })).toEqual([0, 0, 0, 0]);
});
