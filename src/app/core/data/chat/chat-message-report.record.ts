export const chatMessageReportStatuses = ['open', 'reviewed', 'dismissed', 'action_taken'] as const;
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
