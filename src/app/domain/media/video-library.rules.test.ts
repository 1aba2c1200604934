import { aClubVideo } from '../../core/data/media/club-youtube-video.fixture';
import { seasonNumberOf } from '../../core/names/competition-id.rules';
import { buildDivisionFromId } from '../divisions/division.rules';
import { formatDuration, groupLibrary, pickHeroVideo, upcomingFirst, videosOfLeague } from './video-library.rules';

const video = aClubVideo;
const idOf = ({ id }: { readonly id: string }) => id;

describe('the video library', () => {
  it.each([
    [
      'the live one',
      [
        { id: 'f', featured: true },
        { id: 'l', broadcastState: 'live' as const },
      ],
      'l',
    ],
    ['the featured one', [{ id: 'n' }, { id: 'f', featured: true }], 'f'],
    ['the newest embeddable one', [{ id: 'n', embeddable: false }, { id: 'o' }], 'o'],
    [
      'the newest if none is embeddable',
      [
        { id: 'n', embeddable: false },
        { id: 'o', embeddable: false },
      ],
      'n',
    ],
  ])('shows %s on top', (_, videos, expected) => {
    expect(pickHeroVideo(videos.map((fields) => video(fields)))?.id).toBe(expected);
  });

  it('hides videos of other leagues', () => {
    const videos = [video({ id: 'club' }), video({ id: 'own', leagueId: 'a' }), video({ id: 'other', leagueId: 'b' })];
    expect(videosOfLeague(videos, 'a').map(idOf)).toEqual(['club', 'own']);
    expect(videosOfLeague(videos, '')).toHaveLength(3);
  });

  it('sorts upcoming videos by start', () => {
    const at = (id: string, scheduledStartAt?: string) => video({ id, scheduledStartAt, broadcastState: 'upcoming' });
    const found = upcomingFirst([at('late', '2027-02-01T10:00:00Z'), at('soon', '2027-01-01T10:00:00Z'), at('open')]);
    expect(found.map(idOf)).toEqual(['open', 'soon', 'late']);
  });

  it('groups recordings by division and round, with the others last', () => {
    const places = [undefined, ['d2', 'r3'], ['d1', 'r3'], ['d1', 'r1'], ['d1', undefined], ['d1', 'lost']] as const;
    const videos = places.map((place, index) =>
      video({ id: String(index), divisionId: place?.[0], roundId: place?.[1] }),
    );
    const competition = {
      getDivisionById: (id: string) => ({ id, seasonId: '', name: id, order: Number(id[1]) }) as never,
      getRoundById: (id: string) => (id === 'lost' ? undefined : ({ name: id, number: Number(id[1]) } as never)),
      getSeasonName: () => '',
    };
    const words = { otherVideos: 'Outros', clubContent: 'Clube', roundFallback: 'Jornada' };
    expect(
      groupLibrary(videos, competition, words).map(({ name, rounds }) => [name, rounds.map((round) => round.name)]),
    ).toEqual([
      ['d1', ['r1', 'r3', 'Clube', 'Jornada']],
      ['d2', ['r3']],
      ['Outros', ['Clube']],
    ]);
  });

  it('names the season of divisions with the same name, newest first', () => {
    const ids = ['s-season-1-division-1', 's-season-10-division-1', 's-season-10-division-2', 's-season-9-division-1'];
    const competition = {
      getDivisionById: (id: string) => buildDivisionFromId(id, { divisionsCount: 2, playersPerDivision: 8 }),
      getRoundById: () => undefined,
      getSeasonName: (id: string) => `Época ${seasonNumberOf(id)}`,
    };
    const words = { otherVideos: 'Outros', clubContent: 'Clube', roundFallback: 'Jornada' };
    const groups = groupLibrary(
      ids.map((divisionId) => video({ id: divisionId, divisionId })),
      competition,
      words,
    );
    expect(groups.map(({ name }) => name)).toEqual([
      'Divisão 1 (Época 10)',
      'Divisão 1 (Época 9)',
      'Divisão 1 (Época 1)',
      'Divisão 2',
    ]);
  });

  it.each([
    [0, ''],
    [45, '0 min'],
    [600, '10 min'],
    [3725, '1h 02m'],
  ])('formats %i seconds', (seconds, expected) => {
    expect(formatDuration(seconds)).toBe(expected);
  });
});
