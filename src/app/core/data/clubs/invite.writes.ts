import { nowText } from '../../tools/time';
import { collectionNames, documentIds } from '../collections';
import { findDivisionMembers } from '../competition/division-member.writes';
import { writeLeagueMember } from '../competition/league-member.writes';
import { serverTime } from '../document';
import type { DocumentStore } from '../document-store';
import { text } from '../stored-values';
import { distinct, filled, lowerCased, merge, type Draft } from '../write-values';
import type { ClubInvite } from './club-invite.record';
import type { ClubPlayer } from '../people/club-player.record';
import type { PlayerInvite } from './player-invite.record';

/** Whoever accepts an invite: signed in, with the address to which it went. */
interface Acceptance {
  readonly userId: string;
  readonly email: string;
}

const codePath = (shortCode: string): string =>
  `${collectionNames.clubInviteCodes}/${documentIds.clubInviteCode(codeOf(shortCode))}`;
const codeOf = (shortCode: string): string => shortCode.trim().toUpperCase();

export const inviteWrites = (store: DocumentStore) => ({
  acceptPlayerInvite({ invite, userId, email }: Acceptance & { readonly invite: PlayerInvite }): Promise<void> {
    const now = nowText();
    const acceptedInviteId = invite.id;
    return store.commit([
      merge(`${collectionNames.playerInvites}/${invite.id}`, accepted(userId, now)),
      merge(`${collectionNames.divisionMembers}/${invite.divisionMemberId}`, {
        userId,
        email: lowerCased(email),
        accountStatus: 'active',
        leagueStatus: 'active',
        acceptedInviteId,
        updatedAt: serverTime,
        firestoreUpdatedAt: serverTime,
      }),
      ...writeLeagueMember(
        { leagueId: invite.leagueId, userId, role: 'player', status: 'active', acceptedInviteId },
        { joinedAt: now },
      ),
    ]);
  },

  /** Links the card, every place of it in a division, and the leagues in which it stands. */
  async acceptClubInvite({
    invite,
    clubPlayer,
    userId,
    email,
  }: Acceptance & { readonly invite: ClubInvite; readonly clubPlayer: ClubPlayer }): Promise<void> {
    const now = nowText();
    const places = await findDivisionMembers(store, [
      ['clubPlayerId', clubPlayer.id],
      ['playerId', clubPlayer.id],
    ]);
    const leagueIds = distinct([
      ...clubPlayer.activeLeagueIds,
      ...places.map(({ fields }) => text(fields['leagueId'])),
    ]);
    const card = { clubPlayerId: clubPlayer.id, playerId: clubPlayer.id };
    const account = {
      userId,
      email: lowerCased(email),
      normalizedEmail: lowerCased(email),
      accountStatus: 'active',
      acceptedClubInviteId: invite.id,
      firestoreUpdatedAt: serverTime,
    };
    await store.commit([
      merge(`${collectionNames.clubInvites}/${invite.id}`, accepted(userId, now)),
      merge(`${collectionNames.clubPlayers}/${clubPlayer.id}`, { ...account, updatedAt: now }),
      ...places.map(({ id }) =>
        merge(`${collectionNames.divisionMembers}/${id}`, { ...account, ...card, updatedAt: serverTime }),
      ),
      ...leagueIds.flatMap((leagueId) =>
        writeLeagueMember(
          {
            leagueId,
            clubId: invite.clubId,
            ...card,
            userId,
            role: 'player',
            status: 'active',
            acceptedClubInviteId: invite.id,
          },
          { joinedAt: now },
        ),
      ),
    ]);
  },

  async upsertClubInvite(invite: Draft<ClubInvite, 'createdAt' | 'migratedFromInviteIds'>): Promise<void> {
    const now = nowText();
    const { id, clubId, playerId, status } = invite;
    const createdAt = invite.createdAt || now;
    const normalizedEmail = lowerCased(invite.normalizedEmail);
    const times = { createdAt, updatedAt: now, firestoreUpdatedAt: serverTime };
    await store.write(`${collectionNames.clubInvites}/${id}`, {
      id,
      clubId,
      playerId,
      status,
      email: lowerCased(invite.email),
      normalizedEmail,
      ...filled(invite, 'clubName', 'emailHash', 'shortCode', 'invitationLink', 'token', 'tokenHash', 'source'),
      ...filled(invite, 'invitedByUserId', 'invitedByName', 'expiresAt', 'acceptedByUserId', 'acceptedAt'),
      ...filled(invite, 'revokedByUserId', 'revokedAt'),
      migratedFromInviteIds: invite.migratedFromInviteIds ?? [],
      ...times,
    });
    if (!invite.shortCode) return;
    await store.write(codePath(invite.shortCode), {
      id: codeOf(invite.shortCode),
      clubInviteId: id,
      inviteId: id,
      clubId,
      playerId,
      status,
      normalizedEmail,
      ...times,
    });
  },

  async deleteClubInvite(inviteId: string): Promise<void> {
    if (!inviteId.trim()) return;
    const path = `${collectionNames.clubInvites}/${inviteId.trim()}`;
    const shortCode = text((await store.read(path))?.fields['shortCode']);
    await store.remove(path);
    if (shortCode) await store.remove(codePath(shortCode));
  },
});

const accepted = (userId: string, now: string) => ({
  status: 'accepted',
  acceptedByUserId: userId,
  acceptedAt: now,
  updatedAt: now,
  firestoreUpdatedAt: serverTime,
});
