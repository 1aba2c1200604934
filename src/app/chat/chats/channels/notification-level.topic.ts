import { computed, inject, linkedSignal } from '@angular/core';

import {
  chatNotificationLevels,
  type ChatNotificationLevel,
} from '../../../core/data/chat/chat-channel-preference.record';
import { oneAtATime } from '../../../core/connection/one-at-a-time';
import type { ChatSceneTopic } from '../chat-scene.topic';
import type { LayersTopic } from '../layers.topic';
import { ChatChannelNotificationPreferenceService } from '../people/chat-channel-notification-preference.service';
import type { ChannelMatchTopic } from '../match-actions/channel-match.topic';
import type { ChatTexts } from '../texts/chat.texts';
import type { ChannelSelectionTopic } from './channel-selection.topic';

export const getChannelNotificationLevelLabel = (level: ChatNotificationLevel, texts: ChatTexts): string =>
  ({ all: texts.levelAll, mentions: texts.levelMentions, muted: texts.levelMuted })[level];

export const getChannelNotificationLevelDescription = (level: ChatNotificationLevel, texts: ChatTexts): string =>
  ({ all: texts.levelAllMeans, mentions: texts.levelMentionsMeans, muted: texts.levelMutedMeans })[level];

/** Lets the user choose which messages of the open channel cause notifications. */
export function notificationLevelTopic(
  scene: ChatSceneTopic,
  selection: ChannelSelectionTopic,
  layers: LayersTopic,
  match: ChannelMatchTopic,
) {
  const preferences = inject(ChatChannelNotificationPreferenceService);
  const channelNotificationError = linkedSignal<boolean, string | null>({
    source: layers.channelNotificationMenuOpen,
    computation: () => null,
  });
  const saving = oneAtATime(channelNotificationError, selection.activeChannelId);
  // The server has the same default: the players of a match get all messages of its chat (`push-audience.ts`).
  const activeChannelNotificationLevel = computed(() =>
    preferences.getLevel(selection.activeChannelId(), match.isPlayer() ? 'all' : 'mentions'),
  );

  async function setActiveChannelNotificationLevel(level: ChatNotificationLevel): Promise<void> {
    const channelId = selection.activeChannelId();
    if (!channelId) return;
    const isSaved = await saving.run(() => preferences.setLevel(channelId, level), scene.texts().notificationsFailed);
    if (isSaved && layers.channelNotificationMenuOpen()) layers.close();
  }

  return {
    channelNotificationLevels: chatNotificationLevels,
    channelNotificationSaving: saving.busy,
    channelNotificationError: channelNotificationError.asReadonly(),
    activeChannelNotificationLevel,
    getChannelNotificationButtonLabel: computed(() => {
      const texts = scene.texts();
      return texts.notificationsOf(getChannelNotificationLevelLabel(activeChannelNotificationLevel(), texts));
    }),
    setActiveChannelNotificationLevel,
  };
}
