import { inject, Injectable } from '@angular/core';
import { inviteRefusals } from '../core/joining/invite-refusals.texts';
import { Refusal } from '../core/connection/refusal';

import { callServerFunction } from '../core/connection/server-functions';
import { FirebaseDataService } from '../core/data/firebase-data.service';
import { FirebaseReadService } from '../core/data/firebase-read.service';
import {
  getEffectiveClubInviteStatus,
  mapClubInvite,
  shownInviteStatuses,
  type ClubInvite,
  type InviteStatus,
  type ShownInviteStatus,
} from '../core/data/clubs/club-invite.record';
import type { PlayerInvite } from '../core/data/clubs/player-invite.record';
import { fieldsOf, oneOf, text } from '../core/data/stored-values';
import { FirebaseAuthService } from '../core/session/firebase-auth.service';
import { emailKey } from '../core/names/text-keys';
import { clock } from '../core/tools/clock';

/** The details of an invitation that can be shown before the sign-in. */
export interface InvitePreview {
  readonly kind: 'club' | 'player';
  readonly id: string;
  readonly token: string;
  readonly email: string;
  readonly displayName: string;
  readonly status: ShownInviteStatus;
  readonly expiresAt?: string;
  readonly clubId?: string;
  readonly playerId?: string;
  readonly leagueId?: string;
  readonly clubName?: string;
  /** Who can send a new invitation. */
  readonly invitedBy?: string;
}

export type InviteAcceptanceResult =
  | {
      readonly kind: 'club';
      readonly invite: ClubInvite;
      readonly leagueId: string;
      readonly clubId: string;
      readonly playerId: string;
    }
  | {
      readonly kind: 'player';
      readonly invite: PlayerInvite;
      readonly leagueId: string;
      readonly divisionMemberId: string;
    };

/** The few details that a typed code reveals, since anyone can guess codes. */
export interface CodedInvite {
  readonly status: ShownInviteStatus;
  /** Who can send a new invitation. */
  readonly invitedBy: string;
  readonly clubName: string;
  readonly leagueName: string;
  readonly firstName: string;
  /** False if the invitation is known to be for another address than the given one. */
  readonly isForAddress: boolean;
}

@Injectable({ providedIn: 'root' })
export class PlayerInviteAcceptanceService {
  private readonly auth = inject(FirebaseAuthService);
  private readonly read = inject(FirebaseReadService);
  private readonly data = inject(FirebaseDataService);

  /** Returns the details that a typed code reveals, or null if the code is unknown. */
  async lookUpInviteCode(code: string, email = ''): Promise<CodedInvite | null> {
    const found = await callServerFunction('lookUpClubInviteCode', { code, email });
    if (!found) return null;
    const { clubName, leagueName, firstName } = found;
    return {
      status: oneOf(shownInviteStatuses, found.status, 'expired'),
      invitedBy: text(clubName),
      clubName: text(clubName),
      leagueName: text(leagueName),
      firstName: text(firstName),
      isForAddress: found.isForAddress !== false,
    };
  }

  /** Returns the invitation of a code. The user must be signed in with the invited address, and have verified it. */
  async getInvitePreviewByShortCode(code: string): Promise<InvitePreview | null> {
    const invite = await this.read.getClubInviteByShortCode(code);
    return invite ? this.mapClubInvitePreview(invite) : null;
  }

  async getInvitePreview(token: string, clubInviteId = ''): Promise<InvitePreview | null> {
    const [wanted, inviteId] = [token.trim(), clubInviteId.trim()];
    if (!wanted) return null;
    const older = inviteId ? undefined : await this.read.getPlayerInviteByToken(wanted);
    if (!inviteId && !older) return null;
    const linked = await readLinkedInvite(wanted, inviteId);
    if (!linked) return null;
    const preview = older ? this.mapPlayerInvitePreview(older) : this.mapClubInvitePreview(linked);
    return preview.status === 'pending' && linked.isClubSuspended ? { ...preview, status: 'suspended' } : preview;
  }

  async acceptInviteToken(token: string, clubInviteId = ''): Promise<InviteAcceptanceResult> {
    if (!token.trim()) throw new Refusal(inviteRefusals, 'invalid');
    const user = this.auth.getCurrentFirebaseUser();
    if (!user) throw new Refusal(inviteRefusals, 'signedOut');
    const email = emailKey(user.email);
    if (!email) throw new Refusal(inviteRefusals, 'noEmail');
    return clubInviteId.trim()
      ? this.acceptClubInvite(token.trim(), clubInviteId.trim(), user.uid, email)
      : this.acceptLegacyPlayerInvite(token.trim(), user.uid, email);
  }

  async acceptClubInvite(
    token: string,
    clubInviteId: string,
    userId: string,
    email: string,
  ): Promise<InviteAcceptanceResult> {
    const invite = await readLinkedInvite(token, clubInviteId);
    if (!invite) throw new Refusal(inviteRefusals, 'missing');
    if (!isAcceptedBy(invite, userId)) this.assertInviteCanBeAccepted(invite.status, invite.expiresAt);
    if (invite.isClubSuspended) throw new Refusal(inviteRefusals, 'clubSuspended');
    assertAddressee(invite.normalizedEmail, email, invite.email);
    const clubPlayer = await this.read.getClubPlayerById(invite.playerId);
    if (!clubPlayer) throw new Refusal(inviteRefusals, 'cardMissing');
    await this.data.acceptClubInvite({ invite, clubPlayer, userId, email });
    const leagueId = clubPlayer.activeLeagueIds[0] ?? '';
    return { kind: 'club', invite, leagueId, clubId: invite.clubId, playerId: invite.playerId };
  }

  async acceptLegacyPlayerInvite(token: string, userId: string, email: string): Promise<InviteAcceptanceResult> {
    const invite = await this.read.getPlayerInviteByToken(token);
    if (!invite) throw new Refusal(inviteRefusals, 'missing');
    if (!isAcceptedBy(invite, userId)) this.assertInviteCanBeAccepted(invite.status, invite.expiresAt);
    assertAddressee(invite.email, email, invite.email);
    await this.data.acceptPlayerInvite({ invite, userId, email });
    return { kind: 'player', invite, leagueId: invite.leagueId, divisionMemberId: invite.divisionMemberId };
  }

  assertInviteCanBeAccepted(status: InviteStatus, expiresAt?: string): void {
    if (status !== 'pending') throw new Refusal(inviteRefusals, 'notPending');
    if (expiresAt && Date.parse(expiresAt) < clock.now().getTime()) throw new Refusal(inviteRefusals, 'expired');
  }

  mapClubInvitePreview(invite: ClubInvite): InvitePreview {
    const { id, email, expiresAt, clubId, playerId, invitedByName, clubName } = invite;
    return {
      kind: 'club',
      id,
      token: invite.token ?? '',
      email: invite.normalizedEmail || email,
      displayName: email,
      status: getEffectiveClubInviteStatus(invite, clock.now()),
      expiresAt,
      clubId,
      playerId,
      clubName,
      invitedBy: [invitedByName, clubName].filter(Boolean).join(', ') || undefined,
    };
  }

  mapPlayerInvitePreview(invite: PlayerInvite): InvitePreview {
    const { id, token, email, displayName, expiresAt, leagueId, invitedByName: invitedBy } = invite;
    const status = getEffectiveClubInviteStatus(invite, clock.now());
    return { kind: 'player', id, token, email, displayName, status, expiresAt, leagueId, invitedBy };
  }
}

/** Reads an invitation by a server function that checks the token. Access rules could only check the id. */
async function readLinkedInvite(
  token: string,
  inviteId: string,
): Promise<(ClubInvite & { readonly isClubSuspended: boolean }) | undefined> {
  const found = fieldsOf(await callServerFunction('readClubInvite', { inviteId, token }));
  return found && { ...mapClubInvite(inviteId, found), isClubSuspended: found['status'] === 'suspended' };
}

/** Whether this user has already accepted the invitation. They can accept it again if the response got lost. */
const isAcceptedBy = ({ status, acceptedByUserId }: ClubInvite | PlayerInvite, userId: string): boolean =>
  status === 'accepted' && acceptedByUserId === userId;

function assertAddressee(invited: string, email: string, shown: string): void {
  if (emailKey(invited) === email) return;
  throw new Refusal(inviteRefusals, 'forAnother', shown);
}
