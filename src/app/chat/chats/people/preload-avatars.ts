import { computed, effect, inject, untracked } from '@angular/core';

import type { ChannelSelectionTopic } from '../channels/channel-selection.topic';
import type { ChatViewTopic } from '../chat-view.topic';
import type { ConversationTopic } from '../conversation/conversation.topic';
import type { SubstitutesTopic } from '../match-actions/substitutes.topic';
import { ChatPlayerAvatarService } from './chat-player-avatar.service';

/** Loads the avatars of the open conversation, and those of candidates for a substitute. */
export function preloadAvatars(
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
    // Every message creates a new list, usually with the same people.
    { equal: (before, now) => before?.join() === now?.join() },
  );
  effect(() => {
    const userIds = people();
    if (userIds) untracked(() => avatars.preloadUserAvatars(userIds));
  });
}
