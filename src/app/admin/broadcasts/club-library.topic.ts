import { computed, effect, inject, untracked } from '@angular/core';

import type { ClubYouTubeVideo, VideoVisibility } from '../../core/data/media/club-youtube-video.record';
import { known } from '../../core/data/live-records';
import { AppLanguageService } from '../../core/language/app-language.service';
import { ClubContextService } from '../../core/selection/club-context.service';
import { DivisionService } from '../../domain/divisions/division.service';
import { RoundService } from '../../domain/matches/round.service';
import { ClubMediaService } from '../../domain/media/club-media.service';
import { videoDate } from '../../domain/media/video-library.rules';
import { sectionResult } from '../shared/section-result';
import { formatTimestamp } from '../shared/timestamps.rules';
import { adminBroadcastsTexts } from './broadcasts-section.texts';

export type ClubLibraryTopic = ReturnType<typeof clubLibraryTopic>;

/** The club's YouTube channel and its videos, their labels, and the result of the last action. */
export function clubLibraryTopic() {
  const media = inject(ClubMediaService);
  const languages = inject(AppLanguageService);
  const divisions = inject(DivisionService);
  const rounds = inject(RoundService);
  const selectedClub = inject(ClubContextService).selectedClub;
  const clubId = computed(() => selectedClub()?.id ?? '');
  const texts = computed(() => languages.resolve(adminBroadcastsTexts));

  const answers = {
    channel: computed(() => (clubId() ? media.answerChannel(clubId()) : [])),
    videos: computed(() => (clubId() ? media.answerVideos(clubId()) : [])),
  };
  const allVideos = computed(() => known(answers.videos()) ?? []);
  const inState = (state: ClubYouTubeVideo['broadcastState']) =>
    computed(() => allVideos().filter(({ broadcastState }) => broadcastState === state));

  effect(() => {
    const id = clubId();
    if (id) untracked(() => media.ensureClubSubscription(id, true));
  });

  const timeOf = (value: string | undefined): string =>
    formatTimestamp(value, languages.language()) || texts().datePending;

  return {
    selectedClub,
    clubId,
    texts,
    ...sectionResult(),
    channel: computed(() => known(answers.channel())?.[0] ?? null),
    /** Whether the channel or the videos are loaded. They are read separately, so one can fail alone. */
    isKnown: (part: keyof typeof answers): boolean => known(answers[part]()) !== undefined,
    allVideos,
    liveVideos: inState('live'),
    upcomingVideos: inState('upcoming'),
    loadState: computed(() => (clubId() ? media.getLoadState(clubId()) : 'idle')),
    readAgain: (): void => media.ensureClubSubscription(clubId(), true),
    loadError: computed(() => (clubId() ? media.getError(clubId(), languages.language()) : null)),
    countVisibility: (visibility: VideoVisibility): number =>
      allVideos().filter((video) => video.visibility === visibility).length,
    timeOf,
    formatDate: (video: ClubYouTubeVideo): string => timeOf(videoDate(video)),
    formatBroadcastState: ({ broadcastState }: ClubYouTubeVideo): string => texts().states[broadcastState],
    formatVisibility: (visibility: VideoVisibility): string => texts().visibilities[visibility],
    getDivisionName: ({ divisionId }: ClubYouTubeVideo): string =>
      divisionId ? (divisions.getDivisionById(divisionId)?.name ?? texts().division) : texts().unclassified,
    getRoundName: ({ roundId }: ClubYouTubeVideo): string =>
      roundId ? (rounds.getRoundById(roundId)?.name ?? texts().round) : '',
  };
}
