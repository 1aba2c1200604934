import type { Match } from '../../core/data/matches/match.record';
import { countedPlayers } from '../../domain/matches/match-impact.rules';
import { outcomeFor } from '../../domain/matches/match-score.rules';
import { movementAt, type DivisionMovements } from '../../domain/standings/movements.rules';

/** The effect of a rank at the end of the season. "left" is a player without a rank, who has left the season. */
export type MovementTone = 'leader' | 'promote' | 'relegate' | 'left' | 'neutral';
export type GameDiffTone = 'positive' | 'negative' | 'neutral';

/** A row of a division's table, or of the league ranking. */
export interface StandingViewRow {
  readonly playerId: string;
  readonly playerName: string;
  readonly displayName: string;
  readonly userId?: string;
  readonly avatarUrl: string;
  readonly rank: number;
  /**
   * Whether this player is the leader. Before the first result, a division has no leader, because it is sorted by name.
   */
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

/** Counts final matches by player id. */
export function buildMatchRecordsByPlayer(matches: readonly Match[]): ReadonlyMap<string, PlayerMatchRecord> {
  const records = new Map<string, PlayerMatchRecord>();
  for (const match of matches) {
    if (match.status !== 'final' || !match.score?.length) continue;
    for (const { playerId: id, team } of countedPlayers(match)) {
      const { played, wins, losses } = records.get(id) ?? noMatches;
      const outcome = outcomeFor(team, match.score);
      records.set(id, {
        played: played + 1,
        wins: wins + Number(outcome === 'won'),
        losses: losses + Number(outcome === 'lost'),
      });
    }
  }
  return records;
}

const tones = { promoted: 'promote', stayed: 'neutral', relegated: 'relegate' } as const;

/** The tone of a rank. `rank` and `count` leave out each "Sub" and the players who have left. */
export const getMovementToneForRank = (movements: DivisionMovements, rank: number, count: number): MovementTone =>
  movements.isFirst && rank === 1 ? 'leader' : tones[movementAt(rank, count, movements)];

export const shortTableRows = 10;

export const isLongTable = (rows: readonly StandingViewRow[]): boolean => rows.length > shortTableRows;

/** The first rows of a long table. The last one is the user's row if it would be missing. */
export function shortenTable(rows: readonly StandingViewRow[]): readonly StandingViewRow[] {
  const own = rows.findIndex(({ isCurrentUser }) => isCurrentUser);
  return own < shortTableRows ? rows.slice(0, shortTableRows) : [...rows.slice(0, shortTableRows - 1), rows[own]!];
}

export const formatSignedValue = (value: number): string => (value > 0 ? `+${value}` : String(value));

export const getGameDiffTone = (value: number): GameDiffTone =>
  value === 0 ? 'neutral' : value > 0 ? 'positive' : 'negative';
