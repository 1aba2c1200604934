import { refuse } from '../errors';
import type { LatestVideos } from '../functions/clubs/club-media';
import type { ChannelVideo, YouTubeChannel } from '../functions/function-world';

type Json = Readonly<Record<string, any>>; // eslint-disable-line @typescript-eslint/no-explicit-any -- as YouTube answers

const mostPages = 4;
const pageSize = 50;

/** Returns a function that reads from YouTube. Each call of it costs one unit of the project's daily quota. */
function readerWith(key: string, ask: typeof fetch) {
  if (!/^[\w-]{20,}$/.test(key)) {
    throw refuse('failed-precondition', 'youTubeNotSetUp');
  }
  return async (what: string, query: Readonly<Record<string, string>>): Promise<Json> => {
    const response = await ask(
      `https://www.googleapis.com/youtube/v3/${what}?${new URLSearchParams({ ...query, key })}`,
    );
    if (response.ok) return (await response.json()) as Json;
    console.error(`YouTube refuses ${what}: ${response.status} ${await response.text()}`);
    throw refuse('unavailable', 'youTubeBusy');
  };
}

const idsIn = (list: Json): string[] => (list['items'] as Json[]).map((item) => String(item['contentDetails'].videoId));

async function readVideos(read: ReturnType<typeof readerWith>, ids: readonly string[]): Promise<ChannelVideo[]> {
  if (ids.length === 0) return [];
  const part = 'snippet,contentDetails,status,liveStreamingDetails';
  return ((await read('videos', { part, id: ids.join(',') }))['items'] as Json[]).map(videoOf);
}

/** Reads the latest videos of a playlist, and those with these ids that still exist: at most 50. Costs two units. */
export async function readLatestVideos(
  { playlistId, videoIds }: LatestVideos,
  key: string,
  ask = fetch,
): Promise<ChannelVideo[]> {
  const read = readerWith(key, ask);
  const list = await read('playlistItems', { part: 'contentDetails', playlistId, maxResults: String(pageSize) });
  return readVideos(read, [...new Set([...videoIds, ...idsIn(list)])].slice(0, pageSize));
}

/**
 * Reads a channel and its latest 200 videos. `page` is the path of its URL: "@handle", "channel/UC…" or "user/…". Costs
 * one unit, and two more for each 50 videos.
 */
export async function readYouTubeChannel(page: string, key: string, ask = fetch): Promise<YouTubeChannel> {
  const read = readerWith(key, ask);
  const [channel] = ((await read('channels', { part: 'snippet,contentDetails', ...nameIn(page) }))['items'] ??
    []) as Json[];
  if (!channel) throw refuse('failed-precondition', 'youTubeChannelGone');
  const uploads = String(channel['contentDetails']?.relatedPlaylists?.uploads ?? '');

  const videos: ChannelVideo[] = [];
  for (
    let pages = 0, pageToken: string | undefined = '';
    uploads && pages < mostPages && pageToken !== undefined;
    pages += 1
  ) {
    const list = { part: 'contentDetails', playlistId: uploads, maxResults: String(pageSize), pageToken };
    const found = await read('playlistItems', list);
    videos.push(...(await readVideos(read, idsIn(found))));
    pageToken = found['nextPageToken'];
  }
  return {
    channelId: channel['id'],
    uploadsPlaylistId: uploads,
    channelTitle: channel['snippet'].title,
    channelHandle: String(channel['snippet'].customUrl ?? ''),
    channelThumbnailUrl: pictureOf(channel['snippet']),
    videos,
  };
}

function nameIn(page: string): Readonly<Record<string, string>> {
  const [kind, name = ''] = page.includes('/') ? page.split('/') : ['', page];
  if (name.startsWith('UC')) return { id: name };
  return kind === 'user' ? { forUsername: name } : { forHandle: name };
}

function videoOf({ id, snippet, contentDetails, status, liveStreamingDetails: live }: Json): ChannelVideo {
  const states = { live: 'live', upcoming: 'upcoming' } as const;
  const times = {
    scheduledStartAt: live?.scheduledStartTime,
    actualStartAt: live?.actualStartTime,
    actualEndAt: live?.actualEndTime,
  };
  return {
    youtubeVideoId: id,
    youtubeUrl: `https://www.youtube.com/watch?v=${id}`,
    title: snippet.title,
    description: snippet.description,
    thumbnailUrl: pictureOf(snippet),
    embeddable: status?.embeddable !== false,
    madeForKids: status?.madeForKids === true,
    broadcastState:
      states[snippet.liveBroadcastContent as keyof typeof states] ?? (live?.actualEndTime ? 'completed' : 'recorded'),
    durationSeconds: secondsOf(contentDetails?.duration),
    publishedAt: snippet.publishedAt,
    ...Object.fromEntries(Object.entries(times).filter(([, time]) => time)),
  };
}

const pictureOf = ({ thumbnails = {} }: Json): string =>
  String((thumbnails.medium ?? thumbnails.high ?? thumbnails.default)?.url ?? '');

/** Converts a duration such as "P1DT2H3M4S" to seconds. */
function secondsOf(duration: unknown): number {
  const [, days, hours, minutes, seconds] =
    /^P(?:(\d+)D)?T?(?:(\d+)H)?(?:(\d+)M)?(?:(\d+)S)?$/.exec(String(duration)) ?? [];
  return ((Number(days ?? 0) * 24 + Number(hours ?? 0)) * 60 + Number(minutes ?? 0)) * 60 + Number(seconds ?? 0);
}
