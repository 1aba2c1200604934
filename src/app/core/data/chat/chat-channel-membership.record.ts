import type { ChatChannelStatus, ChatChannelType } from './chat-channel.record';

/** What a user may do in one channel. Written by the server. */
export interface ChatChannelMembership {
  readonly version: 1;
  readonly channelId: string;
  readonly userId: string;
  /** The leagues through which the user reaches the channel. */
  readonly leagueIds: readonly string[];
  readonly canRead: boolean;
  readonly canWrite: boolean;
  readonly canManage: boolean;
  readonly channelType: ChatChannelType;
  readonly channelStatus: ChatChannelStatus;
  readonly updatedAt: string;
}
