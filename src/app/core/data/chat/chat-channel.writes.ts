import { collectionNames, documentIds } from '../collections';
import type { DocumentStore } from '../document-store';
import { replace } from '../write-values';
import type { ChatChannel } from './chat-channel.record';
import { buildChatChannelCreatePayload, buildChatChannelMetadataPayload } from './chat-payloads';

export const channelPath = (channelId: string): string => `${collectionNames.chats}/${documentIds.chat(channelId)}`;

export const chatChannelWrites = (store: DocumentStore) => ({
  /** Replaces a stored channel with the same id, its counter included. */
  createChatChannel: (channel: ChatChannel): Promise<void> =>
    store.commit([replace(channelPath(channel.id), buildChatChannelCreatePayload(channel))]),

  /** Answers false, and writes nothing, when there is such a channel already. */
  createMissingChatChannel: (channel: ChatChannel): Promise<boolean> =>
    store.transaction(async (transaction) => {
      if (await transaction.read(channelPath(channel.id))) return false;
      transaction.apply(replace(channelPath(channel.id), buildChatChannelCreatePayload(channel)));
      return true;
    }),

  upsertChatChannel: (channel: ChatChannel): Promise<void> =>
    store.write(channelPath(channel.id), buildChatChannelMetadataPayload(channel)),

  /** Its messages, read states and reports stay behind. */
  deleteChatChannelDocument: (channelId: string): Promise<void> => store.remove(channelPath(channelId)),
});
