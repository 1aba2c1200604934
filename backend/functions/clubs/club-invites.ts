import { isEmail, normalizeEmail } from '../../accounts/accounts';
import { linkOrigin, sendMail } from '../../accounts/mails';
import { text, type Fields } from '../../documents/values';
import { BackendError } from '../../errors';
import type { Callable } from '../call';
import { isPending } from './club-cards';
import { stampOf } from '../documents';
import { requireId } from '../payload';
import { requireCaller, requirePermission } from '../rights';

export const clubInvites = {
  sendClubInviteEmail(call) {
    const { world, origin } = call;
    requireCaller(call);
    const path = `clubInvites/${requireId(call.data, 'inviteId')}`;
    const { invite, queuedAt } = world.serve((draft) => {
      const invite = draft.get(path)?.fields;
      if (!invite) throw new BackendError('not-found', 'Este convite já não existe.');
      requirePermission(call, draft, text(invite['clubId']), 'players');
      if (!isPending(invite, draft.now)) {
        throw new BackendError('failed-precondition', 'Este convite já não está pendente.');
      }
      if (!isEmail(emailOf(invite))) {
        throw new BackendError('failed-precondition', 'Este convite não tem um email válido.');
      }
      const queuedAt = draft.now.toISOString();
      draft.merge(path, { emailDeliveryStatus: 'queued', emailLastQueuedAt: queuedAt, ...stampOf(draft) });
      return { invite, queuedAt };
    });

    const link = linkOf(invite, path, linkOrigin(invite['invitationLink'], origin));
    sendMail(world, emailOf(invite), 'clubInvite', link);
    world.serve((draft) =>
      draft.merge(path, {
        emailDeliveryStatus: 'sent',
        emailLastSentAt: draft.now.toISOString(),
        emailSendCount: Number(invite['emailSendCount'] ?? 0) + 1,
        ...stampOf(draft),
      }),
    );
    return { queuedAt };
  },
} satisfies Readonly<Record<string, Callable>>;

const emailOf = (invite: Fields): string => normalizeEmail(text(invite['normalizedEmail']) || text(invite['email']));

/** Built anew from the invite: the stored link is a text that somebody wrote. */
function linkOf(invite: Fields, path: string, origin: string): string {
  const code = text(invite['shortCode']).trim().toUpperCase();
  const query = new URLSearchParams();
  if (invite['token']) query.set('invite', text(invite['token']));
  query.set('clubInviteId', path.slice(path.indexOf('/') + 1));
  if (code) query.set('code', code);
  return `${origin}${code ? `/invite/${encodeURIComponent(code)}` : '/auth/login'}?${query}`;
}
