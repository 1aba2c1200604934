import { createHash } from 'node:crypto';

import type { ChannelVideo, YouTubeChannel } from '../function-world';

const recordings = [
  ['tovalo-vid1', 'Final da Liga de Verão', 'A final completa, com comentários.', 5220, 'home-featured-match-v1'],
  ['tovalo-vid2', 'Meia-final: Divisão 1', 'Três sets decididos no tie-break.', 4680, 'home-open-games-sunset-v1'],
  ['tovalo-vid3', 'Aula aberta: a bandeja', 'Os apoios e o ponto de contacto.', 1325, 'home-training-v1'],
  ['tovalo-vid4', 'Os melhores pontos do mês', 'Dez pontos para rever.', 412, 'home-open-games-day-v1'],
] as const;

/** Sample data for the local backend and tests: a live broadcast, an upcoming one and four recordings. */
export function sampleChannel(page: string, appOrigin: string, now = new Date()): YouTubeChannel {
  const name = page.slice(page.indexOf('/') + 1);
  const key = name.startsWith('UC') ? name.slice(2) : createHash('sha256').update(name).digest('base64url');
  const hoursFromNow = (hours: number) => new Date(now.getTime() + hours * 3_600_000).toISOString();
  const common = (youtubeVideoId: string, title: string, description: string, picture: string) => ({
    youtubeVideoId,
    youtubeUrl: `https://www.youtube.com/watch?v=${youtubeVideoId}`,
    title,
    description,
    thumbnailUrl: `${appOrigin}/assets/home/${picture}.webp`,
    embeddable: true,
    madeForKids: false,
  });
  const videos: readonly ChannelVideo[] = [
    {
      ...common('tovalo-live', 'Em direto do Campo 1', 'Jogos da jornada, em direto.', 'home-broadcasts-v2'),
      broadcastState: 'live',
      durationSeconds: 0,
      publishedAt: hoursFromNow(-1),
      actualStartAt: hoursFromNow(-1),
    },
    {
      ...common('tovalo-next', 'Jornada de sábado', 'Os jogos da manhã no Campo 2.', 'home-open-games-v1'),
      broadcastState: 'upcoming',
      durationSeconds: 0,
      publishedAt: hoursFromNow(-24),
      scheduledStartAt: hoursFromNow(48),
    },
    ...recordings.map(([id, title, description, durationSeconds, picture], index) => ({
      ...common(id, title, description, picture),
      broadcastState: 'recorded' as const,
      durationSeconds,
      publishedAt: hoursFromNow(-72 * (index + 1)),
    })),
  ];
  return {
    channelId: `UC${key.slice(0, 22)}`,
    uploadsPlaylistId: `UU${key.slice(0, 22)}`,
    channelTitle: name.replace(/^@/, ''),
    channelHandle: name.startsWith('@') ? name : '',
    channelThumbnailUrl: '',
    videos,
  };
}
