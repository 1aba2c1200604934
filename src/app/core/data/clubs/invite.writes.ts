import { nowText } from '../../tools/time';
import { collectionNames, documentIds } from '../collections';
import { writeLeagueMember } from '../competition/league-member.writes';
import { serverTime, type DocumentTransaction, type DocumentWrite, type StoredDocument } from '../document';
import type { DocumentStore } from '../document-store';
import { text } from '../stored-values';
import { distinct, filled, merge, remove, type WithDefaults, type Payload } from '../write-values';
import type { ClubInvite, ClubInviteCode } from './club-invite.record';
import { mapClubPlayer, type ClubPlayer } from '../people/club-player.record';
import { clubPlayerPath } from '../people/club-player.writes';
import type { PlayerInvite } from './player-invite.record';
import { leagueRefusals } from '../leagues/league-refusals.texts';
import { codeOf } from '../../connection/failure.rules';
import { emailKey } from '../../names/text-keys';
import { Refusal } from '../../connection/refusal';

interface Acceptance {
  readonly userId: string;
  readonly email: string;
}

export const clubInvitePath = (inviteId: string): string => `${collectionNames.clubInvites}/${inviteId}`;
export const clubInviteCodePath = (shortCode: string): string =>
  `${collectionNames.clubInviteCodes}/${documentIds.clubInviteCode(storedCode(shortCode))}`;
const storedCode = (shortCode: string): string => shortCode.trim().toUpperCase();

export const inviteWrites = (store: DocumentStore) => ({
  acceptPlayerInvite({ invite, userId }: Acceptance & { readonly invite: PlayerInvite }): Promise<void> {
    const now = nowText();
    const acceptedInviteId = invite.id;
    const path = `${collectionNames.playerInvites}/${invite.id}`;
    const writes = [
      merge(path, accepted(userId, now)),
      merge(`${collectionNames.divisionMembers}/${invite.divisionMemberId}`, {
        userId,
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
    ];
    return store.transaction(async ({ read, apply }) => {
      if (!isAcceptedBy(userId, await read(path))) writes.forEach(apply);
    });
  },

  /** Links the account to the card, and to the leagues that the stored card has. */
  async acceptClubInvite(acceptance: ClubAcceptance): Promise<void> {
    const accept = () => store.transaction((transaction) => acceptInvite(transaction, acceptance));
    try {
      await accept();
    } catch (failure) {
      // An admin may have changed the card at the same time. Try again with the new card, to get the right error.
      if (codeOf(failure) !== 'permission-denied') throw failure;
      await accept();
    }
  },

  /** No page calls this. */
  upsertClubInvite: (invite: InviteToStore): Promise<void> => store.commit(writeClubInvite(invite, 'merge')),

  /** No page calls this. */
  async deleteClubInvite(inviteId: string): Promise<void> {
    if (!inviteId.trim()) return;
    const path = clubInvitePath(inviteId.trim());
    const shortCode = text((await store.read(path))?.fields['shortCode']);
    await store.commit([remove(path), ...(shortCode ? [remove(clubInviteCodePath(shortCode))] : [])]);
  },
});

/** The server stores how the email was delivered. */
type DeliveryField = Extract<keyof ClubInvite, `email${'Delivery' | 'Last' | 'Send'}${string}`>;
type InviteToStore = WithDefaults<ClubInvite, 'createdAt' | 'migratedFromInviteIds'>;

export function writeClubInvite(invite: InviteToStore, kind: 'merge' | 'replace'): DocumentWrite[] {
  const now = nowText();
  const { id, clubId, playerId, status } = invite;
  const createdAt = invite.createdAt || now;
  const normalizedEmail = emailKey(invite.normalizedEmail);
  const shared = {
    clubId,
    playerId,
    status,
    normalizedEmail,
    createdAt,
    updatedAt: now,
    firestoreUpdatedAt: serverTime,
  };
  const stored: Payload<ClubInvite, DeliveryField> = {
    id,
    ...shared,
    email: emailKey(invite.email),
    ...filled(invite, 'clubName', 'emailHash', 'shortCode', 'invitationLink', 'token', 'tokenHash', 'source'),
    ...filled(invite, 'invitedByUserId', 'invitedByName', 'expiresAt', 'acceptedByUserId', 'acceptedAt'),
    ...filled(invite, 'revokedByUserId', 'revokedAt'),
    migratedFromInviteIds: invite.migratedFromInviteIds ?? [],
  };
  const path = clubInvitePath(id);
  if (!invite.shortCode) return [{ kind, path, fields: stored }];
  const code: Payload<ClubInviteCode> = { id: storedCode(invite.shortCode), clubInviteId: id, inviteId: id, ...shared };
  return [
    { kind, path, fields: stored },
    { kind, path: clubInviteCodePath(invite.shortCode), fields: code },
  ];
}

/** Whether this user has accepted already. A retry then succeeds, because the first response may have been lost. */
const isAcceptedBy = (userId: string, invite: StoredDocument | undefined): boolean =>
  invite?.fields['status'] === 'accepted' && invite.fields['acceptedByUserId'] === userId;

const accepted = (userId: string, now: string) => ({
  status: 'accepted',
  acceptedByUserId: userId,
  acceptedAt: now,
  updatedAt: now,
  firestoreUpdatedAt: serverTime,
});

interface ClubAcceptance extends Acceptance {
  readonly invite: ClubInvite;
  readonly clubPlayer: ClubPlayer;
}

async function acceptInvite(
  { read, apply }: DocumentTransaction,
  { invite, clubPlayer, userId, email }: ClubAcceptance,
): Promise<void> {
  const now = nowText();
  const [known, stored, access] = await Promise.all([
    read(clubInvitePath(invite.id)),
    read(clubPlayerPath(clubPlayer)),
    read(`${collectionNames.userClubAccess}/${userId}/clubs/${invite.clubId}`),
  ]);
  const { accountStatus, activeLeagueIds } = stored ? mapClubPlayer(stored.id, stored.fields) : clubPlayer;
  // After the invite, the club may have disabled this card, or the user's account on another card.
  const isDisabled = accountStatus === 'disabled' || access?.fields['status'] === 'disabled';
  if (isDisabled) throw new Refusal(leagueRefusals, 'disabledHere');
  if (isAcceptedBy(userId, known)) return;

  const card = { clubPlayerId: clubPlayer.id, playerId: clubPlayer.id };
  const account = {
    userId,
    accountStatus: 'active',
    acceptedClubInviteId: invite.id,
    firestoreUpdatedAt: serverTime,
  };
  [
    merge(`${collectionNames.clubInvites}/${invite.id}`, accepted(userId, now)),
    merge(clubPlayerPath(clubPlayer), {
      ...account,
      email: emailKey(email),
      normalizedEmail: emailKey(email),
      updatedAt: now,
    }),
    ...distinct(activeLeagueIds).flatMap((leagueId) =>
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
  ].forEach(apply);
}
