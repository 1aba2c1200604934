import { isDeepStrictEqual } from 'node:util';

import type { DocumentChange, Draft } from '../documents/documents';
import { joined } from '../documents/search';
import { isFields, text, texts, Timestamp, type FieldValue, type Fields } from '../documents/values';
import type { RecordWorld } from './record-world';
import { kindOf } from './changes';
import { wordsOfMessage } from './push-words';
import { push } from './pushes';
import { isTooMuch, type Limit } from './use-counts';

/** Makes the mentions of new messages findable, and tells the devices of those who want to know. */
export function keepMessages(world: RecordWorld, draft: Draft, changes: readonly DocumentChange[]): void {
  const fresh = changes.filter(({ path, before, after }) => !before && after && kindOf(path) === 'messages');
  if (fresh.length === 0) return;
  for (const { path, after } of fresh) {
    if (!after) continue;
    const { mentionRecipientKeys: claimed, ...sent } = after.fields;
    const message = { ...sent, ...tellerOf(draft, after.id, sent), ...dateOf(draft, after.id, sent) };
    const mentions = mentionsOf(message);
    const keys = new Set(mentions.map(({ leagueId, userId }) => `${text(leagueId).trim()}__${text(userId).trim()}`));
    if (keys.size > 0) draft.set(path, { ...message, mentionRecipientKeys: [...keys] });
    else if (claimed !== undefined || !isDeepStrictEqual(message, sent)) draft.set(path, message);
    pushMessage(world, draft, after.id, message, new Set(mentions.map(({ userId }) => userId)));
    stopFlood(draft, message);
  }
}

/** For whom the app speaks. Older apps don't say so, in the message or in the list of channels. */
function tellerOf(draft: Draft, id: string, message: Fields): Fields {
  const { kind, senderName, toldByName, senderUserId, channelId, friendlyMatchId } = message;
  // The server itself tells of friendly matches.
  if (kind !== 'system' || senderName !== 'Sistema' || toldByName || friendlyMatchId || !text(senderUserId)) return {};
  const name = text(draft.get(`users/${text(senderUserId)}`)?.fields['name']).trim();
  if (!name) return {};
  const channel = `chats/${text(channelId)}`;
  if (draft.get(channel)?.fields['lastMessageId'] === id) draft.update(channel, { lastMessageSenderName: name });
  return { toldByName: name };
}

/** Of devices that are ahead of their time: else their words would stay below all that others answer, for days. */
function dateOf(draft: Draft, id: string, message: Fields): Fields {
  const { updatedAt, channelId } = message;
  const storedAt = updatedAt instanceof Timestamp ? updatedAt.toDate() : draft.now;
  const isAhead = (name: string) => timeOf(message[name]) > storedAt.getTime() + 60_000;
  const ahead = ['createdAt', 'sentAt'].filter(isAhead);
  if (ahead.length === 0) return {};
  const date = storedAt.toISOString();
  const channel = `chats/${text(channelId)}`;
  if (draft.get(channel)?.fields['lastMessageId'] === id) draft.update(channel, { lastMessageAt: date });
  return Object.fromEntries(ahead.map((name) => [name, date]));
}
/** In each form in which the app reads one. */
const timeOf = (value: FieldValue | undefined): number =>
  value instanceof Timestamp ? value.toDate().getTime() : typeof value === 'number' ? value : Date.parse(text(value));

/**
 * Whoever sends hundreds in a few minutes has to rest for an hour. One message in ten is counted: that costs nearly
 * nothing. What the app tells for an admin isn't: the news of a whole round may all be the tenth of their channels.
 */
function stopFlood(draft: Draft, { senderUserId, sequence, kind, leagueId }: Fields): void {
  if (Number(sequence) % 10 !== 0) return;
  const row = `rights/${text(senderUserId)}`;
  const rights = draft.get(row)?.fields;
  if (!rights || (kind === 'system' && texts(rights['runsLeagueIds']).includes(text(leagueId)))) return;
  if (!isTooMuch(draft, `flood of ${text(senderUserId)}`, [{ most: 30, minutes: 10 }])) return;
  draft.update(row, { quietUntil: Timestamp.at(new Date(draft.now.getTime() + 3_600_000)) });
}

/** Admins have to look at each report: nobody hands in hundreds. */
export function dropFloodOfReports(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, before, after } of changes) {
    if (before || !after || kindOf(path) !== 'chatMessageReports') continue;
    const by = `reports of ${text(after.fields['reportedByUserId'])}`;
    if (isTooMuch(draft, by, [{ most: 50, minutes: 60 }])) draft.remove(path);
  }
}

/** An id becomes part of a path, and must not lead anywhere else. */
const mentionsOf = ({ mentions }: Fields): Fields[] =>
  (Array.isArray(mentions) ? mentions.filter(isFields) : []).filter(({ userId }) => !text(userId).includes('/'));

function pushMessage(
  world: RecordWorld,
  draft: Draft,
  messageId: string,
  message: Fields,
  mentioned: ReadonlySet<FieldValue | undefined>,
): void {
  // Friendly matches tell of themselves.
  if (message['friendlyMatchId']) return;
  const channelId = text(message['channelId']);
  const channel = draft.get(`chats/${channelId}`)?.fields;
  const isMatchEvent = channel?.['type'] === 'match' && message['notificationEvent'] === true;

  const readers = { channelId, canRead: true };
  const rows =
    isMatchEvent || message['mentionAll'] === true
      ? draft.find('chatChannelMemberships', readers)
      : joined(
          draft.find('chatChannelMemberships', { ...readers, level: 'all' }),
          [...mentioned].flatMap((userId) => draft.get(`chatChannelMemberships/${channelId}__${text(userId)}`) ?? []),
        );
  const before = world.pushes.length;
  for (const { fields } of rows) {
    const userId = text(fields['userId']);
    if (userId === message['senderUserId'] || fields['canRead'] !== true) continue;
    const isMentioned = message['mentionAll'] === true || mentioned.has(userId);
    if (fields['level'] === 'muted') continue;
    const target = {
      kind: text(message['systemKind']) || (isMentioned ? 'chat_mention' : 'chat_message'),
      category: isMatchEvent ? 'match' : 'chat',
      targetType: 'chat',
      leagueId: text(message['leagueId']),
      channelId,
      messageId,
    } as const;
    push(world, draft, userId, target, wordsOfMessage(message, text(channel?.['title']), isMentioned));
  }
  // Whoever writes on and on is read as ever, but the phones of the others stay quiet.
  if (world.pushes.length > before && isTooMuch(draft, ...callsOf(message))) world.pushes.length = before;
}

/** What the app tells of somebody's doings is counted by match: an admin may change a whole round at once. */
const callsOf = ({ kind, senderUserId, channelId }: Fields): [by: string, limits: readonly Limit[]] =>
  kind === 'system'
    ? [`news of ${text(senderUserId)} in ${text(channelId)}`, [{ most: 20, minutes: 15 }]]
    : [
        `messages of ${text(senderUserId)}`,
        [
          { most: 30, minutes: 1 },
          { most: 300, minutes: 60 },
        ],
      ];
