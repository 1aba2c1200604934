import type { StoredFields } from '../document';
import { finiteNumber, oneOf, optionalInstant, trimmed, trimmedText } from '../stored-values';

const broadcastStates = ['upcoming', 'live', 'completed', 'recorded'] as const;
export type BroadcastState = (typeof broadcastStates)[number];

export const videoVisibilities = ['draft', 'published', 'archived'] as const;
export type VideoVisibility = (typeof videoVisibilities)[number];

export interface ClubYouTubeVideo {
  readonly id: string;
  readonly clubId: string;
  readonly provider: 'youtube';
  readonly youtubeVideoId: string;
  readonly youtubeUrl: string;
  readonly title: string;
  readonly description: string;
  readonly thumbnailUrl: string;
  readonly durationSeconds: number;
  readonly publishedAt?: string;
  readonly broadcastState: BroadcastState;
  readonly scheduledStartAt?: string;
  readonly actualStartAt?: string;
  readonly actualEndAt?: string;
  readonly embeddable: boolean;
  readonly madeForKids: boolean;
  readonly visibility: VideoVisibility;
  readonly featured: boolean;
  readonly leagueId?: string;
  readonly seasonId?: string;
  readonly divisionId?: string;
  readonly roundId?: string;
  readonly matchId?: string;
  readonly importedAt: string;
  readonly lastSyncedAt: string;
  readonly updatedAt: string;
  readonly updatedByUserId?: string;
}

export function mapClubYouTubeVideo(id: string, stored: StoredFields): ClubYouTubeVideo | undefined {
  const clubId = trimmedText(stored['clubId']);
  const youtubeVideoId = trimmedText(stored['youtubeVideoId']);
  if (!clubId || !youtubeVideoId) return undefined;
  return {
    id,
    clubId,
    provider: 'youtube',
    youtubeVideoId,
    youtubeUrl:
      trimmedText(stored['youtubeUrl']) ?? `https://www.youtube.com/watch?v=${encodeURIComponent(youtubeVideoId)}`,
    title: trimmedText(stored['title']) ?? 'Vídeo do clube',
    description: trimmed(stored['description']),
    thumbnailUrl: trimmed(stored['thumbnailUrl']),
    durationSeconds: finiteNumber(stored['durationSeconds']),
    publishedAt: optionalInstant(stored['publishedAt']),
    broadcastState: oneOf(broadcastStates, stored['broadcastState'], 'recorded'),
    scheduledStartAt: optionalInstant(stored['scheduledStartAt']),
    actualStartAt: optionalInstant(stored['actualStartAt']),
    actualEndAt: optionalInstant(stored['actualEndAt']),
    embeddable: stored['embeddable'] !== false,
    madeForKids: stored['madeForKids'] === true,
    visibility: oneOf(videoVisibilities, stored['visibility'], 'draft'),
    featured: stored['featured'] === true,
    leagueId: trimmedText(stored['leagueId']),
    seasonId: trimmedText(stored['seasonId']),
    divisionId: trimmedText(stored['divisionId']),
    roundId: trimmedText(stored['roundId']),
    matchId: trimmedText(stored['matchId']),
    importedAt: optionalInstant(stored['importedAt']) ?? '',
    lastSyncedAt: optionalInstant(stored['lastSyncedAt']) ?? '',
    updatedAt: optionalInstant(stored['updatedAt']) ?? '',
    updatedByUserId: trimmedText(stored['updatedByUserId']),
  };
}
