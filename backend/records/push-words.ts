import type { AppLanguage } from '../../src/app/core/language/app-language';
import { mapFriendlyMatch, mapFriendlyMatchNotification } from '../../src/app/core/data/matches/friendly-match.record';
import { mapTrainingGroup } from '../../src/app/core/data/training/training-group.record';
import { mapTrainingJoinRequest } from '../../src/app/core/data/training/training-join-request.record';
import { mapTrainingNotification } from '../../src/app/core/data/training/training-notification.record';
import { calledPairs } from '../../src/app/core/names/called-names.rules';
import { truncate } from '../../src/app/core/tools/truncate';
import { buildFriendlyMatchInboxNotification } from '../../src/app/domain/notifications/friendly-match-notifications.rules';
import { notificationTexts } from '../../src/app/domain/notifications/notification.texts';
import { buildTrainingInboxNotification } from '../../src/app/domain/notifications/training-notifications.rules';
import type { StoredDocument } from '../documents/documents';
import { text, type Fields } from '../documents/values';

/** The texts of a push, the same as in the app's inbox. */
export type PushWords = (language: AppLanguage) => { readonly title: string; readonly body: string };

export type InboxItem = Pick<StoredDocument, 'id' | 'fields'>;

const longestExcerpt = 140;
const excerptOf = (message: Fields): string =>
  truncate(text(message['text']).trim().replace(/\s+/g, ' '), longestExcerpt);

export const wordsOfMessage =
  (message: Fields, fullTitle: string, isMentioned: boolean): PushWords =>
  (language) => {
    const texts = notificationTexts[language];
    const channelTitle = calledPairs(fullTitle);
    const sender = text(message['toldByName']).trim() || text(message['senderName']).trim() || texts.someone;
    const mention = message['mentionAll'] === true ? texts.mentionedAll(sender) : texts.mentionedYou(sender);
    // Messages that the app posts for a user carry the user's name. Only the server's own messages have none.
    const isServer = message['kind'] === 'system' && !message['toldByName'] && sender === 'Sistema';
    const title = isMentioned ? mention : isServer ? channelTitle : `${sender} · ${channelTitle}`;
    return { title, body: excerptOf(message) || texts.openConversation };
  };

export const wordsOfFriendlyMatch =
  (item: InboxItem, match: InboxItem): PushWords =>
  (language) => {
    const notification = mapFriendlyMatchNotification(item.id, item.fields);
    if (!notification) return fallback;
    return buildFriendlyMatchInboxNotification(
      language,
      notification,
      mapFriendlyMatch(match.id, match.fields) ?? null,
    );
  };

export const wordsOfTraining =
  (item: InboxItem, request: InboxItem, group: InboxItem | undefined): PushWords =>
  (language) => {
    const notification = mapTrainingNotification(item.id, item.fields);
    if (!notification) return fallback;
    return buildTrainingInboxNotification(
      language,
      notification,
      group && mapTrainingGroup(group.id, group.fields),
      mapTrainingJoinRequest(request.id, request.fields),
    );
  };

const fallback = { title: 'Tovalo', body: '' };
