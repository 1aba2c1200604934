import { computed, inject, signal } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import { videoVisibilities, type ClubYouTubeVideo } from '../../core/data/media/club-youtube-video.record';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { ClubMediaService } from '../../domain/media/club-media.service';
import { liveForm } from '../../shared/live-form';
import { classificationTopic, type ClassificationLevel } from './classification.topic';
import type { ClubLibraryTopic } from './club-library.topic';

export type VideoEditorTopic = ReturnType<typeof videoEditorTopic>;

/** Edits one video: its visibility, and where it belongs in the competition. */
export function videoEditorTopic(library: ClubLibraryTopic) {
  const media = inject(ClubMediaService);
  const selectedLeague = inject(LeagueContextService).selectedLeague;
  const place = classificationTopic({ presetSeason: true });
  const editingVideo = signal<ClubYouTubeVideo | null>(null);
  const form = liveForm(() => {
    const stored = library.allVideos().find(({ id }) => id === editingVideo()?.id) ?? editingVideo();
    return { visibility: stored?.visibility ?? 'draft', featured: stored?.featured ?? false };
  });
  const saving = oneAtATime(library.showError);

  /** A video without a league opens with the selected league, where most videos belong. */
  function openVideoEditor(video: ClubYouTubeVideo): void {
    const { leagueId, seasonId, divisionId, roundId, matchId } = video;
    library.showResult();
    editingVideo.set(video);
    form.discard();
    place.open({
      leagueId: leagueId ?? selectedLeague()?.id ?? '',
      seasonId: seasonId ?? '',
      divisionId: divisionId ?? '',
      roundId: roundId ?? '',
      matchId: matchId ?? '',
    });
  }

  async function saveVideo(): Promise<void> {
    const [clubId, video] = [library.clubId(), editingVideo()];
    if (!clubId || !video) return;
    await saving.run(async () => {
      const links = place.chosen();
      const levels = Object.keys(links) as ClassificationLevel[];
      // Each level depends on the others, so send all of them or none.
      const isMoved = levels.some((level) => links[level] !== (video[level] ?? ''));
      const edited = [...Object.keys(form.edits()), ...(isMoved ? levels : [])];
      await media.saveVideo({ clubId, videoId: video.id, ...form.value(), ...links, edited });
      editingVideo.set(null);
      library.showResult({ message: library.texts().videoSaved });
    }, library.texts().failed);
  }

  return {
    place,
    editingVideo: editingVideo.asReadonly(),
    editorVisibility: computed(() => form.value().visibility),
    editorFeatured: computed(() => form.value().featured),
    savingVideo: saving.busy,
    updateEditorVisibility: ({ target }: Event): void => {
      const visibility = videoVisibilities.find((known) => known === (target as HTMLSelectElement).value);
      if (visibility) form.edit({ visibility });
    },
    updateEditorFeatured: ({ target }: Event): void => form.edit({ featured: (target as HTMLInputElement).checked }),
    openVideoEditor,
    closeVideoEditor: (): void => editingVideo.set(null),
    saveVideo,
  };
}
