/*
 * Holds the limits for each kind of picture and checks a chosen file against them. A preset works
 * twice: `validatePicture` reads its file limit and refusals, and its other fields are options for
 * `ImageOptimizationService`. The check looks only at the declared type and the size, so whether
 * the file can be decoded shows later, in the optimizer.
 */
import { Refusal } from '../connection/refusal';
import { fileRefusals } from './file-refusals.texts';
import type { ImageOptimizationOptions } from './image-optimization.service';

const kilobyte = 1024;
const megabyte = kilobyte * kilobyte;

const pictureTypes = ['image/jpeg', 'image/png', 'image/webp'];

/**
 * Leaves out the general "tooLarge", so a preset has to name a more specific text.
 */
type PictureRefusal = Exclude<keyof (typeof fileRefusals)['pt-PT'], 'tooLarge'>;

export interface PicturePreset extends ImageOptimizationOptions {
  /**
   * Limits the file as chosen, while `maxBytes` is the target for the result.
   */
  readonly largestFile: number;
  readonly wrongType: PictureRefusal;
  readonly tooLarge: PictureRefusal;
}

export const picturePresets = {
  leagueLogo: {
    largestFile: 512 * kilobyte,
    wrongType: 'leagueLogoType',
    tooLarge: 'leagueLogoSize',
    maxWidth: 320,
    maxHeight: 320,
    quality: 0.82,
    maxBytes: 160 * kilobyte,
    maxSourcePixels: 24_000_000,
  },
  friendlyMatchEvent: {
    largestFile: 5 * megabyte,
    wrongType: 'gamePicture',
    tooLarge: 'gamePicture',
    maxWidth: 1600,
    maxHeight: 1000,
    quality: 0.82,
    maxBytes: 900 * kilobyte,
    maxSourcePixels: 40_000_000,
  },
  trainingCoach: {
    largestFile: 5 * megabyte,
    wrongType: 'coachPhotoType',
    tooLarge: 'coachPhotoSize',
    maxWidth: 640,
    maxHeight: 640,
    quality: 0.84,
    maxBytes: 180 * kilobyte,
    maxSourcePixels: 30_000_000,
  },
  chatChannelAvatar: {
    largestFile: 512 * kilobyte,
    wrongType: 'channelPictureType',
    tooLarge: 'channelPictureSize',
    maxWidth: 256,
    maxHeight: 256,
    quality: 0.82,
    maxBytes: 120 * kilobyte,
    maxSourcePixels: 24_000_000,
  },
} as const satisfies Record<string, PicturePreset>;

export const chatThumbnail: ImageOptimizationOptions = {
  maxWidth: 640,
  maxHeight: 640,
  quality: 0.76,
  maxBytes: 140 * kilobyte,
  maxSourcePixels: 40_000_000,
};

export function validatePicture({ type, size }: Blob, preset: PicturePreset): void {
  if (!pictureTypes.includes(type)) throw new Refusal(fileRefusals, preset.wrongType);
  // The limit itself is allowed: with 512 kilobytes, 524,288 bytes pass and 524,289 do not.
  if (size > preset.largestFile) throw new Refusal(fileRefusals, preset.tooLarge);
}
