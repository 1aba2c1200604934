import { mapChatMessage } from '../../../src/app/core/data/chat/chat-message.record';
import { timeOfChatMessage } from '../../../src/app/core/data/chat/chat-order';
import type { Draft } from '../../documents/documents';
import { isFields, storedRecord, text, texts, Timestamp, withField, type Fields } from '../../documents/values';
import { stepInText } from './earlier-steps.rules';

/**
 * Adds the fields that an older message lacks. Its number is 0: it comes before all numbered messages, and counts as
 * read.
 */
export function completeMessage(stored: Fields): Fields {
  const message = mapChatMessage('', stored);
  const { channelId, createdAt, sentAt, kind, systemKind, reactions = [] } = message;
  const told = kind === 'system' && !stored['step'] ? stepInText(systemKind, message.text) : undefined;
  const step: Fields = told ? { step: storedRecord(told) } : {};
  if (stored['schemaVersion'] === 2) return step;
  const time = Timestamp.at(new Date(timeOfChatMessage(message)));
  return {
    firestoreCreatedAt: time,
    updatedAt: time,
    ...(reactions.length > 0 && {
      reactionsByUser: Object.fromEntries(reactions.map((reaction) => [reaction.userId, storedRecord(reaction)])),
    }),
    sequence: 0,
    notificationEvent: kind === 'system' && systemKind !== undefined,
    ...stored,
    ...step,
    ...{ schemaVersion: 2, channelId, createdAt, sentAt, countsTowardUnread: true },
  };
}

/**
 * Adds the approval of a submitted result to the match. Older apps only tell it in the chat, and access rules count only
 * those in the match.
 */
export function addToldApproval(draft: Draft, stored: Fields): void {
  const { step, createdAt, matchId, senderUserId = '' } = mapChatMessage('', stored);
  const match = step?.happened === 'result_approved' && matchId ? draft.get(`matches/${matchId}`) : undefined;
  const { status, people, workflowMeta: workflow } = match?.fields ?? {};
  if (!match || status !== 'submitted' || !isFields(workflow) || !isFields(people)) return;
  const known = texts(workflow['approvedByUserIds']);
  const player = people[senderUserId];
  const mayApprove =
    isFields(player) && player['isReplaced'] !== true && senderUserId !== workflow['submittedByUserId'];
  const submittedAt = text(workflow['submittedAt']);
  // The approval can belong to an earlier result. Only the oldest apps don't name it: then the phone's clock decides.
  const isAbout = step?.about ? step.about === submittedAt : createdAt >= submittedAt;
  if (!mayApprove || !isAbout || known.includes(senderUserId)) return;
  draft.set(match.path, withField(match.fields, ['workflowMeta', 'approvedByUserIds'], [...known, senderUserId]));
}
