import type { AccessibleClubAccount } from '../data/clubs/club-account.record';
import type { League } from '../data/leagues/league.record';
import type { UserAccess } from '../data/leagues/user-access';
import { filterLeaguesByClub, getLeagueClubId, isSelectableClub, pickActiveOrFirstLeague } from './league-club.rules';

/** The ids of the club and the league that the user has chosen last. */
export interface Choice {
  readonly clubId?: string;
  readonly leagueId?: string;
}

export interface OpenContext {
  readonly club?: AccessibleClubAccount;
  readonly league?: League;
  /**
   * Where a user belongs who has no league: in the club until an admin adds them to a league, or on the search page,
   * which tells them if a club is suspended or has disabled their account.
   */
  readonly without?: 'place' | 'suspended' | 'disabled' | 'club';
}

/**
 * The club and the league that are open for a user. A chosen league comes before a chosen club, because pages choose a
 * league without its club.
 */
export function openContextOf({ clubs, leagues }: UserAccess, { clubId, leagueId }: Choice): OpenContext {
  const selectable = clubs.filter(isSelectableClub);
  const clubOf = (league: League) => selectable.find(({ id }) => id === getLeagueClubId(league));
  const chosen = leagues.find(({ id }) => id === leagueId);
  const isOfClub = chosen !== undefined && getLeagueClubId(chosen) !== '';
  const club = isOfClub ? clubOf(chosen) : (selectable.find(({ id }) => id === clubId) ?? selectable[0]);
  const league = chosen ?? pickActiveOrFirstLeague(filterLeaguesByClub(leagues, club?.id ?? ''));
  if (league) return { club, league };
  if (club) return { club, without: 'place' };
  return { without: clubs.find(({ closed }) => closed)?.closed?.reason ?? 'club' };
}

/** The ids of the clubs and leagues that were open to the user and are closed now. */
export function closedSince(before: UserAccess, now: UserAccess): string[] {
  const idsOf = ({ clubs, leagues, former = [] }: UserAccess) =>
    [...clubs.filter(isSelectableClub), ...leagues, ...former].map(({ id }) => id);
  const open = new Set(idsOf(now));
  return idsOf(before).filter((id) => !open.has(id));
}

/** Pages that a club offers without a league. */
const clubPages = ['/app/home', '/app/chats', '/app/profile', '/app/aulas', '/app/transmissoes'];

/** The page that opens for a user who asks for `url`, a page under "/app". */
export function pageFor({ club, league }: { club?: unknown; league?: unknown }, url: string, isAdmin: boolean): string {
  const isAdminPage = url.startsWith('/app/admin');
  if (league || (isAdminPage && isAdmin) || (club && clubPages.some((page) => url.startsWith(page)))) return url;
  if (isAdmin) return '/app/admin';
  return club ? '/app/home' : '/select-league?discover=1';
}
