import type { ChatMessageMention } from '../../../core/data/chat/chat-message.record';
import { foldName, withoutApostrophes } from '../../../core/names/text-keys';

/** The mention being typed: from its "@" to the caret. */
export interface MentionQuery {
  readonly start: number;
  readonly end: number;
  readonly query: string;
}

interface MentionInsertion {
  readonly text: string;
  readonly cursor: number;
  readonly mentions: ChatMessageMention[];
}

type TextRange = Pick<MentionQuery, 'start' | 'end'>;

const mostMentions = 4;
const longestQuery = 60;
const longest = { userId: 180, displayName: 120, leagueId: 180 };
const mentionOfAll = '@todos';

/** Whether the "@" of a mention may follow this character. */
const mayPrecede = (character: string): boolean => /^[\s([{"'`“‘«¿¡]?$/.test(character);
/** Whether a name ends before this text. An apostrophe before a letter belongs to the name, as in "O'Neill". */
const isBoundary = (text: string): boolean => /^(?:$|[\s.,…!?;:()\]}"`”»]|['’](?!\p{L}))/u.test(text);
const oneLine = (text: string): string => text.trim().replace(/\s+/g, ' ');

const beginsWithName = (text: string, name: string): boolean =>
  text.toLowerCase().startsWith(name.toLowerCase()) && isBoundary(text.slice(name.length));

/** The mentions with one entry for each user, without incomplete entries. */
function uniqueChatMentions(mentions: readonly ChatMessageMention[]): ChatMessageMention[] {
  const cleaned = mentions
    .map(({ userId, displayName, leagueId }) => ({
      userId: userId.trim(),
      displayName: oneLine(displayName),
      leagueId: leagueId.trim(),
    }))
    .filter((mention) => mention.userId && mention.displayName && mention.leagueId);
  return [...new Map(cleaned.map((mention) => [mention.userId, mention])).values()];
}

/** The mentions to store with a message: at most four, and only valid ones. */
export const normalizeMessageMentions = (
  mentions: readonly ChatMessageMention[],
  senderUserId: string,
  leagueIds: readonly string[],
): ChatMessageMention[] =>
  uniqueChatMentions(mentions)
    .filter(
      ({ userId, displayName, leagueId }) =>
        userId !== senderUserId &&
        userId.length <= longest.userId &&
        displayName.length <= longest.displayName &&
        leagueId.length <= longest.leagueId &&
        leagueIds.includes(leagueId),
    )
    .slice(0, mostMentions);

export function findMentionQuery(
  text: string,
  caret: number,
  knownMentions: readonly ChatMessageMention[] = [],
  allowMentionAll = false,
): MentionQuery | null {
  const end = Math.min(Math.max(caret, 0), text.length);
  const start = text.slice(0, end).lastIndexOf('@');
  if (start < 0 || !mayPrecede(text.charAt(start - 1))) return null;
  const typed = text.slice(start + 1, end);
  if (typed.length > longestQuery || !/^[\p{L}\p{M}\p{N} ._-]*$/u.test(withoutApostrophes(typed))) return null;
  const names = knownMentions.map(({ displayName }) => oneLine(displayName)).filter(Boolean);
  if (allowMentionAll) names.push('todos');
  if (names.some((name) => beginsWithName(typed, name))) return null;
  return { start, end, query: typed.trimStart() };
}

function insertWord(text: string, { start, end }: TextRange, inserted: string): { text: string; cursor: number } {
  const rest = text.slice(end);
  return {
    text: `${text.slice(0, start)}${inserted}${rest.startsWith(' ') ? '' : ' '}${rest}`,
    cursor: start + inserted.length + 1,
  };
}

export function insertMention(
  text: string,
  range: TextRange,
  member: ChatMessageMention,
  mentions: readonly ChatMessageMention[],
): MentionInsertion {
  const held = uniqueChatMentions(mentions);
  const [mention] = uniqueChatMentions([member]);
  const others = held.filter(({ userId }) => userId !== mention?.userId);
  if (!mention || others.length >= mostMentions) {
    return { text, cursor: range.end, mentions: held.slice(0, mostMentions) };
  }
  return { ...insertWord(text, range, `@${mention.displayName}`), mentions: [...others, mention] };
}

export const insertMentionAll = (text: string, range: TextRange): { text: string; cursor: number } =>
  insertWord(text, range, mentionOfAll);

/** Whether the text contains "@name" as a separate word. */
function containsMention(text: string, mention: string): boolean {
  const searched = text.toLowerCase();
  const wanted = mention.toLowerCase();
  for (let index = searched.indexOf(wanted); index >= 0; index = searched.indexOf(wanted, index + 1)) {
    const before = text.charAt(index - 1);
    if (mayPrecede(before) && isBoundary(text.slice(index + wanted.length))) return true;
  }
  return false;
}

/** Whether the text mentions all users. Ignores the names of mentioned players, who may be called "Todos". */
export const hasMentionAll = (text: string, mentions: readonly ChatMessageMention[] = []): boolean =>
  containsMention(
    mentions.reduce(
      (rest, { displayName }) => rest.replaceAll(`@${oneLine(displayName).toLowerCase()}`, ''),
      text.toLowerCase(),
    ),
    mentionOfAll,
  );

export const filterMentionsPresentInText = (
  text: string,
  mentions: readonly ChatMessageMention[],
): ChatMessageMention[] =>
  uniqueChatMentions(mentions)
    .filter(({ displayName }) => containsMention(withoutLonger(text, displayName, mentions), `@${displayName}`))
    .slice(0, mostMentions);

/** The text without mentions of longer names: "@João Silva (Joca)" must not also mention "João Silva". */
const withoutLonger = (text: string, name: string, mentions: readonly ChatMessageMention[]): string =>
  mentions
    .map(({ displayName }) => oneLine(displayName).toLowerCase())
    .filter((other) => other.length > name.length && other.startsWith(name.toLowerCase()))
    .reduce((rest, other) => rest.replaceAll(`@${other}`, '@'), text.toLowerCase());

export const normalizeMentionQuery = (query: string): string => foldName(query);
