import type { StoredFields } from '../document';
import { oneOf, text } from '../stored-values';

export const chatNotificationLevels = ['all', 'mentions', 'muted'] as const;
export type ChatNotificationLevel = (typeof chatNotificationLevels)[number];

/** Which messages of a channel cause a push notification. */
interface ChatChannelPreference {
  readonly userId: string;
  readonly channelId: string;
  readonly level: ChatNotificationLevel;
}

export const mapChatChannelPreference = (id: string, stored: StoredFields): ChatChannelPreference => ({
  userId: text(stored['userId']),
  channelId: id,
  level: oneOf(chatNotificationLevels, stored['level'], 'mentions'),
});
