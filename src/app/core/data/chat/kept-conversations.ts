import { userKeep } from '../../tools/user-keep';
import type { StoredDocument } from '../document';
import { plain } from '../stored-values';

interface Conversation {
  readonly numbering: string;
  readonly page: readonly StoredDocument[];
}

const most = 20;
/** Storage key of the list of cached channels, the last opened first. */
const listed = 'conversations';
const keptAs = (channelId: string): string => `conversation ${channelId}`;

/**
 * The latest messages of the 20 channels that the user opened last, cached on the device. A channel that was recreated
 * with the same id has another `numbering`.
 */
export const keptConversations = {
  read(channelId: string, numbering: string): Conversation['page'] | undefined {
    const kept = userKeep.read<Conversation>(keptAs(channelId));
    return kept?.numbering === numbering ? kept.page : undefined;
  },

  keep(channelId: string, numbering: string, page: Conversation['page']): void {
    const others = (userKeep.read<readonly string[]>(listed) ?? []).filter((id) => id !== channelId);
    for (const id of others.splice(most - 1)) userKeep.keep(keptAs(id), undefined);
    userKeep.keep(listed, [channelId, ...others]);
    userKeep.keep(keptAs(channelId), { numbering, page: plain(page) });
  },
};
