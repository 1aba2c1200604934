import { computed, inject, Injectable, untracked } from '@angular/core';

import type { Filter, StoredDocument } from '../../core/data/document';
import { DocumentStore } from '../../core/data/document-store';
import { mapClubYouTubeChannel, type ClubYouTubeChannel } from '../../core/data/media/club-youtube-channel.record';
import { mapClubYouTubeVideo, type ClubYouTubeVideo } from '../../core/data/media/club-youtube-video.record';
import type { Answer, LiveSource } from '../../core/data/live-records';
import { matching, recordReader } from '../../core/data/record-reader';
import { clubMediaCalls } from './club-media-calls';
import { byVideoTime, mediaErrorText } from './club-media.rules';
import { keyedCell, liveForUser, replacePart } from '../../core/data/loaded/live-for-user';
import { loadStates, type ClubFeatureLoadState } from '../../core/data/loaded/load-states';

const videos = 'clubYouTubeVideos';

const channelOf = (clubId: string): string => `channel of ${clubId}`;
const publishedVideosOf = (clubId: string): string => `published videos of ${clubId}`;
const allVideosOf = (clubId: string): string => `all videos of ${clubId}`;

/** The video channel of each club and its videos: players see published ones, admins see all. */
@Injectable({ providedIn: 'root' })
export class ClubMediaService {
  private readonly store = inject(DocumentStore);
  private readonly reader = recordReader(this.store);
  private readonly live = liveForUser();
  private readonly loads = loadStates(mediaErrorText);
  private readonly channelsByClub = keyedCell<ClubYouTubeChannel>();
  private readonly videosById = keyedCell<ClubYouTubeVideo>();

  readonly channels = computed(() => [...this.channelsByClub().values()]);
  readonly videos = computed(() => [...this.videosById().values()]);

  /** Whether the channel and the videos of a club are loaded. */
  readonly answerForClub = this.loads.answerOf;
  readonly getLoadState = (clubId: string): ClubFeatureLoadState => this.loads.stateOf(clubId);
  readonly getError = (clubId: string): string | null => this.loads.errorOf(clubId);

  readonly saveChannel = clubMediaCalls.saveChannel;
  readonly syncChannel = clubMediaCalls.syncChannel;
  readonly setChannelEnabled = clubMediaCalls.setChannelEnabled;
  readonly saveVideo = clubMediaCalls.saveVideo;
  readonly publishVideos = clubMediaCalls.publishVideos;

  /**
   * Returns a live query for the live broadcasts that a league's players may see, and for one published video: enough
   * to know whether there are videos, and whether one is live. It finds nothing while the club's channel is disabled.
   */
  readonly followBroadcasts =
    (clubId: string, leagueId: string): LiveSource<readonly ClubYouTubeVideo[], Error> =>
    (found, failed) => {
      const { followAll, followOne } = this.reader;
      let isEnabled: boolean | undefined;
      let broadcasts: readonly ClubYouTubeVideo[] | undefined;
      const report = () => {
        if (isEnabled !== undefined && broadcasts) found(isEnabled ? broadcasts : []);
      };
      const published = { clubId, visibility: 'published' };
      // Videos without a league are for all players.
      const ofLeague: Filter[] = leagueId ? [['leagueId', 'in', ['', leagueId]]] : [];
      const queries = [
        matching(videos, { ...published, broadcastState: 'live' }, ...ofLeague),
        { ...matching(videos, published, ...ofLeague), limit: 1 },
      ];
      const stops = [
        followOne(
          'clubYouTubeChannels',
          clubId,
          mapClubYouTubeChannel,
        )((channel) => {
          isEnabled = channel?.enabled === true;
          report();
        }, failed),
        followAll({ queries, map: mapClubYouTubeVideo })((records) => {
          broadcasts = records.filter((video) => video !== undefined);
          report();
        }, failed),
      ];
      return () => stops.forEach((stop) => stop());
    };

  ensureClubSubscription(clubId: string, admin = false): void {
    const id = clubId.trim();
    const { live, loads } = this;
    const hasVideos = live.follows(allVideosOf(id)) || (!admin && live.follows(publishedVideosOf(id)));
    if (!id || (live.follows(channelOf(id)) && hasVideos)) return;

    // Don't show a loading state to an admin who comes from the players' page: the published videos are loaded already.
    if (!untracked(() => this.isShown(id))) loads.started(id);
    const failed = (error: Error) => loads.failed(id, error);
    this.followChannel(id);
    if (hasVideos) return;
    live.unfollow(publishedVideosOf(id));
    const query = matching(videos, admin ? { clubId: id } : { clubId: id, visibility: 'published' });
    live.follow(
      admin ? allVideosOf(id) : publishedVideosOf(id),
      live.records(query, mapClubYouTubeVideo),
      (videos) => {
        replacePart(this.videosById, (held) => held.clubId === id, videos);
        this.answered(id);
      },
      failed,
    );
  }

  private followChannel(id: string): void {
    this.live.follow<[StoredDocument | undefined, boolean]>(
      channelOf(id),
      (found, refused) => this.store.listenToDocument(`clubYouTubeChannels/${id}`, found, refused),
      (document) => {
        const channel = document && mapClubYouTubeChannel(id, document.fields);
        replacePart(this.channelsByClub, (held) => held.id === id, channel ? [channel] : []);
        this.answered(id);
      },
      (error) => this.loads.failed(id, error),
    );
  }

  /** The video channel of a club, as a list that is empty if there is none. */
  readonly answerChannel = (clubId: string): Answer<readonly ClubYouTubeChannel[]> => {
    const channel = this.getChannel(clubId);
    return this.live.answerOf(channelOf(clubId), channel ? [channel] : [], this.getError(clubId));
  };
  /** All videos of a club, also unpublished ones, which only admins may read. */
  readonly answerVideos = (clubId: string): Answer<readonly ClubYouTubeVideo[]> =>
    this.live.answerOf(allVideosOf(clubId), this.getVideosForClub(clubId, true), this.getError(clubId));

  getChannel(clubId: string): ClubYouTubeChannel | null {
    return this.channelsByClub().get(clubId) ?? null;
  }

  getVideosForClub(clubId: string, includeUnpublished = false): ClubYouTubeVideo[] {
    return this.videos()
      .filter((video) => video.clubId === clubId && (includeUnpublished || video.visibility === 'published'))
      .sort(byVideoTime);
  }

  getPublishedVideosForClub(clubId: string): ClubYouTubeVideo[] {
    return this.getVideosForClub(clubId);
  }

  private isShown(clubId: string): boolean {
    const hasSomething = this.getChannel(clubId) !== null || this.getVideosForClub(clubId, true).length > 0;
    return hasSomething && this.getLoadState(clubId) === 'loaded';
  }

  private answered(clubId: string): void {
    const { live } = this;
    const hasVideos = live.hasAnswered(allVideosOf(clubId)) || live.hasAnswered(publishedVideosOf(clubId));
    if (live.hasAnswered(channelOf(clubId)) && hasVideos) this.loads.loaded(clubId);
  }
}
