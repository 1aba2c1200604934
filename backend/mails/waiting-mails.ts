import type { UndeliveredMail } from '../../src/app/core/data/mails/undelivered-mail.record';
import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { inDays, text, type Fields } from '../documents/values';

/** The collection of queued mails. Each mail is stored in the same commit as the change that it reports. */
export const waitingMails = 'mails';

/** Mails whose link contains a secret code. The code is created when the mail is sent, and never stored. */
export const codeMails = ['resetPassword', 'verifyEmail'] as const;
export type CodeMail = (typeof codeMails)[number];
export const needsCode = (kind: string): kind is CodeMail => codeMails.some((one) => one === kind);

export type MailKind =
  CodeMail | 'clubOwner' | 'clubInvite' | 'clubJoinRequest' | 'clubJoinAccepted' | 'clubJoinRejected';

export interface WaitingMail {
  readonly to: string;
  readonly kind: MailKind;
  readonly link: string;
  readonly clubId?: string;
  /** The person who invites or asks to join. */
  readonly fromUserId?: string;
  /** Overrides the language in the recipient's profile. */
  readonly language?: string;
  /** The invite that shows the mail's delivery status. */
  readonly inviteId?: string;
}

export function sendMail(draft: Draft, mail: WaitingMail, id = draft.newId()): void {
  const queuedAt = draft.now.toISOString();
  const kindAndHour = hourOf(mail.kind, draft.now);
  draft.set(`${waitingMails}/${id}`, {
    ...mail,
    status: 'waiting',
    queuedAt,
    kindAndHour,
    forgetAt: inDays(draft, 30),
  });
}

/** The document in which platform staff can change the limit. */
export const mailSettings = 'platformSettings/mails';
const usualMostADay = 5000;

/**
 * The daily limit of the whole platform for each kind of mail that strangers can cause. Only an attack should reach it:
 * then nobody gets such a mail.
 */
export function mostADay(draft: Draft): number {
  const most = draft.get(mailSettings)?.fields['mostADay'];
  return typeof most === 'number' ? most : usualMostADay;
}

/** The number of mails of this kind in the last 24 hours. */
export function mailsOfDay(draft: Draft, kind: MailKind): number {
  const hours = Array.from({ length: 25 }, (_, ago) => new Date(draft.now.getTime() - ago * 3_600_000));
  return draft.count(waitingMails, { kindAndHour: new Set(hours.map((hour) => hourOf(kind, hour))) });
}

/** One field for both, so that the database can count the mails of a day with one query. */
const hourOf = (kind: MailKind, time: Date): string => `${kind} ${time.toISOString().slice(0, 13)}`;

export const codePage = (origin: string, kind: CodeMail): string => `${origin}/auth/action?mode=${kind}`;

export const newMails = (changes: readonly DocumentChange[]): readonly DocumentChange[] =>
  changes.filter(
    ({ path, before, after }) =>
      !before && after?.fields['status'] === 'waiting' && path.startsWith(`${waitingMails}/`),
  );

/** The time limit for a delivery, in milliseconds. After this time, another delivery can start. */
export const longestDelivery = 600_000;
const mostDeliveries = 2;

/**
 * Locks a mail, so that it isn't sent twice at the same time. If the result of a delivery is unknown, the mail may have
 * reached the recipient. So there are at most two deliveries.
 */
export function beginDelivery(draft: Draft, { path, fields }: StoredDocument): 'begun' | 'busy' | 'over' {
  if (text(fields['sendingSince']) > new Date(draft.now.getTime() - longestDelivery).toISOString()) return 'busy';
  const deliveries = Number(fields['deliveries'] ?? 0);
  if (deliveries === mostDeliveries) return 'over';
  draft.update(path, { sendingSince: draft.now.toISOString(), deliveries: deliveries + 1 });
  return 'begun';
}

/** Marks a mail and its invite as sent. */
export function noteSentMail(draft: Draft, path: string): void {
  const sentAt = draft.now.toISOString();
  note(draft, path, { status: 'sent', sentAt }, (invite) => ({
    emailDeliveryStatus: 'sent',
    emailLastSentAt: sentAt,
    emailSendCount: Number(invite['emailSendCount'] ?? 0) + 1,
  }));
}

export interface FailedTry {
  /**
   * Why the delivery failed: the account is gone, or the mail server rejects the login or the mail, or doesn't respond.
   */
  readonly cause: UndeliveredMail['cause'];
  /** The mail server's response. */
  readonly reason: string;
  /** The mail server may have accepted the mail despite the failure. */
  readonly isUnclear: boolean;
}

/** Stores why a delivery failed. The mail stays in the queue unless `isOver`. */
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
