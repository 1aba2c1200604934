import type { StoredFields } from '../document';
import { flag, mapFirestoreDateString, optionalText, text } from '../stored-values';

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

export const mapChatModerationLog = (id: string, stored: StoredFields): ChatModerationLog => ({
  id,
  leagueId: text(stored['leagueId']),
  channelId: text(stored['channelId']),
  messageId: text(stored['messageId']),
  messageSenderName: text(stored['messageSenderName'], 'Utilizador'),
  messageTextPreview: text(stored['messageTextPreview']),
  deletedByUserId: text(stored['deletedByUserId']),
  deletedByName: text(stored['deletedByName'], 'Admin'),
  deletedAt: mapFirestoreDateString(stored['deletedAt']),
  reason: 'admin_delete',
  hadAttachment: flag(stored['hadAttachment'], false),
  attachmentName: optionalText(stored['attachmentName']),
  attachmentStoragePath: optionalText(stored['attachmentStoragePath']),
});
