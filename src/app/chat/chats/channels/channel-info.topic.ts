import { computed, inject, linkedSignal } from '@angular/core';

import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { buildInitials } from '../../../core/names/initials';
import { allNamesOf } from '../../../core/names/player-names.rules';
import { foldText } from '../../../core/names/text-keys';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import type { ChatSceneTopic } from '../chat-scene.topic';
import { ChatPlayerAvatarService } from '../people/chat-player-avatar.service';
import { getChannelInfoParticipants } from './channel-labels.rules';
import type { ChannelSelectionTopic } from './channel-selection.topic';

/** The panel that tells what the open channel is, and who is in it. */
export function channelInfoTopic(scene: ChatSceneTopic, selection: ChannelSelectionTopic) {
  const avatars = inject(ChatPlayerAvatarService);
  const members = inject(DivisionMembershipService).members;
  const channelInfoPanelOpen = linkedSignal({ source: selection.activeChannelId, computation: () => false });

  /** Names and ids of a channel stand in the same order only when there are as many of both. */
  function alignedUserId(name: string, names: readonly string[] = [], userIds: readonly string[] = []): string {
    const place =
      names.length === userIds.length ? names.findIndex((listed) => foldText(listed) === foldText(name)) : -1;
    return userIds[place]?.trim() ?? '';
  }

  function getChannelParticipantUserId(channel: ChatChannel, name: string): string {
    const key = foldText(name);
    const user = scene.currentUser();
    const member = members().find((player) => allNamesOf(player).some((known) => foldText(known) === key));
    if (member?.userId) return member.userId;
    if (user && [user.name, user.nickname, user.email].some((own) => own && foldText(own) === key)) return user.id;
    return (
      alignedUserId(name, channel.participantNames, channel.participantUserIds) ||
      alignedUserId(name, channel.allowedPlayerNames, channel.allowedUserIds)
    );
  }

  return {
    channelInfoPanelOpen: channelInfoPanelOpen.asReadonly(),
    openChannelInfoPanel: (): void => channelInfoPanelOpen.set(true),
    closeChannelInfoPanel: (): void => channelInfoPanelOpen.set(false),
    participants: computed(() => {
      const channel = selection.activeChannel();
      if (!channel || !channelInfoPanelOpen()) return [];
      return getChannelInfoParticipants(channel, scene.texts()).map((name) => {
        const userId = getChannelParticipantUserId(channel, name);
        return {
          name,
          userId,
          initials: buildInitials(name),
          avatarUrl: avatars.getAvatarUrl({ userId, displayName: name }),
        };
      });
    }),
  };
}
