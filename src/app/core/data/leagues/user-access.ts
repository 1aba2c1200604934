import { CodedError } from '../../connection/failure.rules';
import { expectRefusals } from '../../connection/late-rows';
import { isConnectionLost, pausesOf } from '../../connection/retries';
import { byField } from '../../language/text-order';
import { uniqueById } from '../../tools/lists';
import { getLeagueClubId } from '../../selection/league-club.rules';
import { clubAsSeenWith, closedClub } from '../clubs/club.reads';
import {
  mapClubAccount,
  mapUserClubAccess,
  type AccessibleClubAccount,
  type UserClubAccess,
} from '../clubs/club-account.record';
import { collectionNames } from '../collections';
import { mapLeagueMember, type LeagueMember } from '../competition/league-member.record';
import type { DocumentQuery } from '../document';
import { followEach } from '../follow-each';
import { startedAgain, type LiveSource } from '../live-records';
import { mapClubPlayerLeagueMembership, type ClubPlayerLeagueMembership } from '../people/club-player.record';
import { distinctIds, matching, type RecordReader, type RecordView } from '../record-reader';
import { leaguesOfClub } from './league.reads';
import { mapLeague, type League } from './league.record';

const { clubAccounts, clubPlayerLeagueMemberships, leagueMembers, leagues, userClubAccess } = collectionNames;

/** What a user may open: the clubs in their list, also those that are closed to them, and all leagues. */
export interface UserAccess {
  readonly clubs: readonly AccessibleClubAccount[];
  readonly leagues: readonly League[];
  /** Leagues of the open clubs in which the user has no place any more. */
  readonly former?: readonly League[];
  /** Whether a list or a club behind this answer could not be read. More clubs and leagues may be open then. */
  readonly isPartial?: true;
  /** Whether the server has refused a club that the list of the user names as open. */
  readonly isClubRefused?: true;
}

/** The lists of documents from which the access of a user follows. */
interface Lists {
  readonly access: UserClubAccess;
  readonly placements: ClubPlayerLeagueMembership;
  readonly memberships: LeagueMember;
}

/** Console messages for lists that can't be read. They then count as empty. */
const failures: Readonly<Record<keyof Lists, string>> = {
  access: 'Failed to load the clubs of the user:',
  placements: 'Failed to load canonical player league memberships:',
  memberships: 'Failed to load legacy league memberships:',
};

/** How long the app waits for the other lists once the server has answered one. */
const longestDelay = 5000;

/**
 * Follows what the user may open. If a list is refused or does not come, the answer has what the others tell, and a
 * complete answer follows as soon as the list can be read.
 */
export const followUserAccess =
  (reader: RecordReader) =>
  (userId: string): LiveSource<UserAccess, Error> =>
  (found, failed) => {
    const rows: { -readonly [Name in keyof Lists]?: readonly Lists[Name][] } = {};
    const failedLists = new Map<keyof Lists, Error>();
    let isAsking = false;
    let delay: ReturnType<typeof setTimeout> | undefined;

    function update(): void {
      const { access, placements, memberships } = rows;
      if (isAsking || !access || !placements || !memberships) return;
      const open = access.filter(({ status }) => status === 'active').map(({ clubId }) => clubId);
      const closed = access.filter(({ status }) => status !== 'active').map(({ clubId }) => clubId);
      const readable = placements.filter(({ clubId }) => !closed.includes(clubId));
      isAsking = true;
      const clubs = ofClub.of(open);
      const byClub = ofClubs.of(collectAccessibleClubIds(access));
      const ids = collectAccessibleLeagueIds(readable, memberships, failedLists.has('placements'));
      expectRefusals(leaguesOfClosedClubs(ids, access, placements).map((id) => `${leagues}/${id}`));
      const named = ofLeague
        .of([...new Set([...ids, ...readable.map(({ leagueId }) => leagueId)])])
        ?.filter((league) => !closed.includes(getLeagueClubId(league)));
      isAsking = false;
      if (!clubs || !byClub || !named) return;
      const seen = access.flatMap((row) => {
        if (row.status !== 'active') return closedClub(row);
        const club = clubs.find(({ id }) => id === row.clubId);
        return club ? clubAsSeenWith(row, club) : [];
      });
      const own = uniqueById([...byClub.flat(), ...named.filter(({ id }) => ids.includes(id))]).sort(byField('name'));
      const [failure] = failedLists.values();
      // Otherwise, the user would seem to have no club.
      if (failure && seen.length === 0 && own.length === 0)
        return isConnectionLost(failure) ? undefined : failed(failure);
      found({
        clubs: seen.sort(byField('name')),
        leagues: own,
        former: named.filter(({ id }) => !own.some((league) => league.id === id)),
        // A club that closes can refuse to be read before the list says so.
        ...(failure && { isPartial: true }),
        ...(ofClub.isAnyRefused() && { isPartial: true, isClubRefused: true }),
      });
    }

    const ofClub = followEach((id) => reader.followOne(clubAccounts, id, mapClubAccount), update, failed);
    const ofClubs = followEach((id) => reader.followAll(leaguesOfClub(id)), update, failed);
    const ofLeague = followEach((id) => reader.followOne(leagues, id, mapLeague), update, failed);

    function miss(name: keyof Lists, error: Error): void {
      console.error(failures[name], error);
      failedLists.set(name, error);
      rows[name] ??= [];
      update();
    }
    const missLate = () => {
      for (const name of ['access', 'placements', 'memberships'] as const)
        if (!rows[name]) miss(name, new CodedError('deadline-exceeded'));
    };
    const follow = <Name extends keyof Lists>(name: Name, query: DocumentQuery, map: RecordView<Lists[Name]>['map']) =>
      startedAgain(reader.followAll({ queries: [query], map }), pausesOf.ownAccess)(
        (records) => {
          failedLists.delete(name);
          Object.assign(rows, { [name]: records });
          delay ??= setTimeout(missLate, longestDelay);
          for (const each of [ofClub, ofClubs, ofLeague]) each.forgetRefused();
          reader.restartRefused();
          update();
        },
        (error) => (isConnectionLost(error) ? failed(error) : miss(name, error)),
      );
    const stops = [
      follow('access', { collection: `${userClubAccess}/${userId}/clubs` }, (id, stored) =>
        mapUserClubAccess(id, userId, stored),
      ),
      follow('placements', matching(clubPlayerLeagueMemberships, { userId }), mapClubPlayerLeagueMembership),
      follow('memberships', matching(leagueMembers, { userId }), mapLeagueMember),
    ];
    return () => {
      clearTimeout(delay);
      for (const stop of [...stops, ofClub.stop, ofClubs.stop, ofLeague.stop]) stop();
    };
  };

/** What a support session may open: one club, as its owner sees it. */
export const followSupportedClub =
  (reader: RecordReader) =>
  (clubId: string): LiveSource<UserAccess, Error> =>
  (found, failed) => {
    let club: readonly AccessibleClubAccount[] | undefined;
    let ofClub: readonly League[] | undefined;
    const update = () => club && ofClub && found({ clubs: club, leagues: ofClub });
    const stops = [
      reader.followOne(
        clubAccounts,
        clubId,
        mapClubAccount,
      )((stored) => {
        // Support can also open a suspended club.
        club = stored ? [{ ...stored, active: true, status: 'active', currentUserRole: 'club_owner' }] : [];
        update();
      }, failed),
      reader.followAll(leaguesOfClub(clubId))((stored) => {
        ofClub = stored;
        update();
      }, failed),
    ];
    return () => stops.forEach((stop) => stop());
  };

/** In demo mode, everybody may open all leagues. */
export const followDemoAccess = (reader: RecordReader) => (): LiveSource<UserAccess, Error> => (found, failed) =>
  reader.followAll({ queries: [{ collection: leagues }], map: mapLeague })(
    (stored) => found({ clubs: [], leagues: stored }),
    failed,
  );

const collectAccessibleClubIds = (access: readonly UserClubAccess[]): string[] =>
  distinctIds(
    access.filter(({ status, role }) => status === 'active' && role !== 'member').map(({ clubId }) => clubId),
  );

/** Leagues that may belong to a club that the user can't read: denied reads of these need no retry. */
function leaguesOfClosedClubs(
  leagueIds: readonly string[],
  access: readonly UserClubAccess[],
  placements: readonly ClubPlayerLeagueMembership[],
): string[] {
  const closed = access.filter(({ status }) => status !== 'active').map(({ clubId }) => clubId);
  const open = placements.filter(({ clubId }) => !closed.includes(clubId)).map(({ leagueId }) => leagueId);
  return closed.length > 0 ? leagueIds.filter((id) => !open.includes(id)) : [];
}

/** If the placements can't be read, the memberships also tell where the user plays. */
const collectAccessibleLeagueIds = (
  placements: readonly ClubPlayerLeagueMembership[],
  memberships: readonly LeagueMember[],
  areIncomplete: boolean,
): string[] =>
  distinctIds([
    ...placements.filter(({ status, placement }) => status === 'active' && placement).map(({ leagueId }) => leagueId),
    ...memberships
      .filter(({ status, role }) => status === 'active' && (areIncomplete || role !== 'player'))
      .map(({ leagueId }) => leagueId),
  ]);
