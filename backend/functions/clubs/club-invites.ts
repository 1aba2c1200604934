import { isEmail, normalizeEmail } from '../../accounts/accounts';
import { text, type Fields } from '../../documents/values';
import { BackendError } from '../../errors';
import { linkOrigin } from '../../mails/links';
import { sendMail, waitingMails } from '../../mails/waiting-mails';
import type { Callable } from '../call';
import { createdId } from '../created-ids';
import { isPending } from './club-cards';
import { stampOf } from '../documents';
import { requireId } from '../payload';
import { requireCaller, requirePermission } from '../rights';

export const clubInvites = {
  /** The invite says "sent" once the mail has left. */
  sendClubInviteEmail(call) {
    const { uid } = requireCaller(call);
    const inviteId = requireId(call.data, 'inviteId');
    return call.world.serve((draft) => {
      const path = `clubInvites/${inviteId}`;
      const invite = draft.get(path)?.fields;
      if (!invite) throw new BackendError('not-found', 'Este convite já não existe.');
      requirePermission(call, draft, text(invite['clubId']), 'players');
      if (!isPending(invite, draft.now)) {
        throw new BackendError('failed-precondition', 'Este convite já não está pendente.');
      }
      if (!isEmail(emailOf(invite))) {
        throw new BackendError('failed-precondition', 'Este convite não tem um email válido.');
      }
      const mailId = createdId(call, draft);
      if (draft.get(`${waitingMails}/${mailId}`)) return { queuedAt: text(invite['emailLastQueuedAt']) };
      const queuedAt = draft.now.toISOString();
      draft.merge(path, { emailDeliveryStatus: 'queued', emailLastQueuedAt: queuedAt, ...stampOf(draft) });
      const link = linkOf(invite, inviteId, linkOrigin(invite['invitationLink'], call.origin));
      const clubId = text(invite['clubId']);
      sendMail(draft, { to: emailOf(invite), kind: 'clubInvite', link, clubId, fromUserId: uid, inviteId }, mailId);
      return { queuedAt };
    });
  },
} satisfies Readonly<Record<string, Callable>>;

const emailOf = (invite: Fields): string => normalizeEmail(text(invite['normalizedEmail']) || text(invite['email']));

/** Built anew from the invite: the stored link is a text that somebody wrote. */
function linkOf(invite: Fields, inviteId: string, origin: string): string {
  const code = text(invite['shortCode']).trim().toUpperCase();
  const query = new URLSearchParams();
  if (invite['token']) query.set('invite', text(invite['token']));
  query.set('clubInviteId', inviteId);
  if (code) query.set('code', code);
  return `${origin}${code ? `/invite/${encodeURIComponent(code)}` : '/auth/login'}?${query}`;
}
