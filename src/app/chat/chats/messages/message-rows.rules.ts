import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { foldText } from '../../../core/names/text-keys';
import { applyRemovedChatMessageView, isRemovedChatMessage } from '../../../domain/chat/messages/removed-message.rules';
import { getMessageDateKey } from '../chat-dates.rules';

export type MessageFace = 'friendly' | 'system' | 'removed' | 'user';

/** A message as the conversation shows it. */
export interface MessageRow {
  readonly id: string;
  readonly message: ChatMessage;
  readonly face: MessageFace;
  /** The first of its day has the day above it. */
  readonly startsDay: boolean;
}

/** The ids of elements hold letters, digits, "_" and "-" only. */
export const getSafeMessageDomId = (messageId: string): string =>
  `chat-message-${messageId.replace(/[^A-Za-z0-9_-]/g, '-')}`;

interface KnownMessage {
  readonly day: string;
  readonly first: MessageRow;
  readonly later: MessageRow;
}

/** Messages never change in place, and most of a conversation stays as it is when a new one arrives. */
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

/** The same message makes the same row, so only what has changed is drawn again. */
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
  foldText([senderName, text, attachment?.name, systemKind].filter(Boolean).join(' '));

/** Without a sender's id, the name tells. */
export function isOwnMessage(
  { senderUserId, senderName }: Pick<ChatMessage, 'senderUserId' | 'senderName'>,
  user: { readonly id: string; readonly name: string },
): boolean {
  return senderUserId ? senderUserId === user.id : senderName === user.name;
}
