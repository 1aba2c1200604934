/** What a moderator deleted. */
export interface ChatModerationLog {
  readonly id: string;
  readonly leagueId: string;
  readonly channelId: string;
  readonly messageId: string;
  readonly messageSenderName: string;
  readonly messageTextPreview: string;
  readonly deletedByUserId: string;
  readonly deletedByName: string;
  readonly deletedAt: string;
  readonly reason: 'admin_delete';
  readonly hadAttachment: boolean;
  readonly attachmentName?: string;
  readonly attachmentStoragePath?: string;
}
