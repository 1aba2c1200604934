export interface Redrawing {
  readonly picture: Blob;
  readonly width: number;
  readonly height: number;
  readonly type: string;
  readonly quality: number;
  /** The target size of the file. The result can be larger. 0 means no target. */
  readonly maxBytes: number;
}

export type Redrawn = Blob | 'undecodable' | 'undrawable';

const mostAttempts = 4;

export const encoderQuality = (quality: number): number => Math.min(0.92, Math.max(0.45, quality));

/** Resizes a picture. Runs in a worker, or on the main thread if the browser has no workers. */
export async function redrawPicture({ picture, maxBytes, ...wanted }: Redrawing): Promise<Redrawn> {
  const decoded = await createImageBitmap(picture).catch(() => undefined);
  if (!decoded) return 'undecodable';
  try {
    let { width, height, type, quality } = wanted;
    const first = draw(decoded, width, height, type);
    // A decoded photo can take more than 100 MB of memory, so later attempts scale the first result instead.
    decoded.close();

    let best: Blob | undefined;
    for (let attempt = 1; attempt <= mostAttempts; attempt++) {
      const surface = attempt === 1 ? first : draw(first, width, height, type);
      let encoded = await encode(surface, type, quality);
      if (encoded.type !== type && picture.type === 'image/jpeg') {
        // Safari cannot encode WebP and returns PNG, which is too large for photos.
        type = picture.type;
        encoded = await encode(surface, type, quality);
      }
      if (!best || encoded.size < best.size) best = encoded;
      if (maxBytes === 0 || encoded.size <= maxBytes) break;
      width *= 0.82;
      height *= 0.82;
      quality = encoderQuality(quality - 0.1);
    }
    return best ?? 'undrawable';
  } catch {
    return 'undrawable';
  } finally {
    decoded.close();
  }
}

type Surface = OffscreenCanvas | HTMLCanvasElement;

function draw(picture: ImageBitmap | Surface, wantedWidth: number, wantedHeight: number, type: string): Surface {
  const width = Math.max(1, Math.round(wantedWidth));
  const height = Math.max(1, Math.round(wantedHeight));
  const surface =
    typeof OffscreenCanvas === 'undefined'
      ? Object.assign(document.createElement('canvas'), { width, height })
      : new OffscreenCanvas(width, height);
  const context = surface.getContext('2d', { alpha: type === 'image/webp' }) as CanvasRenderingContext2D;
  context.imageSmoothingEnabled = true;
  context.imageSmoothingQuality = 'high';
  context.drawImage(picture, 0, 0, width, height);
  return surface;
}

function encode(surface: Surface, type: string, quality: number): Promise<Blob> {
  if ('convertToBlob' in surface) return surface.convertToBlob({ type, quality });
  return new Promise((resolve, reject) =>
    surface.toBlob((encoded) => (encoded ? resolve(encoded) : reject(new TypeError('No encoder'))), type, quality),
  );
}
