import { computed, inject, signal } from '@angular/core';

import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { clock } from '../../../core/tools/clock';
import { ChatService } from '../../../domain/chat/chat.service';
import { canEditAdminChatChannel, canEditAdminChatChannelMetadata } from '../channels/channel-rights.rules';
import type { LeagueRostersTopic } from '../channels/league-rosters.topic';
import { canAdminChatChannelBeShared } from '../channels/target-leagues.rules';
import type { ChatSectionTopic } from '../chat-section.topic';
import { draftOf, editedChannel } from '../form/channel-draft.rules';
import { channelFormTopic } from '../form/channel-form.topic';
import type { ChannelAvatarTopic } from './channel-avatar.topic';

export type ChannelEditTopic = ReturnType<typeof channelEditTopic>;

/** Edits a channel, and writes only the changed fields. */
export function channelEditTopic(section: ChatSectionTopic, rosters: LeagueRostersTopic, avatar: ChannelAvatarTopic) {
  const chat = inject(ChatService);
  const { texts, permissions } = section;
  const editingId = signal<string | null>(null);
  const edited = computed(() => section.findChannel(editingId()));
  const form = channelFormTopic(section, rosters, edited);

  const canSave = computed(() => {
    const channel = edited();
    const isComplete = !!channel && (!canEditAdminChatChannelMetadata(channel) || form.isComplete());
    return permissions().canEditChannels && !section.saving() && isComplete;
  });

  async function saveChannel(channel: ChatChannel): Promise<string> {
    const [start, draft] = [draftOf(channel), form.finished()];
    const targetLeagueIds = form.targetLeagueIds();
    const isCustom = canEditAdminChatChannelMetadata(channel);
    if (isCustom && targetLeagueIds.length > 1 && !canAdminChatChannelBeShared(draft.accessMode)) {
      throw new Error(texts().outcome.restricted);
    }
    const picture = await avatar.resolveAdminChatEditedChannelAvatar(channel);
    const latest = section.findChannel(channel.id) ?? channel;
    await chat.updateChatChannel({
      ...editedChannel(latest, { start, draft, targetLeagueIds, editedAt: clock.now().getTime() }),
      ...picture,
      clubAccountId: latest.clubAccountId ?? (section.clubId() || undefined),
    });
    return texts().outcome.edited;
  }

  function closeAdminChatEditChannel(): void {
    editingId.set(null);
    avatar.forgetStaged();
  }

  function cancelAdminChatEditChannel(): void {
    form.discard();
    closeAdminChatEditChannel();
  }

  return {
    form,
    edited,
    canSaveAdminChatEditedChannel: canSave,
    closeAdminChatEditChannel,
    cancelAdminChatEditChannel,

    openAdminChatEditChannel(channel: ChatChannel): void {
      if (!canEditAdminChatChannel(channel, permissions())) return;
      avatar.forgetStaged();
      editingId.set(channel.id);
      form.search('');
      section.clearAdminChatFeedback();
    },

    async saveAdminChatEditedChannel(): Promise<void> {
      const channel = edited();
      if (!channel || !canSave()) return;
      const store = () => form.save(() => saveChannel(channel));
      const isStored = await section.save(store, texts().outcome.editFailed);
      if (isStored && editingId() === channel.id) closeAdminChatEditChannel();
    },
  };
}
