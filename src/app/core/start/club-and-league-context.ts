import { isConnectionLost } from '../connection/retries';
import type { ClubContextService } from '../selection/club-context.service';
import type { ClubJoinRequestService } from '../joining/club-join-request.service';
import type { FirebaseReadService } from '../data/firebase-read.service';
import type { League } from '../data/leagues/league.record';
import { firstAnswer } from '../data/live-records';
import type { LeagueContextService } from '../selection/league-context.service';
import { uniqueById } from '../tools/lists';
import type { SupportSessionService } from '../session/support-session.service';
import type { LiveContextService } from './live-context';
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

/** Selects one of these leagues: the selected one if possible. No page calls this. */
export function selectPreferredLeague(list: readonly League[], leagues: LeagueContextService): void {
  const picked = pickPreferredLeague(list, leagues.selectedLeague()?.id);
  if (picked) leagues.selectLeague(picked);
  else leagues.clearSelectedLeague();
}

/**
 * Waits for the clubs and leagues of the user. Fails only if the connection is lost: after other errors no club is
 * selected, and the next page tells the user what to do.
 */
export async function refreshClubAndLeagueContext(
  uid: string,
  live: LiveContextService,
  leagues: LeagueContextService,
  clubs: ClubContextService,
  support: SupportSessionService,
  joinRequests: ClubJoinRequestService,
): Promise<void> {
  const session = support.session();
  const isSupport = support.active() && session?.actorUserId === uid;
  if (session && !isSupport) {
    support.clear();
    clubs.clear();
    leagues.clearSelectedLeague();
  }
  try {
    // The user's list of clubs, or their rights in these clubs, may be missing on the server.
    const repair = () => joinRequests.refreshMyClubAccess();
    const reportFailure = (error: unknown) => console.error('Failed to repair club access index:', error);
    const access = await live.whenRead(() => void repair().catch(reportFailure));
    if (access.clubs.length > 0 || (access.isPartial && !access.isClubRefused)) return;
    if (isSupport) {
      support.clear();
      throw new Refusal(leagueRefusals, 'clubOfSupportGone');
    }
    await repair().catch((error: unknown) => {
      if (isConnectionLost(error)) throw error;
      reportFailure(error);
    });
    live.readAgain();
    await live.whenRead();
  } catch (error) {
    if (isConnectionLost(error)) throw error;
    console.error('Failed to refresh leagues in auth guard:', error);
    if (!leagues.context.isKnown()) leagues.context.replace({});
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
