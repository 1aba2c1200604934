import { failureText } from '../../connection/failure-text';
import { isConnectionLost } from '../../connection/retries';
import { latestFirst } from '../../language/text-order';
import { collectionNames, documentIds } from '../collections';
import type { DocumentQuery, Filter, StoredDocument, Unsubscribe } from '../document';
import { lastAnswers } from '../last-answers';
import { idGroups, matching, mostFieldValues, type RecordReader, type RecordView } from '../record-reader';
import { mapChatMessageReport } from './chat-message-report.record';
import { buildChatMentionRecipientKey, mapChatMessage, type ChatMessage } from './chat-message.record';
import { mapChatModerationLog } from './chat-moderation-log.record';
import { compareChatMessages, mergeAndLimitMessages } from './chat-order';

const { chatMessageReports, chatModerationLogs, messages } = collectionNames;

export const chatMessageReads = ({ all, once, live, followAll }: RecordReader) => ({
  getLatestMessagesForChannel: once(latestMessages),
  /**
   * Calls `found` at once with the messages cached on the device, if `numbering` and `count` show they are valid. After
   * that, a lost connection is no error.
   */
  listenLatestMessagesForChannel(
    channelId: string,
    limit: number,
    found: (messages: ChatMessage[], isCached?: true) => void,
    failed: (message: string) => void,
    numbering = '',
    count = Infinity,
  ): Unsubscribe {
    // A channel that was recreated with the same id has another numbering.
    const name = `${messages}/${channelId} ${numbering}`;
    const cached = messagesIn(lastAnswers.latest(name) ?? []);
    // The cached page may include messages of a deleted channel with the same id. Their numbers can exceed `count`.
    const isOfEarlierChannel = cached.some(({ sequence = 0 }) => sequence > count);
    const isShown = cached.length > 0 && !isOfEarlierChannel;
    if (isShown) found(cached, true);
    const { queries } = latestMessages(channelId, limit);
    return followAll({ queries, map: (id, fields): StoredDocument => ({ id, fields }) })(
      (page) => {
        if (numbering) lastAnswers.write(name, page);
        found(messagesIn(page));
      },
      (error) => {
        if (!isShown || !isConnectionLost(error)) failed(failureText(error));
      },
    );
  },
  /** Follows changes of the messages up to a number, such as reactions and deletions, from a time on. */
  listenChangedMessagesForChannel: live(changedMessages),
  getMessagesForChannelBefore: once(messagesBefore),

  getRecentNotificationMessagesForChannels: once(notifications),
  listenNotificationMessagesForChannels: live(notifications),
  /** No page calls this. */
  getRecentMentionMessagesForUser: once(mentions),
  /** No page calls this. */
  listenMessageChunks: live(messageChunks),
  listenMentionMessagesForUser: live(mentions),
  listenMentionAllMessagesForChannels: live(mentionsOfAll),

  getChatModerationLogsForLeague: (leagueId: string) =>
    all(matching(chatModerationLogs, { leagueId }), mapChatModerationLog, latestFirst('deletedAt')),
  getChatMessageReportsForLeague: (leagueId: string) =>
    all(matching(chatMessageReports, { leagueId }), mapChatMessageReport, latestFirst('createdAt')),
  getOpenChatMessageReportsForLeague: (leagueId: string) =>
    all(matching(chatMessageReports, { leagueId, status: 'open' }), mapChatMessageReport),
});

const oldestFirst = (found: ChatMessage[]): ChatMessage[] => found.sort(compareChatMessages);
const messagesIn = (page: readonly StoredDocument[]): ChatMessage[] =>
  oldestFirst(page.map(({ id, fields }) => mapChatMessage(id, fields)));

/** A query for the newest messages of a channel. All numbered messages have `countsTowardUnread`, also read ones. */
const newestOf = (channelId: string, limit: number): DocumentQuery => ({
  ...matching(messages, { channelId, countsTowardUnread: true }),
  orderBy: [
    ['sequence', 'desc'],
    ['createdAt', 'desc'],
  ],
  limit: atLeastOne(limit),
});

const latestMessages = (channelId: string, limit: number): RecordView<ChatMessage> => ({
  queries: channelId.trim() ? [newestOf(channelId, limit)] : [],
  map: mapChatMessage,
  shape: oldestFirst,
});

const changedMessages = (
  channelId: string,
  limit: number,
  upTo: number,
  since: string | undefined,
): RecordView<ChatMessage> => ({
  queries: [
    {
      ...matching(
        messages,
        { channelId, countsTowardUnread: true },
        ['sequence', '<=', upTo],
        ...(since ? [['updatedAt', '>', new Date(since)] as const] : []),
      ),
      orderBy: [['updatedAt', 'desc']],
      limit,
    },
  ],
  map: mapChatMessage,
  shape: oldestFirst,
});

function messagesBefore(channelId: string, messageId: string, limit: number): RecordView<ChatMessage> {
  const after = messageId.trim() && `${messages}/${documentIds.message(messageId.trim())}`;
  return { queries: after ? [{ ...newestOf(channelId, limit), after }] : [], map: mapChatMessage, shape: oldestFirst };
}

const atLeastOne = (limit: number): number => Math.max(1, limit);

/**
 * The newest messages of these channels. For club admins, the access rules read no document per channel, so one query
 * can cover more channels.
 */
const newestInChannels = (
  channelIds: readonly string[],
  limit: number,
  isClubAdmin: boolean | undefined,
  ...filters: readonly Filter[]
): Required<RecordView<ChatMessage>> => ({
  queries: idGroups(channelIds, isClubAdmin ? mostFieldValues : undefined).map((ids) => ({
    ...matching(messages, {}, ['channelId', 'in', ids], ...filters),
    orderBy: [['firestoreCreatedAt', 'desc']],
    limit: atLeastOne(limit),
  })),
  map: mapChatMessage,
  shape: (found) => mergeAndLimitMessages(found, limit),
});

/** The newest messages that match the filters. `isWanted` filters the result, so there may be fewer than `limit`. */
function messageChunks(
  channelIds: readonly string[],
  limit: number,
  filters: readonly Filter[] = [],
  isWanted: (message: ChatMessage) => boolean = () => true,
): RecordView<ChatMessage> {
  const { shape, ...view } = newestInChannels(channelIds, limit, undefined, ...filters);
  return { ...view, shape: (found) => shape(found).filter(isWanted) };
}

/** The newest system messages that report a step of a match. Leaves out absences and new channels, first by name. */
const notifications = (channelIds: readonly string[], limit: number, isClubAdmin?: boolean): RecordView<ChatMessage> =>
  newestInChannels(
    channelIds,
    limit,
    isClubAdmin,
    ['notificationEvent', '==', true],
    ['step.happened', '>', 'chat_begun'],
  );

/** Changes a view so that it drops deleted messages before it limits the merged results. */
const withoutDeleted = ({ shape, ...view }: Required<RecordView<ChatMessage>>): RecordView<ChatMessage> => ({
  ...view,
  shape: (found) => shape(found.filter(({ deletedAt }) => !deletedAt)),
});

function mentions(
  leagueId: string,
  userId: string,
  channelIds: readonly string[],
  limit: number,
  isClubAdmin?: boolean,
): RecordView<ChatMessage> {
  const key = buildChatMentionRecipientKey(leagueId, userId);
  return withoutDeleted(
    newestInChannels(key ? channelIds : [], limit, isClubAdmin, ['mentionRecipientKeys', 'array-contains', key]),
  );
}

const mentionsOfAll = (channelIds: readonly string[], limit: number, isClubAdmin?: boolean): RecordView<ChatMessage> =>
  withoutDeleted(newestInChannels(channelIds, limit, isClubAdmin, ['mentionAll', '==', true]));
