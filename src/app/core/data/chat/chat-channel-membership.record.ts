import { splitPairId } from '../collections';
import type { StoredFields } from '../document';
import { instant, longAgo, text, texts } from '../stored-values';
import {
  mapChatChannelStatus,
  mapChatChannelType,
  type ChatChannelStatus,
  type ChatChannelType,
} from './chat-channel.record';

/** What a user may do in one channel. Written by the server. */
export interface ChatChannelMembership {
  readonly version: 1;
  readonly channelId: string;
  readonly userId: string;
  /** The leagues that give the user access to the channel. */
  readonly leagueIds: readonly string[];
  readonly canRead: boolean;
  readonly canWrite: boolean;
  readonly canManage: boolean;
  readonly channelType: ChatChannelType;
  readonly channelStatus: ChatChannelStatus;
  readonly updatedAt: string;
}

export function mapChatChannelMembership(id: string, stored: StoredFields): ChatChannelMembership {
  const [channelId, userId] = splitPairId(id);
  return {
    version: 1,
    channelId: text(stored['channelId'], channelId),
    userId: text(stored['userId'], userId),
    leagueIds: texts(stored['leagueIds']),
    canRead: stored['canRead'] === true,
    canWrite: stored['canWrite'] === true,
    canManage: stored['canManage'] === true,
    channelType: mapChatChannelType(stored['channelType']),
    channelStatus: mapChatChannelStatus(stored['channelStatus']),
    updatedAt: instant(stored['updatedAt']) ?? longAgo,
  };
}
