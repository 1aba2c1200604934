import { CodedError, judgeFailure } from '../../connection/failure.rules';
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
import type { DocumentQuery, Unsubscribe } from '../document';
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
  /** Whether one of the lists behind this answer could not be read. More clubs and leagues may be open then. */
  readonly isPartial?: true;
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
        ...(failure && { isPartial: true }),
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

interface Followed<T> {
  stop?: Unsubscribe;
  answer?: { readonly record?: T };
  isRefused?: boolean;
}

/** Follows one source for each id. A refused one counts as answered, without a record. */
function followEach<T>(
  follow: (id: string) => LiveSource<T | undefined, Error>,
  changed: () => void,
  failed: (error: Error) => void,
) {
  const all = new Map<string, Followed<T>>();
  const drop = (isUnwanted: (id: string, one: Followed<T>) => boolean | undefined) => {
    for (const [id, one] of all) {
      if (!isUnwanted(id, one)) continue;
      all.delete(id);
      one.stop?.();
    }
  };

  function start(id: string): void {
    const one: Followed<T> = {};
    all.set(id, one);
    one.stop = follow(id)(
      (record) => {
        one.answer = { record };
        changed();
      },
      (error) => {
        if (judgeFailure(error).kind !== 'rights') return failed(error);
        Object.assign(one, { answer: {}, isRefused: true });
        changed();
      },
    );
  }

  return {
    /** The records of these ids that exist. Undefined until all are known. */
    of(ids: readonly string[]): T[] | undefined {
      drop((id) => !ids.includes(id));
      for (const id of ids) if (!all.has(id)) start(id);
      const answers = ids.map((id) => all.get(id)?.answer);
      return answers.includes(undefined)
        ? undefined
        : answers.flatMap((answer) => (answer?.record === undefined ? [] : [answer.record]));
    },
    /** The next call of `of` asks for these again, and waits for their answers. */
    forgetRefused: () => drop((_, { isRefused }) => isRefused),
    stop: () => drop(() => true),
  };
}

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
