import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { isFields, text, type FieldValue, type Fields } from '../documents/values';
import type { RecordWorld } from './record-world';
import { kindOf } from './changes';
import { devicesOf, levelOf, push } from './pushes';

/** Makes the mentions of new messages findable, and tells the devices of those who want to know. */
export function keepMessages(world: RecordWorld, draft: Draft, changes: readonly DocumentChange[]): void {
  const sent = changes.filter(({ path, before, after }) => !before && after && kindOf(path) === 'messages');
  if (sent.length === 0) return;
  const reachable = world.documents.list('users').filter(({ id }) => devicesOf(world, id).length > 0);
  for (const { path, after } of sent) {
    if (!after) continue;
    const { mentionRecipientKeys: claimed, ...message } = after.fields;
    const mentions = mentionsOf(message);
    const keys = new Set(mentions.map(({ leagueId, userId }) => `${text(leagueId).trim()}__${text(userId).trim()}`));
    if (keys.size > 0) draft.set(path, { ...message, mentionRecipientKeys: [...keys] });
    else if (claimed !== undefined) draft.set(path, message);
    pushMessage(world, draft, reachable, after.id, message, new Set(mentions.map(({ userId }) => userId)));
  }
}

const mentionsOf = ({ mentions }: Fields): Fields[] => (Array.isArray(mentions) ? mentions.filter(isFields) : []);

function pushMessage(
  world: RecordWorld,
  draft: Draft,
  reachable: readonly StoredDocument[],
  messageId: string,
  message: Fields,
  mentioned: ReadonlySet<FieldValue | undefined>,
): void {
  // Friendly matches tell of themselves.
  if (message['friendlyMatchId']) return;
  const channelId = text(message['channelId']);
  const isMatchEvent =
    draft.get(`chats/${channelId}`)?.fields['type'] === 'match' && message['notificationEvent'] === true;

  for (const { id: userId } of reachable) {
    if (userId === message['senderUserId']) continue;
    if (draft.get(`chatChannelMemberships/${channelId}__${userId}`)?.fields['canRead'] !== true) continue;
    const isMentioned = message['mentionAll'] === true || mentioned.has(userId);
    const level = levelOf(draft, userId, channelId);
    if (level === 'muted' || (level === 'mentions' && !isMentioned && !isMatchEvent)) continue;
    push(world, draft, userId, {
      kind: text(message['systemKind']) || (isMentioned ? 'chat_mention' : 'chat_message'),
      category: isMatchEvent ? 'match' : 'chat',
      targetType: 'chat',
      leagueId: text(message['leagueId']),
      channelId,
      messageId,
    });
  }
}
