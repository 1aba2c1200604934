import { nowText } from '../../tools/time';
import { collectionNames, documentIds } from '../collections';
import { fieldDeletion, serverTime } from '../document';
import type { DocumentStore } from '../document-store';
import { filled, only } from '../write-values';
import type { ChatMessageReport, ChatMessageReportStatus } from './chat-message-report.record';
import type { ChatModerationLog } from './chat-moderation-log.record';

const reportPath = ({ messageId, reportedByUserId }: ChatMessageReport): string =>
  `${collectionNames.chatMessageReports}/${documentIds.chatMessageReport(messageId, reportedByUserId)}`;

export const chatReportWrites = (store: DocumentStore) => ({
  /** A user's second report of a message takes the place of the first. */
  upsertChatMessageReport: (report: ChatMessageReport): Promise<void> =>
    store.write(reportPath(report), {
      ...only(report, 'id', 'leagueId', 'channelId', 'messageId', 'messageTextPreview', 'messageSenderName'),
      ...only(report, 'reportedByUserId', 'reportedByName', 'reason', 'status', 'createdAt'),
      ...filled(report, 'messageSenderUserId'),
      updatedAt: serverTime,
    }),

  updateChatMessageReportStatus(
    report: ChatMessageReport,
    status: ChatMessageReportStatus,
    reviewer: { readonly userId?: string; readonly name?: string },
  ): Promise<void> {
    const now = nowText();
    const isOpen = status === 'open';
    return store.write(reportPath(report), {
      status,
      reviewedByUserId: isOpen ? fieldDeletion : reviewer.userId || 'unknown',
      reviewedByName: isOpen ? fieldDeletion : reviewer.name || 'Admin',
      reviewedAt: isOpen ? fieldDeletion : now,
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
