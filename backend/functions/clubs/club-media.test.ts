import { expect, it } from 'vitest';

import { openWorld } from '../calls.fixture';
import type { ChannelVideo } from '../function-world';
import { nextSync } from './broadcast-times';
import { importLatest, latestVideosOf, reportFailedSync } from './club-media';

const clubId = 'clube-marlume';
const channel = { clubId, sourceUrl: '@clubemarlume', enabled: true, autoPublishLive: true };
const links = { leagueId: 'liga-de-verao', seasonId: 'liga-de-verao-season-1', divisionId: '', roundId: '' };

it('imports the videos of a linked channel, and keeps the changes of admins', () => {
  const { world, call, fields, refuses } = openWorld();
  refuses('failed-precondition', ['olga'], 'syncClubYouTubeChannel', { clubId });
  refuses('invalid-argument', ['olga'], 'saveClubYouTubeChannel', {
    ...channel,
    sourceUrl: 'https://elsewhere.test/@x',
  });
  call('olga', 'saveClubYouTubeChannel', channel);
  expect(fields(`clubYouTubeChannels/${clubId}`)).toMatchObject({
    channelId: expect.stringMatching(/^UC[\w-]{22}$/),
    sourceUrl: 'https://www.youtube.com/@clubemarlume',
    syncState: 'ready',
  });
  const published = () =>
    world.documents.list('clubYouTubeVideos').filter(({ fields }) => fields['visibility'] === 'published');
  expect(published().map(({ fields }) => fields['broadcastState'])).toEqual(['live']);

  const videoIds = world.documents.list('clubYouTubeVideos').map(({ id }) => id);
  expect(call('olga', 'publishClubYouTubeVideos', { clubId, videoIds, ...links })).toEqual({ updatedCount: 6 });
  expect(call('olga', 'syncClubYouTubeChannel', { clubId })).toEqual({ importedCount: 0, updatedCount: 6 });
  expect(published()).toHaveLength(6);
  expect(published()[0]?.fields).toMatchObject({ seasonId: links.seasonId });

  const video = { clubId, videoId: videoIds[0], visibility: 'archived', featured: true, ...links, matchId: '' };
  call('olga', 'saveClubYouTubeVideo', { ...video, seasonId: '' });
  expect(fields(`clubYouTubeVideos/${videoIds[0]}`)).toMatchObject({ visibility: 'archived', seasonId: '' });
  refuses('invalid-argument', ['olga'], 'saveClubYouTubeVideo', { ...video, leagueId: '' });
  refuses('invalid-argument', ['olga'], 'saveClubYouTubeVideo', { ...video, seasonId: 'liga-noturna-season-1' });
  refuses('not-found', ['sofia'], 'saveClubYouTubeVideo', { ...video, clubId: 'clube-selvane' });

  const people = ['ana', 'sofia', 'nuno'];
  refuses('permission-denied', people, 'saveClubYouTubeChannel', channel);
  refuses('permission-denied', people, 'syncClubYouTubeChannel', channel);
  refuses('permission-denied', people, 'setClubYouTubeChannelEnabled', channel);
  refuses('permission-denied', people, 'saveClubYouTubeVideo', video);
  refuses('permission-denied', people, 'publishClubYouTubeVideos', { clubId, videoIds, ...links });
});

it('keeps what another admin has changed in the video channel or a video since the form was loaded', () => {
  const { call, fields } = openWorld();
  call('olga', 'saveClubYouTubeChannel', channel);
  const change = (name: 'enabled' | 'autoPublishLive') =>
    call('olga', 'saveClubYouTubeChannel', { ...channel, [name]: !channel[name], edited: [name] });
  change('enabled');
  change('autoPublishLive');
  expect(fields(`clubYouTubeChannels/${clubId}`)).toMatchObject({
    enabled: !channel.enabled,
    autoPublishLive: !channel.autoPublishLive,
  });

  const videoId = `${clubId}__tovalo-vid1`;
  const video = { clubId, videoId, visibility: 'draft', featured: false, ...links, matchId: '' };
  call('olga', 'saveClubYouTubeVideo', { ...video, visibility: 'published', edited: ['visibility'] });
  call('olga', 'saveClubYouTubeVideo', { ...video, featured: true, edited: ['featured'] });
  const stored = { visibility: 'published', featured: true, leagueId: '' };
  expect(fields(`clubYouTubeVideos/${videoId}`)).toMatchObject(stored);
});

it('saves a video of a season that was reset, or whose match was deleted', () => {
  const { call, fields, put } = openWorld();
  call('olga', 'saveClubYouTubeChannel', channel);
  const [divisionId, videoId] = [`${links.seasonId}-division-1`, `${clubId}__tovalo-vid1`];
  const [roundId, matchId] = [`${divisionId}-round-2`, `${divisionId}-round-2-match-1`];
  const video = { clubId, videoId, visibility: 'draft', featured: false, ...links, divisionId, roundId, matchId };
  call('olga', 'saveClubYouTubeVideo', video);
  const stored = () => fields(`clubYouTubeVideos/${videoId}`);
  expect(stored()).toMatchObject({ roundId, matchId });
  call('olga', 'resetLeagueSeason', { leagueId: links.leagueId, seasonId: links.seasonId });
  expect(stored()).toMatchObject({ divisionId, roundId: '', matchId: '' });

  put(`clubYouTubeVideos/${videoId}`, { matchId });
  // An earlier release sends all fields, a later one names those that were edited.
  call('olga', 'saveClubYouTubeVideo', { ...video, roundId: '', visibility: 'published' });
  expect(stored()).toMatchObject({ visibility: 'published', matchId });
  call('olga', 'saveClubYouTubeVideo', { ...video, visibility: 'archived', edited: ['visibility'] });
  expect(stored()).toMatchObject({ visibility: 'archived', matchId });
});

it.each([
  { case: 'publishes an announced broadcast when it goes live', by: {}, visibility: 'published' },
  { case: 'keeps a draft that an admin has edited', by: { updatedByUserId: 'olga' }, visibility: 'draft' },
])('$case', ({ by, visibility }) => {
  const { call, fields, put } = openWorld();
  call('olga', 'saveClubYouTubeChannel', channel);
  const path = `clubYouTubeVideos/${clubId}__tovalo-live`;
  put(path, { broadcastState: 'upcoming', visibility: 'draft', ...by });
  call('olga', 'syncClubYouTubeChannel', { clubId });
  expect(fields(path)).toMatchObject({ broadcastState: 'live', visibility });
});

const now = new Date('2026-06-10T18:00:00.000Z');
const inMinutes = (minutes: number) => new Date(now.getTime() + minutes * 60_000).toISOString();
const video = (broadcastState: ChannelVideo['broadcastState'], times: object): ChannelVideo => ({
  youtubeVideoId: 'v',
  broadcastState,
  ...times,
});

it.each([
  ['a broadcast runs', [video('live', { actualStartAt: inMinutes(-60) })], false, 5],
  ['a camera runs all day', [video('live', { actualStartAt: inMinutes(-60 * 24) })], false, 60],
  ['a broadcast begins soon', [video('upcoming', { scheduledStartAt: inMinutes(5) })], false, 5],
  ['a broadcast is late', [video('upcoming', { scheduledStartAt: inMinutes(-60) })], false, 5],
  ['a broadcast begins in three hours', [video('upcoming', { scheduledStartAt: inMinutes(180) })], false, 170],
  [
    'a broadcast was announced, but never began',
    [video('upcoming', { scheduledStartAt: inMinutes(-600) })],
    false,
    1440,
  ],
  ['there is only a recording', [video('recorded', {})], false, 1440],
  ['new broadcasts are published', [], true, 30],
])('synchronises again in time if %s', (_, videos, autoPublishLive, minutes) => {
  expect(nextSync(now, { enabled: true, autoPublishLive }, videos)).toBe(inMinutes(minutes));
});

it('follows broadcasts without an admin: publishes a new one, and ends those that are over or deleted', () => {
  const { world, call, fields, put } = openWorld();
  call('olga', 'saveClubYouTubeChannel', channel);
  const before = fields(`clubYouTubeChannels/${clubId}`);
  const wanted = world.serve((draft) => latestVideosOf(draft, clubId));
  expect(wanted).toEqual({ playlistId: before['uploadsPlaylistId'], videoIds: ['tovalo-live', 'tovalo-next'] });

  const unchanged = `clubYouTubeVideos/${clubId}__tovalo-vid1`;
  put(unchanged, { lastSyncedAt: 'before' });
  const { lastSyncedAt: _, ...stored } = fields(unchanged);
  const found = [
    { youtubeVideoId: 'tovalo-live', broadcastState: 'completed' },
    { youtubeVideoId: 'new', broadcastState: 'live', actualStartAt: new Date().toISOString() },
    stored,
  ] as ChannelVideo[];
  world.serve((draft) => importLatest(draft, clubId, wanted, found));
  const stateOf = (id: string) => {
    const { broadcastState, visibility } = fields(`clubYouTubeVideos/${clubId}__${id}`);
    return `${broadcastState} ${visibility}`;
  };
  expect(['tovalo-live', 'tovalo-next', 'new'].map(stateOf)).toEqual([
    'completed published',
    'completed archived',
    'live published',
  ]);
  expect(fields(unchanged)).toMatchObject({ lastSyncedAt: 'before' });
  // The form of an admin follows this time, and would lose what is typed.
  expect(fields(`clubYouTubeChannels/${clubId}`)['updatedAt']).toBe(before['updatedAt']);

  world.serve((draft) => reportFailedSync(draft, clubId, 'O YouTube não responde.'));
  expect(fields(`clubYouTubeChannels/${clubId}`)).toMatchObject({ syncState: 'error', enabled: true });
});

it('asks for the next broadcasts of a club that has announced more than YouTube returns at once', () => {
  const { world, call, put } = openWorld();
  call('olga', 'saveClubYouTubeChannel', channel);
  for (let day = 60; day > 0; day--) {
    const scheduledStartAt = new Date(Date.now() + day * 86_400_000).toISOString();
    const youtubeVideoId = `day-${day}`;
    put(`clubYouTubeVideos/${clubId}__day-${day}`, {
      clubId,
      youtubeVideoId,
      broadcastState: 'upcoming',
      scheduledStartAt,
    });
  }
  const { videoIds } = world.serve((draft) => latestVideosOf(draft, clubId));
  expect(videoIds).toHaveLength(25);
  expect(videoIds).toEqual(expect.arrayContaining(['tovalo-live', 'tovalo-next', 'day-1', 'day-20']));
});
