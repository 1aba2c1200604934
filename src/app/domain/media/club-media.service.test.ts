import { signInWithEmailAndPassword } from 'firebase/auth';

import { hook } from '../../../testing/backend-hooks';
import { watchOpenListeners } from '../../../testing/open-listeners';
import { openPlayer } from '../../../testing/player';
import { openWorld } from '../../../testing/open-world';
import { requireAuth } from '../../core/connection/accounts';
import { DocumentStore } from '../../core/data/document-store';
import type { ClubYouTubeVideo } from '../../core/data/media/club-youtube-video.record';
import { ClubMediaService } from './club-media.service';

openWorld();

const clubId = 'clube-marlume';
const nowhere = { leagueId: '', seasonId: '', divisionId: '', roundId: '' };

describe('club media', () => {
  it('reach the players once an admin has published them', async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    const player = (await openPlayer('ana')).get(ClubMediaService);
    const injector = await openPlayer('olga');
    const admin = injector.get(ClubMediaService);
    const open = watchOpenListeners(injector.get(DocumentStore));

    player.ensureClubSubscription(clubId);
    admin.ensureClubSubscription(clubId);
    expect(admin.getLoadState(clubId)).toBe('loading');
    await expect.poll(() => admin.getLoadState(clubId)).toBe('loaded');
    expect(admin.getChannel(clubId)).toBeNull();

    // Server functions run as the last user who signed in.
    await signInWithEmailAndPassword(requireAuth(), 'olga@clube.test', 'Padel2026');
    await admin.saveChannel({ clubId, sourceUrl: '@clubemarlume', enabled: true, autoPublishLive: true });
    await expect.poll(() => player.getPublishedVideosForClub(clubId)[0]?.broadcastState).toBe('live');
    await expect.poll(() => player.getChannel(clubId)?.enabled).toBe(true);
    await expect.poll(() => admin.getVideosForClub(clubId, true)).toHaveLength(1);

    admin.ensureClubSubscription(clubId, true);
    admin.ensureClubSubscription(clubId);
    expect([admin.getLoadState(clubId), open.size]).toEqual(['loaded', 1]);
    await expect.poll(() => admin.getVideosForClub(clubId, true)).toHaveLength(6);

    const drafts = admin.getVideosForClub(clubId, true).filter(({ visibility }) => visibility === 'draft');
    const videoIds = drafts.map(({ id }) => id);
    expect(await admin.publishVideos({ clubId, videoIds, ...nowhere })).toEqual({ updatedCount: 5 });
    await expect.poll(() => player.getPublishedVideosForClub(clubId)).toHaveLength(6);
    expect(await admin.syncChannel(clubId)).toEqual({ importedCount: 0, updatedCount: 6 });

    const [hidden] = videoIds;
    const archived = { ...nowhere, matchId: '', visibility: 'archived' as const, featured: false };
    await admin.saveVideo({ clubId, videoId: hidden!, ...archived });
    await admin.setChannelEnabled(clubId, false);
    await expect.poll(() => player.getChannel(clubId)?.enabled).toBe(false);
    expect(player.isAvailable(clubId)).toBe(false);
    await expect.poll(() => player.getPublishedVideosForClub(clubId)).toHaveLength(5);
  });

  it('are found for a league, even if other leagues have published more since', async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    const player = (await openPlayer('bruno')).get(ClubMediaService);
    const video = { clubId, youtubeVideoId: 'tovalo-vid1', visibility: 'published', broadcastState: 'recorded' };
    const put = (id: string, fields: object) =>
      hook('PUT', `documents/clubYouTubeVideos/${id}`, { ...video, ...fields });
    await hook('PUT', `documents/clubYouTubeChannels/${clubId}`, { clubId, channelId: 'UC1', enabled: true });
    const found = vi.fn<(videos: readonly ClubYouTubeVideo[]) => void>();
    const stop = player.followBroadcasts(clubId, 'first')(found, (error) => expect.unreachable(error.message));
    const ids = () => found.mock.lastCall?.[0].map(({ id }) => id);

    for (const day of [1, 2, 3, 4, 5, 6, 7, 8, 9]) {
      await put(`other-${day}`, {
        leagueId: 'second',
        publishedAt: `2026-09-0${day}T10:00:00.000Z`,
        broadcastState: 'live',
      });
    }
    await put('old', { leagueId: 'first', publishedAt: '2026-01-01T10:00:00.000Z' });
    await expect.poll(ids).toEqual(['old']);
    await put('on-air', { leagueId: '', publishedAt: '2025-12-01T10:00:00.000Z', broadcastState: 'live' });
    await expect.poll(ids).toContain('on-air');
    await hook('PUT', `documents/clubYouTubeChannels/${clubId}`, { clubId, channelId: 'UC1', enabled: false });
    await expect.poll(ids).toEqual([]);
    stop();
  });

  it('are loaded again with the next call after an error', async () => {
    const player = (await openPlayer('bruno')).get(ClubMediaService);
    await hook('POST', 'fail', { call: 'listen', code: 'permission-denied' });
    player.ensureClubSubscription(clubId);
    await expect.poll(() => player.getError(clubId)).toContain('funcionalidade Transmissões');
    player.ensureClubSubscription(clubId);
    await expect.poll(() => player.getLoadState(clubId)).toBe('loaded');
    expect(player.getError(clubId)).toBeNull();
  });
});
