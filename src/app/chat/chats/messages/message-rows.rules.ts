import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { searchKey } from '../../../core/names/text-keys';
import { applyRemovedChatMessageView, isRemovedChatMessage } from '../../../domain/chat/messages/removed-message.rules';
import { getMessageDateKey } from '../chat-dates.rules';

export type MessageFace = 'friendly' | 'system' | 'removed' | 'user';

export interface MessageRow {
  readonly id: string;
  readonly message: ChatMessage;
  readonly face: MessageFace;
  /** The date is shown above the first message of a day. */
  readonly startsDay: boolean;
}

/** Replaces characters that need an escape in selectors. */
export const getSafeMessageDomId = (messageId: string): string =>
  `chat-message-${messageId.replace(/[^A-Za-z0-9_-]/g, '-')}`;

interface KnownMessage {
  readonly day: string;
  readonly first: MessageRow;
  readonly later: MessageRow;
}

/** Caches the rows by message. Messages are immutable, so an updated one is another object. */
const knownMessages = new WeakMap<ChatMessage, KnownMessage>();

function knownMessage(stored: ChatMessage): KnownMessage {
  const known = knownMessages.get(stored);
  if (known) return known;
  const message = applyRemovedChatMessageView(stored);
  const row = { id: message.id, message, face: faceOf(message), startsDay: false };
  const made = { day: getMessageDateKey(message), first: { ...row, startsDay: true }, later: row };
  knownMessages.set(stored, made);
  return made;
}

function faceOf(message: ChatMessage): MessageFace {
  if (message.friendlyMatchId) return 'friendly';
  if (message.kind === 'system') return 'system';
  return isRemovedChatMessage(message) ? 'removed' : 'user';
}

/** Returns the same row for an unchanged message, so that only changes are rendered. */
export function messageRows(messages: readonly ChatMessage[]): MessageRow[] {
  let lastDay: string | undefined;
  return messages.map((message) => {
    const { day, first, later } = knownMessage(message);
    const row = day === lastDay ? later : first;
    lastDay = day;
    return row;
  });
}

export const getMessageSearchBlob = ({ senderName, text, attachment, systemKind }: ChatMessage): string =>
  searchKey([senderName, text, attachment?.name, systemKind].filter(Boolean).join(' '));

/** A message has no `sequence` until it is stored. Messages of the first schema never have one. */
export const isBeingSent = ({ schemaVersion, sequence }: ChatMessage): boolean =>
  schemaVersion === 2 && sequence === undefined;

/** Whether the user sent the message. Older messages have no `senderUserId`, so their names are compared. */
export function isOwnMessage(
  { senderUserId, senderName }: Pick<ChatMessage, 'senderUserId' | 'senderName'>,
  user: { readonly id: string; readonly name: string },
): boolean {
  return senderUserId ? senderUserId === user.id : senderName === user.name;
}
