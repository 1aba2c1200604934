import { inject, signal } from '@angular/core';

import {
  videoVisibilities,
  type ClubYouTubeVideo,
  type VideoVisibility,
} from '../../core/data/media/club-youtube-video.record';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { ClubMediaService } from '../../domain/media/club-media.service';
import { editsSince } from '../shared/edits-since';
import { classificationTopic } from './classification.topic';
import type { ClubLibraryTopic } from './club-library.topic';

export type VideoEditorTopic = ReturnType<typeof videoEditorTopic>;

/** Edits one video: its visibility, and where it belongs in the competition. */
export function videoEditorTopic(library: ClubLibraryTopic) {
  const media = inject(ClubMediaService);
  const selectedLeague = inject(LeagueContextService).selectedLeague;
  const place = classificationTopic({ presetSeason: true });
  const editingVideo = signal<ClubYouTubeVideo | null>(null);
  const editorVisibility = signal<VideoVisibility>('draft');
  const editorFeatured = signal(false);
  const savingVideo = signal(false);
  const form = () => ({ visibility: editorVisibility(), featured: editorFeatured() });
  let withEdits = editsSince(form());

  /** A video without a league opens with the selected league, where most videos belong. */
  function openVideoEditor(video: ClubYouTubeVideo): void {
    const { visibility, featured, leagueId, seasonId, divisionId, roundId, matchId } = video;
    library.clearNotice();
    editingVideo.set(video);
    editorVisibility.set(visibility);
    editorFeatured.set(featured);
    withEdits = editsSince(form());
    place.open({
      leagueId: leagueId ?? selectedLeague()?.id ?? '',
      seasonId: seasonId ?? '',
      divisionId: divisionId ?? '',
      roundId: roundId ?? '',
      matchId: matchId ?? '',
    });
  }

  function closeVideoEditor(): void {
    if (!savingVideo()) editingVideo.set(null);
  }

  async function saveVideo(): Promise<void> {
    const [clubId, video] = [library.clubId(), editingVideo()];
    if (!clubId || !video || savingVideo()) return;
    savingVideo.set(true);
    await library.run(async () => {
      const stored = library.allVideos().find(({ id }) => id === video.id);
      const { visibility, featured } = withEdits(form(), stored);
      await media.saveVideo({ clubId, videoId: video.id, visibility, featured, ...place.chosen() });
      editingVideo.set(null);
      return (texts) => texts.videoSaved;
    });
    savingVideo.set(false);
  }

  return {
    place,
    editingVideo: editingVideo.asReadonly(),
    editorVisibility: editorVisibility.asReadonly(),
    editorFeatured: editorFeatured.asReadonly(),
    savingVideo: savingVideo.asReadonly(),
    updateEditorVisibility: ({ target }: Event): void => {
      const wanted = videoVisibilities.find((known) => known === (target as HTMLSelectElement).value);
      if (wanted) editorVisibility.set(wanted);
    },
    updateEditorFeatured: ({ target }: Event): void => editorFeatured.set((target as HTMLInputElement).checked),
    openVideoEditor,
    closeVideoEditor,
    saveVideo,
  };
}
