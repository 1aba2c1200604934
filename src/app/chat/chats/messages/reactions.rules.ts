import type { ChatMessage, ChatMessageReaction } from '../../../core/data/chat/chat-message.record';

export interface MessageReactionGroup {
  readonly emoji: string;
  readonly count: number;
  readonly latest: string;
}

export const mostReactionGroups = 5;

const byTime = (a: ChatMessageReaction, b: ChatMessageReaction): number =>
  a.createdAt < b.createdAt ? -1 : Number(a.createdAt > b.createdAt);

/** The latest reaction of each person, in the order of their first reactions. */
export function getMessageReactions({ reactionsByUser, reactions }: ChatMessage): ChatMessageReaction[] {
  const given = reactionsByUser ? Object.values(reactionsByUser) : (reactions ?? []);
  const valid = given.filter(({ userId, emoji }) => userId && emoji.trim()).sort(byTime);
  return [...new Map(valid.map((reaction) => [reaction.userId, reaction])).values()];
}

/** The emoji with the newest reaction comes first. */
export function getMessageReactionGroups(message: ChatMessage): MessageReactionGroup[] {
  const groups = new Map<string, MessageReactionGroup>();
  for (const { emoji, createdAt } of getMessageReactions(message)) {
    const key = emoji.trim();
    const { count = 0, latest = '' } = groups.get(key) ?? {};
    groups.set(key, { emoji: key, count: count + 1, latest: createdAt > latest ? createdAt : latest });
  }
  return [...groups.values()].sort((a, b) => (a.latest > b.latest ? -1 : Number(a.latest < b.latest)));
}
