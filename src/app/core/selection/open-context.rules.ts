import type { AccessibleClubAccount, ClubAccount } from '../data/clubs/club-account.record';
import type { League } from '../data/leagues/league.record';
import type { UserAccess } from '../data/leagues/user-access';
import { filterLeaguesByClub, getLeagueClubId, isSelectableClub, pickActiveOrFirstLeague } from './league-club.rules';

/** The ids of the club and the league that the user has chosen last. */
export interface Choice {
  readonly clubId?: string;
  readonly leagueId?: string;
}

/** A club with the role of the user in it. The role is known only for clubs in the user's own list. */
export type ContextClub = ClubAccount & Partial<Pick<AccessibleClubAccount, 'currentUserRole' | 'closed'>>;

/** What the user may open, with clubs of any kind. */
interface Openable extends Omit<UserAccess, 'clubs'> {
  readonly clubs: readonly ContextClub[];
}

export interface OpenContext {
  readonly club?: ContextClub;
  readonly league?: League;
}

/**
 * The club and the league that are open for a user: the `last` ones if they are still open to them, or else the chosen
 * ones. A league comes before a club, because pages choose a league without its club.
 */
export function openContextOf(access: Openable, chosen: Choice, last: OpenContext = {}): OpenContext {
  const clubs = access.clubs.filter(isSelectableClub);
  const clubWith = (id?: string) => clubs.find((club) => club.id === id);
  const { leagues, former = [] } = access;
  // A league that the user has left stays open until they choose another one.
  const keptLeague =
    [...leagues, ...former].find(({ id }) => id === last.league?.id) ??
    leagues.find(({ id }) => id === chosen.leagueId);
  const keptClub = clubWith(last.club?.id) ?? clubWith(chosen.clubId);
  const club = keptClub ?? clubs[0];
  const ofClub = filterLeaguesByClub(leagues, club?.id ?? '');
  // On a new device, the league decides which club opens, unless the first club has no league.
  const candidates = keptClub || ofClub.length === 0 ? ofClub : leagues;
  const league = keptLeague ?? pickActiveOrFirstLeague(candidates) ?? undefined;
  const clubId = getLeagueClubId(league);
  if (!clubId) return { club, league };
  // The club of a league may not be in the list. Then it stays open with the league.
  return { club: clubWith(clubId) ?? (last.club?.id === clubId ? last.club : undefined), league };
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
