import { getDefaultLeagueStructureSettings } from '../../src/app/core/data/leagues/league-structure.record';
import type { ListedPlayer, NewLeague } from './new-league';

/** A league of the seeded club. A player without a division is outside the league. */
export const aNewLeague = (
  name: string,
  players: readonly Partial<ListedPlayer>[],
  { divisionsCount = 2, playersPerDivision = 1, clubId = 'clube-marlume' } = {},
): NewLeague => ({
  clubId,
  clubName: 'Clube',
  name,
  structure: { ...getDefaultLeagueStructureSettings(), divisionsCount, playersPerDivision },
  players: players.map((player) => ({
    displayName: 'Rui',
    status: player.divisionNumber === undefined ? 'outside' : 'active',
    ...player,
  })),
  requestId: `request for ${name}`,
});
