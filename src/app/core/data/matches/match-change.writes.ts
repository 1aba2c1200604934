import { nowText } from '../../tools/time';
import { channelPath } from '../chat/chat-channel.writes';
import type { ChatChannel } from '../chat/chat-channel.record';
import type { ChatMessage } from '../chat/chat-message.record';
import { messagePath, putMessage, readStateOfSender } from '../chat/chat-message.writes';
import { fieldDeletion, type DocumentTransaction, type StoredDocument, type StoredFields } from '../document';
import type { DocumentStore } from '../document-store';
import { fieldsOf, list, longAgo } from '../stored-values';
import { merge } from '../write-values';
import { mapMatch, mapMatchSubstitution, type Match } from './match.record';
import { matchPath, matchPayload, substitutionPayload } from './match.writes';
import { leagueRefusals } from '../leagues/league-refusals.texts';
import { codeOf } from '../../connection/failure.rules';
import { Refusal } from '../../connection/refusal';

/** Returns the fields to change in the stored match. Throws if the change is no longer possible. */
type MatchChange = (stored: Match) => Partial<Match>;

/** A system message. Its id is derived from its content, so that sending it again has no effect. */
export interface ChannelNews {
  readonly channel: ChatChannel;
  readonly message: ChatMessage;
  /** Send the message only if the channel has none yet. */
  readonly isFirst?: boolean;
  /** Archives the channel after the message. */
  readonly archivedByUserId?: string;
}

/** The message for the channel of the match, stored in the same transaction as the match. */
export interface NewsToStore {
  readonly channelId: string;
  readonly of: (changed: Match) => ChannelNews | undefined;
  /** Called once the message is stored. */
  readonly whenTold?: () => void;
}

export const matchChangeWrites = (store: DocumentStore) => ({
  async changeMatch(matchId: string, change: MatchChange, news?: NewsToStore): Promise<Match> {
    try {
      return await changeInTransaction(store, matchId, change, news);
    } catch (error) {
      // The user may change the match but not write in the channel: retry without the message.
      if (!news || codeOf(error) !== 'permission-denied') throw error;
      return changeInTransaction(store, matchId, change);
    }
  },

  /** Sends the message. Returns false if it is stored already, or if the channel is archived or missing. */
  tellOnce: (news: ChannelNews): Promise<boolean> =>
    store.transaction(async (transaction) => {
      const channel = await transaction.read(channelPath(news.channel.id));
      const write = await prepareNews(transaction, news, channel, true);
      write?.();
      return write !== undefined;
    }),
});

async function changeInTransaction(
  store: DocumentStore,
  matchId: string,
  change: MatchChange,
  news?: NewsToStore,
): Promise<Match> {
  let attempts = 0;
  const { match, isTold } = await store.transaction(async (transaction) => {
    const isFirstAttempt = attempts++ === 0;
    const [found, channel] = await Promise.all([
      transaction.read(matchPath(matchId)),
      news && transaction.read(channelPath(news.channelId)),
    ]);
    if (!found) throw new Refusal(leagueRefusals, 'matchMissing');
    const stored = mapMatch(matchId, found.fields);
    const changes = differences(stored, change(stored));
    const match = changedMatch(stored, changes);
    const newMessage = news?.of(match);
    const hasChanged = Object.keys(changes).length > 0;
    // To save a read, look for a stored message only if the match is unchanged, or if this is a retry.
    const write = newMessage && (await prepareNews(transaction, newMessage, channel, !hasChanged || !isFirstAttempt));
    if (hasChanged) {
      const fields = withOthersAsStored(changedMatchFields(match, changes), found.fields, stored, match);
      transaction.apply(merge(matchPath(matchId), fields));
    }
    write?.();
    return { match, isTold: write !== undefined };
  });
  if (isTold) news?.whenTold?.();
  return match;
}

/** The fields of `wanted` that differ from those of the match. */
export function differences(match: Match, wanted: Partial<Match>): Partial<Match> {
  const isNew = ([name, value]: [string, unknown]) =>
    JSON.stringify(value) !== JSON.stringify(match[name as keyof Match]);
  return Object.fromEntries(Object.entries(wanted).filter(isNew));
}

/**
 * Returns the match with the changes. Its `updatedAt` is one millisecond later than stored: newer than earlier copies,
 * but older than the server's next version.
 */
export function changedMatch(match: Match, changes: Partial<Match>): Match {
  const isChange = Object.keys(changes).length > 0;
  const updatedAt = new Date(Date.parse(match.updatedAt ?? longAgo) + 1).toISOString();
  return { ...match, ...changes, ...(isChange && { updatedAt }) };
}

/** The fields to write for `changes`. Their values come from `match`, which already has the changes. */
export function changedMatchFields(match: Match, changes: Partial<Match>): StoredFields {
  const whole = matchPayload(match, { deleteEmptySchedule: true });
  return Object.fromEntries([...Object.keys(changes), 'updatedAt'].map((name) => [name, whole[name]]));
}

/** Keeps the stored format of unchanged values: access rules deny any change to the entries of other users. */
function withOthersAsStored(fields: StoredFields, found: StoredFields, before: Match, after: Match): StoredFields {
  const { workflowMeta, substitutions } = fields;
  const workflow = fieldsOf(found['workflowMeta']);
  const asStored = ([name, value]: [string, unknown]) => {
    const of = ({ workflowMeta: meta }: Match) => JSON.stringify(meta?.[name as keyof typeof meta]);
    return [name, of(before) === of(after) ? (workflow?.[name] ?? fieldDeletion) : value];
  };
  return {
    ...fields,
    ...(fieldsOf(workflowMeta) && { workflowMeta: Object.fromEntries(Object.entries(workflowMeta!).map(asStored)) }),
    ...(Array.isArray(substitutions) && { substitutions: requestsOver(list(found['substitutions']), substitutions) }),
  };
}

function requestsOver(stored: readonly unknown[], wanted: readonly unknown[]): readonly unknown[] {
  const known = stored.map((request) => {
    const read = mapMatchSubstitution(fieldsOf(request) ?? {});
    return { request, written: read && JSON.stringify(substitutionPayload(read)) };
  });
  const unreadable = known.filter(({ written }) => written === undefined).map(({ request }) => request);
  const asStored = (one: unknown) => known.find(({ written }) => written === JSON.stringify(one))?.request ?? one;
  return [...unreadable, ...wanted.map(asStored)];
}

/**
 * Does the remaining reads, which must come before the first write. Returns the function that writes the message, or
 * undefined if it must not be sent.
 */
async function prepareNews(
  transaction: DocumentTransaction,
  { channel, message, isFirst, archivedByUserId }: ChannelNews,
  stored: StoredDocument | undefined,
  mayBeStored: boolean,
): Promise<(() => void) | undefined> {
  if (!stored || stored.fields['status'] === 'archived' || stored.fields['chatSchemaVersion'] !== 2) return undefined;
  if (isFirst && stored.fields['lastMessageAt']) return undefined;
  const [earlier, readState] = await Promise.all([
    mayBeStored ? transaction.read(messagePath(message.id)) : undefined,
    readStateOfSender(transaction, message),
  ]);
  if (earlier) return undefined;
  const now = nowText();
  const closing = archivedByUserId
    ? { status: 'archived', archivedAt: now, archivedByUserId, updatedAt: now }
    : undefined;
  return () => void putMessage(transaction, message, channel, stored.fields, readState, closing);
}
