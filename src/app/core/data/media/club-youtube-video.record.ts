export const broadcastStates = ['upcoming', 'live', 'completed', 'recorded'] as const;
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
