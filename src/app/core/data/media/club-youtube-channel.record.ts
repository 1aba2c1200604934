import type { StoredFields } from '../document';
import { oneOf, optionalInstant, trimmed, trimmedText } from '../stored-values';

const channelSyncStates = ['idle', 'syncing', 'ready', 'error'] as const;
type ChannelSyncState = (typeof channelSyncStates)[number];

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

/** `id` is the id of the club, which has at most one channel. */
export function mapClubYouTubeChannel(id: string, stored: StoredFields): ClubYouTubeChannel | undefined {
  const channelId = trimmedText(stored['channelId']);
  if (!channelId) return undefined;
  return {
    id,
    clubId: trimmedText(stored['clubId']) ?? id,
    provider: 'youtube',
    enabled: stored['enabled'] === true,
    autoPublishLive: stored['autoPublishLive'] === true,
    sourceUrl: trimmed(stored['sourceUrl']),
    channelId,
    channelTitle: trimmedText(stored['channelTitle']) ?? 'Canal YouTube',
    channelHandle: trimmedText(stored['channelHandle']),
    channelThumbnailUrl: trimmedText(stored['channelThumbnailUrl']),
    uploadsPlaylistId: trimmed(stored['uploadsPlaylistId']),
    syncState: oneOf(channelSyncStates, stored['syncState'], 'idle'),
    lastSyncAt: optionalInstant(stored['lastSyncAt']),
    lastSyncError: trimmedText(stored['lastSyncError']),
    createdAt: optionalInstant(stored['createdAt']) ?? '',
    createdByUserId: trimmed(stored['createdByUserId']),
    updatedAt: optionalInstant(stored['updatedAt']) ?? '',
    updatedByUserId: trimmed(stored['updatedByUserId']),
  };
}
