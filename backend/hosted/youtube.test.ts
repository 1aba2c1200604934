import { expect, it } from 'vitest';

import { readLatestVideos, readYouTubeChannel } from './youtube';

const key = 'k'.repeat(39);
const thumbnails = { medium: { url: 'https://i.ytimg.test/x.jpg' } };
const video = (id: string, more: object) => ({
  id,
  snippet: {
    title: id,
    description: '',
    publishedAt: '2026-12-01T10:00:00Z',
    thumbnails,
    liveBroadcastContent: 'none',
  },
  contentDetails: { duration: 'PT1H2M3S' },
  status: { embeddable: false },
  ...more,
});

/** A fake of the YouTube API: one channel with two pages of uploads. */
function answering(asked: URL[]) {
  const answers: Readonly<Record<string, (query: URLSearchParams) => object>> = {
    channels: (query) =>
      query.get('forHandle') === '@clube'
        ? {
            items: [
              {
                id: 'UC1',
                snippet: { title: 'Clube', customUrl: '@clube', thumbnails },
                contentDetails: { relatedPlaylists: { uploads: 'UU1' } },
              },
            ],
          }
        : {},
    playlistItems: (query) =>
      query.get('pageToken')
        ? { items: [{ contentDetails: { videoId: 'old' } }] }
        : { items: [{ contentDetails: { videoId: 'new' } }], nextPageToken: 'more' },
    videos: (query) => ({
      items: [
        query.get('id') === 'new'
          ? video('new', {
              liveStreamingDetails: { actualStartTime: '2026-12-01T10:00:00Z', actualEndTime: '2026-12-01T11:00:00Z' },
            })
          : video('old', {}),
      ],
    }),
  };
  return (address: unknown) => {
    const url = new URL(String(address));
    asked.push(url);
    return Promise.resolve(Response.json(answers[url.pathname.split('/').at(-1)!]!(url.searchParams)));
  };
}

it('reads a channel with all pages of its videos', async () => {
  const asked: URL[] = [];
  const channel = await readYouTubeChannel('@clube', key, answering(asked));
  expect(channel).toMatchObject({ channelId: 'UC1', channelTitle: 'Clube', channelHandle: '@clube' });
  expect(channel.videos).toMatchObject([
    { youtubeVideoId: 'new', broadcastState: 'completed', actualEndAt: '2026-12-01T11:00:00Z', durationSeconds: 3723 },
    { youtubeVideoId: 'old', broadcastState: 'recorded', embeddable: false, thumbnailUrl: thumbnails.medium.url },
  ]);
  expect(asked).toHaveLength(5);
});

it('reads the latest videos and known broadcasts for two units of the daily quota', async () => {
  const asked: URL[] = [];
  await readLatestVideos({ playlistId: 'UU1', videoIds: ['live', 'new'] }, key, answering(asked));
  expect(asked.map(({ searchParams }) => searchParams.get('playlistId') ?? searchParams.get('id'))).toEqual([
    'UU1',
    'live,new',
  ]);
});

it('fails if the channel or the API key is missing', async () => {
  const refused = { code: 'failed-precondition' };
  await expect(readYouTubeChannel('@nobody', key, answering([]))).rejects.toMatchObject(refused);
  await expect(readYouTubeChannel('@clube', 'none', answering([]))).rejects.toMatchObject(refused);
});
