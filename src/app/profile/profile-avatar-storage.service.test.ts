import { TestBed } from '@angular/core/testing';
import { signInWithEmailAndPassword } from 'firebase/auth';
import { getMetadata, ref } from 'firebase/storage';

import { hook } from '../../testing/backend-hooks';
import { openWorld } from '../../testing/open-world';
import { requireAuth } from '../core/connection/accounts';
import { requireFileStorage } from '../core/connection/file-storage-connection';
import { ImageOptimizationService } from '../core/files/image-optimization.service';
import { photoWithPlace } from '../core/files/photo.fixture';
import { aPicture } from '../core/files/picture.fixture';
import { buildAvatarPresetDataUrl, pictureOfDrawing } from './avatar-presets';
import { ProfileAvatarStorageService } from './profile-avatar-storage.service';

openWorld();
const megabyte = 1024 * 1024;
const service = () => TestBed.inject(ProfileAvatarStorageService);
const detailsOf = (path: string) => getMetadata(ref(requireFileStorage(), path));
const ofSize = (size: number, type = 'image/jpeg') => new Blob([new Uint8Array(size)], { type });

describe('ProfileAvatarStorageService', () => {
  const userId = 'ana';
  beforeAll(async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    await signInWithEmailAndPassword(requireAuth(), 'ana@clube.test', 'Padel2026');
  });
  afterEach(() => vi.restoreAllMocks());

  it('stores a resized photo in the folder of its owner, cached for a year', async () => {
    const file = await aPicture(1200, 900, 'image/jpeg', true);
    const { url, path } = await service().uploadProfileAvatar({ userId, file });
    const stored = await (await fetch(url)).blob();
    const { width, height } = await createImageBitmap(stored);
    expect([width, height]).toEqual([256, 192]);
    expect(path).toMatch(new RegExp(`^profile-avatars/${userId}/avatar-\\d{13}\\.webp$`));
    expect(await detailsOf(path)).toMatchObject({
      contentType: 'image/webp',
      cacheControl: 'public,max-age=31536000,immutable',
      customMetadata: {
        ownerUserId: userId,
        originalSizeBytes: String(file.size),
        optimizedSizeBytes: String(stored.size),
      },
    });
    await expect(service().uploadProfileAvatar({ userId: 'bruno', file })).rejects.toThrow('unauthorized');
  });

  it('uploads the picture of a data URL without the place where it was taken, and keeps other URLs', async () => {
    vi.spyOn(TestBed.inject(ImageOptimizationService), 'optimizeBlob').mockImplementation(async (picture) => picture);
    const dataUrl = `data:image/png;base64,${btoa(String.fromCharCode(...photoWithPlace('png')))}`;
    const { path, url } = await service().uploadProfileAvatar({ userId, dataUrl });
    expect(path).toMatch(/\.png$/);
    expect(await detailsOf(path)).toMatchObject({ contentType: 'image/png' });
    expect(await (await fetch(url)).text()).not.toMatch(/Telemovel|casa da Ana|GPS/);
    const known = 'https://files.clube.test/ana.webp';
    expect(await service().uploadProfileAvatarDataUrl({ userId, dataUrl: known })).toEqual({ url: known, path: '' });
  });

  it('says until when the server has paused the user', async () => {
    const end = new Date(Date.now() + 3_600_000).toISOString();
    const { data } = await hook<{ data: object }>('GET', 'documents/rights/ana');
    await hook('PUT', 'documents/rights/ana', { ...data, noFilesUntil: end });
    await hook('PUT', 'documents/userNotifications/ana/items/pause', { forgetAt: end, isForFiles: true });
    const file = await aPicture(100, 100);
    await expect(service().uploadProfileAvatar({ userId, file })).rejects.toThrow(/ficheiros a partir das \d\d:\d\d\./);
    await hook('PUT', 'documents/rights/ana', data);
  });

  it('rejects an invalid avatar before the upload', async () => {
    const optimize = vi.spyOn(TestBed.inject(ImageOptimizationService), 'optimizeBlob');
    const upload = (file?: Blob, owner = userId) => service().uploadProfileAvatar({ userId: owner, file });
    await expect(upload(ofSize(10, 'image/gif'))).rejects.toThrow('PNG, JPG/JPEG ou WebP');
    await expect(upload(ofSize(10 * megabyte + 1))).rejects.toThrow('no máximo 10 MB');
    await expect(upload(ofSize(10), ' ')).rejects.toThrow('Missing user id');
    await expect(upload()).rejects.toThrow('Missing profile avatar source.');
    expect(optimize).not.toHaveBeenCalled();

    optimize.mockResolvedValue(ofSize(megabyte / 2 + 1));
    await expect(upload(ofSize(10 * megabyte))).rejects.toThrow('menos de 512 KB');
    optimize.mockResolvedValue(new Blob([photoWithPlace('jpeg')]));
    expect((await upload(ofSize(10 * megabyte, ''))).path).toMatch(/\.jpg$/);
  });
});

it('converts a preset to an image, with escaped initials', async () => {
  const preset = { id: 'blue', label: 'Blue', gradient: 'linear-gradient(135deg, #2563eb, #38bdf8)' };
  const picture = await pictureOfDrawing(buildAvatarPresetDataUrl(preset, '<b> & co'));
  expect(picture?.type).toBe('image/png');
  const surface = new OffscreenCanvas(320, 320).getContext('2d') as OffscreenCanvasRenderingContext2D;
  surface.drawImage(await createImageBitmap(picture as Blob), 0, 0);
  const [red = 0, , blue = 0] = surface.getImageData(20, 160, 1, 1).data;
  expect(blue).toBeGreaterThan(red + 100);
  expect(await pictureOfDrawing('data:image/svg+xml,broken')).toBeUndefined();
});
