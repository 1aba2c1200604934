import {
  getEffectiveClubInviteStatus,
  inviteIdOfCode,
  inviteStatuses,
  normalizeClubInviteShortCode,
  type InviteStatus,
  type ShownInviteStatus,
} from '../../../src/app/core/data/clubs/club-invite.record';
import { oneOf } from '../../../src/app/core/data/stored-values';
import { emailKey } from '../../../src/app/core/names/text-keys';
import { isEmail } from '../../accounts/accounts';
import type { DocumentReader } from '../../documents/documents';
import { text, texts, type Fields } from '../../documents/values';
import { refuse } from '../../errors';
import { sendMail, waitingMails } from '../../mails/waiting-mails';
import { isOverLimit } from '../../records/use-counts';
import { emailOn, leagueClubId } from '../../rules/roles';
import type { Call, Callable } from '../call';
import { createdId } from '../created-ids';
import { isPending } from './club-cards';
import { stampOf } from '../document-tools';
import { optionalId, requireId, requireText, textOf } from '../payload';
import { playerDisabled, requireCaller, requirePermission } from '../permissions';

export const clubInvites = {
  /**
   * Codes are short enough to guess. So the number of tries is limited, and the response doesn't contain the invited
   * address. With an `email`, the response says whether the invite is for that address.
   */
  lookUpClubInviteCode(call: Call<{ code: string; email?: string }>) {
    const code = normalizeClubInviteShortCode(requireText(call.data, 'code', 'codeMissing'));
    const typed = emailKey(textOf(call.data, 'email'));
    return call.world.serve((draft) => {
      // Separate counts, because a sign-up looks up its code twice, once with the address.
      if (isOverLimit(draft, `${typed ? 'addresses' : 'codes'} from ${call.from}`, [mostTries])) {
        throw refuse('resource-exhausted', 'tooManyCodes');
      }
      const inviteId = inviteIdOfCode(draft.get(`clubInviteCodes/${code}`)?.fields ?? {});
      const invite = inviteId ? draft.get(`clubInvites/${inviteId}`)?.fields : undefined;
      if (!invite || normalizeClubInviteShortCode(text(invite['shortCode'])) !== code) return null;
      const card = draft.get(`clubPlayers/${text(invite['playerId'])}`)?.fields;
      const [leagueId] = texts(card?.['activeLeagueIds']);
      // The invite of a disabled card is no longer valid.
      const isOut = card?.['accountStatus'] === 'disabled';
      const status = isOut ? 'revoked' : oneOf(inviteStatuses, invite['status'], 'pending');
      const expiresAt = text(invite['expiresAt']) || undefined;
      return {
        status: statusShown(draft, invite, getEffectiveClubInviteStatus({ status, expiresAt }, new Date())),
        clubName: text(draft.get(`clubAccounts/${text(invite['clubId'])}`)?.fields['name']),
        leagueName: leagueId ? text(draft.get(`leagues/${leagueId}`)?.fields['name']) : '',
        firstName: text(card?.['displayName']).trim().split(/\s+/)[0] ?? '',
        ...(typed && { isForAddress: emailOn(invite) === typed }),
      };
    });
  },

  /**
   * Returns an invite. The caller needn't be signed in, but needs the token from the invite's link. The link of an older
   * invite has only a token, which is its id.
   */
  readClubInvite(call: Call<{ inviteId?: string; token: string }>) {
    const inviteId = optionalId(call.data, 'inviteId');
    const token = requireText(call.data, 'token', 'inviteGone');
    const path = inviteId ? `clubInvites/${inviteId}` : `playerInvites/${requireId(call.data, 'token')}`;
    return call.world.serve((draft) => {
      const invite = draft.get(path)?.fields;
      if (!invite || (inviteId && invite['token'] !== token)) return null;
      const status = statusShown(draft, invite, oneOf(inviteStatuses, invite['status'], 'pending'));
      const shown = Object.entries(invite).filter(([name]) => publicInviteFields.includes(name));
      return { ...Object.fromEntries(shown), status };
    });
  },

  /** Queues the mail with the invite's link. The invite's status changes to "sent" when the mail has left. */
  sendClubInviteEmail(call: Call<{ inviteId: string; requestId?: string }>) {
    const { uid } = requireCaller(call);
    const inviteId = requireId(call.data, 'inviteId');
    return call.world.serve((draft) => {
      const path = `clubInvites/${inviteId}`;
      const invite = draft.get(path)?.fields;
      if (!invite) throw refuse('not-found', 'inviteGone');
      requirePermission(call, draft, text(invite['clubId']), 'players');
      if (!isPending(invite, draft.now)) {
        throw refuse('failed-precondition', 'inviteNotPending');
      }
      if (draft.get(`clubPlayers/${text(invite['playerId'])}`)?.fields['accountStatus'] === 'disabled') {
        throw playerDisabled();
      }
      if (!isEmail(emailOn(invite))) {
        throw refuse('failed-precondition', 'inviteWithoutEmail');
      }
      const mailId = createdId(call, draft);
      if (draft.get(`${waitingMails}/${mailId}`)) return { queuedAt: text(invite['emailLastQueuedAt']) };
      const queuedAt = draft.now.toISOString();
      draft.merge(path, { emailDeliveryStatus: 'queued', emailLastQueuedAt: queuedAt, ...stampOf(draft) });
      const link = linkOf(invite, inviteId, call.origin);
      const clubId = text(invite['clubId']);
      sendMail(draft, { to: emailOn(invite), kind: 'clubInvite', link, clubId, fromUserId: uid, inviteId }, mailId);
      return { queuedAt };
    });
  },
} satisfies Readonly<Record<string, Callable>>;

/** A pending invite can't be accepted while its club is suspended. */
function statusShown(reader: DocumentReader, { clubId, leagueId }: Fields, status: InviteStatus): ShownInviteStatus {
  const club = reader.get(`clubAccounts/${text(clubId) || leagueClubId(reader, text(leagueId))}`);
  return status === 'pending' && club?.fields['status'] === 'suspended' ? 'suspended' : status;
}

const publicInviteFields: readonly string[] = [
  ...['clubId', 'clubName', 'playerId', 'email', 'normalizedEmail', 'token', 'expiresAt'],
  ...['invitedByName', 'acceptedByUserId'],
];

/** The limit of tries per network. A whole club may enter its codes from one network. */
const mostTries = { most: 60, minutes: 15 };

/** Builds the link from the invite's fields, because the stored link could lead anywhere. */
function linkOf(invite: Fields, inviteId: string, origin: string): string {
  const code = text(invite['shortCode']).trim().toUpperCase();
  const query = new URLSearchParams();
  if (invite['token']) query.set('invite', text(invite['token']));
  query.set('clubInviteId', inviteId);
  if (code) query.set('code', code);
  return `${origin}${code ? `/invite/${encodeURIComponent(code)}` : '/auth/login'}?${query}`;
}
