import { byField, latestFirst, naturalOrder } from '../../language/text-order';
import { emailKey } from '../../names/text-keys';
import { collectionNames } from '../collections';
import type { Unsubscribe } from '../document';
import { forId, matching, type RecordReader } from '../record-reader';
import {
  inviteIdOfCode,
  mapClubInvite,
  normalizeClubInviteShortCode,
  type ClubInvite,
} from '../clubs/club-invite.record';
import { mapClubPlayer, mapClubPlayerLeagueMembership, type ClubPlayer } from './club-player.record';
import { mapPlayerInvite } from '../clubs/player-invite.record';

const { clubInviteCodes, clubInvites, clubJoinRequests, clubPlayerLeagueMemberships, clubPlayers, playerInvites } =
  collectionNames;

export function playerReads(reader: RecordReader) {
  const getClubInviteById = (inviteId: string) => reader.one(clubInvites, inviteId.trim(), mapClubInvite);

  return {
    getClubInviteById,

    async getClubInviteByShortCode(code: string): Promise<ClubInvite | undefined> {
      const shortCode = normalizeClubInviteShortCode(code);
      const inviteId = await reader.one(clubInviteCodes, shortCode, (_, stored) => inviteIdOfCode(stored));
      const invite = await getClubInviteById(inviteId ?? '');
      return normalizeClubInviteShortCode(invite?.shortCode ?? '') === shortCode ? invite : undefined;
    },

    followClubPlayers: reader.follow(clubPlayers, 'clubId', mapClubPlayer, byNameAndEmail),
    /** The cards of an account, which relatives can share. */
    followOwnClubPlayers: reader.follow(clubPlayers, 'userId', mapClubPlayer, byNameAndEmail),
    followClubInvites: reader.follow(clubInvites, 'clubId', mapClubInvite, latestFirst('createdAt')),
    followClubPlayerLeagueMemberships: reader.follow(
      clubPlayerLeagueMemberships,
      'clubId',
      mapClubPlayerLeagueMembership,
      byField('clubPlayerId', 'leagueId'),
    ),
    /**
     * Calls `changed` now and after each change of the join requests of a club or user. A server function returns the
     * requests themselves.
     */
    followClubJoinRequests: (of: { clubId: string } | { userId: string }, changed: () => void): Unsubscribe =>
      reader.onChange([matching(clubJoinRequests, of)], changed),

    getClubInvitesForClub: forId((clubId) =>
      reader.all(matching(clubInvites, { clubId }), mapClubInvite, latestFirst('createdAt')),
    ),

    getPlayerInviteByToken: (token: string) => reader.one(playerInvites, token.trim(), mapPlayerInvite),

    getPlayerInvitesForLeague: (leagueId: string) =>
      reader.all(matching(playerInvites, { leagueId }), mapPlayerInvite, latestFirst('createdAt')),

    getClubPlayerById: (clubPlayerId: string) => reader.one(clubPlayers, clubPlayerId.trim(), mapClubPlayer),

    getClubPlayersForClub: forId((clubId) =>
      reader.all(matching(clubPlayers, { clubId }), mapClubPlayer, byNameAndEmail),
    ),

    async getClubPlayerByEmail(clubId: string, email: string): Promise<ClubPlayer | undefined> {
      const card = { clubId: clubId.trim(), normalizedEmail: emailKey(email) };
      if (!card.clubId || !card.normalizedEmail) return undefined;
      const [player] = await reader.all({ ...matching(clubPlayers, card), limit: 1 }, mapClubPlayer);
      return player;
    },

    getClubPlayerLeagueMembershipsForClub: forId((clubId) =>
      reader.all(
        matching(clubPlayerLeagueMemberships, { clubId }),
        mapClubPlayerLeagueMembership,
        byField('clubPlayerId', 'leagueId'),
      ),
    ),
  };
}

const byNameAndEmail = (a: ClubPlayer, b: ClubPlayer): number =>
  naturalOrder(a.displayName, b.displayName) || byField('email')(a, b);
