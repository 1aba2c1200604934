import type { Division } from '../../core/data/competition/division.record';
import type { Round } from '../../core/data/competition/round.record';
import type { ClubYouTubeVideo } from '../../core/data/media/club-youtube-video.record';
import type { AppLanguage } from '../../core/language/app-language';
import { dateFormat } from '../../core/language/date-format';
import { divisionsToldApart } from '../../core/names/alike-names.rules';
import { seasonNumberOf } from '../../core/names/competition-id.rules';
import { groupedBy } from '../../core/tools/lists';

/** Names for groups of videos without a known division or round. */
interface LibraryWords {
  readonly otherVideos: string;
  readonly clubContent: string;
  readonly roundFallback: string;
}

export interface Competition {
  readonly getDivisionById: (id: string) => Division | undefined;
  readonly getRoundById: (id: string) => Round | undefined;
  readonly getSeasonName: (id: string) => string;
}

interface BroadcastRoundGroup {
  readonly id: string;
  readonly name: string;
  readonly number: number;
  readonly videos: readonly ClubYouTubeVideo[];
}

interface BroadcastDivisionGroup {
  readonly id: string;
  readonly name: string;
  readonly rounds: readonly BroadcastRoundGroup[];
}

/** The videos of a league, and those without a league. Without a selected league, all videos. */
export const videosOfLeague = (videos: readonly ClubYouTubeVideo[], leagueId: string): ClubYouTubeVideo[] =>
  videos.filter((video) => !leagueId || !video.leagueId || video.leagueId === leagueId);

/** The video at the top: the live broadcast, or else a featured one, or else the newest that can be embedded. */
export const pickHeroVideo = (videos: readonly ClubYouTubeVideo[]): ClubYouTubeVideo | null =>
  videos.find(({ broadcastState }) => broadcastState === 'live') ??
  videos.find(({ featured }) => featured) ??
  videos.find(({ embeddable }) => embeddable) ??
  videos[0] ??
  null;

/** Upcoming broadcasts, earliest first. Those without a start come before the others. */
export const upcomingFirst = (videos: readonly ClubYouTubeVideo[]): ClubYouTubeVideo[] =>
  videos
    .filter(({ broadcastState }) => broadcastState === 'upcoming')
    .sort((a, b) => (a.scheduledStartAt ?? '').localeCompare(b.scheduledStartAt ?? ''));

/**
 * Recordings by division, and then by round. Those without a division or a round come last. Of divisions in the same
 * place, that of the newest season comes first.
 */
export function groupLibrary(
  videos: readonly ClubYouTubeVideo[],
  { getDivisionById, getRoundById, getSeasonName }: Competition,
  words: LibraryWords,
): BroadcastDivisionGroup[] {
  const groups = [...groupedBy(videos, ({ divisionId }) => divisionId ?? 'general')].map(([id, ofDivision]) => {
    const division = id === 'general' ? undefined : getDivisionById(id);
    const rounds = [...groupedBy(ofDivision, ({ roundId }) => roundId ?? 'other')].map(([roundId, ofRound]) => {
      const round = roundId === 'other' ? undefined : getRoundById(roundId);
      const fallback = roundId === 'other' ? words.clubContent : words.roundFallback;
      return {
        id: roundId,
        name: round?.name ?? fallback,
        number: round?.number ?? Number.MAX_SAFE_INTEGER,
        videos: ofRound,
      };
    });
    return {
      id,
      name: division?.name ?? words.otherVideos,
      order: division?.order ?? Number.MAX_SAFE_INTEGER,
      season: division && getSeasonName(division.seasonId),
      seasonNumber: seasonNumberOf(division?.seasonId ?? ''),
      rounds: rounds.sort((a, b) => a.number - b.number),
    };
  });
  return divisionsToldApart(groups.sort((a, b) => a.order - b.order || b.seasonNumber - a.seasonNumber));
}

/** "Divisão 1 · Jornada 5", or "" without both. */
export const videoPlace = (
  { divisionId, roundId }: ClubYouTubeVideo,
  { getDivisionById, getRoundById }: Competition,
): string =>
  [divisionId && getDivisionById(divisionId)?.name, roundId && getRoundById(roundId)?.name].filter(Boolean).join(' · ');

/** The time of the broadcast, or else of the publication. Users do not need the time of the import. */
export const videoDate = ({ scheduledStartAt, actualStartAt, publishedAt }: ClubYouTubeVideo): string | undefined =>
  scheduledStartAt || actualStartAt || publishedAt;

export function formatVideoTime(value: string | undefined, language: AppLanguage): string | undefined {
  const date = new Date(value ?? '');
  if (Number.isNaN(date.getTime())) return undefined;
  return dateFormat(language, {
    day: '2-digit',
    month: 'short',
    year: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  }).format(date);
}

/** "1h 05m" or "45 min"; "" if the duration is unknown. */
export function formatDuration(seconds: number | undefined): string {
  if (!seconds) return '';
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor((seconds % 3600) / 60)];
  return hours > 0 ? `${hours}h ${String(minutes).padStart(2, '0')}m` : `${minutes} min`;
}
