import { createHash } from 'node:crypto';

import type { DocumentChange, Draft } from '../documents/documents';
import { text, texts } from '../documents/values';

/** Where mails wait: stored in one commit with what they tell of, so that none tells of what never happened. */
export const waitingMails = 'mails';

/** Mails whose link needs a code, which whoever sends them gets from the accounts: none stands in a document. */
export const codeMails = ['resetPassword', 'verifyEmail'] as const;
export type CodeMail = (typeof codeMails)[number];
export const needsCode = (kind: string): kind is CodeMail => codeMails.some((one) => one === kind);

export interface WaitingMail {
  readonly to: string;
  readonly kind: CodeMail | 'clubInvite' | 'clubJoinRequest' | 'clubJoinAccepted' | 'clubJoinRejected';
  readonly link: string;
  /** The invite that shows its admins what has become of the mail. */
  readonly inviteId?: string;
}

export function sendMail(draft: Draft, mail: WaitingMail): void {
  draft.set(`${waitingMails}/${draft.newId()}`, { ...mail, status: 'waiting', queuedAt: draft.now.toISOString() });
}

export const codePage = (origin: string, kind: CodeMail): string => `${origin}/auth/action?mode=${kind}`;

/** The mails among these changes that nobody has sent yet. */
export const newMails = (changes: readonly DocumentChange[]): readonly DocumentChange[] =>
  changes.filter(({ path, before, after }) => !before && after && path.startsWith(`${waitingMails}/`));

/** Notes that a mail has left, and tells the invite that it was about. */
export function noteSentMail(draft: Draft, path: string): void {
  const sentAt = draft.now.toISOString();
  const mail = draft.get(path)?.fields;
  if (!mail) return;
  draft.update(path, { status: 'sent', sentAt });
  const invite = text(mail['inviteId']) && draft.get(`clubInvites/${text(mail['inviteId'])}`);
  if (!invite) return;
  const emailSendCount = Number(invite.fields['emailSendCount'] ?? 0) + 1;
  draft.update(invite.path, { emailDeliveryStatus: 'sent', emailLastSentAt: sentAt, emailSendCount });
}

const mostAsked = 5;
const countedMinutes = 15;

/** Counts a mail that anybody may ask for, and says whether the address has had enough of them for now. */
export function floodsMailbox(draft: Draft, address: string): boolean {
  const path = `mailCounts/${createHash('sha256').update(address).digest('hex')}`;
  const since = new Date(draft.now.getTime() - countedMinutes * 60_000).toISOString();
  const recent = texts(draft.get(path)?.fields['times']).filter((time) => time > since);
  if (recent.length >= mostAsked) return true;
  draft.set(path, { times: [...recent, draft.now.toISOString()] });
  return false;
}
