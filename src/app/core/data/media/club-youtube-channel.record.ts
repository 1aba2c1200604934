export const channelSyncStates = ['idle', 'syncing', 'ready', 'error'] as const;
export type ChannelSyncState = (typeof channelSyncStates)[number];

export interface ClubYouTubeChannel {
  readonly id: string;
  readonly clubId: string;
  readonly provider: 'youtube';
  readonly enabled: boolean;
  readonly autoPublishLive: boolean;
  readonly sourceUrl: string;
  readonly channelId: string;
  readonly channelTitle: string;
  readonly channelHandle?: string;
  readonly channelThumbnailUrl?: string;
  readonly uploadsPlaylistId: string;
  readonly syncState: ChannelSyncState;
  readonly lastSyncAt?: string;
  readonly lastSyncError?: string;
  readonly createdAt: string;
  readonly createdByUserId: string;
  readonly updatedAt: string;
  readonly updatedByUserId: string;
}
