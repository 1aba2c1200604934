import type { DivisionMember } from '../../core/data/competition/division-member.record';
import type { AdjustmentTrigger, LeagueStructureSettings } from '../../core/data/leagues/league-structure.record';
import type { Match, MatchSubstitution } from '../../core/data/matches/match.record';
import { playerFinder, playerKey } from '../../core/names/player-names.rules';
import { isPlaceTaken, playersOf } from './match-players.rules';
import type { ScoreValidationResult, TeamSide } from './match-score.rules';

/** What one player takes from one match. */
export interface MatchScoringImpact {
  readonly id: string;
  readonly playerId?: string;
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
  readonly notes: readonly string[];
}

interface ScoringRules {
  readonly presencePoints: number;
  readonly pointsPerSet: number;
  /** Given with every match that is played, won or lost. */
  readonly forPresence: number;
  readonly forWin: number;
  readonly forLoss: number;
}

export function scoringRulesOf(settings: LeagueStructureSettings | undefined): ScoringRules {
  const sumOf = (trigger: AdjustmentTrigger) =>
    (settings?.adjustmentRules ?? [])
      .filter((rule) => rule.enabled && rule.trigger === trigger)
      .reduce((sum, { pointsDelta }) => sum + pointsDelta, 0);
  return {
    presencePoints: settings?.presencePoints ?? 1,
    pointsPerSet: settings?.pointsPerSet ?? 1,
    forPresence: sumOf('presence'),
    forWin: sumOf('win_bonus'),
    forLoss: sumOf('loss_penalty'),
  };
}

/** The players of a division, found as matches and substitutions mean them. */
export interface DivisionPlayers {
  byName(name: string | undefined, match?: Match): DivisionMember | undefined;
  byUserId(userId: string | undefined): DivisionMember | undefined;
}

export function divisionPlayers(members: readonly DivisionMember[]): DivisionPlayers {
  const byUserId = new Map(members.map((member) => [member.userId, member]));
  return {
    byName: playerFinder(members),
    byUserId: (userId) => byUserId.get(userId ?? ''),
  };
}

const replacedNote = 'Jogador substituído: fica com 0 pontos neste jogo.';
const substituteNote = 'Substituto convidado: joga no canal/jogo, mas não pontua na classificação.';

type Part = Pick<MatchScoringImpact, 'playerId' | 'playerName' | 'team' | 'role'>;

/** Nobody takes anything from a match whose score the league's rules refuse. */
export function getMatchScoringImpact(
  match: Match,
  result: ScoreValidationResult,
  rules: ScoringRules,
  players: DivisionPlayers,
): MatchScoringImpact[] {
  if (!result.valid) return [];
  const parts = partsIn(match, players);
  return [...parts].map(([key, part]) => {
    const side = part.role === 'regular' && part.team !== 'none' ? part.team : undefined;
    const points = side ? pointsOf(side, result, rules) : noPoints;
    return {
      id: `${match.id}__impact__${key.replace(/[^a-zA-Z0-9:-]+/g, '-')}`,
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
  { score, winningTeam }: ScoreValidationResult,
  { presencePoints, pointsPerSet, forPresence, forWin, forLoss }: ScoringRules,
): typeof noPoints {
  const other = side === 'teamA' ? 'teamB' : 'teamA';
  const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0);
  return {
    presencePoints,
    setPoints: score.filter((set) => set[side] > set[other]).length * pointsPerSet,
    adjustmentPoints: forPresence + (winningTeam === side ? forWin : forLoss),
    gamesWon: sum(score.map((set) => set[side])),
    gamesLost: sum(score.map((set) => set[other])),
  };
}

export const takesPoints = (substitution: MatchSubstitution): boolean =>
  substitution.scoringMode === 'replaced_player_zero_points' && isPlaceTaken(substitution);

/** Who has a part in the match: its four players, then whoever replaced one of them. */
function partsIn(match: Match, players: DivisionPlayers): Map<string, Part & { notes: string[] }> {
  // A name counts for whoever bore it when the match was played.
  const byName = (name: string | undefined) => players.byName(name, match);
  const places = playersOf(match).map(({ name, userId }, place) => ({
    name,
    playerId: userId ?? byName(name)?.userId,
    team: place < 2 ? ('teamA' as const) : ('teamB' as const),
  }));
  const teamOf = (playerId: string | undefined, playerName: string) =>
    places.find((place) =>
      playerId && place.playerId ? place.playerId === playerId : playerKey(place.name) === playerKey(playerName),
    )?.team ?? 'none';

  const substitutions = (match.substitutions ?? []).filter(takesPoints).map((substitution) => ({
    ...substitution,
    replaced: players.byUserId(substitution.replacedPlayerUserId) ?? byName(substitution.replacedPlayerName),
    substituteId: substitution.substitutePlayerUserId ?? byName(substitution.substitutePlayerName)?.userId,
  }));
  const idsWithoutPoints = new Set(
    substitutions.flatMap(({ replaced, substituteId }) => [replaced?.userId, substituteId]).filter(Boolean),
  );
  const namesWithoutPoints = new Set(
    substitutions
      .flatMap(({ replacedPlayerName, substitutePlayerName }) => [replacedPlayerName, substitutePlayerName])
      .map(playerKey),
  );

  const parts = new Map<string, Part & { notes: string[] }>();
  const add = (part: Part, note?: string) => {
    const key = part.playerId ? `id:${part.playerId}` : `${part.role}:${playerKey(part.playerName)}`;
    const known = parts.get(key) ?? { notes: [], ...part };
    if (note && !known.notes.includes(note)) known.notes.push(note);
    parts.set(key, known);
  };

  for (const { name, playerId, team } of places) {
    const replaced =
      substitutions.length > 0 && (idsWithoutPoints.has(playerId) || namesWithoutPoints.has(playerKey(name)));
    if (replaced) add({ playerId, playerName: name, team, role: 'replaced' }, replacedNote);
    else add({ playerId, playerName: name, team, role: 'regular' });
  }
  for (const {
    replaced,
    replacedPlayerName,
    replacedPlayerUserId,
    substituteId,
    substitutePlayerName,
  } of substitutions) {
    const team = teamOf(replaced?.userId ?? replacedPlayerUserId, replacedPlayerName);
    if (substitutePlayerName) {
      add({ playerId: substituteId, playerName: substitutePlayerName, team, role: 'substitute' }, substituteNote);
    }
    const playerId = replaced?.userId ?? replacedPlayerUserId;
    const playerName = replaced?.displayName ?? replacedPlayerName;
    add({ playerId, playerName, team, role: 'replaced' }, replacedNote);
  }
  return parts;
}
