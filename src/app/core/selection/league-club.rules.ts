import type { League } from '../data/leagues/league.record';
import type { ClubAccount } from '../data/clubs/club-account.record';

type ClubOfLeague = Pick<League, 'clubAccountId'>;

/** The id of the league's club. Empty if the league has no club. */
export const getLeagueClubId = (league: ClubOfLeague | null | undefined): string => league?.clubAccountId ?? '';

export const leagueBelongsToClub = (league: ClubOfLeague, clubId: string): boolean =>
  clubId.trim() !== '' && getLeagueClubId(league) === clubId.trim();

/** Returns the leagues of a club, or all leagues if `clubId` is empty. */
export const filterLeaguesByClub = <T extends ClubOfLeague>(leagues: readonly T[], clubId: string): readonly T[] =>
  clubId.trim() === '' ? leagues : leagues.filter((league) => leagueBelongsToClub(league, clubId));

export const isSelectableClub = ({ active, status }: Pick<ClubAccount, 'active' | 'status'>): boolean =>
  active !== false && status !== 'suspended' && status !== 'pending_deletion';

export const pickActiveOrFirstLeague = <T extends Pick<League, 'active'>>(leagues: readonly T[]): T | null =>
  leagues.find((league) => league.active === true) ?? leagues[0] ?? null;
