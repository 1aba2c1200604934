import { appWebHost } from '../../../config/hosts.config';
import { aClubVideo } from '../../core/data/media/club-youtube-video.fixture';
import { byVideoTime, mediaErrorText, videoFrameAddress } from './club-media.rules';

describe('club videos', () => {
  it('are sorted latest first, without a date last', () => {
    const videos = [
      aClubVideo({ id: 'undated' }),
      aClubVideo({ id: 'imported', importedAt: '2026-09-01T10:00:00.000Z' }),
      aClubVideo({ id: 'published', publishedAt: '2026-08-01T10:00:00.000Z', importedAt: '2026-12-01T10:00:00.000Z' }),
      aClubVideo({ id: 'coming', scheduledStartAt: '2026-10-01T10:00:00.000Z' }),
      aClubVideo({ id: 'misdated', scheduledStartAt: 'amanhã', importedAt: '2026-12-01T10:00:00.000Z' }),
    ];
    expect(videos.sort(byVideoTime).map(({ id }) => id)).toEqual([
      'coming',
      'imported',
      'published',
      'undated',
      'misdated',
    ]);
  });

  it.each([
    ['aB3-_6789xY', {}, 'https://www.youtube-nocookie.com/embed/aB3-_6789xY?rel=0'],
    ['aB3-_6789xY', {}, `https://${appWebHost}/video.html?id=aB3-_6789xY`, 'ios'],
    ['aB3-_6789xY', { embeddable: false }, undefined],
    ['aB3-_6789x', {}, undefined],
    ['aB3-_6789xY\n', {}, undefined],
    ['../evil?a=b', { youtubeUrl: 'https://evil.test/embed' }, undefined],
  ])('are only embedded with a valid YouTube id: %j %o', (youtubeVideoId, fields, expected, platform = 'web') => {
    expect(videoFrameAddress(aClubVideo({ ...fields, youtubeVideoId }), platform)).toBe(expected);
  });

  it.each([
    ['permission-denied', 'No.', 'Este ambiente ainda não tem acesso à funcionalidade Transmissões.'],
    [
      undefined,
      'Missing or Insufficient permissions',
      'Este ambiente ainda não tem acesso à funcionalidade Transmissões.',
    ],
    ['functions/failed-precondition', ' ', 'A integração com o YouTube ainda não está configurada.'],
    ['functions/failed-precondition', 'Falta a chave.', 'Falta a chave.'],
    [undefined, '', 'Não foi possível carregar as transmissões.'],
  ])('show why they could not be loaded: %s %j', (code, message, expected) => {
    expect(mediaErrorText(Object.assign(new Error(message), { code }))).toBe(expected);
  });
});
