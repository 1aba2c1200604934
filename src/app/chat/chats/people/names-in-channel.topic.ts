import { computed, inject } from '@angular/core';

import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { ChannelSelectionTopic } from '../channels/channel-selection.topic';
import type { ChatSceneTopic } from '../chat-scene.topic';
import { ChatMentionService } from './chat-mention.service';

/** The fields that define who can read a channel. Every message updates the channel, but rarely these fields. */
const audienceOf = (channel: ChatChannel | undefined): string =>
  JSON.stringify([
    ...[channel?.id, channel?.type, channel?.accessMode, channel?.writeMode, channel?.clubWideAccess],
    ...[channel?.leagueId, channel?.sharedLeagueIds, channel?.clubAccountId, channel?.sharedGroupId],
    ...[channel?.divisionId, channel?.allowedDivisionIds, channel?.allowedUserIds, channel?.participantUserIds],
    channel?.allowedPlayerIds,
  ]);

/** The names of people in the open channel: "João Silva (Joca)" if there is another João Silva. */
export function namesInChannelTopic(scene: ChatSceneTopic, selection: ChannelSelectionTopic) {
  const people = inject(ChatMentionService);
  const channel = computed(selection.activeChannel, { equal: (a, b) => audienceOf(a) === audienceOf(b) });
  const names = computed(() => people.getNamesInChannel(channel(), scene.clubId()));
  return { nameOf: (userId: string | undefined, name: string): string => (userId ? names()(userId, name) : name) };
}
