import type { UndeliveredMail } from '../../src/app/core/data/mails/undelivered-mail.record';
import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { inDays, text, type Fields } from '../documents/values';

/** Where mails wait: stored in one commit with what they tell of, so that none tells of what never happened. */
export const waitingMails = 'mails';

/** Mails whose link needs a code, which whoever sends them gets from the accounts: none stands in a document. */
export const codeMails = ['resetPassword', 'verifyEmail'] as const;
export type CodeMail = (typeof codeMails)[number];
export const needsCode = (kind: string): kind is CodeMail => codeMails.some((one) => one === kind);

export type MailKind =
  CodeMail | 'clubOwner' | 'clubInvite' | 'clubJoinRequest' | 'clubJoinAccepted' | 'clubJoinRejected';

export interface WaitingMail {
  readonly to: string;
  readonly kind: MailKind;
  readonly link: string;
  /** The club that the mail is about. */
  readonly clubId?: string;
  /** Who invites, or would like to join. */
  readonly fromUserId?: string;
  /** In which the reader uses the app; otherwise the profile tells. */
  readonly language?: string;
  /** The invite that shows its admins what has become of the mail. */
  readonly inviteId?: string;
}

export function sendMail(draft: Draft, mail: WaitingMail, id = draft.newId()): void {
  const queuedAt = draft.now.toISOString();
  draft.set(`${waitingMails}/${id}`, { ...mail, status: 'waiting', queuedAt, forgetAt: inDays(draft, 30) });
}

export const codePage = (origin: string, kind: CodeMail): string => `${origin}/auth/action?mode=${kind}`;

/** The mails among these changes that nobody has sent yet. */
export const newMails = (changes: readonly DocumentChange[]): readonly DocumentChange[] =>
  changes.filter(
    ({ path, before, after }) =>
      !before && after?.fields['status'] === 'waiting' && path.startsWith(`${waitingMails}/`),
  );

/** Nobody may try to send a mail longer than this: by then it is free for the next try. */
export const longestDelivery = 600_000;
const mostDeliveries = 2;

/**
 * Takes a mail on, so that nobody else sends it at the same time. A try of which nobody knows the end may have reached
 * the reader, so there are two of them at most.
 */
export function beginDelivery(draft: Draft, { path, fields }: StoredDocument): 'begun' | 'busy' | 'over' {
  if (text(fields['sendingSince']) > new Date(draft.now.getTime() - longestDelivery).toISOString()) return 'busy';
  const deliveries = Number(fields['deliveries'] ?? 0);
  if (deliveries === mostDeliveries) return 'over';
  draft.update(path, { sendingSince: draft.now.toISOString(), deliveries: deliveries + 1 });
  return 'begun';
}

/** Notes that a mail has left, and tells the invite that it was about. */
export function noteSentMail(draft: Draft, path: string): void {
  const sentAt = draft.now.toISOString();
  note(draft, path, { status: 'sent', sentAt }, (invite) => ({
    emailDeliveryStatus: 'sent',
    emailLastSentAt: sentAt,
    emailSendCount: Number(invite['emailSendCount'] ?? 0) + 1,
  }));
}

export interface FailedTry {
  /** The account is gone, the mail server refuses our own password or the mail, or nobody answers. */
  readonly cause: UndeliveredMail['cause'];
  /** What the other side said. */
  readonly reason: string;
  /** The other side may have taken it all the same. */
  readonly isUnclear: boolean;
}

/** Notes why a mail has not left. It goes on waiting for another try, unless nobody will try again. */
export function noteFailedMail(
  draft: Draft,
  path: string,
  { cause, reason, isUnclear }: FailedTry,
  isOver: boolean,
): void {
  const mail = draft.get(path)?.fields;
  if (!mail) return;
  const tries = Number(mail['tries'] ?? 0) + 1;
  const deliveries = Number(mail['deliveries'] ?? 0) - (isUnclear ? 0 : 1);
  const failure = { cause, reason, tries, deliveries, sendingSince: '', failedAt: draft.now.toISOString() };
  if (!isOver) draft.update(path, failure);
  else {
    const ofInvite = { emailDeliveryStatus: 'failed', emailLastError: reason };
    note(draft, path, { ...failure, status: 'failed' }, () => ofInvite);
  }
}

function note(draft: Draft, path: string, fields: Fields, ofInvite: (invite: Fields) => Fields): void {
  const mail = draft.get(path)?.fields;
  if (!mail) return;
  draft.update(path, fields);
  const invite = text(mail['inviteId']) && draft.get(`clubInvites/${text(mail['inviteId'])}`);
  if (invite) draft.update(invite.path, ofInvite(invite.fields));
}
