import { effect, inject, untracked } from '@angular/core';

import type { ChannelSelectionTopic } from '../channels/channel-selection.topic';
import type { ChatViewTopic } from '../chat-view.topic';
import { ChatPlayerAvatarService } from './chat-player-avatar.service';

/** Loads the avatars of the club's people when a conversation opens. The next one tries again after a failure. */
export function preloadAvatars(
  view: Pick<ChatViewTopic, 'isConversationVisible'>,
  selection: Pick<ChannelSelectionTopic, 'activeChannelId'>,
): void {
  const avatars = inject(ChatPlayerAvatarService);
  effect(() => {
    if (view.isConversationVisible() && selection.activeChannelId()) untracked(() => avatars.preloadUserAvatars());
  });
}
