import { nowText } from '../../tools/time';
import { collectionNames, documentIds } from '../collections';
import type { DocumentStore } from '../document-store';
import { replace, update } from '../write-values';
import { mapChatChannel, type ChatChannel } from './chat-channel.record';
import { buildChatChannelCreatePayload, buildChatChannelMetadataPayload } from './chat-payloads';
import { chatRefusals } from './chat-refusals.texts';
import { Refusal } from '../../connection/refusal';

export const channelPath = (channelId: string): string => `${collectionNames.chats}/${documentIds.chat(channelId)}`;

export const chatChannelWrites = (store: DocumentStore) => ({
  /** Replaces a stored channel with the same id, including its message counter. No page calls this. */
  createChatChannel: (channel: ChatChannel): Promise<void> =>
    store.commit([replace(channelPath(channel.id), buildChatChannelCreatePayload(channel))]),

  /** Creates the channel. Returns false, and changes nothing, if it exists already. */
  createMissingChatChannel: (channel: ChatChannel): Promise<boolean> =>
    store.transaction(async (transaction) => {
      if (await transaction.read(channelPath(channel.id))) return false;
      transaction.apply(replace(channelPath(channel.id), buildChatChannelCreatePayload(channel)));
      return true;
    }),

  upsertChatChannel: (channel: ChatChannel): Promise<void> =>
    store.write(channelPath(channel.id), buildChatChannelMetadataPayload(channel)),

  /** Changes fields of the stored channel, and returns the new channel. */
  changeChatChannel: (channelId: string, change: (stored: ChatChannel) => Partial<ChatChannel>): Promise<ChatChannel> =>
    store.transaction(async (transaction) => {
      const found = await transaction.read(channelPath(channelId));
      if (!found) throw new Refusal(chatRefusals, 'channelMissing');
      const stored = mapChatChannel(channelId, found.fields);
      const changes = { ...change(stored), updatedAt: nowText() };
      const changed = { ...stored, ...changes };
      const whole = buildChatChannelMetadataPayload(changed);
      const names = [...Object.keys(changes), 'firestoreUpdatedAt'];
      const fields = Object.fromEntries(names.map((name) => [name, whole[name]]));
      transaction.apply(update(channelPath(channelId), fields));
      return changed;
    }),

  /** Deletes only the channel document. The messages, read states and reports of the channel stay stored. */
  deleteChatChannelDocument: (channelId: string): Promise<void> => store.remove(channelPath(channelId)),
});
