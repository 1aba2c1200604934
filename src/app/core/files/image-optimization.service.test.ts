/*
 * Runs the optimizer and the metadata removal on real pictures in a browser. `aPicture` draws a
 * blue picture with a red top left quarter, the code under test encodes it again, and `seen`
 * decodes the result into a short text. In that text the size shows how far a picture was scaled,
 * and the place of the red corner shows whether it was turned. Colours count only as red or blue,
 * so lossy encoding does not change the text.
 */
import { TestBed } from '@angular/core/testing';

import { withoutMetadata } from './clean-picture';
import { ImageOptimizationService } from './image-optimization.service';
import { photoWithPlace } from './photo.fixture';
import { aPicture, turned } from './picture.fixture';

const box = { maxWidth: 640, maxHeight: 640 };
const service = () => TestBed.inject(ImageOptimizationService);

/** Returns the size of a picture and the colours of its four corners, row by row. */
async function seen(picture: Blob): Promise<string> {
  const { width, height } = await createImageBitmap(picture);
  const context = new OffscreenCanvas(width, height).getContext('2d') as OffscreenCanvasRenderingContext2D;
  context.drawImage(await createImageBitmap(picture), 0, 0);
  // At 640x480 the first point is (64, 48). A point at 100% would lie outside the picture, where a
  // canvas reads as transparent black.
  const corners = [0.1, 0.9].flatMap((y) => [0.1, 0.9].map((x) => [x * width, y * height] as const));
  const colours = corners.map(([x, y]) => {
    const [red = 0, , blue = 0] = context.getImageData(x, y, 1, 1).data;
    return red > blue ? 'red' : 'blue';
  });
  return `${width}x${height} ${colours.join(' ')}`;
}

describe('ImageOptimizationService', () => {
  afterEach(() => vi.restoreAllMocks());

  it('shrinks a photo in a worker, and applies its orientation', async () => {
    // A worker has its own globals, so the spy sees only calls on the page, such as those of the
    // main thread fallback. The check has to come before `seen`, which decodes on the page itself.
    const decodeOnPage = vi.spyOn(globalThis, 'createImageBitmap');
    const photo = await aPicture(1200, 900);
    const landscape = await service().optimizeFile(photo, box);
    const portrait = await service().optimizeFile(await turned(photo), box);
    expect(decodeOnPage).not.toHaveBeenCalled();
    expect(landscape).toMatchObject({ name: 'Foto 1200.webp', type: 'image/webp', lastModified: 1000 });
    expect(await seen(landscape)).toBe('640x480 red blue blue blue');
    // Orientation 6 turns the photo clockwise: it measures 900x1200, and the red quarter moves to
    // the top right.
    expect(await seen(portrait)).toBe('480x640 blue red blue blue');
  });

  it('accepts a photo of 48 megapixels only if the caller allows it', async () => {
    // These are 48,771,072 pixels, between the default limit of 40,000,000 and the 50,000,000
    // passed below.
    const photo = await aPicture(8064, 6048);
    await expect(service().optimizeBlob(photo, box)).rejects.toThrow(/resolução demasiado elevada/);
    const small = await service().optimizeBlob(photo, { ...box, maxSourcePixels: 50_000_000 });
    expect(await seen(small)).toBe('640x480 red blue blue blue');
  });

  it('reduces size and quality until the picture fits `maxBytes`, in at most four attempts', async () => {
    const photo = await aPicture(1000, 1000, 'image/png', true);
    const sizeWithin = async (maxBytes: number) =>
      (await seen(await service().optimizeBlob(photo, { ...box, quality: 0.84, maxBytes }))).split(' ')[0];
    // One byte is out of reach, so all attempts run, each 0.82 times as wide: 640, 524.8, 430.3
    // and 352.9, rounded to 353.
    expect(await sizeWithin(1)).toBe('353x353');
    // Without a target, the loop ends after the first attempt.
    expect(await sizeWithin(0)).toBe('640x640');
  });

  it('returns the original if encoding does not make it smaller', async () => {
    const icon = await aPicture(4, 4, 'image/png');
    expect(await service().optimizeFile(icon, { ...box, outputType: 'image/png' })).toBe(icon);
  });

  it('encodes a photo as JPEG if the browser does not support the requested type', async () => {
    const photo = await aPicture(1200, 900, 'image/jpeg', true);
    // Browsers encode an unknown type as PNG. The mismatch makes `redrawPicture` encode again with
    // the type of the original.
    const small = await service().optimizeFile(photo, { ...box, outputType: 'image/unknown' });
    expect(small).toMatchObject({ name: 'Foto 1200.jpg', type: 'image/jpeg' });
  });

  it.each(['Worker', 'OffscreenCanvas'])('works on the main thread without %s', async (missing) => {
    const photo = await aPicture(1200, 900);
    // The photo exists by now, because `aPicture` needs `OffscreenCanvas`. So does `seen`, which
    // is why the globals return before the last check.
    vi.stubGlobal(missing, undefined);
    const small = await service().optimizeBlob(photo, box);
    vi.unstubAllGlobals();
    expect(await seen(small)).toBe('640x480 red blue blue blue');
  });

  it('refuses a file that is not a valid picture', async () => {
    // The signature and the IHDR chunk take 33 bytes, so the size is still readable but the pixels
    // are incomplete.
    const truncated = (await aPicture(900, 900, 'image/png', true)).slice(0, 60, 'image/png');
    for (const file of [new Blob(['olá'], { type: 'image/png' }), truncated]) {
      await expect(service().optimizeBlob(file, box)).rejects.toThrow(
        'O ficheiro selecionado não contém uma imagem válida.',
      );
    }
  });
});

describe('a picture without metadata', () => {
  it.each(['jpeg', 'png', 'webp'] as const)('looks the same as %s', async (format) => {
    const photo = new Blob([photoWithPlace(format)], { type: `image/${format}` });
    expect(await seen(await withoutMetadata(photo))).toBe(await seen(photo));
  });

  it('is drawn again if its format is unknown, and refused if the browser cannot show it', async () => {
    // A BMP of 62 bytes: 54 for the headers, then one row of two pixels in the order blue, green,
    // red, padded from 6 to 8 bytes.
    const bitmap = Uint8Array.from([
      ...[0x42, 0x4d, 62, 0, 0, 0, 0, 0, 0, 0, 54, 0, 0, 0, 40, 0, 0, 0, 2, 0, 0, 0, 1, 0, 0, 0, 1, 0, 24, 0],
      ...[...Array<number>(24).fill(0), 0, 0, 255, 0, 0, 255, 0, 0],
    ]);
    const redrawn = await withoutMetadata(new Blob([bitmap], { type: 'image/bmp' }));
    expect([redrawn.type, await seen(redrawn)]).toEqual(['image/jpeg', '2x1 red red red red']);
    await expect(withoutMetadata(new Blob(['ftypheic'], { type: 'image/heic' }))).rejects.toThrow('imagem válida');
  });
});
