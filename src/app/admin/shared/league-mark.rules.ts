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

export const firstLetter = (name: string): string => [...name.trim()][0]?.toUpperCase() ?? '';

/** How the lists of the dashboard show a league: without an own logo, with the club's. */
export const leagueMark = (league: League): LeagueMark => ({
  initials: twoLetters(league.name),
  logoUrl: league.logoUrl ?? league.clubLogoUrl,
  colour: normalizeHex(league.colors.primary),
});
