import { isDeepStrictEqual } from 'node:util';

import { mapChatMessage } from '../../src/app/core/data/chat/chat-message.record';
import {
  applyRemovedChatMessageView,
  isRemovedChatMessage,
} from '../../src/app/domain/chat/messages/removed-message.rules';
import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { joined } from '../documents/search';
import { isFields, isSame, maps, text, texts, Timestamp, type FieldValue, type Fields } from '../documents/values';
import type { RecordWorld } from './record-world';
import { changesOf, createdIn } from './changes';
import { peopleOf } from './match-players';
import { pushMatchStep } from './match-pushes';
import { addToldApproval } from './older/older-messages';
import { pauseUser } from './pauses';
import { getsMessage } from './push-audience';
import { wordsOfMessage } from './push-words';
import { levelIn, push } from './pushes';
import { withNamesOfCards } from './step-names';
import { isOverLimit, type Limit } from './use-counts';

/** Adds mention keys to new messages, corrects author, date and names, and sends the pushes. */
export function keepMessages(draft: Draft, changes: readonly DocumentChange[], world: RecordWorld): void {
  for (const { id, path, fields } of createdIn(changes, 'messages')) {
    const { mentionRecipientKeys: claimed, ...sent } = fields;
    const signed = { ...sent, ...authorOf(draft, id, sent), ...dateOf(draft, id, sent) };
    const message = withCheckedNames(draft, signed);
    const mentions = mentionsOf(message);
    const keys = new Set(mentions.map(({ leagueId, userId }) => `${text(leagueId).trim()}__${text(userId).trim()}`));
    if (keys.size > 0) draft.set(path, { ...message, mentionRecipientKeys: [...keys] });
    else if (claimed !== undefined || !isDeepStrictEqual(message, sent)) draft.set(path, message);
    if (message['systemKind'] === 'match_result_confirmed') addToldApproval(draft, message);
    pushMessage(world, draft, id, message, new Set(mentions.map(({ userId }) => userId)));
    blockFlooding(draft, message);
  }
}

/** Replaces the words of removed messages where others have quoted them. */
export function keepQuotes(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { before, after } of changesOf(changes, 'messages', 'deletedAt', 'text')) {
    if (before && after) removeFromQuotes(draft, after);
  }
}

/** If the message was removed, its quotes say so, too. */
export function removeFromQuotes(draft: Draft, message: Pick<StoredDocument, 'id' | 'fields'>): void {
  if (!isRemovedChatMessage(mapChatMessage(message.id, message.fields))) return;
  for (const reply of draft.find('messages', { 'replyTo.messageId': message.id })) replaceQuote(draft, reply, message);
}

/** Corrects the quote of a message that was removed earlier. */
export function correctQuote(draft: Draft, reply: StoredDocument): void {
  const { replyTo } = reply.fields;
  const quoted = isFields(replyTo) ? draft.get(`messages/${text(replyTo['messageId'])}`) : undefined;
  if (quoted && isRemovedChatMessage(mapChatMessage(quoted.id, quoted.fields))) replaceQuote(draft, reply, quoted);
}

function replaceQuote(draft: Draft, { path, fields }: StoredDocument, removed: Pick<StoredDocument, 'id' | 'fields'>) {
  const { senderName, text: said } = applyRemovedChatMessageView(mapChatMessage(removed.id, removed.fields));
  const replyTo = { messageId: removed.id, senderName, text: said };
  if (isSame(fields['replyTo'], replyTo)) return;
  // Devices query for changes by `updatedAt`.
  draft.update(path, { replyTo, updatedAt: Timestamp.at(draft.now) });
}

/** Corrects the preview in the list of channels, if it shows this message. */
function correctPreview(draft: Draft, id: string, { channelId }: Fields, fields: Fields): void {
  const channel = draft.get(`chats/${text(channelId)}`);
  if (channel?.fields['lastMessageId'] === id) draft.update(channel.path, fields);
}

function withCheckedNames(draft: Draft, message: Fields): Fields {
  const checked = withNamesOfCards(draft, message);
  // Devices query for changes by `updatedAt`.
  return isSame(checked, message) ? message : { ...checked, updatedAt: Timestamp.at(draft.now) };
}

/** Returns the name of the user for whom the app has posted a system message. Older apps don't store this name. */
function authorOf(draft: Draft, id: string, message: Fields): Fields {
  const { kind, senderName, toldByName, senderUserId, friendlyMatchId } = message;
  // Messages about friendly matches come from the server, not from a user's app.
  if (kind !== 'system' || senderName !== 'Sistema' || toldByName || friendlyMatchId || !text(senderUserId)) return {};
  const name = text(draft.get(`users/${text(senderUserId)}`)?.fields['name']).trim();
  if (!name) return {};
  correctPreview(draft, id, message, { lastMessageSenderName: name });
  return { toldByName: name };
}

/**
 * Returns corrected dates if the sender's clock is ahead. Otherwise the message would stay the latest in the channel.
 */
function dateOf(draft: Draft, id: string, message: Fields): Fields {
  const { updatedAt } = message;
  const storedAt = updatedAt instanceof Timestamp ? updatedAt.toDate() : draft.now;
  const isAhead = (name: string) => timeOf(message[name]) > storedAt.getTime() + 60_000;
  const ahead = ['createdAt', 'sentAt'].filter(isAhead);
  if (ahead.length === 0) return {};
  const date = storedAt.toISOString();
  correctPreview(draft, id, message, { lastMessageAt: date });
  return Object.fromEntries(ahead.map((name) => [name, date]));
}

const timeOf = (value: FieldValue | undefined): number =>
  value instanceof Timestamp ? value.toDate().getTime() : typeof value === 'number' ? value : Date.parse(text(value));

/**
 * Blocks a user for an hour after about 300 messages in ten minutes. Counts only every tenth message of a channel, to
 * save writes. Ignores system messages of admins: changing a whole round posts messages in many channels at once.
 */
function blockFlooding(draft: Draft, { senderUserId, sequence, kind, leagueId }: Fields): void {
  if (Number(sequence) % 10 !== 0) return;
  const rights = draft.get(`rights/${text(senderUserId)}`)?.fields;
  if (!rights || (kind === 'system' && texts(rights['runsLeagueIds']).includes(text(leagueId)))) return;
  if (!isOverLimit(draft, `flood of ${text(senderUserId)}`, [{ most: 30, minutes: 10 }])) return;
  pauseUser(draft, text(senderUserId));
}

/** Drops reports above an hourly limit per user, because admins have to read each one. */
export function limitReports(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, fields } of createdIn(changes, 'chatMessageReports')) {
    const by = `reports of ${text(fields['reportedByUserId'])}`;
    if (isOverLimit(draft, by, [{ most: 50, minutes: 60 }])) draft.remove(path);
  }
}

/** Returns the message's mentions. Leaves out user ids with a slash, which would change the document path. */
const mentionsOf = ({ mentions }: Fields): Fields[] =>
  maps(mentions).filter(({ userId }) => !text(userId).includes('/'));

function pushMessage(
  world: RecordWorld,
  draft: Draft,
  messageId: string,
  message: Fields,
  mentioned: ReadonlySet<FieldValue | undefined>,
): void {
  // Friendly matches send their own notifications.
  if (message['friendlyMatchId']) return;
  const channelId = text(message['channelId']);
  const channel = draft.get(`chats/${channelId}`)?.fields;
  const match = channel?.['type'] === 'match' ? draft.get(`matches/${text(channel['matchId'])}`) : undefined;
  const before = world.pushes.length;
  if (match && message['kind'] === 'system') pushMatchStep(world, draft, match, messageId, message);
  else {
    const readers = { channelId, canRead: true };
    const isForAll = message['mentionAll'] === true;
    const rows =
      match || isForAll
        ? draft.find('chatChannelMemberships', readers)
        : joined(
            draft.find('chatChannelMemberships', { ...readers, level: 'all' }),
            [...mentioned].flatMap((userId) => draft.get(`chatChannelMemberships/${channelId}__${text(userId)}`) ?? []),
          );
    const players = match && peopleOf(match.fields);
    for (const { fields } of rows) {
      const userId = text(fields['userId']);
      if (userId === message['senderUserId'] || fields['canRead'] !== true) continue;
      const isMentioned = isForAll || mentioned.has(userId);
      if (!getsMessage({ level: levelIn(fields), isMentioned, player: players?.get(userId) })) continue;
      const kind = text(message['systemKind']) || (isMentioned ? 'chat_mention' : 'chat_message');
      const about = { leagueId: text(message['leagueId']), channelId, messageId };
      const words = wordsOfMessage(message, text(channel?.['title']), isMentioned);
      push(world, draft, userId, { ...about, kind, category: 'chat', targetType: 'chat' }, words);
    }
  }
  // Above the limit, the message is still delivered but sends no pushes.
  if (world.pushes.length > before && isOverLimit(draft, ...pushLimitsOf(message))) world.pushes.length = before;
}

/**
 * Returns the key and the limits for counting the pushes of a message. System messages are counted per channel, because
 * an admin may change a whole round at once.
 */
const pushLimitsOf = ({ kind, senderUserId, channelId }: Fields): [by: string, limits: readonly Limit[]] =>
  kind === 'system'
    ? [`news of ${text(senderUserId)} in ${text(channelId)}`, [{ most: 20, minutes: 15 }]]
    : [
        `messages of ${text(senderUserId)}`,
        [
          { most: 30, minutes: 1 },
          { most: 300, minutes: 60 },
        ],
      ];
