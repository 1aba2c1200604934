import { expect, expectAccessible, test } from './club';

test('frames a video for the iPhone app, and nothing else', async ({ page }) => {
  const framed = page.waitForRequest('https://www.youtube-nocookie.com/**');
  await page.goto('/video.html?id=tovalo-vid1');
  const video = await framed;
  expect(video.url()).toBe('https://www.youtube-nocookie.com/embed/tovalo-vid1?rel=0');
  expect(await video.headerValue('referer')).toBe(new URL('/', page.url()).href);
  for (const id of ['', '../channel/x', 'tovalo-vid1/..', '//evil.test/']) {
    await page.goto(`/video.html?id=${encodeURIComponent(id)}`);
    await expect(page.locator('iframe')).not.toHaveAttribute('src');
  }
});

test('imports a YouTube channel, publishes its videos by round, and plays them for players', async ({
  club,
  visitAs,
}) => {
  const owner = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await owner.getByRole('button', { name: /^Transmissões e Vídeos/ }).click();
  const section = owner.locator('app-admin-broadcasts-section');
  await club.fail('saveClubYouTubeChannel', 'unavailable');
  await section.getByLabel('URL, @handle ou ID do canal').fill('@clube-marlume');
  await section.getByRole('button', { name: 'Ligar canal' }).click();
  await expect(section.locator('.notice.bad')).toBeVisible();
  await expect(section.getByLabel('URL, @handle ou ID do canal')).toHaveValue('@clube-marlume');
  await section.getByRole('button', { name: 'Ligar canal' }).click();
  await expect(section.getByText('Canal ligado e biblioteca sincronizada com sucesso.')).toBeVisible();
  await expect(section.getByText('Vídeos importados')).toBeVisible();
  await expectAccessible(owner);

  const player = await visitAs('ana', { path: '/app/transmissoes' });
  await expect(player.getByText('Transmissões ainda não disponíveis')).toBeVisible();

  await section.getByRole('tab', { name: /^Biblioteca/ }).click();
  await section.getByRole('button', { name: /^Publicar todos os rascunhos/ }).click();
  const layer = owner.locator('dialog.app-dialog:visible');
  await layer.getByLabel('Liga').selectOption('Liga de Verão');
  await layer.getByLabel('Época').selectOption({ index: 1 });
  await layer.getByLabel('Divisão').selectOption({ index: 1 });
  await layer.getByLabel('Jornada').selectOption({ index: 2 });
  await expectAccessible(owner);
  await layer.getByRole('button', { name: 'Confirmar publicação' }).click();
  await expect(section.getByText(/vídeos publicados com sucesso\.$/)).toBeVisible();
  await expect(layer).toHaveCount(0);

  // The open page shows new videos without a reload.
  await expect(player.getByText('Próximas transmissões')).toBeVisible();
  await expect(player.locator('app-video-library')).not.toContainText('Jornada de sábado');
  await expect(player.getByText('Divisão 1').first()).toBeVisible();
  await expectAccessible(player);
  const recording = player.getByRole('button', { name: /Final da Liga de Verão/ });
  await expect(recording).toContainText('1h 27m');
  await recording.click();
  const frame = player.locator('iframe');
  await expect(frame).toHaveAttribute('src', /^https:\/\/www\.youtube-nocookie\.com\/embed\/tovalo-vid1\?rel=0$/);

  // Archiving the video removes it from the list, but does not stop its playback.
  await section.getByRole('button', { name: /Final da Liga de Verão/ }).click();
  await layer.getByLabel('Estado').selectOption('Arquivado');
  await layer.getByRole('button', { name: 'Guardar vídeo' }).click();
  await expect(section.getByText('Organização do vídeo guardada.')).toBeVisible();
  await expect(recording).toHaveCount(0);
  await expect(frame).toHaveCount(1);
  await player.getByRole('button', { name: 'Fechar' }).click();
  await expect(frame).toHaveCount(0);

  const [video] = (await club.collection('clubYouTubeVideos')).filter(
    ({ data }) => data['youtubeVideoId'] === 'tovalo-vid2',
  );
  await club.write(`clubYouTubeVideos/${video!.id}`, { ...video!.data, title: 'Só no YouTube', embeddable: false });
  await player.getByRole('button', { name: /Só no YouTube/ }).click();
  await expect(player.getByText('Este vídeo só pode ser reproduzido no YouTube.')).toBeVisible();
  await expect(player.getByRole('link', { name: 'Abrir no YouTube ↗' })).toHaveAttribute(
    'href',
    /watch\?v=tovalo-vid2/,
  );
  await player.getByRole('button', { name: 'Fechar' }).click();

  // With many rounds, the list is cut so that the next division stays within reach.
  for (const round of [4, 5, 6, 7, 8, 9]) {
    const roundId = `${String(video!.data['divisionId'])}-round-${round}`;
    await club.write(`clubYouTubeVideos/${video!.id}-${round}`, { ...video!.data, roundId });
  }
  const shelves = player.locator('app-video-library h3:visible');
  await expect(shelves).toHaveCount(5);
  await player.getByRole('button', { name: 'Ver todas as jornadas (7)' }).click();
  await expect(shelves).toHaveCount(7);

  // The next season has divisions with the same names.
  const divisionId = 'liga-de-verao-season-2-division-1';
  await club.write(`clubYouTubeVideos/${video!.id}-next`, { ...video!.data, divisionId, roundId: undefined });
  await expect(player.locator('app-video-library .toggle strong')).toHaveText([
    'Divisão 1 (Época 2)',
    'Divisão 1 (Época 1)',
  ]);
});
