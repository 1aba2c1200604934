import { computed, effect, inject, signal, untracked } from '@angular/core';

import type { ClubYouTubeVideo } from '../../core/data/media/club-youtube-video.record';
import { AppLanguageService } from '../../core/language/app-language.service';
import { ClubContextService } from '../../core/selection/club-context.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { DivisionService } from '../../domain/divisions/division.service';
import { RoundService } from '../../domain/matches/round.service';
import { resolveVisibleLoadError } from '../../domain/media/club-media.rules';
import { ClubMediaService } from '../../domain/media/club-media.service';
import {
  formatVideoTime,
  groupLibrary,
  pickHeroVideo,
  upcomingFirst,
  videoDate,
  videoPlace,
  videosOfLeague,
  type Competition,
} from '../../domain/media/video-library.rules';
import { SeasonContextService } from '../../domain/seasons/season-context.service';
import { broadcastsTexts } from './broadcasts.texts';

export type BroadcastsTopic = ReturnType<typeof broadcastsTopic>;

/** The videos that the club has published for the selected league. */
export function broadcastsTopic() {
  const media = inject(ClubMediaService);
  const languages = inject(AppLanguageService);
  const divisions = inject(DivisionService);
  const rounds = inject(RoundService);
  const seasons = inject(SeasonContextService);
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const competition: Competition = {
    getDivisionById: (id) => divisions.getDivisionById(id),
    getRoundById: (id) => rounds.getRoundById(id),
    getSeasonName: seasons.getSeasonName,
  };

  const texts = computed(() => languages.resolve(broadcastsTexts));
  const clubId = computed(() => clubs.selectedClub()?.id ?? '');
  const leagueId = computed(() => leagues.selectedLeague()?.id ?? '');

  const channel = computed(() => (clubId() ? media.getChannel(clubId()) : null));
  const publishedVideos = computed(() =>
    clubId() ? videosOfLeague(media.getPublishedVideosForClub(clubId()), leagueId()) : [],
  );
  const libraryVideos = computed(() =>
    publishedVideos().filter(({ broadcastState }) => broadcastState !== 'live' && broadcastState !== 'upcoming'),
  );
  const available = computed(() => channel()?.enabled === true && publishedVideos().length > 0);
  const loadError = computed(() => (clubId() ? media.getError(clubId(), languages.language()) : null));
  const divisionGroups = computed(() => groupLibrary(libraryVideos(), competition, texts()));

  /** Divisions that the user has opened or closed. By default, only the first one is open. */
  const divisionCollapseOverrides = signal<ReadonlyMap<string, boolean>>(new Map());
  const isDivisionCollapsed = (groupId: string): boolean =>
    divisionCollapseOverrides().get(groupId) ?? divisionGroups()[0]?.id !== groupId;
  function toggleDivision(groupId: string): void {
    const collapsed = !isDivisionCollapsed(groupId);
    divisionCollapseOverrides.update((overrides) => new Map(overrides).set(groupId, collapsed));
  }

  function ensureSubscription(): void {
    const id = clubId();
    if (id) untracked(() => media.ensureClubSubscription(id));
  }
  effect(ensureSubscription);

  const getHeroLabel = ({ broadcastState }: ClubYouTubeVideo): string => {
    if (broadcastState === 'live') return texts().live;
    return broadcastState === 'upcoming' ? texts().nextBroadcast : texts().featured;
  };

  return {
    texts,
    hasContext: computed(() => clubId() !== '' || leagueId() !== ''),
    upcomingVideos: computed(() => upcomingFirst(publishedVideos())),
    libraryVideos,
    heroVideo: computed(() => pickHeroVideo(publishedVideos())),
    available,
    /** While true, an empty list doesn't mean that there are no videos. */
    isComing: computed(() => clubId() !== '' && media.answerForClub(clubId()) === undefined),
    visibleLoadError: computed(() => resolveVisibleLoadError(loadError(), available())),
    divisionGroups,
    isDivisionCollapsed,
    toggleDivision,
    ensureSubscription,
    getHeroLabel,
    getVideoContext: (video: ClubYouTubeVideo): string => videoPlace(video, competition) || texts().clubContent,
    formatDate: (video: ClubYouTubeVideo): string =>
      formatVideoTime(videoDate(video), languages.language()) ?? texts().datePending,
  };
}
