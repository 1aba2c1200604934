import { nowText } from '../../tools/time';
import type { StoredFields } from '../document';
import { instant, oneOf, optionalText, text } from '../stored-values';

const chatMessageReportStatuses = ['open', 'reviewed', 'dismissed', 'action_taken'] as const;
export type ChatMessageReportStatus = (typeof chatMessageReportStatuses)[number];

export interface ChatMessageReport {
  readonly id: string;
  readonly leagueId: string;
  readonly channelId: string;
  readonly messageId: string;
  readonly messageTextPreview: string;
  readonly messageSenderName: string;
  readonly messageSenderUserId?: string;
  readonly reportedByUserId: string;
  readonly reportedByName: string;
  readonly reason: string;
  readonly status: ChatMessageReportStatus;
  readonly createdAt: string;
  readonly updatedAt?: string;
  readonly reviewedByUserId?: string;
  readonly reviewedByName?: string;
  readonly reviewedAt?: string;
}

export const mapChatMessageReport = (id: string, stored: StoredFields): ChatMessageReport => ({
  id,
  leagueId: text(stored['leagueId']),
  channelId: text(stored['channelId']),
  messageId: text(stored['messageId']),
  messageTextPreview: text(stored['messageTextPreview']),
  messageSenderName: text(stored['messageSenderName'], 'Utilizador'),
  messageSenderUserId: optionalText(stored['messageSenderUserId']),
  reportedByUserId: text(stored['reportedByUserId']),
  reportedByName: text(stored['reportedByName'], 'Utilizador'),
  reason: text(stored['reason'], 'reported_message'),
  status: oneOf(chatMessageReportStatuses, stored['status'], 'open'),
  createdAt: optionalText(stored['createdAt']) ?? nowText(),
  updatedAt: instant(stored['updatedAt']),
  reviewedByUserId: optionalText(stored['reviewedByUserId']),
  reviewedByName: optionalText(stored['reviewedByName']),
  reviewedAt: instant(stored['reviewedAt']),
});
