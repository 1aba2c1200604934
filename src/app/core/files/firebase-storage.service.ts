import { inject, Injectable } from '@angular/core';

import { loadNeeded } from '../connection/needed-part';
import { Refusal } from '../connection/refusal';
import type { ChatAttachment, ChatAttachmentType } from '../data/chat/chat-message.record';
import type { LeagueChatSettings } from '../data/leagues/league-chat-settings.record';
import { nowText } from '../tools/time';
import { uniqueId } from '../tools/unique-id';
import { normalizeChatAttachmentSettings, validateAttachmentFile } from './chat-attachment.rules';
import { buildSafeFileName, formatFileSize } from './file-names.rules';
import { fileRefusals } from './file-refusals.texts';
import { ImageOptimizationService } from './image-optimization.service';
import { chatThumbnail, picturePresets, validatePicture, type PicturePreset } from './picture-presets';

/** Store the URL and the path: the app needs the path to delete the file. */
export interface StoredFileRef {
  readonly url: string;
  readonly storagePath: string;
}

interface LeagueFile {
  readonly leagueId: string;
  readonly file: File;
}

/** Browsers may cache a public file forever, because each upload gets a new path. */
const publicCaching = 'public,max-age=31536000,immutable';
const privateCaching = 'private,max-age=86400';
const thumbnailSuffix = '.thumbnail.webp';

const pathIn = (folder: readonly string[], name: string, id = uniqueId()): string =>
  [...folder, `${id}-${buildSafeFileName(name)}`].join('/');

@Injectable({ providedIn: 'root' })
export class FirebaseStorageService {
  private readonly images = inject(ImageOptimizationService);
  /** Thumbnails of attached pictures, because an upload can take several attempts. */
  private readonly thumbnails = new WeakMap<File, Blob>();

  readonly normalizeChatAttachmentSettings = normalizeChatAttachmentSettings;
  readonly formatFileSize = formatFileSize;
  readonly buildSafeFileName = buildSafeFileName;
  readonly buildUniqueId = uniqueId; // no page calls this

  readonly uploadLeagueLogo = ({ leagueId, file }: LeagueFile): Promise<StoredFileRef> =>
    this.uploadPicture(file, picturePresets.leagueLogo, ['league-branding', leagueId, 'logo'], {
      leagueId,
      brandingType: 'logo',
    });

  /** No page calls this. */
  readonly uploadLeagueBanner = async ({ leagueId, file }: LeagueFile): Promise<StoredFileRef> => {
    validatePicture(file, { ...picturePresets.leagueLogo, largestFile: Infinity });
    return this.uploadPublicFile(file, ['league-branding', leagueId, 'banner'], {
      leagueId,
      brandingType: 'banner',
      originalName: file.name,
    });
  };

  readonly uploadFriendlyMatchEventImage = ({
    leagueId,
    file,
    uploadedByUserId,
  }: LeagueFile & { readonly uploadedByUserId: string }): Promise<StoredFileRef> =>
    this.uploadPicture(file, picturePresets.friendlyMatchEvent, ['friendly-match-events', leagueId], {
      leagueId,
      uploadedByUserId,
      assetType: 'friendly-match-event',
    });

  readonly uploadTrainingCoachPhoto = ({
    clubId,
    coachId,
    file,
    uploadedByUserId,
  }: {
    readonly clubId: string;
    readonly coachId: string;
    readonly file: File;
    readonly uploadedByUserId: string;
  }): Promise<StoredFileRef> =>
    this.uploadPicture(file, picturePresets.trainingCoach, ['club-training', clubId, 'coaches', coachId], {
      clubId,
      coachId,
      uploadedByUserId,
      assetType: 'training-coach-photo',
    });

  readonly uploadChatChannelAvatar = ({
    leagueId,
    channelId,
    file,
  }: LeagueFile & { readonly channelId: string }): Promise<StoredFileRef> =>
    this.uploadPicture(
      file,
      picturePresets.chatChannelAvatar,
      ['league-branding', leagueId, 'chat-channel-avatars', channelId],
      { leagueId, channelId, assetType: 'chat-channel-avatar' },
    );

  /**
   * Stores the file unchanged. A picture also gets a thumbnail. Another upload with the same `id` stores no copy, and with
   * the same file, it continues an interrupted one.
   */
  async uploadChatAttachment({
    id,
    leagueId,
    channelId,
    file,
    settings,
    attachmentType,
    uploadedByUserId,
    isWithdrawn,
  }: LeagueFile & {
    readonly id?: string;
    readonly channelId: string;
    readonly settings: Partial<LeagueChatSettings> | null | undefined;
    readonly attachmentType?: ChatAttachmentType;
    readonly uploadedByUserId?: string;
    /** The upload ends once this returns true. */
    readonly isWithdrawn?: () => boolean;
  }): Promise<ChatAttachment> {
    const { attachment, refusal } = validateAttachmentFile(file, settings, attachmentType);
    if (!attachment) {
      throw refusal?.reason === 'attachmentTypes' ? new Refusal(fileRefusals, 'attachmentType') : refusal;
    }
    const { type, mimeType } = attachment;
    const thumbnail = type === 'image' ? await this.thumbnailOf(file) : file;
    const uploadedAt = nowText();
    const uploader = uploadedByUserId?.trim() ?? '';
    const storagePath = pathIn(['chat-attachments', leagueId, channelId], file.name, id);
    const { storeFile } = await loadNeeded(() => import('./stored-files'));
    const store = (path: string, stored: Blob, contentType: string, metadata: Record<string, string>) =>
      storeFile(
        path,
        stored,
        {
          contentType,
          cacheControl: privateCaching,
          customMetadata: {
            leagueId,
            channelId,
            attachmentType: type,
            uploadedAt,
            uploadedByUserId: uploader,
            originalName: file.name,
            sizeBytes: String(stored.size),
            ...metadata,
          },
        },
        isWithdrawn,
      );

    const url = await store(storagePath, file, mimeType, {});
    const storeThumbnail = async (): Promise<string> => {
      const path = storagePath + thumbnailSuffix;
      try {
        return await store(path, thumbnail, thumbnail.type, { assetVariant: 'thumbnail' });
      } catch {
        await this.deleteFile(path).catch(() => undefined);
        return url;
      }
    };
    return {
      name: file.name,
      type,
      url,
      ...(type === 'image' && { thumbnailUrl: thumbnail === file ? url : await storeThumbnail() }),
      storagePath,
      mimeType,
      sizeLabel: formatFileSize(file.size),
      sizeBytes: file.size,
      ...(uploader && { uploadedByUserId: uploader }),
      uploadedAt,
    };
  }

  async deleteChatAttachment(storagePath: string): Promise<void> {
    const path = storagePath.trim();
    if (path) await Promise.all([this.deleteFile(path), this.deleteFile(path + thumbnailSuffix)]);
  }

  readonly deleteChatChannelAvatar = (storagePath: string): Promise<void> => this.deleteFile(storagePath);
  readonly deleteFriendlyMatchEventImage = (storagePath: string): Promise<void> => this.deleteFile(storagePath);
  readonly deleteTrainingCoachPhoto = (storagePath: string): Promise<void> => this.deleteFile(storagePath);

  private async thumbnailOf(picture: File): Promise<Blob> {
    const thumbnail = this.thumbnails.get(picture) ?? (await this.images.optimizeBlob(picture, chatThumbnail));
    this.thumbnails.set(picture, thumbnail);
    return thumbnail;
  }

  private async uploadPicture(
    file: File,
    preset: PicturePreset,
    folder: readonly string[],
    metadata: Readonly<Record<string, string>>,
  ): Promise<StoredFileRef> {
    validatePicture(file, preset);
    const optimized = await this.images.optimizeFile(file, preset);
    validatePicture(optimized, preset);
    return this.uploadPublicFile(optimized, folder, {
      ...metadata,
      originalName: file.name,
      optimizedSizeBytes: String(optimized.size),
    });
  }

  private async uploadPublicFile(
    file: File,
    folder: readonly string[],
    customMetadata: Record<string, string>,
  ): Promise<StoredFileRef> {
    const storagePath = pathIn(folder, file.name);
    const { storeFile } = await loadNeeded(() => import('./stored-files'));
    const url = await storeFile(storagePath, file, {
      contentType: file.type,
      cacheControl: publicCaching,
      customMetadata,
    });
    return { url, storagePath };
  }

  private async deleteFile(storagePath: string): Promise<void> {
    const path = storagePath.trim();
    if (path) await (await loadNeeded(() => import('./stored-files'))).deleteFileIfExists(path);
  }
}
