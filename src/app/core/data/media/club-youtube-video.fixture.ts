import { mapClubYouTubeVideo, type ClubYouTubeVideo } from './club-youtube-video.record';

export const aClubVideo = (fields: Partial<ClubYouTubeVideo> = {}): ClubYouTubeVideo => ({
  ...mapClubYouTubeVideo('video', { clubId: 'clube', youtubeVideoId: 'aB3-_6789xY', visibility: 'published' })!,
  ...fields,
});
