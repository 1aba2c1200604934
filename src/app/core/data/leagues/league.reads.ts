import { byField } from '../../language/text-order';
import { collectionNames } from '../collections';
import { mapLeagueMember, mapLeagueMemberAccess } from '../competition/league-member.record';
import { forId, matching, type RecordReader, type RecordView } from '../record-reader';
import { mapLeague, type League } from './league.record';

const { leagueMemberAccess, leagueMembers, leagues } = collectionNames;

export const leaguesOfClub = (clubId: string): RecordView<League> => ({
  queries: [matching(leagues, { clubAccountId: clubId })],
  map: mapLeague,
  shape: (found) => found.sort(byField('name')),
});

export const leagueReads = (reader: RecordReader) => ({
  /** No page calls this. */
  getLeaguesForClub: forId(reader.once(leaguesOfClub)),

  getLeagueById: (leagueId: string): Promise<League | undefined> => reader.one(leagues, leagueId, mapLeague),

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
});
