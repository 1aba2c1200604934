import {
  buildDivisionId,
  divisionNumberOf,
  getLeagueIdFromSeasonId,
  getSeasonIdFromDivisionId,
  isPlayerPoolDivisionId,
} from '../../core/names/competition-id.rules';
import type { Division } from '../../core/data/competition/division.record';
import { numberedName } from '../../core/names/competition-names';

export interface DivisionSettings {
  readonly divisionsCount: number;
  readonly playersPerDivision: number;
}

export const buildDivision = (seasonId: string, order: number, { playersPerDivision }: DivisionSettings): Division => ({
  id: buildDivisionId(seasonId, order),
  seasonId,
  name: numberedName(getLeagueIdFromSeasonId(seasonId), 'division', order),
  order,
  maxPlayers: playersPerDivision,
  preferredDaysOfWeek: [],
});

export function buildDivisionFromId(divisionId: string, settings: DivisionSettings): Division | undefined {
  const number = divisionNumberOf(divisionId);
  return number === undefined ? undefined : buildDivision(getSeasonIdFromDivisionId(divisionId), number, settings);
}

/** Returns as many divisions as the league's settings say, top division first. Generates those that are missing. */
export function normalizeDivisions(
  seasonId: string,
  stored: readonly Division[],
  settings: DivisionSettings,
): readonly Division[] {
  const places = new Map<number, Division>();
  // Leave out the player pool, which some leagues store as a division.
  const playing = stored.filter(({ id }) => !isPlayerPoolDivisionId(id));
  for (const division of playing.sort((a, b) => a.order - b.order)) {
    const place = Number.isFinite(division.order) ? Math.max(1, Math.round(division.order)) : 1;
    if (!places.has(place)) places.set(place, division);
  }
  const count = Math.max(0, Math.trunc(settings.divisionsCount) || 0);
  return Array.from({ length: count }, (_, index) => {
    const fresh = buildDivision(seasonId, index + 1, settings);
    const division = places.get(index + 1);
    return division ? { ...division, order: fresh.order, name: division.name.trim() || fresh.name } : fresh;
  });
}
