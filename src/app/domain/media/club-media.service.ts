import { computed, inject, Injectable, untracked } from '@angular/core';

import type { DocumentQuery, Filter } from '../../core/data/document';
import { DocumentStore } from '../../core/data/document-store';
import { mapClubYouTubeChannel, type ClubYouTubeChannel } from '../../core/data/media/club-youtube-channel.record';
import { mapClubYouTubeVideo, type ClubYouTubeVideo } from '../../core/data/media/club-youtube-video.record';
import {
  allOf,
  causeOf,
  failureOf,
  known,
  whenKnown,
  type Answer,
  type LiveSource,
} from '../../core/data/live-records';
import { matching, recordReader } from '../../core/data/record-reader';
import type { AppLanguage } from '../../core/language/app-language';
import { clubMediaCalls } from './club-media-calls';
import { byVideoTime, mediaErrorText } from './club-media.rules';
import { liveByKey, loadStateOf, type ClubFeatureLoadState } from '../../core/data/loaded/live-by-key';

const videos = 'clubYouTubeVideos';

/** The key of a club's published videos. The id of the club is the key of all of them, which only admins may read. */
const publishedIn = (clubId: string): string => `${clubId} published`;

function videosQuery(key: string): DocumentQuery {
  const [clubId, visibility] = key.split(' ');
  return matching(videos, { clubId, ...(visibility && { visibility }) });
}

/** The video channel of each club and its videos: players see published ones, admins see all. */
@Injectable({ providedIn: 'root' })
export class ClubMediaService {
  private readonly reader = recordReader(inject(DocumentStore));
  private readonly channelsOf = liveByKey((clubId) => `clubYouTubeChannels/${clubId}`, mapClubYouTubeChannel, {
    textOf: mediaErrorText,
  });
  private readonly videosIn = liveByKey(videosQuery, mapClubYouTubeVideo, { textOf: mediaErrorText });

  readonly channels = computed(() => this.channelsOf.all());
  readonly videos = computed(() => this.videosIn.all());

  /** Whether the channel and the videos of a club are loaded. */
  readonly answerForClub = (clubId: string): Answer<true> =>
    whenKnown(allOf<unknown>([this.answerChannel(clubId), this.answerVideos(clubId)]), () => true);
  readonly getLoadState = (clubId: string): ClubFeatureLoadState =>
    this.channelsOf.isStarted(clubId) ? loadStateOf(this.answerForClub(clubId)) : 'idle';
  readonly getError = (clubId: string, language: AppLanguage = 'pt-PT'): string | null => {
    const cause = causeOf(this.answerForClub(clubId));
    return cause ? mediaErrorText(cause, language) : null;
  };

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

  /** Follows the channel and its videos: all of them for an admin, or else the published ones. */
  ensureClubSubscription(clubId: string, admin = false): void {
    const id = clubId.trim();
    if (!id) return;
    this.channelsOf.start(id);
    const hasAll = untracked(() => this.videosIn.isStarted(id) && !failureOf(this.videosIn.held(id)));
    if (admin) this.videosIn.start(id, publishedIn(id));
    else if (!hasAll) this.videosIn.start(publishedIn(id), id);
  }

  /** The video channel of a club, as a list that is empty if there is none. */
  readonly answerChannel = (clubId: string): Answer<readonly ClubYouTubeChannel[]> => this.channelsOf.held(clubId);
  /** The videos of a club that the user follows: published ones, or all for an admin. */
  readonly answerVideos = (clubId: string): Answer<readonly ClubYouTubeVideo[]> =>
    whenKnown(this.videosIn.held(clubId) ?? this.videosIn.held(publishedIn(clubId)), (found) =>
      [...found].sort(byVideoTime),
    );

  getChannel(clubId: string): ClubYouTubeChannel | null {
    return known(this.answerChannel(clubId))?.[0] ?? null;
  }

  getVideosForClub(clubId: string, includeUnpublished = false): ClubYouTubeVideo[] {
    const found = known(this.answerVideos(clubId)) ?? [];
    return found.filter(({ visibility }) => includeUnpublished || visibility === 'published');
  }

  getPublishedVideosForClub(clubId: string): ClubYouTubeVideo[] {
    return this.getVideosForClub(clubId);
  }

  /** The published video that is live now. No page calls this. */
  getLiveVideo(clubId: string): ClubYouTubeVideo | null {
    const isLive = (video: ClubYouTubeVideo) => video.broadcastState === 'live' && video.embeddable;
    return this.getPublishedVideosForClub(clubId).find(isLive) ?? null;
  }

  /** Whether the channel is enabled and has published videos. No page calls this. */
  isAvailable(clubId: string): boolean {
    return this.getChannel(clubId)?.enabled === true && this.getPublishedVideosForClub(clubId).length > 0;
  }
}
