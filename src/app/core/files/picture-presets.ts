import type { ImageOptimizationOptions } from './image-optimization.service';

const kilobyte = 1024;
const megabyte = kilobyte * kilobyte;

const pictureTypes = ['image/jpeg', 'image/png', 'image/webp'];

export interface PicturePreset extends ImageOptimizationOptions {
  readonly largestFile: number;
  readonly wrongType: string;
  readonly tooLarge: string;
}

/** What each use of a picture takes, and how small it is made. */
export const picturePresets = {
  leagueLogo: {
    largestFile: 512 * kilobyte,
    wrongType: 'Escolhe uma imagem PNG, JPG ou WebP.',
    tooLarge: 'A imagem da liga deve ter 512 KB ou menos.',
    maxWidth: 320,
    maxHeight: 320,
    quality: 0.82,
    maxBytes: 160 * kilobyte,
    maxSourcePixels: 24_000_000,
  },
  friendlyMatchEvent: {
    largestFile: 5 * megabyte,
    wrongType: 'Escolhe uma imagem JPG, PNG ou WEBP até 5 MB.',
    tooLarge: 'Escolhe uma imagem JPG, PNG ou WEBP até 5 MB.',
    maxWidth: 1600,
    maxHeight: 1000,
    quality: 0.82,
    maxBytes: 900 * kilobyte,
    maxSourcePixels: 40_000_000,
  },
  trainingCoach: {
    largestFile: 5 * megabyte,
    wrongType: 'Escolhe uma fotografia JPG, PNG ou WebP.',
    tooLarge: 'A fotografia do treinador deve ter no máximo 5 MB.',
    maxWidth: 640,
    maxHeight: 640,
    quality: 0.84,
    maxBytes: 180 * kilobyte,
    maxSourcePixels: 30_000_000,
  },
  chatChannelAvatar: {
    largestFile: 512 * kilobyte,
    wrongType: 'A imagem do canal deve ser PNG, JPG/JPEG ou WebP.',
    tooLarge: 'A imagem do canal deve ter no máximo 512 KB.',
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
  if (!pictureTypes.includes(type)) throw new Error(preset.wrongType);
  if (size > preset.largestFile) throw new Error(preset.tooLarge);
}
