import { isConnectionLost } from '../connection/until-connected';
import type { ClubContextService } from '../selection/club-context.service';
import type { ClubJoinRequestService } from '../joining/club-join-request.service';
import type { FirebaseReadService } from '../data/firebase-read.service';
import type { League } from '../data/leagues/league.record';
import type { AccessibleClubAccount } from '../data/clubs/club-account.record';
import { filterLeaguesByClub, getLeagueClubId } from '../selection/league-club.rules';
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

function selectPreferredLeague(leagues: readonly League[], context: LeagueContextService): void {
  const picked = pickPreferredLeague(leagues, context.selectedLeague()?.id);
  if (picked) context.selectLeague(picked);
  else context.clearSelectedLeague();
}

/**
 * Reads the clubs and leagues of the user, and keeps the selection if it still exists. Fails only if the connection is
 * lost: after other errors no club is selected, and the next page tells the user what to do. Ignores the answer if
 * `wanted` returns false by the time it arrives.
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
    if (session && support.active() && session.actorUserId === uid) {
      await openSupportedClub(session.clubId, read, leagues, clubs, support, wanted);
      return;
    }
    if (session) {
      support.clear();
      clubs.clear();
      leagues.clearSelectedLeague();
    }

    let [foundClubs, foundLeagues] = await Promise.all([read.getAccessibleClubAccounts(uid), loadLeagues(uid, read)]);
    if (foundClubs.length === 0) {
      foundClubs = await rebuildClubs(uid, read, joinRequests);
      if (foundClubs.length > 0) foundLeagues = await loadLeagues(uid, read);
    }
    if (!wanted()) return;
    clubs.setAvailableClubs(foundClubs);
    leagues.setAvailableLeagues(foundLeagues);

    const clubId = clubs.selectedClub()?.id;
    if (clubId && !foundLeagues.some((league) => getLeagueClubId(league) === clubId)) {
      leagues.clearSelectedLeague();
      return;
    }
    selectPreferredLeague(foundLeagues, leagues);
    const selected = leagues.selectedLeague();
    if (selected) clubs.selectClubForLeague(selected);
  } catch (error) {
    if (isConnectionLost(error)) throw error;
    console.error('Failed to refresh leagues in auth guard:', error);
    if (!wanted()) return;
    clubs.clear();
    leagues.setAvailableLeagues([]);
    leagues.clearSelectedLeague();
  }
}

async function openSupportedClub(
  clubId: string,
  read: FirebaseReadService,
  leagues: LeagueContextService,
  clubs: ClubContextService,
  support: SupportSessionService,
  wanted: () => boolean,
): Promise<void> {
  const [club, clubLeagues] = await Promise.all([read.getClubAccountById(clubId), read.getLeaguesForClub(clubId)]);
  if (!wanted()) return;
  if (!club) {
    support.clear();
    throw new Refusal(leagueRefusals, 'clubOfSupportGone');
  }
  clubs.setAvailableClubsForPlatformSupport([{ ...club, currentUserRole: 'club_owner' }]);
  clubs.selectClubForPlatformSupport(clubId);
  leagues.setAvailableLeaguesForPlatformSupport(clubLeagues);
}

const loadLeagues = (uid: string, read: FirebaseReadService): Promise<readonly League[]> =>
  read.getAccessibleLeagues(uid).catch((error: unknown) => {
    if (isConnectionLost(error)) throw error;
    console.error('Failed to refresh accessible leagues:', error);
    return [];
  });

/** For a user without clubs: the index of their clubs may be missing on the server, so it is rebuilt once. */
async function rebuildClubs(
  uid: string,
  read: FirebaseReadService,
  joinRequests: ClubJoinRequestService,
): Promise<AccessibleClubAccount[]> {
  try {
    await joinRequests.refreshMyClubAccess();
    return await read.getAccessibleClubAccounts(uid);
  } catch (error) {
    if (isConnectionLost(error)) throw error;
    console.error('Failed to repair club access index:', error);
    return [];
  }
}

/**
 * Returns the selected league if the user may still open it, or else another one. With `clubId`, only leagues of this
 * club count, so that a user in a club without leagues stays there.
 */
export async function resolveAccessibleLeague(
  leagues: LeagueContextService,
  userId: string,
  read: FirebaseReadService,
  clubId = '',
): Promise<League | null> {
  // After an error, the known leagues stay.
  const found = await read.getAccessibleLeagues(userId).catch(() => undefined);
  if (found) leagues.setAvailableLeagues(found);
  const possible = filterLeaguesByClub(leagues.availableLeagues(), clubId);
  const picked = pickPreferredLeague(possible, leagues.selectedLeague()?.id);
  if (!picked) leagues.clearSelectedLeague();
  return picked;
}

export async function ensureAccessibleClubsLoaded(
  userId: string,
  read: FirebaseReadService,
  clubs: ClubContextService,
): Promise<void> {
  if (!userId || clubs.availableClubs().length > 0) return;
  try {
    clubs.setAvailableClubs(await read.getAccessibleClubAccounts(userId));
  } catch {
    clubs.clear();
  }
}
