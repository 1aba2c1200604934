import { createUserWithEmailAndPassword, signInWithEmailAndPassword, signOut } from 'firebase/auth';
import {
  deleteObject,
  getBytes,
  getDownloadURL,
  getMetadata,
  ref,
  uploadBytes,
  uploadBytesResumable,
} from 'firebase/storage';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { requireAuth } from './accounts';
import { requireFileStorage } from './file-storage-connection';

openWorld();
const fileAt = (path: string) => ref(requireFileStorage(), path);
const picture = (size: number) => Uint8Array.from({ length: size }, (_, index) => index % 251);

describe('file storage', () => {
  const uid = 'ana';
  beforeAll(async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    await signInWithEmailAndPassword(requireAuth(), 'ana@clube.test', 'Padel2026');
  });

  it('serves an uploaded picture to anyone who has its URL', async () => {
    const avatar = fileAt(`profile-avatars/${uid}/avatar-1.png`);
    const details = {
      contentType: 'image/png',
      cacheControl: 'public,max-age=31536000,immutable',
      customMetadata: { ownerUserId: uid },
    };
    await uploadBytes(avatar, picture(3000), details);
    expect(await getMetadata(avatar)).toMatchObject({ ...details, size: 3000, fullPath: avatar.fullPath });

    const address = await getDownloadURL(avatar);
    const response = await fetch(address);
    expect(response.headers.get('content-type')).toBe('image/png');
    expect(response.headers.get('cache-control')).toBe(details.cacheControl);
    expect(new Uint8Array(await response.arrayBuffer())).toEqual(picture(3000));
    expect((await fetch(address.replace(/token=.*/, 'token=guess'))).status).toBe(403);

    await deleteObject(avatar);
    await expect(deleteObject(avatar)).rejects.toMatchObject({ code: 'storage/object-not-found' });
    await expect(getDownloadURL(avatar)).rejects.toMatchObject({ code: 'storage/object-not-found' });
  });

  it('accepts a large picture in a resumable upload', async () => {
    const avatar = fileAt(`profile-avatars/${uid}/avatar-2.webp`);
    const sent = picture(500 * 1024);
    await uploadBytesResumable(avatar, sent, { contentType: 'image/webp' });
    const received = new Uint8Array(await getBytes(avatar));
    expect(received.length).toBe(sent.length);
    expect(received.findIndex((byte, index) => byte !== sent[index])).toBe(-1);
  });

  it('refuses files that are too large, of a wrong type or in the folder of another user', async () => {
    const refused: readonly [string, number, string][] = [
      ['profile-avatars/bruno/avatar.png', 10, 'image/png'],
      [`profile-avatars/${uid}/avatar.svg`, 10, 'image/svg+xml'],
      [`profile-avatars/${uid}/avatar.png`, 513 * 1024, 'image/png'],
      ['league-branding/liga-de-verao/logo/logo.png', 10, 'image/png'],
      ['elsewhere/file.png', 10, 'image/png'],
    ];
    for (const [path, size, contentType] of refused) {
      for (const upload of [uploadBytes, uploadBytesResumable]) {
        const attempt = Promise.resolve(upload(fileAt(path), picture(size), { contentType }));
        await expect(attempt, path).rejects.toMatchObject({ code: 'storage/unauthorized' });
      }
    }
    const ownPicture = (userId: string) =>
      uploadBytes(fileAt(`profile-avatars/${userId}/avatar.png`), picture(10), { contentType: 'image/png' });
    await signOut(requireAuth());
    await expect(ownPicture(uid)).rejects.toMatchObject({ code: 'storage/unauthorized' });
    // The address of a new account is not confirmed.
    const { user } = await createUserWithEmailAndPassword(requireAuth(), 'nova@clube.test', 'Padel2026');
    await expect(ownPicture(user.uid)).rejects.toMatchObject({ code: 'storage/unauthorized' });
  });
});
