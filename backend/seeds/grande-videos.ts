/*
 * Links a video channel to a club and adds 150 recordings, one for each week, counted back from
 * now. The index of a video decides all that varies: its date, title, picture, length, league and
 * visibility. Channel and videos share one time of change and the club's owner as editor.
 */
import type { Draft } from '../documents/documents';
import { daysFrom, hoursFrom } from './calendar';
import { seasonIdOf, type League } from './seeded-leagues';
import type { Club } from './seeded-people';

const titles = ['Final', 'Meia-final', 'Jogo da jornada', 'Os melhores pontos', 'Aula aberta', 'Entrevista'];
const pictures = [
  'home-featured-match-v1',
  'home-open-games-sunset-v1',
  'home-training-v1',
  'home-open-games-day-v1',
  'home-broadcasts-v2',
];

/** A linked channel with three years of recordings. Every tenth one is still a draft. */
export function addVideoChannel(draft: Draft, club: Club, league: League): void {
  const now = draft.now.toISOString();
  const changed = { updatedAt: now, updatedByUserId: club.owner.uid };
  draft.set(`clubYouTubeChannels/${club.id}`, {
    clubId: club.id,
    provider: 'youtube',
    enabled: true,
    autoPublishLive: true,
    sourceUrl: 'https://www.youtube.com/@clubemarlume',
    channelId: 'UCclubemarlume0000000000',
    uploadsPlaylistId: 'UUclubemarlume0000000000',
    channelTitle: 'clubemarlume',
    channelHandle: '@clubemarlume',
    syncState: 'ready',
    lastSyncAt: now,
    lastSyncError: '',
    syncDueAt: now,
    createdAt: now,
    createdByUserId: club.owner.uid,
    ...changed,
  });
  // Index 0 is today's video and index 149 is 1043 days old, which is still within the 1100 days
  // of the large club.
  for (let index = 0; index < 150; index += 1) {
    // Numbers run against the index, so the newest video is v150 and the oldest v001. The padding
    // keeps ids in order of age when sorted as text.
    const youtubeVideoId = `tovalo-v${String(150 - index).padStart(3, '0')}`;
    const published = daysFrom(draft.now, -index * 7);
    // Only the newest video is live: it started an hour ago and has no length yet. The others last
    // from 600 to 5999 seconds, such as 600 + 5558 % 5400 = 758 for index 14.
    const isLive = index === 0;
    // Indexes 9, 19 and so on are drafts, so the featured video, index 3, is a published one.
    // Videos with an even index belong to the league and its current season.
    draft.set(`clubYouTubeVideos/${club.id}__${youtubeVideoId}`, {
      clubId: club.id,
      provider: 'youtube',
      youtubeVideoId,
      youtubeUrl: `https://www.youtube.com/watch?v=${youtubeVideoId}`,
      title: `${titles[index % titles.length]} · ${150 - index}`,
      description: 'Gravado no Campo 1.',
      thumbnailUrl: `/assets/home/${pictures[index % pictures.length]}.webp`,
      embeddable: true,
      madeForKids: false,
      broadcastState: isLive ? 'live' : 'recorded',
      durationSeconds: isLive ? 0 : 600 + ((index * 397) % 5400),
      publishedAt: published.toISOString(),
      ...(isLive && { actualStartAt: hoursFrom(draft.now, -1).toISOString() }),
      visibility: index % 10 === 9 ? 'draft' : 'published',
      featured: index === 3,
      leagueId: index % 2 === 0 ? league.id : '',
      seasonId: index % 2 === 0 ? seasonIdOf(league) : '',
      divisionId: '',
      roundId: '',
      matchId: '',
      importedAt: published.toISOString(),
      lastSyncedAt: now,
      ...changed,
    });
  }
}
