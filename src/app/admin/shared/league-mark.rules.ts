import type { League } from '../../core/data/leagues/league.record';
import { normalizeHex } from '../../core/selection/colour.rules';

export interface LeagueMark {
  readonly initials: string;
  readonly logoUrl?: string;
  readonly colour: string;
}

/** The first letters of the first two words, or two letters of a single one. */
export function twoLetters(name: string): string {
  const words = name.trim().split(/\s+/);
  const letters = words.length > 1 ? words.slice(0, 2).map((word) => [...word][0]) : [...name.trim()].slice(0, 2);
  return letters.join('').toUpperCase();
}

/** How the dashboard shows a league. */
export const leagueMark = (league: League): LeagueMark => ({
  initials: twoLetters(league.name),
  logoUrl: league.logoUrl ?? league.clubLogoUrl,
  colour: normalizeHex(league.colors.primary),
});
