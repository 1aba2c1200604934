import { mapChatMessage } from '../../src/app/core/data/chat/chat-message.record';
import { timeOfChatMessage } from '../../src/app/core/data/chat/chat-order';
import type { Draft, StoredDocument } from '../documents/documents';
import { joined } from '../documents/search';
import { isFields, isSame, storedRecord, text, texts, Timestamp, withField, type Fields } from '../documents/values';
import { leaguesOfChannel } from '../rules/roles';

/** How many messages get their number in one commit. */
const mostAtOnce = 1000;

/**
 * Numbers the messages of channels from before the numbering, and marks them as read. Returns whether some are left for
 * another commit. Until a channel is complete, nobody can write in it.
 */
export function numberMessages(draft: Draft, channels: readonly StoredDocument[]): boolean {
  let room = mostAtOnce;
  for (const { id, path, fields: channel } of channels) {
    const { chatSchemaVersion, counterEpoch: epoch, messageCount } = channel;
    if (chatSchemaVersion === 2 && text(epoch) && typeof messageCount === 'number') continue;
    const messages = messagesIn(draft, id, channel);
    const readers = draft.find('chatChannelMemberships', { channelId: id });
    // One channel after the other: together, their messages may not fit into the memory.
    if (!draft.isSettled) return true;
    for (const [index, message] of messages.entries()) {
      const fields = numbered(message, index + 1, id, leaguesOfChannel(channel));
      if (isSame(message.fields, fields)) continue;
      if (room === 0) return true;
      room -= 1;
      draft.set(message.path, fields);
    }
    const counterEpoch = draft.newId();
    const count = { counterEpoch, messageCount: messages.length };
    draft.set(path, { ...channel, chatSchemaVersion: 2, ...count, messageCountUpdatedAt: Timestamp.at(draft.now) });
    const readAt = draft.now.toISOString();
    for (const { fields } of readers) {
      const userId = text(fields['userId']);
      const read = { schemaVersion: 2, leagueId: text(channel['leagueId']), channelId: id, userId, counterEpoch };
      const times = { readCount: messages.length, lastReadAt: readAt, updatedAt: readAt };
      draft.set(`chatReadStates/${id}__${userId}`, { ...read, ...times });
    }
  }
  return false;
}

/** The messages of a channel, oldest first. The oldest ones don't store their channel, only where it belongs. */
function messagesIn(draft: Draft, channelId: string, channel: Fields): StoredDocument[] {
  const { type, leagueId = '', divisionId = '', matchId = '' } = channel;
  const near = {
    leagueId: text(leagueId),
    channel: text(type) || 'global',
    ...(type === 'match' && { matchId: text(matchId) }),
    ...(type === 'division' && { divisionId: text(divisionId) }),
  };
  const isNear = mapChatMessage('', near).channelId === channelId;
  return joined(draft.find('messages', { channelId }), isNear ? draft.find('messages', near) : [])
    .map((message) => ({ message, read: mapChatMessage(message.id, message.fields) }))
    .filter(({ read }) => read.channelId === channelId)
    .sort((a, b) => timeOfChatMessage(a.read) - timeOfChatMessage(b.read))
    .map(({ message }) => message);
}

function numbered({ id, fields }: StoredDocument, sequence: number, channelId: string, leagueIds: string[]): Fields {
  const message = mapChatMessage(id, fields);
  const { createdAt, sentAt, kind, systemKind, step, reactions = [] } = message;
  const time = Timestamp.at(new Date(timeOfChatMessage(message)));
  return {
    firestoreCreatedAt: time,
    updatedAt: time,
    reactionsByUser: Object.fromEntries(reactions.map((reaction) => [reaction.userId, storedRecord(reaction)])),
    ...fields,
    schemaVersion: 2,
    channelId,
    channelLeagueIds: leagueIds,
    sequence,
    createdAt,
    sentAt,
    countsTowardUnread: true,
    notificationEvent: kind === 'system' && systemKind !== undefined,
    ...(step && { step: storedRecord(step) }),
  };
}

/**
 * Adds the approvals of a submitted result that are only in the match's chat. Older apps don't store them in the match,
 * and access rules count only those.
 */
export function addToldApprovals(draft: Draft, matchId: string, channelId: string): void {
  const match = matchId ? draft.get(`matches/${matchId}`) : undefined;
  const { status, people, workflowMeta: workflow } = match?.fields ?? {};
  if (!match || status !== 'submitted' || !isFields(workflow) || !isFields(people)) return;
  const known = texts(workflow['approvedByUserIds']);
  const told = draft.find('messages', { channelId, systemKind: 'match_result_confirmed' }).flatMap(({ id, fields }) => {
    const { step, createdAt, senderUserId = '' } = mapChatMessage(id, fields);
    const isApproval = step?.happened === 'result_approved' && createdAt >= text(workflow['submittedAt']);
    const player = people[senderUserId];
    const mayApprove =
      isFields(player) && player['isReplaced'] !== true && senderUserId !== workflow['submittedByUserId'];
    return isApproval && mayApprove && !known.includes(senderUserId) ? senderUserId : [];
  });
  const approvedByUserIds = [...known, ...new Set(told)];
  if (told.length > 0)
    draft.set(match.path, withField(match.fields, ['workflowMeta', 'approvedByUserIds'], approvedByUserIds));
}
