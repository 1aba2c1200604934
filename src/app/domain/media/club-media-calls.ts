import { finiteNumber } from '../../core/data/stored-values';
import { answerField, callServerFunction, longPatience, type SentTo } from '../../core/connection/server-functions';

/** Server functions store the channel and its videos. Listeners then receive the changes. */
export const clubMediaCalls = {
  /** Stores the video channel of a club, and imports its videos. */
  async saveChannel(channel: SentTo<'saveClubYouTubeChannel'>): Promise<void> {
    await callServerFunction('saveClubYouTubeChannel', channel);
  },
  async syncChannel(clubId: string): Promise<{ importedCount: number; updatedCount: number }> {
    const answer = await callServerFunction('syncClubYouTubeChannel', { clubId }, longPatience);
    return {
      importedCount: finiteNumber(answerField(answer, 'importedCount')),
      updatedCount: finiteNumber(answerField(answer, 'updatedCount')),
    };
  },
  async setChannelEnabled(clubId: string, enabled: boolean): Promise<void> {
    await callServerFunction('setClubYouTubeChannelEnabled', { clubId, enabled });
  },
  async saveVideo(video: SentTo<'saveClubYouTubeVideo'>): Promise<void> {
    await callServerFunction('saveClubYouTubeVideo', video);
  },
  async publishVideos(videos: SentTo<'publishClubYouTubeVideos'>): Promise<{ updatedCount: number }> {
    const answer = await callServerFunction('publishClubYouTubeVideos', videos, longPatience);
    return { updatedCount: finiteNumber(answerField(answer, 'updatedCount')) };
  },
};
