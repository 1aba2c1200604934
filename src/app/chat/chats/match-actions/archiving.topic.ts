import { inject } from '@angular/core';

import { oneAtATime } from '../../../core/connection/one-at-a-time';
import { nowText } from '../../../core/tools/time';
import { ChatService } from '../../../domain/chat/chat.service';
import { channelArchivedMessage } from '../../../domain/match-workflow/messages/match-workflow';
import type { ChatNoticesTopic } from '../chat-notices.topic';
import type { ChatSceneTopic } from '../chat-scene.topic';
import type { ChannelMatchTopic } from './channel-match.topic';

export type ArchivingTopic = ReturnType<typeof archivingTopic>;

/** Lets admins archive the channel of a match. One write stores the last message and archives the channel. */
export function archivingTopic(scene: ChatSceneTopic, match: ChannelMatchTopic, notices: ChatNoticesTopic) {
  const chat = inject(ChatService);
  const { run } = oneAtATime(notices.showError, notices.conversation);

  const canArchive = (): boolean => scene.chatRights().archives && match.canShowMatchQuickActions();

  async function toggleActiveChannelArchiveState(): Promise<void> {
    const channel = match.matchChannel();
    if (!channel || !canArchive()) return;
    const message = {
      ...channelArchivedMessage(scene.language()),
      id: `${channel.id}__archived__${nowText()}`,
      archivedByUserId: scene.userId(),
    };
    await run(() => chat.tellOnce(channel, message), scene.texts().archiveFailed);
  }

  return { canArchive, toggleActiveChannelArchiveState };
}
