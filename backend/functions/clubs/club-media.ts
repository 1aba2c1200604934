import type { DocumentReader, Draft, StoredDocument } from '../../documents/documents';
import { isSame, text, type Fields } from '../../documents/values';
import { refuse } from '../../errors';
import { leagueClubId } from '../../rules/roles';
import type { Call, Callable } from '../call';
import type { ChannelVideo } from '../function-world';
import {
  invalid,
  onlyEdited,
  optionalId,
  requireFlag,
  requireId,
  requireIds,
  requireOneOf,
  textOf,
  type Payload,
} from '../payload';
import { requirePermission } from '../permissions';
import { changedBy } from '../training/training-coaches';
import { nextSync } from './broadcast-times';

interface ChannelInput {
  readonly clubId: string;
  /** The URL that the admin entered. */
  readonly sourceUrl: string;
  readonly enabled: boolean;
  readonly autoPublishLive: boolean;
  /** The fields that this change affects. The others stay as stored. */
  readonly edited?: readonly string[];
}

/** The part of the competition that a video shows; "" if there is none. */
type VideoLinks = Readonly<typeof noLinks>;

interface VideoInput extends VideoLinks {
  readonly clubId: string;
  readonly videoId: string;
  readonly visibility: 'draft' | 'published' | 'archived';
  readonly featured: boolean;
  /** The fields that this change affects. The others stay as stored. */
  readonly edited?: readonly string[];
}

export const clubMedia = {
  saveClubYouTubeChannel(call: Call<ChannelInput>) {
    const { data } = call;
    const clubId = requireId(data, 'clubId');
    const sent = {
      sourceUrl: `${youtube}${readPage(textOf(data, 'sourceUrl'))}`,
      enabled: requireFlag(data, 'enabled'),
      autoPublishLive: requireFlag(data, 'autoPublishLive'),
    };
    call.world.serve((draft) => {
      const { uid } = requirePermission(call, draft, clubId, 'broadcasts');
      const path = `clubYouTubeChannels/${clubId}`;
      const settings: Fields = { ...sent, ...draft.get(path)?.fields, ...onlyEdited(data, sent) };
      const { videos, ...channel } = readChannel(call, text(settings['sourceUrl']).slice(youtube.length));
      draft.set(path, {
        createdAt: draft.now.toISOString(),
        createdByUserId: uid,
        ...settings,
        clubId,
        provider: 'youtube',
        ...channel,
      });
      importVideos(draft, clubId, videos);
      draft.update(path, changedBy(draft, uid));
    });
  },

  syncClubYouTubeChannel(call: Call<{ clubId: string }>) {
    const clubId = requireId(call.data, 'clubId');
    return call.world.serve((draft) => {
      const { uid } = requirePermission(call, draft, clubId, 'broadcasts');
      const page = text(requireChannel(draft, clubId).fields['sourceUrl']).slice(youtube.length);
      const counts = importVideos(draft, clubId, readChannel(call, page).videos);
      draft.update(`clubYouTubeChannels/${clubId}`, changedBy(draft, uid));
      return counts;
    });
  },

  setClubYouTubeChannelEnabled(call: Call<{ clubId: string; enabled: boolean }>) {
    const clubId = requireId(call.data, 'clubId');
    const enabled = requireFlag(call.data, 'enabled');
    call.world.serve((draft) => {
      const { uid } = requirePermission(call, draft, clubId, 'broadcasts');
      const { path } = requireChannel(draft, clubId);
      const due = enabled && { syncDueAt: draft.now.toISOString() };
      draft.update(path, { enabled, ...due, ...changedBy(draft, uid) });
    });
  },

  saveClubYouTubeVideo(call: Call<VideoInput>) {
    const { data } = call;
    const clubId = requireId(data, 'clubId');
    const visibility = requireOneOf(['draft', 'published', 'archived'], data['visibility'], 'videoStatus');
    const featured = requireFlag(data, 'featured');
    call.world.serve((draft) => {
      const { uid } = requirePermission(call, draft, clubId, 'broadcasts');
      const { path, fields } = requireVideo(draft, clubId, requireId(data, 'videoId'));
      const links = linksIn(data);
      const edits = onlyEdited(data, { visibility, featured, ...links });
      // A stored link may lead to a round or match that was deleted since.
      const isMoved = Object.keys(links).some((name) => name in edits && edits[name] !== text(fields[name]));
      if (isMoved) requireLinks(draft, clubId, links);
      draft.update(path, { ...edits, ...changedBy(draft, uid) });
    });
  },

  publishClubYouTubeVideos(call: Call<{ clubId: string; videoIds: readonly string[] } & Omit<VideoLinks, 'matchId'>>) {
    const { data } = call;
    const clubId = requireId(data, 'clubId');
    const videoIds = requireIds(data, 'videoIds', 500);
    return call.world.serve((draft) => {
      const { uid } = requirePermission(call, draft, clubId, 'broadcasts');
      const links = linksIn(data);
      requireLinks(draft, clubId, links);
      // Read all videos before the first check, so that the hosted database loads them in one round.
      for (const videoId of videoIds) draft.get(`clubYouTubeVideos/${videoId}`);
      for (const videoId of videoIds) {
        const { path } = requireVideo(draft, clubId, videoId);
        draft.update(path, { visibility: 'published', ...links, ...changedBy(draft, uid) });
      }
      return { updatedCount: videoIds.length };
    });
  },
} satisfies Readonly<Record<string, Callable>>;

const youtube = 'https://www.youtube.com/';

const readChannel = ({ world, origin }: Call, page: string) => world.readChannel(page, origin);

/** The channel's path on YouTube, from its URL, @handle or id. */
function readPage(source: string): string {
  const path = source.replace(/^(https?:\/\/)?((www|m)\.)?youtube\.com\//i, '');
  const page = /^(@[\p{L}\d._-]{3,30}|(channel\/)?UC[\w-]{22}|(c|user)\/[\p{L}\d._-]{3,60})(?=[/?#]|$)/u.exec(
    path,
  )?.[0];
  if (!page) throw invalid('youTubeAddress');
  return page.startsWith('UC') ? `channel/${page}` : page;
}

function requireChannel(reader: DocumentReader, clubId: string): StoredDocument {
  const channel = reader.get(`clubYouTubeChannels/${clubId}`);
  if (!channel) throw refuse('failed-precondition', 'youTubeUnlinked');
  return channel;
}

function requireVideo(reader: DocumentReader, clubId: string, videoId: string): StoredDocument {
  const video = reader.get(`clubYouTubeVideos/${videoId}`);
  if (video?.fields['clubId'] !== clubId) throw refuse('not-found', 'videoGone');
  return video;
}

/** Updates the details from YouTube, and keeps what admins have changed. */
function importVideos(draft: Draft, clubId: string, videos: readonly ChannelVideo[]) {
  const channel = requireChannel(draft, clubId);
  const now = draft.now.toISOString();
  const counts = { importedCount: 0, updatedCount: 0 };
  for (const video of videos) {
    const path = `clubYouTubeVideos/${clubId}__${video.youtubeVideoId}`;
    const stored = draft.get(path)?.fields;
    const isLive = video.broadcastState === 'live' && channel.fields['autoPublishLive'] === true;
    const unsorted = {
      clubId,
      provider: 'youtube',
      visibility: 'draft',
      featured: false,
      ...noLinks,
      importedAt: now,
    };
    // Publish a broadcast when it goes live, unless an admin has edited it.
    const goesLive = isLive && stored?.['broadcastState'] !== 'live' && !stored?.['updatedByUserId'];
    const published = goesLive && { visibility: 'published' };
    const next = { ...unsorted, ...stored, ...video, ...published };
    // Everyone who has the broadcasts open reads each changed video.
    if (!stored || !isSame(next, stored)) draft.set(path, { ...next, lastSyncedAt: now, updatedAt: now });
    counts[stored ? 'updatedCount' : 'importedCount'] += 1;
  }
  const syncDueAt = nextSync(draft.now, channel.fields, videos);
  draft.update(channel.path, { syncState: 'ready', lastSyncAt: now, lastSyncError: '', syncDueAt });
  return counts;
}

/** The videos to load from YouTube for a regular synchronisation. */
export interface LatestVideos {
  /** The playlist with all videos of the channel. */
  readonly playlistId: string;
  /** The broadcasts that were running or announced at the last synchronisation, only the next ones if there are many. */
  readonly videoIds: readonly string[];
}

/** YouTube returns 50 videos at once. The other half is for new ones. */
const mostFollowed = 25;

export function latestVideosOf(draft: Draft, clubId: string): LatestVideos {
  const broadcasts = draft.find('clubYouTubeVideos', { clubId, broadcastState: new Set(['live', 'upcoming']) });
  const timeTo = ({ fields }: StoredDocument): number =>
    fields['broadcastState'] === 'live'
      ? 0
      : Math.abs(Date.parse(text(fields['scheduledStartAt'])) - draft.now.getTime()) || Number.MAX_VALUE;
  const next = [...broadcasts].sort((a, b) => timeTo(a) - timeTo(b)).slice(0, mostFollowed);
  return {
    playlistId: text(requireChannel(draft, clubId).fields['uploadsPlaylistId']),
    videoIds: next.map(({ fields }) => text(fields['youtubeVideoId'])),
  };
}

export function importLatest(
  draft: Draft,
  clubId: string,
  { videoIds }: LatestVideos,
  videos: readonly ChannelVideo[],
): void {
  importVideos(draft, clubId, videos);
  const gone = videoIds.filter((id) => videos.every(({ youtubeVideoId }) => youtubeVideoId !== id));
  // The channel has deleted or hidden these broadcasts.
  for (const id of gone) {
    const ended = { broadcastState: 'completed', visibility: 'archived', updatedAt: draft.now.toISOString() };
    draft.update(`clubYouTubeVideos/${clubId}__${id}`, ended);
  }
}

const pauseAfterFailure = 3_600_000;

export function reportFailedSync(draft: Draft, clubId: string, reason: string): void {
  const syncDueAt = new Date(draft.now.getTime() + pauseAfterFailure).toISOString();
  const path = `clubYouTubeChannels/${clubId}`;
  // The club may have been deleted meanwhile.
  if (draft.get(path)) draft.update(path, { syncState: 'error', lastSyncError: reason, syncDueAt });
}

const noLinks = { leagueId: '', seasonId: '', divisionId: '', roundId: '', matchId: '' };

const linksIn = (data: Payload): typeof noLinks => ({
  leagueId: optionalId(data, 'leagueId'),
  seasonId: optionalId(data, 'seasonId'),
  divisionId: optionalId(data, 'divisionId'),
  roundId: optionalId(data, 'roundId'),
  matchId: optionalId(data, 'matchId'),
});

/** The league must belong to the club, the season to the league, and so on. */
function requireLinks(reader: DocumentReader, clubId: string, links: VideoLinks): void {
  const within = (collection: string, id: string, parent: keyof Fields, parentId: string) =>
    id === '' || (parentId !== '' && text(reader.get(`${collection}/${id}`)?.fields[parent]) === parentId);
  const { leagueId, seasonId, divisionId, roundId, matchId } = links;
  const isValid =
    (leagueId === '' || leagueClubId(reader, leagueId) === clubId) &&
    within('seasons', seasonId, 'leagueId', leagueId) &&
    within('divisions', divisionId, 'seasonId', seasonId) &&
    within('rounds', roundId, 'divisionId', divisionId) &&
    within('matches', matchId, 'divisionId', divisionId);
  if (!isValid) throw invalid('videoOfAnotherClub');
}
