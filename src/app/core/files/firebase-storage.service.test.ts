import { TestBed } from '@angular/core/testing';
import { signInWithEmailAndPassword } from 'firebase/auth';
import { getMetadata, ref } from 'firebase/storage';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { requireAuth } from '../connection/accounts';
import { requireFileStorage } from '../connection/file-storage-connection';
import { FirebaseStorageService } from './firebase-storage.service';
import { ImageOptimizationService } from './image-optimization.service';
import { photoWithPlace } from './photo.fixture';
import { aPicture } from './picture.fixture';
import { storeFile } from './stored-files';

openWorld();
const leagueId = 'liga-de-verao';
const channelId = 'clube-marlume__global';
const megabyte = 1024 * 1024;

const service = () => TestBed.inject(FirebaseStorageService);
const signIn = (uid: string) => signInWithEmailAndPassword(requireAuth(), `${uid}@clube.test`, 'Padel2026');
const detailsOf = (path: string) => getMetadata(ref(requireFileStorage(), path));
const served = async (address = '') => (await fetch(address)).blob();
/** Loses the response to the next upload. Returns the number of uploads that arrived. */
function loseResponse(): () => number {
  let uploads = 0;
  const { send } = XMLHttpRequest.prototype;
  vi.spyOn(XMLHttpRequest.prototype, 'send').mockImplementation(function (this: XMLHttpRequest, body) {
    // The SDK repeats a request after this status, as after a lost connection.
    if (body instanceof Blob && uploads++ === 0) Object.defineProperty(this, 'status', { value: 503 });
    send.call(this, body);
  });
  return () => uploads;
}
const file = (name: string, type: string, size = 10) => new File([new Uint8Array(size)], name, { type });

describe('FirebaseStorageService', () => {
  beforeAll(() => hook('POST', 'reset', { seed: 'clube' }));
  afterEach(() => vi.restoreAllMocks());

  it('shrinks a logo, stores it with permanent caching, and deletes it', async () => {
    await signIn('olga');
    const { url, storagePath } = await service().uploadLeagueLogo({ leagueId, file: await aPicture(900, 600) });
    expect(storagePath).toMatch(/^league-branding\/liga-de-verao\/logo\/[\w-]+-foto-900\.webp$/);
    const stored = await served(url);
    const { width, height } = await createImageBitmap(stored);
    expect([width, height]).toEqual([320, 213]);
    expect(await detailsOf(storagePath)).toMatchObject({
      contentType: 'image/webp',
      cacheControl: 'public,max-age=31536000,immutable',
      customMetadata: {
        leagueId,
        brandingType: 'logo',
        originalName: 'Foto 900.jpeg',
        optimizedSizeBytes: String(stored.size),
      },
    });
    for (const path of [storagePath, storagePath, ' ']) await service().deleteChatChannelAvatar(path);
    await expect(detailsOf(storagePath)).rejects.toMatchObject({ code: 'storage/object-not-found' });
  });

  it('stores an attached picture unchanged, with a thumbnail', async () => {
    await signIn('ana');
    const picture = await aPicture(1200, 900, 'image/jpeg', true);
    const sent = { leagueId, channelId, file: picture, settings: null, uploadedByUserId: ' ana ' };
    const attachment = await service().uploadChatAttachment(sent);
    expect(attachment).toMatchObject({ type: 'image', mimeType: 'image/jpeg', uploadedByUserId: 'ana' });
    expect((await served(attachment.url)).size).toBe(picture.size);
    expect((await createImageBitmap(await served(attachment.thumbnailUrl))).width).toBe(640);

    const { storagePath = '' } = attachment;
    await service().deleteChatAttachment(storagePath);
    for (const path of [storagePath, `${storagePath}.thumbnail.webp`]) {
      await expect(detailsOf(path)).rejects.toMatchObject({ code: 'storage/object-not-found' });
    }
  });

  it('stores no picture with the place where it was taken', async () => {
    await signIn('olga');
    // Pictures that can't become smaller are stored as they are.
    vi.spyOn(TestBed.inject(ImageOptimizationService), 'optimizeBlob').mockImplementation(async (picture) => picture);
    const photo = new File([photoWithPlace('jpeg')], 'casa.jpg', { type: 'image/jpeg' });
    const sent = {
      leagueId,
      channelId,
      clubId: 'clube-marlume',
      coachId: 'rui',
      file: photo,
      uploadedByUserId: 'olga',
    };
    const files = service();
    const stored = await Promise.all([
      files.uploadLeagueLogo(sent),
      files.uploadLeagueBanner(sent),
      files.uploadFriendlyMatchEventImage(sent),
      files.uploadTrainingCoachPhoto(sent),
      files.uploadChatChannelAvatar(sent),
      files.uploadChatAttachment({ ...sent, settings: null }),
    ]);
    for (const { url } of stored) {
      const picture = await served(url);
      expect(picture.type).toBe('image/jpeg');
      expect(new TextDecoder('latin1').decode(await picture.arrayBuffer())).not.toMatch(/Telemovel|casa da Ana|GPS/);
    }
  });

  it.each([
    [
      'an attachment',
      async () => {
        const attached = file('a.pdf', 'application/pdf', 1234);
        const sent = { leagueId, channelId, file: attached, settings: null, uploadedByUserId: 'olga' };
        return (await service().uploadChatAttachment(sent)).storagePath;
      },
    ],
    [
      'a large attachment',
      async () => {
        const attached = file('b.pdf', 'application/pdf', megabyte / 3);
        const sent = { leagueId, channelId, file: attached, settings: null, uploadedByUserId: 'olga' };
        return (await service().uploadChatAttachment(sent)).storagePath;
      },
    ],
    [
      'the picture of an event',
      async () => {
        const sent = { leagueId, file: await aPicture(900, 600), uploadedByUserId: 'olga' };
        return (await service().uploadFriendlyMatchEventImage(sent)).storagePath;
      },
    ],
  ])('stores %s although the response to the upload is lost', async (_what, upload) => {
    await signIn('olga');
    const uploads = loseResponse();
    await expect(detailsOf((await upload()) ?? '')).resolves.toMatchObject({ customMetadata: { leagueId } });
    expect(uploads()).toBe(2);
  });

  it('continues an interrupted upload where the server has stopped receiving', async () => {
    await signIn('ana');
    const bytes = Uint8Array.from({ length: 2 * megabyte }, (_, index) => (index >> 10) % 251);
    const scan = new File([bytes], 'scan.pdf', { type: 'application/pdf' });
    const pieces: number[] = [];
    const { send } = XMLHttpRequest.prototype;
    vi.spyOn(XMLHttpRequest.prototype, 'send').mockImplementation(function (this: XMLHttpRequest, body) {
      if (body instanceof Blob) pieces.push(body.size);
      send.call(this, body);
    });
    const sent = { id: 'scan', leagueId, channelId, file: scan, settings: null, uploadedByUserId: 'ana' };
    const isWithdrawn = () => pieces.length > 1;
    await expect(service().uploadChatAttachment({ ...sent, isWithdrawn })).rejects.toThrow('withdrawn');
    const { url } = await service().uploadChatAttachment(sent);
    expect(new Uint8Array(await (await served(url)).arrayBuffer())).toEqual(bytes);
    const piece = megabyte / 4;
    // The interrupted piece is repeated. After it, the pieces grow again.
    expect(pieces.slice(0, 3)).toEqual([piece, 2 * piece, piece]);
    expect(pieces.reduce((sum, size) => sum + size)).toBeLessThanOrEqual(scan.size + 2 * piece);
  });

  it('refuses to replace a stored file by another one', async () => {
    await signIn('ana');
    const path = `chat-attachments/${leagueId}/${channelId}/a.pdf`;
    const store = (size: number) => storeFile(path, file('a.pdf', '', size), { contentType: 'application/pdf' });
    await store(10);
    await expect(store(11)).rejects.toMatchObject({ code: 'storage/unauthorized' });
  });

  it('uses the full picture if the thumbnail cannot be stored', async () => {
    await signIn('ana');
    const { open } = XMLHttpRequest.prototype;
    vi.spyOn(XMLHttpRequest.prototype, 'open').mockImplementation(function (
      this: XMLHttpRequest,
      method: string,
      address: string | URL,
    ) {
      open.call(this, method, String(address).replace(/\/v0\/(?=.*thumbnail)/, '/nowhere/'), true);
    });
    const picture = await aPicture(1200, 900);
    const attachment = await service().uploadChatAttachment({ leagueId, channelId, file: picture, settings: null });
    expect(attachment.thumbnailUrl).toBe(attachment.url);
    expect((await served(attachment.url)).size).toBe(picture.size);
  });

  it('detects the type of a document by its file name', async () => {
    await signIn('ana');
    const scan = file('scan.PDF', '');
    const attachment = await service().uploadChatAttachment({ leagueId, channelId, file: scan, settings: null });
    expect(attachment).toMatchObject({ type: 'document', mimeType: 'application/pdf', sizeLabel: '1 KB' });
    expect(attachment).not.toHaveProperty('thumbnailUrl');
  });

  it.each([
    [file('notes.txt', ''), {}, 'Este tipo de ficheiro não é permitido.'],
    [file('a.gif', 'image/gif'), {}, 'Este tipo de ficheiro não é permitido.'],
    [file('a.pdf', 'application/pdf'), { attachmentsEnabled: false }, 'Os anexos estão desativados para esta liga.'],
    [file('a.png', 'image/png', 5 * megabyte + 1), { imageMaxSizeMb: 0 }, 'O ficheiro excede o limite de 5 MB.'],
    [file('a.png', 'image/png', 20 * megabyte + 1), { imageMaxSizeMb: 35 }, 'O ficheiro excede o limite de 20 MB.'],
  ])('refuses to attach %o with %j', async (attached, settings, refusal) => {
    const attempt = service().uploadChatAttachment({ leagueId, channelId, file: attached, settings });
    await expect(attempt).rejects.toThrow(refusal);
  });

  it('refuses large files and unknown types before decoding them', async () => {
    const large = file('a.png', 'image/png', 5 * megabyte + 1);
    const strange = file('a.svg', 'image/svg+xml');
    const ids = { leagueId, channelId, clubId: 'clube-marlume', coachId: 'rui', uploadedByUserId: 'olga' };
    const { uploadLeagueLogo, uploadLeagueBanner, uploadChatChannelAvatar } = service();
    const { uploadTrainingCoachPhoto, uploadFriendlyMatchEventImage } = service();
    const cases = [
      [uploadLeagueLogo, large, 'A imagem da liga deve ter 512 KB ou menos.'],
      [uploadLeagueLogo, strange, 'Escolhe uma imagem PNG, JPG ou WebP.'],
      [uploadLeagueBanner, strange, 'Escolhe uma imagem PNG, JPG ou WebP.'],
      [uploadChatChannelAvatar, large, 'A imagem do canal deve ter no máximo 512 KB.'],
      [uploadChatChannelAvatar, strange, 'A imagem do canal deve ser PNG, JPG/JPEG ou WebP.'],
      [uploadTrainingCoachPhoto, large, 'A fotografia do treinador deve ter no máximo 5 MB.'],
      [uploadTrainingCoachPhoto, strange, 'Escolhe uma fotografia JPG, PNG ou WebP.'],
      [uploadFriendlyMatchEventImage, large, 'Escolhe uma imagem JPG, PNG ou WEBP até 5 MB.'],
    ] as const;
    for (const [upload, refused, refusal] of cases) {
      await expect(upload({ ...ids, file: refused })).rejects.toThrow(refusal);
    }
  });
});
