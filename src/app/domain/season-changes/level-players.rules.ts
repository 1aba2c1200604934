import type { SeasonMovement, SeasonTransitionSummary } from '../../core/data/competition/season-transition.record';
import { groupedBy } from '../../core/tools/lists';
import { hasTableBegun, type StandingRow } from '../standings/standings.rules';

/** What can depend on the order of level players. */
export type LevelOutcome = 'title' | 'promotion' | 'relegation';

/** Players with the same points and game difference, so that only their names decide who is ahead. */
export interface LevelPlayers {
  readonly divisionName: string;
  readonly names: readonly string[];
  readonly decides: readonly LevelOutcome[];
}

interface FinalTable {
  readonly order: number;
  readonly name: string;
  readonly standings: readonly StandingRow[];
}

/** The level players of whom only some win the title, go up or go down. */
export function levelPlayers(
  tables: readonly FinalTable[],
  movements: SeasonTransitionSummary['divisions'],
): LevelPlayers[] {
  return tables.flatMap(({ order, name, standings }) => {
    const division = movements.find(({ divisionNumber }) => divisionNumber === order);
    const players = standings.filter(({ rosterRole }) => rosterRole === 'player');
    const level = groupedBy(players, ({ totalPoints, gameDiff }) => `${totalPoints} ${gameDiff}`);
    return [...level.values()].flatMap((group) => {
      const isSplitBy = (movement: SeasonMovement): boolean => {
        const moved = division?.[movement].map(({ playerId }) => playerId) ?? [];
        const isMoved = ({ playerId }: StandingRow) => moved.includes(playerId);
        return group.some(isMoved) && !group.every(isMoved);
      };
      const outcomes: Readonly<Record<LevelOutcome, boolean>> = {
        title: group.length > 1 && group[0] === players[0] && hasTableBegun(standings),
        promotion: isSplitBy('promoted'),
        relegation: isSplitBy('relegated'),
      };
      const decides = (['title', 'promotion', 'relegation'] as const).filter((outcome) => outcomes[outcome]);
      const names = group.map(({ playerName }) => playerName);
      return decides.length > 0 ? { divisionName: name, names, decides } : [];
    });
  });
}
