import { computed } from '@angular/core';

import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { compareChatMessages } from '../../../core/data/chat/chat-order';
import { derivedByKey } from '../../../core/data/loaded/derived-by-key';
import { groupedBy, sameItems, uniqueById } from '../../../core/tools/lists';
import { mapCell } from '../../../core/tools/map-cell';

/** The messages that live queries find in many channels, also in those that are not open. */
export function foundMessages() {
  const byQuery = mapCell<readonly ChatMessage[]>();
  const byChannel = computed(() => {
    const messages = uniqueById([...byQuery.all().values()].flat()).sort(compareChatMessages);
    return groupedBy(messages, ({ channelId }) => channelId);
  });
  return {
    in: derivedByKey((channelId): readonly ChatMessage[] => byChannel().get(channelId) ?? [], sameItems),
    channelIds: (): string[] => [...byChannel().keys()],
    /** Replaces what this query has found before. */
    take: byQuery.set,
    keepChannels(isKept: (channelId: string) => boolean): void {
      for (const [query, messages] of byQuery.all()) {
        const kept = messages.filter(({ channelId }) => isKept(channelId));
        if (kept.length < messages.length) byQuery.set(query, kept);
      }
    },
  };
}
