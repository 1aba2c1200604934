import { computed, effect, inject, signal, untracked } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import { videoVisibilities, type VideoVisibility } from '../../core/data/media/club-youtube-video.record';
import { ClubMediaService } from '../../domain/media/club-media.service';
import { classificationTopic, unclassified } from './classification.topic';
import type { ClubLibraryTopic } from './club-library.topic';

export type LibraryFilter = 'all' | VideoVisibility;
export const libraryFilters: readonly LibraryFilter[] = ['all', ...videoVisibilities];

export type VideoLibraryTopic = ReturnType<typeof videoLibraryTopic>;

/** Filters the library by visibility, and publishes the selected videos together. */
export function videoLibraryTopic(library: ClubLibraryTopic) {
  const media = inject(ClubMediaService);
  const { allVideos } = library;
  const libraryFilter = signal<LibraryFilter>('all');
  const selectedVideoIds = signal<ReadonlySet<string>>(new Set());
  const pendingBulkVideoIds = signal<readonly string[]>([]);
  const publishing = oneAtATime(library.showError);
  const place = classificationTopic({ presetSeason: false });

  const filteredVideos = computed(() => {
    const filter = libraryFilter();
    return filter === 'all' ? allVideos() : allVideos().filter(({ visibility }) => visibility === filter);
  });
  const draftVideos = computed(() => allVideos().filter(({ visibility }) => visibility === 'draft'));
  const selectedPublishableVideoIds = computed(() =>
    allVideos()
      .filter(({ id, visibility }) => selectedVideoIds().has(id) && visibility !== 'published')
      .map(({ id }) => id),
  );

  // Deselect videos that are no longer in the library.
  effect(() => {
    const known = new Set(allVideos().map(({ id }) => id));
    untracked(() => {
      const left = [...selectedVideoIds()].filter((id) => known.has(id));
      if (left.length !== selectedVideoIds().size) selectedVideoIds.set(new Set(left));
    });
  });

  function select(ids: readonly string[], wanted: boolean): void {
    selectedVideoIds.update((selected) => {
      const next = new Set(selected);
      for (const id of ids) next[wanted ? 'add' : 'delete'](id);
      return next;
    });
  }

  const isTicked = ({ target }: Event): boolean => (target as HTMLInputElement).checked;

  function prepareBulkPublication(ids: readonly string[]): void {
    if (ids.length === 0) return;
    place.open(unclassified);
    pendingBulkVideoIds.set(ids);
  }

  async function confirmBulkPublish(): Promise<void> {
    const [clubId, videoIds] = [library.clubId(), pendingBulkVideoIds()];
    if (!clubId || videoIds.length === 0) return;
    await publishing.run(async () => {
      const { leagueId, seasonId, divisionId, roundId } = place.chosen();
      const { updatedCount } = await media.publishVideos({
        clubId,
        videoIds,
        leagueId,
        seasonId,
        divisionId,
        roundId,
      });
      select(videoIds, false);
      pendingBulkVideoIds.set([]);
      library.showResult({ message: library.texts().published(updatedCount) });
    }, library.texts().failed);
  }

  return {
    place,
    libraryFilter: libraryFilter.asReadonly(),
    filteredVideos,
    draftVideos,
    selectedVideoIds: selectedVideoIds.asReadonly(),
    selectedPublishableVideoIds,
    allFilteredVideosSelected: computed(
      () => filteredVideos().length > 0 && filteredVideos().every(({ id }) => selectedVideoIds().has(id)),
    ),
    pendingBulkVideoIds: pendingBulkVideoIds.asReadonly(),
    publishingVideos: publishing.busy,
    selectLibraryFilter: (id: string): void => {
      const filter = libraryFilters.find((known) => known === id);
      if (filter) libraryFilter.set(filter);
    },
    isVideoSelected: (id: string): boolean => selectedVideoIds().has(id),
    toggleVideoSelection: (id: string, event: Event): void => select([id], isTicked(event)),
    toggleAllFilteredVideos: (event: Event): void =>
      select(
        filteredVideos().map(({ id }) => id),
        isTicked(event),
      ),
    clearVideoSelection: (): void => selectedVideoIds.set(new Set()),
    preparePublishSelected: (): void => prepareBulkPublication(selectedPublishableVideoIds()),
    preparePublishAllDrafts: (): void => prepareBulkPublication(draftVideos().map(({ id }) => id)),
    closeBulkPublishConfirmation: (): void => pendingBulkVideoIds.set([]),
    confirmBulkPublish,
  };
}
