import { Injectable } from '@angular/core';
import { fileRefusals } from './file-refusals.texts';
import { Refusal } from '../connection/refusal';

import { loadNeeded } from '../connection/needed-part';
import { encoderQuality } from './redraw-picture';

export interface ImageOptimizationOptions {
  /** Smaller pictures are not enlarged. */
  readonly maxWidth: number;
  readonly maxHeight: number;
  readonly quality?: number;
  /** The target size of the file. The result can be larger. 0 means no target. */
  readonly maxBytes?: number;
  readonly maxSourcePixels?: number;
  readonly outputType?: string;
}

const extensions: Readonly<Record<string, string>> = { 'image/webp': '.webp', 'image/png': '.png' };

@Injectable({ providedIn: 'root' })
export class ImageOptimizationService {
  /**
   * Returns the smaller of the original and the new picture. If the picture had to be scaled down, the new one may be
   * larger than the original, up to `maxBytes`.
   */
  async optimizeBlob(picture: Blob, options: ImageOptimizationOptions): Promise<Blob> {
    if (typeof createImageBitmap !== 'function') return picture;
    const { width, height } = await sizeOf(picture);
    if (!width || !height) throw new Refusal(fileRefusals, 'noSize');
    if (!(width * height <= (options.maxSourcePixels ?? 40_000_000))) {
      throw new Refusal(fileRefusals, 'tooManyPixels');
    }

    const scale = Math.min(1, options.maxWidth / width, options.maxHeight / height);
    const maxBytes = Math.max(0, options.maxBytes ?? 0);
    const { redrawInBackground } = await loadNeeded(() => import('./redraw-in-background'));
    const redrawn = await redrawInBackground({
      picture,
      width: width * scale,
      height: height * scale,
      type: options.outputType || 'image/webp',
      quality: encoderQuality(options.quality ?? 0.8),
      maxBytes,
    });
    if (redrawn === 'undecodable') throw new Refusal(fileRefusals, 'noPicture');
    if (redrawn === 'undrawable') return picture;
    const isShrunk = scale < 0.999 && maxBytes > 0 && redrawn.size <= Math.max(picture.size, maxBytes);
    return redrawn.size < picture.size || isShrunk ? redrawn : picture;
  }

  async optimizeFile(file: File, options: ImageOptimizationOptions): Promise<File> {
    const optimized = await this.optimizeBlob(file, options);
    if (optimized === file) return file;
    const name = file.name.replace(/\.[^.]+$/, '').trim() || 'imagem';
    const { type } = optimized;
    return new File([optimized], name + (extensions[type] ?? '.jpg'), { type, lastModified: file.lastModified });
  }
}

/** The size with the EXIF orientation applied. An `Image` reads it without decoding the picture. */
export async function sizeOf(picture: Blob): Promise<{ width: number; height: number }> {
  const address = URL.createObjectURL(picture);
  try {
    const image = new Image();
    await new Promise((resolve, reject) => {
      image.onload = resolve;
      image.onerror = () => reject(new Refusal(fileRefusals, 'noPicture'));
      image.src = address;
    });
    return { width: image.naturalWidth, height: image.naturalHeight };
  } finally {
    URL.revokeObjectURL(address);
  }
}
