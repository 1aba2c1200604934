import { finiteNumber } from '../../core/data/stored-values';
import type { VideoVisibility } from '../../core/data/media/club-youtube-video.record';
import { answerField, callServerFunction, longPatience } from '../../core/connection/server-functions';

interface ClubChannelInput {
  readonly clubId: string;
  /** The URL that the admin entered. */
  readonly sourceUrl: string;
  readonly enabled: boolean;
  readonly autoPublishLive: boolean;
}

/** The part of the competition that a video shows; "" if there is none. */
interface VideoPlace {
  readonly leagueId: string;
  readonly seasonId: string;
  readonly divisionId: string;
  readonly roundId: string;
}

interface ClubVideoInput extends VideoPlace {
  readonly clubId: string;
  readonly videoId: string;
  readonly visibility: VideoVisibility;
  readonly featured: boolean;
  readonly matchId: string;
}

interface PublishVideosInput extends VideoPlace {
  readonly clubId: string;
  readonly videoIds: readonly string[];
}

/** Server functions store the channel and its videos. Listeners then receive the changes. */
export const clubMediaCalls = {
  /** Stores the video channel of a club, and imports its videos. */
  async saveChannel(channel: ClubChannelInput): Promise<void> {
    await callServerFunction('saveClubYouTubeChannel', channel);
  },
  async syncChannel(clubId: string): Promise<{ importedCount: number; updatedCount: number }> {
    const answer = await callServerFunction('syncClubYouTubeChannel', { clubId }, longPatience);
    return { importedCount: countIn(answer, 'importedCount'), updatedCount: countIn(answer, 'updatedCount') };
  },
  async setChannelEnabled(clubId: string, enabled: boolean): Promise<void> {
    await callServerFunction('setClubYouTubeChannelEnabled', { clubId, enabled });
  },
  async saveVideo(video: ClubVideoInput): Promise<void> {
    await callServerFunction('saveClubYouTubeVideo', video);
  },
  async publishVideos(videos: PublishVideosInput): Promise<{ updatedCount: number }> {
    return {
      updatedCount: countIn(await callServerFunction('publishClubYouTubeVideos', videos, longPatience), 'updatedCount'),
    };
  },
};

const countIn = (answer: unknown, field: string): number => finiteNumber(answerField(answer, field));
