import type { DivisionMember } from '../../core/data/competition/division-member.record';
import type { AdjustmentTrigger, LeagueStructureSettings } from '../../core/data/leagues/league-structure.record';
import type { Match } from '../../core/data/matches/match.record';
import { playerFinder, playerKey } from '../../core/names/player-names.rules';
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

export interface ScoringRules {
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
  byName(name: string | undefined): DivisionMember | undefined;
  byUserId(userId: string | undefined): DivisionMember | undefined;
}

export function divisionPlayers(members: readonly DivisionMember[]): DivisionPlayers {
  const byUserId = new Map(members.map((member) => [member.userId, member]));
  const find = playerFinder(members);
  // The same few names stand in every match of a division.
  const met = new Map<string | undefined, DivisionMember | undefined>();
  return {
    byName(name) {
      if (!met.has(name)) met.set(name, find(name));
      return met.get(name);
    },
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
      ...part,
      ...points,
      id: `${match.id}__impact__${key.replace(/[^a-zA-Z0-9:-]+/g, '-')}`,
      status: match.status === 'final' ? 'applied' : 'projected',
      totalPoints: points.presencePoints + points.setPoints + points.adjustmentPoints,
      gameDiff: points.gamesWon - points.gamesLost,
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

/** Who has a part in the match: its four players, then whoever replaced one of them. */
function partsIn(match: Match, players: DivisionPlayers): Map<string, Part & { notes: string[] }> {
  const identityOf = (name: string | undefined) => players.byName(name)?.userId ?? playerKey(name);
  const { teamA, teamB } = match;
  const places = [
    { name: teamA.player1Name, team: 'teamA' },
    { name: teamA.player2Name, team: 'teamA' },
    { name: teamB.player1Name, team: 'teamB' },
    { name: teamB.player2Name, team: 'teamB' },
  ] as const;
  const teamOf = (name: string) => places.find((place) => identityOf(place.name) === identityOf(name))?.team ?? 'none';

  const substitutions = (match.substitutions ?? [])
    .filter(({ status, scoringMode }) => status !== 'cancelled' && scoringMode === 'replaced_player_zero_points')
    .map((substitution) => ({
      ...substitution,
      replaced: players.byUserId(substitution.replacedPlayerUserId) ?? players.byName(substitution.replacedPlayerName),
      substituteId: substitution.substitutePlayerUserId ?? players.byName(substitution.substitutePlayerName)?.userId,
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
    const known = parts.get(key) ?? { ...part, notes: [] };
    if (note && !known.notes.includes(note)) known.notes.push(note);
    parts.set(key, known);
  };

  for (const { name, team } of places) {
    const playerId = players.byName(name)?.userId;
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
    const team = teamOf(replaced?.displayName ?? replacedPlayerName);
    if (substitutePlayerName) {
      add({ playerId: substituteId, playerName: substitutePlayerName, team, role: 'substitute' }, substituteNote);
    }
    const playerId = replaced?.userId ?? replacedPlayerUserId;
    const playerName = replaced?.displayName ?? replacedPlayerName;
    add({ playerId, playerName, team, role: 'replaced' }, replacedNote);
  }
  return parts;
}
