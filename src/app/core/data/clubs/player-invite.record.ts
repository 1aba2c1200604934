import { nowText } from '../../tools/time';
import type { StoredFields } from '../document';
import { oneOf, optionalText, text } from '../stored-values';
import { inviteStatuses, type InviteStatus } from './club-invite.record';

/** An older kind of invite, to a place in a league. It can still be accepted, but is no longer created. */
export interface PlayerInvite {
  readonly id: string;
  readonly leagueId: string;
  readonly divisionId: string;
  readonly divisionMemberId: string;
  readonly email: string;
  readonly displayName: string;
  readonly token: string;
  readonly invitationLink?: string;
  readonly status: InviteStatus;
  readonly invitedByUserId: string;
  readonly invitedByName?: string;
  readonly acceptedByUserId?: string;
  readonly acceptedAt?: string;
  readonly revokedByUserId?: string;
  readonly revokedAt?: string;
  readonly createdAt: string;
  readonly expiresAt: string;
  readonly updatedAt?: string;
}

export function mapPlayerInvite(id: string, stored: StoredFields): PlayerInvite {
  const now = nowText();
  return {
    id,
    leagueId: text(stored['leagueId']),
    divisionId: text(stored['divisionId']),
    divisionMemberId: text(stored['divisionMemberId']),
    email: text(stored['email']),
    displayName: text(stored['displayName'], 'Jogador'),
    token: text(stored['token'], id),
    invitationLink: optionalText(stored['invitationLink']),
    status: oneOf(inviteStatuses, stored['status'], 'pending'),
    invitedByUserId: text(stored['invitedByUserId']),
    invitedByName: optionalText(stored['invitedByName']),
    acceptedByUserId: optionalText(stored['acceptedByUserId']),
    acceptedAt: optionalText(stored['acceptedAt']),
    revokedByUserId: optionalText(stored['revokedByUserId']),
    revokedAt: optionalText(stored['revokedAt']),
    createdAt: text(stored['createdAt'], now),
    expiresAt: text(stored['expiresAt'], now),
    updatedAt: optionalText(stored['updatedAt']),
  };
}
