import type { AuthTexts } from './auth.texts';
import type { InvitePreview } from './player-invite-acceptance.service';

/** Explains why an invitation is no longer valid. Undefined if it is pending or accepted. */
export function endedInviteText(
  text: AuthTexts,
  { status, invitedBy }: Pick<InvitePreview, 'status' | 'invitedBy'>,
): string | undefined {
  if (status !== 'revoked' && status !== 'expired') return undefined;
  const body = status === 'revoked' ? text.inviteRevokedBody : text.inviteExpiredBody;
  return invitedBy ? `${body} ${text.invitedBy(invitedBy)}` : body;
}
