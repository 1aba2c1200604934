import { judgeFailure } from '../../connection/failure.rules';
import { Refusal } from '../../connection/refusal';
import { nowText } from '../../tools/time';
import { collectionNames, documentIds } from '../collections';
import { fieldDeletion, serverTime } from '../document';
import type { DocumentStore } from '../document-store';
import { filled, only, type Payload } from '../write-values';
import { messagePath } from './chat-message.writes';
import type { ChatMessageReport, ChatMessageReportStatus } from './chat-message-report.record';
import type { ChatModerationLog } from './chat-moderation-log.record';
import { chatRefusals } from './chat-refusals.texts';

const reportPath = ({ messageId, reportedByUserId }: ChatMessageReport): string =>
  `${collectionNames.chatMessageReports}/${documentIds.chatMessageReport(messageId, reportedByUserId)}`;

/** Fields that delete the review of an earlier report. */
const noReview = { reviewedByUserId: fieldDeletion, reviewedByName: fieldDeletion, reviewedAt: fieldDeletion };

export const chatReportWrites = (store: DocumentStore) => ({
  /** A second report of a message by the same user replaces the first. */
  async upsertChatMessageReport(report: ChatMessageReport): Promise<void> {
    try {
      await store.write(reportPath(report), {
        ...only(report, 'id', 'leagueId', 'channelId', 'messageId', 'messageTextPreview', 'messageSenderName'),
        ...only(report, 'reportedByUserId', 'reportedByName', 'reason', 'status', 'createdAt'),
        ...filled(report, 'messageSenderUserId'),
        ...noReview,
        updatedAt: serverTime,
      } satisfies Payload<ChatMessageReport>);
    } catch (error) {
      // The access rules deny reports of deleted messages. Show this reason, instead of a missing right.
      const isRefused = judgeFailure(error).kind === 'rights';
      const isGone = isRefused && !!(await store.read(messagePath(report.messageId)))?.fields['deletedAt'];
      throw isGone ? new Refusal(chatRefusals, 'messageGone') : error;
    }
  },

  updateChatMessageReportStatus(
    report: ChatMessageReport,
    status: ChatMessageReportStatus,
    reviewer: { readonly userId?: string; readonly name?: string },
  ): Promise<void> {
    const now = nowText();
    const review = {
      reviewedByUserId: reviewer.userId || 'unknown',
      reviewedByName: reviewer.name || 'Admin',
      reviewedAt: now,
    };
    return store.write(reportPath(report), {
      status,
      ...(status === 'open' ? noReview : review),
      updatedAt: now,
      firestoreUpdatedAt: serverTime,
    });
  },

  upsertChatModerationLog: (log: ChatModerationLog): Promise<void> =>
    store.write(`${collectionNames.chatModerationLogs}/${documentIds.chatModerationLog(log.id)}`, {
      ...log,
      firestoreUpdatedAt: serverTime,
    }),
});
