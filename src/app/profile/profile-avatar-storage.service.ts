import { inject, Injectable } from '@angular/core';
import { fileRefusals } from '../core/files/file-refusals.texts';
import { Refusal } from '../core/connection/refusal';

import { loadNeeded } from '../core/connection/needed-part';
import { FirebaseReadService } from '../core/data/firebase-read.service';
import { ImageOptimizationService, type ImageOptimizationOptions } from '../core/files/image-optimization.service';
import { FirebaseAuthService } from '../core/session/firebase-auth.service';
import { orPause } from '../core/session/pause';
import { clock } from '../core/tools/clock';

export interface ProfileAvatarUploadResult {
  readonly url: string;
  /** The path of the uploaded file. Empty if nothing was uploaded, because the picture already had a URL. */
  readonly path: string;
}

const kilobyte = 1024;
const largestOriginal = 10 * kilobyte * kilobyte;
const largestStored = 512 * kilobyte;
const avatarTypes: readonly string[] = ['image/jpeg', 'image/png', 'image/webp'];
const avatarSize: ImageOptimizationOptions = {
  maxWidth: 256,
  maxHeight: 256,
  quality: 0.82,
  maxBytes: 120 * kilobyte,
  maxSourcePixels: 24_000_000,
};

/** Resizes a picture and uploads it to the user's folder, under a new name each time. */
@Injectable({ providedIn: 'root' })
export class ProfileAvatarStorageService {
  private readonly auth = inject(FirebaseAuthService);
  private readonly read = inject(FirebaseReadService);
  private readonly images = inject(ImageOptimizationService);

  async uploadProfileAvatar(request: {
    readonly userId: string;
    readonly file?: Blob | string;
    readonly dataUrl?: string;
  }): Promise<ProfileAvatarUploadResult> {
    const { userId } = request;
    const source = request.file ?? request.dataUrl;
    if (source === undefined) throw new TypeError('Missing profile avatar source.');
    return typeof source === 'string'
      ? this.uploadProfileAvatarDataUrl({ userId, dataUrl: source })
      : this.uploadProfileAvatarFile(userId, source);
  }

  async uploadProfileAvatarDataUrl({
    userId,
    dataUrl,
  }: {
    readonly userId: string;
    readonly dataUrl: string;
  }): Promise<ProfileAvatarUploadResult> {
    this.requireStorage(userId);
    if (!dataUrl) throw new TypeError('Missing profile avatar image data.');
    if (!dataUrl.startsWith('data:image/')) return { url: dataUrl, path: '' };
    return this.uploadProfileAvatarFile(userId, pictureOf(dataUrl));
  }

  private async uploadProfileAvatarFile(userId: string, picture: Blob): Promise<ProfileAvatarUploadResult> {
    this.requireStorage(userId);
    const type = picture.type.toLowerCase() || 'image/jpeg';
    if (!avatarTypes.includes(type)) throw new Refusal(fileRefusals, 'avatarType');
    if (picture.size > largestOriginal) throw new Refusal(fileRefusals, 'avatarSize');

    const avatar = await this.images.optimizeBlob(picture, avatarSize);
    if (avatar.size > largestStored) throw new Refusal(fileRefusals, 'avatarStaysLarge');

    const contentType = avatar.type || type;
    const path = `profile-avatars/${userId}/avatar-${clock.now().getTime()}.${extensionOf(contentType)}`;
    const { storeFile } = await loadNeeded(() => import('../core/files/stored-files'));
    const url = await storeFile(path, avatar, {
      contentType,
      cacheControl: 'public,max-age=31536000,immutable',
      customMetadata: {
        ownerUserId: userId,
        originalSizeBytes: String(picture.size),
        optimizedSizeBytes: String(avatar.size),
      },
    }).catch(async (error: unknown) => {
      throw await orPause(error, 'file', userId, this.read);
    });
    return { url, path };
  }

  private requireStorage(userId: string): void {
    if (!userId.trim()) throw new TypeError('Missing user id for profile avatar upload.');
    if (!this.auth.isConfigured()) throw new TypeError('File service is not configured.');
  }
}

function pictureOf(dataUrl: string): Blob {
  const [header, payload] = dataUrl.split(',');
  if (!header || !payload) throw new TypeError('Invalid profile avatar image data.');
  const bytes = Uint8Array.from(atob(payload), (character) => character.charCodeAt(0));
  return new Blob([bytes], { type: /^data:(.*);base64/.exec(header)?.[1] || 'image/jpeg' });
}

function extensionOf(contentType: string): string {
  if (contentType.includes('png')) return 'png';
  return contentType.includes('webp') ? 'webp' : 'jpg';
}
