import type { ChatMessage } from '../../../core/data/chat/chat-message.record';

export const removedBySenderText = 'Mensagem removida';
export const removedByAdminText = 'Mensagem removida pelo administrador.';

const hiddenCharacters = /[\u0300-\u036f\u200b-\u200d\u2060\ufeff]/g;

/** The text for comparisons, without differences in case, accents, punctuation and invisible characters. */
const removalKey = (text: string): string =>
  text
    .normalize('NFKD')
    .replace(hiddenCharacters, '')
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, ' ')
    .trim();

const senderRemovals = [removedBySenderText, 'Mensaje eliminado', 'Message removed'].map(removalKey);
const adminRemovals = [
  'Mensagem removida pelo administrador',
  'Mensagem removida pela administração',
  'Uma mensagem foi removida pela administração',
  'Mensaje eliminado por el administrador',
  'Un mensaje fue eliminado por la administración',
  'Message removed by the administrator',
  'A message was removed by administration',
].map(removalKey);

type Removal = Pick<ChatMessage, 'text' | 'deletedAt' | 'deletedByUserId' | 'deletedByName'>;

export function isRemovedChatMessage(message: Removal): boolean {
  if (message.deletedAt || message.deletedByUserId || message.deletedByName) return true;
  const key = removalKey(message.text);
  return senderRemovals.includes(key) || adminRemovals.some((phrase) => key.includes(phrase));
}

function isRemovedBySender({ senderUserId, deletedByUserId, text }: ChatMessage): boolean {
  return (!!senderUserId && senderUserId === deletedByUserId) || senderRemovals.includes(removalKey(text));
}

/** The messages, with the note about the removal in quotes of removed messages. */
export function withoutRemovedQuotes(messages: readonly ChatMessage[]): readonly ChatMessage[] {
  const removed = new Map(messages.filter(isRemovedChatMessage).map((message) => [message.id, message]));
  const isStale = ({ replyTo }: ChatMessage) =>
    !!replyTo && removed.has(replyTo.messageId) && removed.get(replyTo.messageId)?.text !== replyTo.text;
  if (removed.size === 0 || !messages.some(isStale)) return messages;
  return messages.map((message) => {
    const { replyTo } = message;
    const quoted = replyTo && isStale(message) ? removed.get(replyTo.messageId) : undefined;
    return replyTo && quoted ? { ...message, replyTo: { ...replyTo, text: quoted.text } } : message;
  });
}

/** Clears the content of a removed message. It stays removed, even if an older version arrives later. */
export function applyRemovedChatMessageView(message: ChatMessage, previous?: ChatMessage): ChatMessage {
  const removed = [message, previous].find((copy) => copy && isRemovedChatMessage(copy));
  if (!removed) return message;
  const sentAt = message.createdAt || message.sentAt;
  return {
    ...message,
    text: isRemovedBySender(removed) ? removedBySenderText : removedByAdminText,
    kind: 'user',
    systemKind: undefined,
    attachment: undefined,
    replyTo: undefined,
    reactions: undefined,
    reactionsByUser: undefined,
    mentions: undefined,
    mentionAll: undefined,
    mentionRecipientKeys: undefined,
    deletedAt: removed.deletedAt || removed.createdAt || removed.sentAt || sentAt,
    deletedByUserId: removed.deletedByUserId ?? message.deletedByUserId,
    deletedByName: removed.deletedByName ?? message.deletedByName,
  };
}
