import { Refusal } from '../connection/refusal';
import { fileRefusals } from './file-refusals.texts';
import { sizeOf } from './image-optimization.service';
import { partsWithoutMetadata } from './picture-metadata.rules';
import { redrawInBackground } from './redraw-in-background';

/** Cleaned pictures by their originals. An interrupted upload continues only with the same file. */
const cleaned = new WeakMap<Blob, Blob>();

/** An iPhone can't draw more than 16 megapixels. */
const longestSide = 4096;

/**
 * Returns a picture without metadata, such as the place where it was taken. Only the orientation stays. A format that the
 * app can't clean, such as HEIC, becomes a JPEG.
 */
export async function withoutMetadata(picture: Blob): Promise<Blob> {
  const known = cleaned.get(picture);
  if (known) return known;
  const parts = partsWithoutMetadata(new Uint8Array(await picture.arrayBuffer()));
  const clean = parts ? new Blob(parts, { type: picture.type }) : await redrawn(picture);
  cleaned.set(picture, clean);
  return clean;
}

async function redrawn(picture: Blob): Promise<Blob> {
  const { width, height } = await sizeOf(picture);
  const scale = Math.min(1, longestSide / Math.max(width, height));
  const size = { width: width * scale, height: height * scale };
  const drawn = await redrawInBackground({ picture, ...size, type: 'image/jpeg', quality: 0.9, maxBytes: 0 });
  if (typeof drawn === 'string') throw new Refusal(fileRefusals, 'noPicture');
  return drawn;
}
