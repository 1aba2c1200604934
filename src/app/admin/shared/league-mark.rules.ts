import type { League } from '../../core/data/leagues/league.record';
import { leagueInitials } from '../../core/names/initials';
import { normalizeHex } from '../../core/selection/colour.rules';

export interface LeagueMark {
  readonly initials: string;
  readonly logoUrl?: string;
  readonly colour: string;
}

/** How the lists of the dashboard show a league: without an own logo, with the club's. */
export const leagueMark = (league: League): LeagueMark => ({
  initials: leagueInitials(league.name),
  logoUrl: league.logoUrl ?? league.clubLogoUrl,
  colour: normalizeHex(league.colors.primary),
});
