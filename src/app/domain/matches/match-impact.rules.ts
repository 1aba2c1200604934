import { usualSettings } from '../../core/data/leagues/league-settings';
import type { AdjustmentTrigger, LeagueStructureSettings } from '../../core/data/leagues/league-structure.record';
import type { Match, MatchSubstitution } from '../../core/data/matches/match.record';
import { playersOf } from '../../core/names/match-seats.rules';
import { impactNotes } from './match-impact.texts';
import { isPlaceTaken } from './match-players.rules';
import { outcomeFor, type MatchOutcome, type ScoreValidationResult, type TeamSide } from './match-score.rules';

/** The points and games of one player in one match. */
export interface MatchScoringImpact {
  readonly id: string;
  readonly playerId: string;
  readonly playerName: string;
  readonly team: TeamSide | 'none';
  readonly role: 'regular' | 'replaced' | 'substitute';
  readonly status: 'applied' | 'projected';
  readonly presencePoints: number;
  readonly setPoints: number;
  readonly adjustmentPoints: number;
  readonly totalPoints: number;
  readonly gamesWon: number;
  readonly gamesLost: number;
  readonly gameDiff: number;
  /** In Portuguese. `impactNotes` has them in all languages, by role. */
  readonly notes: readonly string[];
}

interface ScoringRules {
  readonly presencePoints: number;
  readonly pointsPerSet: number;
  /** Added for each played match. */
  readonly forPresence: number;
  readonly forOutcome: Readonly<Record<MatchOutcome, number>>;
}

export function scoringRulesOf(settings: LeagueStructureSettings | undefined): ScoringRules {
  const sumOf = (trigger: AdjustmentTrigger) =>
    (settings?.adjustmentRules ?? [])
      .filter((rule) => rule.enabled && rule.trigger === trigger)
      .reduce((sum, { pointsDelta }) => sum + pointsDelta, 0);
  const { presencePoints, pointsPerSet } = settings ?? usualSettings;
  return {
    presencePoints,
    pointsPerSet,
    forPresence: sumOf('presence'),
    forOutcome: { won: sumOf('win_bonus'), lost: sumOf('loss_penalty'), undecided: 0 },
  };
}

type Part = Pick<MatchScoringImpact, 'playerId' | 'playerName' | 'team' | 'role' | 'notes'>;

/** The points and games of each player in a match. Empty if the score is invalid under the league's rules. */
export function getMatchScoringImpact(
  match: Match,
  result: Pick<ScoreValidationResult, 'valid' | 'score'>,
  rules: ScoringRules,
): MatchScoringImpact[] {
  if (!result.valid) return [];
  return partsIn(match).map((part) => {
    const side = part.role === 'regular' && part.team !== 'none' ? part.team : undefined;
    const points = side ? pointsOf(side, result, rules) : noPoints;
    return {
      id: `${match.id}__impact__${part.playerId.replace(/[^a-zA-Z0-9:-]+/g, '-')}`,
      status: match.status === 'final' ? 'applied' : 'projected',
      totalPoints: points.presencePoints + points.setPoints + points.adjustmentPoints,
      gameDiff: points.gamesWon - points.gamesLost,
      ...part,
      ...points,
    };
  });
}

const noPoints = { presencePoints: 0, setPoints: 0, adjustmentPoints: 0, gamesWon: 0, gamesLost: 0 };

function pointsOf(
  side: TeamSide,
  { score }: Pick<ScoreValidationResult, 'score'>,
  { presencePoints, pointsPerSet, forPresence, forOutcome }: ScoringRules,
): typeof noPoints {
  const other = side === 'teamA' ? 'teamB' : 'teamA';
  const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0);
  return {
    presencePoints,
    setPoints: score.filter((set) => set[side] > set[other]).length * pointsPerSet,
    adjustmentPoints: forPresence + forOutcome[outcomeFor(side, score)],
    gamesWon: sum(score.map((set) => set[side])),
    gamesLost: sum(score.map((set) => set[other])),
  };
}

export const takesPoints = (substitution: MatchSubstitution): boolean =>
  substitution.scoringMode === 'replaced_player_zero_points' && isPlaceTaken(substitution);

/** The players for whom a match counts: neither replaced players nor substitutes. */
export const countedPlayers = (match: Match): readonly Pick<Part, 'playerId' | 'team'>[] =>
  partsIn(match).filter(({ role }) => role === 'regular');

/** Lists the four players of a match, and then their substitutes. */
function partsIn(match: Match): Part[] {
  const players = playersOf(match);
  const substitutions = (match.substitutions ?? []).filter(takesPoints);
  const away = new Set(substitutions.map(({ replacedPlayerId }) => replacedPlayerId));
  const parts = players.map(({ id, name }, place): Part => {
    const part = { playerId: id, playerName: name, team: place < 2 ? 'teamA' : 'teamB' } as const;
    return away.has(id)
      ? { ...part, role: 'replaced', notes: [impactNotes['pt-PT'].replaced] }
      : { ...part, role: 'regular', notes: [] };
  });
  for (const { replacedPlayerId, substitutePlayerId, substitutePlayerName } of substitutions) {
    if (!substitutePlayerId || !substitutePlayerName || parts.some(({ playerId }) => playerId === substitutePlayerId))
      continue;
    // The replaced player can be an earlier substitute, who is already in `parts`.
    const team = parts.find(({ playerId }) => playerId === replacedPlayerId)?.team ?? 'none';
    const role = away.has(substitutePlayerId) ? 'replaced' : 'substitute';
    parts.push({
      playerId: substitutePlayerId,
      playerName: substitutePlayerName,
      team,
      role,
      notes: [impactNotes['pt-PT'][role]],
    });
  }
  return parts;
}
