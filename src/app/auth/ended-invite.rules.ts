import type { AuthTexts } from './auth.texts';
import type { InvitePreview } from './player-invite-acceptance.service';

/** Explains why an invitation can't be accepted. Undefined if it is pending or accepted. */
export function endedInviteText(
  text: AuthTexts,
  { status, invitedBy }: Pick<InvitePreview, 'status' | 'invitedBy'>,
): string | undefined {
  if (status === 'pending' || status === 'accepted') return undefined;
  const bodies = {
    revoked: text.inviteRevokedBody,
    expired: text.inviteExpiredBody,
    suspended: text.inviteSuspendedBody,
  };
  const body = bodies[status];
  return invitedBy ? `${body} ${text.invitedBy(invitedBy)}` : body;
}
