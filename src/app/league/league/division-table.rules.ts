import type { DivisionMember } from '../../core/data/competition/division-member.record';
import type { Match, MatchSetScore } from '../../core/data/matches/match.record';
import { takesPoints, type DivisionPlayers } from '../../domain/matches/match-impact.rules';

/** What a place in the table means at the end of the season. */
export type MovementTone = 'leader' | 'promote' | 'relegate' | 'neutral';
export type GameDiffTone = 'positive' | 'negative' | 'neutral';

/** One line of a division's table, or of the overall ranking. */
export interface StandingViewRow {
  readonly playerId: string;
  readonly playerName: string;
  readonly displayName: string;
  readonly userId?: string;
  readonly avatarUrl: string;
  readonly rank: number;
  /** First, and not by the alphabet alone. */
  readonly leads: boolean;
  readonly gamesPlayed: number;
  readonly matchWins: number;
  readonly matchLosses: number;
  readonly penalties: number;
  readonly gameDiff: number;
  readonly totalPoints: number;
  readonly pointDiffLabel: string;
  readonly pointDiffTone: GameDiffTone;
  readonly movementTone: MovementTone;
  readonly isCurrentUser: boolean;
}

export interface PlayerMatchRecord {
  readonly played: number;
  readonly wins: number;
  readonly losses: number;
}
export const noMatches: PlayerMatchRecord = { played: 0, wins: 0, losses: 0 };

type Side = 'teamA' | 'teamB';

/** The side with more sets; none when they share them. */
function getMatchWinner(score: readonly MatchSetScore[]): Side | undefined {
  const lead = score.reduce((sum, { teamA, teamB }) => sum + Math.sign(teamA - teamB), 0);
  return lead === 0 ? undefined : lead > 0 ? 'teamA' : 'teamB';
}

/** Whoever gave up a place or took one over counts neither in that match. */
function getExcludedScoringPlayerIds(
  { substitutions = [] }: Match,
  { byName }: DivisionPlayers,
): Set<string | undefined> {
  return new Set(
    substitutions
      .filter(takesPoints)
      .flatMap((substitution) => [
        substitution.replacedPlayerUserId ?? byName(substitution.replacedPlayerName)?.userId,
        substitution.substitutePlayerUserId ?? byName(substitution.substitutePlayerName)?.userId,
      ]),
  );
}

/** By user id: how many final matches each member has played, won and lost. */
export function buildMatchRecordsByPlayer(
  members: readonly DivisionMember[],
  matches: readonly Match[],
  players: DivisionPlayers,
): ReadonlyMap<string, PlayerMatchRecord> {
  const records = new Map(members.map(({ userId }) => [userId, { ...noMatches }]));
  for (const match of matches) {
    if (match.status !== 'final' || !match.score?.length) continue;
    const winner = getMatchWinner(match.score);
    const excluded = getExcludedScoringPlayerIds(match, players);
    for (const side of ['teamA', 'teamB'] as const) {
      const { player1Name, player2Name } = match[side];
      for (const id of new Set([player1Name, player2Name].map((name) => players.byName(name)?.userId))) {
        const record = id === undefined || excluded.has(id) ? undefined : records.get(id);
        if (!record) continue;
        record.played += 1;
        if (winner) record[winner === side ? 'wins' : 'losses'] += 1;
      }
    }
  }
  return records;
}

export interface DivisionMovements {
  readonly isFirst: boolean;
  readonly isLast: boolean;
  readonly promoted: number;
  readonly relegated: number;
}

/** In a small division both can fall on one place: then it counts as a promotion. */
export function getMovementToneForRank(
  { isFirst, isLast, promoted, relegated }: DivisionMovements,
  rank: number,
  rowCount: number,
): MovementTone {
  if (isFirst && rank === 1) return 'leader';
  if (!isFirst && rank <= promoted) return 'promote';
  if (!isLast && rank > rowCount - relegated) return 'relegate';
  return 'neutral';
}

export const shortTableRows = 10;

export const isLongTable = (rows: readonly StandingViewRow[]): boolean => rows.length > shortTableRows;

/** The top of a long table, always with the user's own row. */
export function shortenTable(rows: readonly StandingViewRow[]): readonly StandingViewRow[] {
  const own = rows.findIndex(({ isCurrentUser }) => isCurrentUser);
  return own < shortTableRows ? rows.slice(0, shortTableRows) : [...rows.slice(0, shortTableRows - 1), rows[own]!];
}

/** Whole points; from 10 000 on with a space between the thousands, as Portuguese writes them. */
export function formatLeagueRankingPoints(points = 0): string {
  // Adding zero turns -0 into 0.
  const rounded = Number.isFinite(points) ? Math.round(points) + 0 : 0;
  const text = String(rounded);
  return Math.abs(rounded) < 10_000 ? text : text.replaceAll(/\B(?=(\d{3})+$)/g, ' ');
}

export const formatSignedValue = (value: number): string => (value > 0 ? `+${value}` : String(value));

export const getGameDiffTone = (value: number): GameDiffTone =>
  value === 0 ? 'neutral' : value > 0 ? 'positive' : 'negative';
