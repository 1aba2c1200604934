import { nowText } from '../../tools/time';
import { channelPath } from '../chat/chat-channel.writes';
import type { ChatChannel } from '../chat/chat-channel.record';
import type { ChatMessage } from '../chat/chat-message.record';
import { messagePath, putMessage, type SentChatMessage } from '../chat/chat-message.writes';
import { toNonNegativeInteger } from '../chat/chat-payloads';
import { fieldDeletion, type DocumentTransaction, type StoredDocument, type StoredFields } from '../document';
import type { DocumentStore } from '../document-store';
import { fieldsOf, list, longAgo } from '../stored-values';
import { merge } from '../write-values';
import { mapMatch, mapMatchSubstitution, type Match } from './match.record';
import { matchPath, matchPayload, substitutionPayload } from './match.writes';
import { leagueRefusals } from '../leagues/league-refusals.texts';
import { Refusal } from '../../connection/refusal';

/** The fields that an action means, over the match as it is stored at that moment; throws when it can't hold there. */
type MatchChange = (stored: Match) => Partial<Match>;

/** A message with an id that follows from what it tells: it exists once, whoever sends it and however often. */
export interface ChannelNews {
  readonly channel: ChatChannel;
  readonly message: ChatMessage;
  /** Only to begin a channel in which nobody has written yet. */
  readonly isFirst?: boolean;
  /** Closes the channel behind the message. */
  readonly archivedByUserId?: string;
}

/** What the match's channel is told in the same moment as the match changes, so that both tell one story. */
export interface NewsToStore {
  readonly channelId: string;
  readonly of: (changed: Match) => ChannelNews | undefined;
}

interface ChangedMatch {
  readonly match: Match;
  readonly sent?: SentChatMessage;
}

export const matchChangeWrites = (store: DocumentStore) => ({
  async changeMatch(matchId: string, change: MatchChange, news?: NewsToStore): Promise<ChangedMatch> {
    try {
      return await changeInTransaction(store, matchId, change, news);
    } catch (error) {
      // Who may not write in the channel may still settle the match.
      if (!news || (error as { code?: unknown }).code !== 'permission-denied') throw error;
      return changeInTransaction(store, matchId, change);
    }
  },

  /** Answers nothing when the channel knows it already, is closed or is not there. */
  tellOnce: (news: ChannelNews): Promise<SentChatMessage | undefined> =>
    store.transaction(async (transaction) => {
      const channel = await transaction.read(channelPath(news.channel.id));
      const tell = await prepareNews(transaction, news, channel, true);
      return tell?.();
    }),
});

async function changeInTransaction(
  store: DocumentStore,
  matchId: string,
  change: MatchChange,
  news?: NewsToStore,
): Promise<ChangedMatch> {
  let attempts = 0;
  return store.transaction(async (transaction) => {
    const isFirstAttempt = attempts++ === 0;
    const [found, channel] = await Promise.all([
      transaction.read(matchPath(matchId)),
      news && transaction.read(channelPath(news.channelId)),
    ]);
    if (!found) throw new Refusal(leagueRefusals, 'matchMissing');
    const stored = mapMatch(matchId, found.fields);
    const changes = differences(stored, change(stored));
    const match = changedMatch(stored, changes);
    const told = news?.of(match);
    const hasChanged = Object.keys(changes).length > 0;
    // What a change tells is as new as the change, unless an attempt whose answer was lost has stored both.
    const tell = told && (await prepareNews(transaction, told, channel, !hasChanged || !isFirstAttempt));
    if (hasChanged) {
      const fields = withOthersAsStored(changedMatchFields(match, changes), found.fields, stored, match);
      transaction.apply(merge(matchPath(matchId), fields));
    }
    return { match, sent: tell?.() };
  });
}

/** The fields that `wanted` has otherwise. */
export function differences(match: Match, wanted: Partial<Match>): Partial<Match> {
  const isNew = ([name, value]: [string, unknown]) =>
    JSON.stringify(value) !== JSON.stringify(match[name as keyof Match]);
  return Object.fromEntries(Object.entries(wanted).filter(isNew));
}

/**
 * The match as it will be. It counts as a moment later than the one that it comes from, and as earlier than all that the
 * server will say of it: so no copy from before takes its place, whatever the device's clock says.
 */
export function changedMatch(match: Match, changes: Partial<Match>): Match {
  const isChange = Object.keys(changes).length > 0;
  const updatedAt = new Date(Date.parse(match.updatedAt ?? longAgo) + 1).toISOString();
  return { ...match, ...changes, ...(isChange && { updatedAt }) };
}

/** Only the fields that `changes` names, as the match has them now. */
export function changedMatchFields(match: Match, changes: Partial<Match>): StoredFields {
  const whole = matchPayload(match, { deleteEmptySchedule: true });
  return Object.fromEntries([...Object.keys(changes), 'updatedAt'].map((name) => [name, whole[name]]));
}

/**
 * What the change leaves alone goes back as it stands there, in whatever form: access rules refuse whoever changes what
 * others have asked for or said, also if only by writing it as this app would.
 */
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

/** Reads what is left to read; the answer writes. */
async function prepareNews(
  transaction: DocumentTransaction,
  { channel, message, isFirst, archivedByUserId }: ChannelNews,
  stored: StoredDocument | undefined,
  mayBeTold: boolean,
): Promise<(() => SentChatMessage) | undefined> {
  if (!stored || stored.fields['status'] === 'archived' || stored.fields['chatSchemaVersion'] !== 2) return undefined;
  if (isFirst && toNonNegativeInteger(stored.fields['messageCount']) > 0) return undefined;
  if (mayBeTold && (await transaction.read(messagePath(message.id)))) return undefined;
  const now = nowText();
  const closing = archivedByUserId
    ? { status: 'archived', archivedAt: now, archivedByUserId, updatedAt: now }
    : undefined;
  return () => {
    const sent = putMessage(transaction, message, channel, stored.fields, closing);
    return closing ? { ...sent, channel: { ...sent.channel, ...closing, status: 'archived' } } : sent;
  };
}
