import { uniqueById } from '../../tools/lists';
import { byField } from '../../language/text-order';
import { collectionNames } from '../collections';
import { mapLeagueMember, mapLeagueMemberAccess, type LeagueMember } from '../competition/league-member.record';
import type { UserClubAccess } from '../clubs/club-account.record';
import { mapClubPlayerLeagueMembership, type ClubPlayerLeagueMembership } from '../people/club-player.record';
import { distinctIds, forId, matching, type RecordReader, type RecordView } from '../record-reader';
import { judgeFailure } from '../../connection/failure.rules';
import { expectRefusals } from '../../connection/late-rows';
import { mapLeague, type League } from './league.record';

const { clubPlayerLeagueMemberships, leagueMemberAccess, leagueMembers, leagues } = collectionNames;

/** The leagues of a club. Older ones store the id of their club in `clubId`. */
export const leaguesOfClub = (clubId: string): RecordView<League> => ({
  queries: [matching(leagues, { clubAccountId: clubId }), matching(leagues, { clubId })],
  map: mapLeague,
  shape: (found) => uniqueById(found).sort(byField('name')),
});

export function leagueReads(
  reader: RecordReader,
  clubs: { readonly getUserClubAccess: (userId: string) => Promise<UserClubAccess[]> },
) {
  const getLeaguesForClub = forId(reader.once(leaguesOfClub));

  return {
    getLeaguesForClub,

    getLeagueById: (leagueId: string): Promise<League | undefined> => reader.one(leagues, leagueId, mapLeague),

    /** The leagues of clubs that the user runs, and those in which the user plays or is an admin. */
    getAccessibleLeagues: forId(async (userId): Promise<League[]> => {
      const [access, placements, memberships] = await Promise.all([
        clubs.getUserClubAccess(userId).catch(() => []),
        reader
          .all(matching(clubPlayerLeagueMemberships, { userId }), mapClubPlayerLeagueMembership)
          .catch(noneAfter('Failed to load canonical player league memberships:')),
        reader
          .all(matching(leagueMembers, { userId }), mapLeagueMember)
          .catch(noneAfter('Failed to load legacy league memberships:')),
      ]);
      const leagueIds = collectAccessibleLeagueIds(placements, memberships);
      expectRefusals(leaguesOfClosedClubs(leagueIds, access, placements).map((id) => `${leagues}/${id}`));
      const [ofClubs, named] = await Promise.all([
        Promise.all(collectAccessibleClubIds(access).map(getLeaguesForClub)),
        Promise.all(
          leagueIds.map((id) =>
            reader.one(leagues, id, mapLeague).catch((failure) => {
              // A league of a suspended club can't be read. Return the others anyway.
              if (judgeFailure(failure).kind === 'rights') return undefined;
              throw failure;
            }),
          ),
        ),
      ]);
      return uniqueById([...ofClubs.flat(), ...named.filter((league) => league !== undefined)]).sort(byField('name'));
    }),

    getLeagueMembersForLeague: (leagueId: string) =>
      reader.all(matching(leagueMembers, { leagueId }), mapLeagueMember, byField('userId')),

    getLeagueMembersForUser: (leagueId: string, userId: string) =>
      reader.all(matching(leagueMembers, { leagueId, userId }), mapLeagueMember),

    getLeagueMemberAccessForLeague: forId((leagueId) =>
      reader.all(
        { collection: `${leagueMemberAccess}/${leagueId}/members` },
        (id, stored) => mapLeagueMemberAccess(leagueId, id, stored),
        byField('userId'),
      ),
    ),

    getLeagueMemberAccessForUser: (leagueId: string, userId: string) =>
      reader.one(`${leagueMemberAccess}/${leagueId}/members`, userId, (id, stored) =>
        mapLeagueMemberAccess(leagueId, id, stored),
      ),
  };
}

export const collectAccessibleClubIds = (access: readonly UserClubAccess[]): string[] =>
  distinctIds(
    access.filter(({ status, role }) => status === 'active' && role !== 'member').map(({ clubId }) => clubId),
  );

/** Leagues that may belong to a club that the user can't read: denied reads of these need no retry. */
export function leaguesOfClosedClubs(
  leagueIds: readonly string[],
  access: readonly UserClubAccess[],
  placements: readonly ClubPlayerLeagueMembership[],
): string[] {
  const closed = access.filter(({ status }) => status !== 'active').map(({ clubId }) => clubId);
  const open = placements.filter(({ clubId }) => !closed.includes(clubId)).map(({ leagueId }) => leagueId);
  return closed.length > 0 ? leagueIds.filter((id) => !open.includes(id)) : [];
}

export const collectAccessibleLeagueIds = (
  placements: readonly ClubPlayerLeagueMembership[],
  memberships: readonly LeagueMember[],
): string[] =>
  distinctIds([
    ...placements.filter(({ status, placement }) => status === 'active' && placement).map(({ leagueId }) => leagueId),
    ...memberships
      .filter(({ status, role }) => status === 'active' && role !== 'player')
      .map(({ leagueId }) => leagueId),
  ]);

const noneAfter = (message: string) => (error: unknown) => {
  console.error(message, error);
  return [];
};
