import { isConnectionLost } from '../connection/until-connected';
import type { ClubContextService } from '../selection/club-context.service';
import type { ClubJoinRequestService } from '../joining/club-join-request.service';
import type { FirebaseReadService } from '../data/firebase-read.service';
import type { League } from '../data/leagues/league.record';
import type { UserAccess } from '../data/leagues/user-access';
import { firstAnswer } from '../data/live-records';
import { leagueBelongsToClub } from '../selection/league-club.rules';
import { openContextOf, type OpenContext } from '../selection/open-context.rules';
import type { LeagueContextService } from '../selection/league-context.service';
import { uniqueById } from '../tools/lists';
import type { SupportSessionService } from '../session/support-session.service';
import { leagueRefusals } from '../data/leagues/league-refusals.texts';
import { Refusal } from '../connection/refusal';

/** The preferred league, else the first active one, else the first. */
export function pickPreferredLeague(leagues: readonly League[], preferredId = ''): League | null {
  const known = uniqueById(leagues);
  return (
    known.find((league) => league.id === preferredId) ??
    known.find((league) => league.active !== false) ??
    known[0] ??
    null
  );
}

/** Lists the clubs and leagues that the user may open, and selects those that are open now. */
export function applyAccess(access: UserAccess, clubs: ClubContextService, leagues: LeagueContextService): OpenContext {
  // A league that the user has left stays open until they choose another one.
  const left = access.former?.filter(({ id }) => id === leagues.selectedLeague()?.id) ?? [];
  const listed = [...access.leagues, ...left];
  const choice = { clubId: clubs.chosenId(), leagueId: leagues.chosenId() };
  const open = openContextOf({ clubs: access.clubs, leagues: listed }, choice);
  const before = clubs.selectedClub();
  clubs.setAvailableClubs(access.clubs);
  // The club of a league may not be in the list. Then it stays selected with the league.
  const club = open.club ?? (before && open.league && leagueBelongsToClub(open.league, before.id) ? before : undefined);
  if (club) clubs.selectClub(club);
  // In one step: a league that is selected in between would replace the stored choice of a closed one.
  leagues.listAndSelect(listed, open.league);
  if (access.clubs.some(({ id, closed }) => closed && id === choice.clubId)) {
    clubs.storeClosedChoice(choice.clubId);
    leagues.storeClosedChoice(choice.leagueId);
  }
  return open;
}

/**
 * Waits for the clubs and leagues of the user, and selects those that are open. Fails only if the connection is lost:
 * after other errors no club is selected, and the next page tells the user what to do. Ignores the answer if `wanted`
 * returns false by the time it arrives.
 */
export async function refreshClubAndLeagueContext(
  uid: string,
  read: FirebaseReadService,
  leagues: LeagueContextService,
  clubs: ClubContextService,
  support: SupportSessionService,
  joinRequests: ClubJoinRequestService,
  wanted: () => boolean = () => true,
): Promise<void> {
  try {
    const session = support.session();
    const isSupport = session !== null && support.active() && session.actorUserId === uid;
    if (session && !isSupport) {
      support.clear();
      clubs.clear();
      leagues.clearSelectedLeague();
    }
    const source = isSupport ? read.followSupportedClub(session.clubId) : read.followUserAccess(uid);
    let access = await firstAnswer(source);
    if (access.clubs.length === 0 && !isSupport) {
      // The index of the user's clubs may be missing on the server.
      await joinRequests.refreshMyClubAccess().catch((error: unknown) => {
        if (isConnectionLost(error)) throw error;
        console.error('Failed to repair club access index:', error);
      });
      access = await firstAnswer(source);
    }
    if (!wanted()) return;
    if (access.clubs.length === 0 && isSupport) {
      support.clear();
      throw new Refusal(leagueRefusals, 'clubOfSupportGone');
    }
    applyAccess(access, clubs, leagues);
  } catch (error) {
    if (isConnectionLost(error)) throw error;
    console.error('Failed to refresh leagues in auth guard:', error);
    if (!wanted()) return;
    clubs.clear();
    leagues.setAvailableLeagues([]);
    leagues.clearSelectedLeague();
  }
}

/** No page calls this. Returns the league that is open for the user. */
export async function resolveAccessibleLeague(
  leagues: LeagueContextService,
  userId: string,
  read: FirebaseReadService,
): Promise<League | null> {
  // After an error, the known leagues stay.
  const found = await firstAnswer(read.followUserAccess(userId)).catch(() => undefined);
  if (found) leagues.setAvailableLeagues(found.leagues);
  const picked = pickPreferredLeague(leagues.availableLeagues(), leagues.selectedLeague()?.id);
  if (!picked) leagues.clearSelectedLeague();
  return picked;
}

/** No page calls this. */
export async function ensureAccessibleClubsLoaded(
  userId: string,
  read: FirebaseReadService,
  clubs: ClubContextService,
): Promise<void> {
  if (!userId || clubs.availableClubs().length > 0) return;
  try {
    clubs.setAvailableClubs((await firstAnswer(read.followUserAccess(userId))).clubs);
  } catch {
    clubs.clear();
  }
}
