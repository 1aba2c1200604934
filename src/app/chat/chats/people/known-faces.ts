import { computed, effect, inject, untracked } from '@angular/core';

import type { ChannelSelectionTopic } from '../channels/channel-selection.topic';
import type { ChatViewTopic } from '../chat-view.topic';
import type { ConversationTopic } from '../conversation/conversation.topic';
import type { SubstitutesTopic } from '../match-actions/substitutes.topic';
import { ChatPlayerAvatarService } from './chat-player-avatar.service';

/** Reads the pictures of those who talk in the open conversation and may read it, and of those who could step in. */
export function keepFacesKnown(
  view: Pick<ChatViewTopic, 'isConversationVisible'>,
  selection: Pick<ChannelSelectionTopic, 'activeChannel'>,
  conversation: Pick<ConversationTopic, 'visibleMessages'>,
  substitutes: Pick<SubstitutesTopic, 'filteredSubstituteCandidates'>,
): void {
  const avatars = inject(ChatPlayerAvatarService);
  const people = computed(
    () => {
      if (!view.isConversationVisible()) return undefined;
      const { participantUserIds = [], allowedUserIds = [] } = selection.activeChannel() ?? {};
      const senders = conversation.visibleMessages().map(({ senderUserId = '' }) => senderUserId);
      const candidates = substitutes.filteredSubstituteCandidates().map(({ member }) => member.userId);
      return [...new Set([...senders, ...participantUserIds, ...allowedUserIds, ...candidates])];
    },
    // Every message makes the list anew, and seldom brings somebody.
    { equal: (before, now) => before?.join() === now?.join() },
  );
  effect(() => {
    const userIds = people();
    if (userIds) untracked(() => avatars.preloadUserAvatars(userIds));
  });
}
