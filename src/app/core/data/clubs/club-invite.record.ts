import { emailKey } from '../../names/text-keys';
import { nowText } from '../../tools/time';
import type { StoredFields } from '../document';
import { filledText, oneOf, optionalInstant, optionalNumber, optionalText, text, texts } from '../stored-values';

export const inviteStatuses = ['pending', 'accepted', 'revoked', 'expired'] as const;
export type InviteStatus = (typeof inviteStatuses)[number];
/** "suspended" isn't stored: the invite is pending, but its club is suspended. */
export const shownInviteStatuses = [...inviteStatuses, 'suspended'] as const;
export type ShownInviteStatus = (typeof shownInviteStatuses)[number];

const emailDeliveryStatuses = ['queued', 'sent', 'failed'] as const;
type EmailDeliveryStatus = (typeof emailDeliveryStatuses)[number];

/** Invites a person to link their account to their card. */
export interface ClubInvite {
  readonly id: string;
  readonly clubId: string;
  readonly clubName?: string;
  readonly playerId: string;
  readonly email: string;
  readonly normalizedEmail: string;
  readonly emailHash?: string;
  readonly status: InviteStatus;
  readonly shortCode?: string;
  readonly invitationLink?: string;
  readonly token?: string;
  readonly tokenHash?: string;
  readonly invitedByUserId?: string;
  readonly invitedByName?: string;
  readonly createdAt: string;
  readonly expiresAt?: string;
  readonly updatedAt?: string;
  readonly acceptedByUserId?: string;
  readonly acceptedAt?: string;
  readonly revokedByUserId?: string;
  readonly revokedAt?: string;
  readonly emailDeliveryStatus?: EmailDeliveryStatus;
  readonly emailLastQueuedAt?: string;
  readonly emailLastSentAt?: string;
  readonly emailLastError?: string;
  readonly emailSendCount?: number;
  /** Older invites that this one replaces. */
  readonly migratedFromInviteIds: readonly string[];
  readonly source?: string;
}

/** A short code, which people can type, and the ids of its invite. */
export interface ClubInviteCode {
  readonly id: string;
  readonly clubInviteId: string;
  readonly inviteId: string;
  readonly clubId: string;
  readonly playerId: string;
  readonly status: InviteStatus;
  readonly normalizedEmail: string;
  readonly createdAt: string;
  readonly updatedAt: string;
}

export const mapClubInvite = (id: string, stored: StoredFields): ClubInvite => ({
  id: filledText(stored['id']) ?? id,
  clubId: text(stored['clubId']),
  clubName: optionalText(stored['clubName']),
  playerId: text(stored['playerId']),
  email: text(stored['email']),
  normalizedEmail: optionalText(stored['normalizedEmail']) ?? emailKey(text(stored['email'])),
  emailHash: optionalText(stored['emailHash']),
  status: oneOf(inviteStatuses, stored['status'], 'pending'),
  shortCode: optionalText(stored['shortCode']),
  invitationLink: optionalText(stored['invitationLink']),
  token: optionalText(stored['token']),
  tokenHash: optionalText(stored['tokenHash']),
  invitedByUserId: optionalText(stored['invitedByUserId']),
  invitedByName: optionalText(stored['invitedByName']),
  createdAt: optionalInstant(stored['createdAt']) ?? nowText(),
  expiresAt: optionalInstant(stored['expiresAt']),
  updatedAt: optionalInstant(stored['updatedAt']),
  acceptedByUserId: optionalText(stored['acceptedByUserId']),
  acceptedAt: optionalInstant(stored['acceptedAt']),
  revokedByUserId: optionalText(stored['revokedByUserId']),
  revokedAt: optionalInstant(stored['revokedAt']),
  emailDeliveryStatus: oneOf(emailDeliveryStatuses, stored['emailDeliveryStatus']),
  emailLastQueuedAt: optionalInstant(stored['emailLastQueuedAt']),
  emailLastSentAt: optionalInstant(stored['emailLastSentAt']),
  emailLastError: optionalText(stored['emailLastError']),
  emailSendCount: optionalNumber(stored['emailSendCount']),
  migratedFromInviteIds: texts(stored['migratedFromInviteIds']),
  source: optionalText(stored['source']),
});

/** Returns "expired" for a pending invite after its end, because the stored status doesn't change then. */
export function getEffectiveClubInviteStatus(
  { status, expiresAt }: Pick<ClubInvite, 'status' | 'expiresAt'>,
  now: Date,
): InviteStatus {
  return status === 'pending' && expiresAt && Date.parse(expiresAt) < now.getTime() ? 'expired' : status;
}

export const inviteIdOfCode = (stored: StoredFields): string | undefined =>
  filledText(stored['clubInviteId']) ?? optionalText(stored['inviteId']);

/** Returns "TVO-4K7Q2" for " tvo 4k7-q2" and "Código: TVO-4K7Q2". */
export function normalizeClubInviteShortCode(code: string): string {
  const characters = code
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')
    .replace(/^.+(?=TVO.{5}$)/, '');
  return characters.length > 3 ? `${characters.slice(0, 3)}-${characters.slice(3)}` : characters;
}
