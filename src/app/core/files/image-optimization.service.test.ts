import { TestBed } from '@angular/core/testing';

import { ImageOptimizationService } from './image-optimization.service';
import { aPicture, turned } from './picture.fixture';

const box = { maxWidth: 640, maxHeight: 640 };
const service = () => TestBed.inject(ImageOptimizationService);

/** Size and the colours of the four corners, clockwise from the top left. */
async function seen(picture: Blob): Promise<string> {
  const { width, height } = await createImageBitmap(picture);
  const context = new OffscreenCanvas(width, height).getContext('2d') as OffscreenCanvasRenderingContext2D;
  context.drawImage(await createImageBitmap(picture), 0, 0);
  const corners = [0.1, 0.9].flatMap((y) => [0.1, 0.9].map((x) => [x * width, y * height] as const));
  const colours = corners.map(([x, y]) => {
    const [red = 0, , blue = 0] = context.getImageData(x, y, 1, 1).data;
    return red > blue ? 'red' : 'blue';
  });
  return `${width}x${height} ${colours.join(' ')}`;
}

describe('ImageOptimizationService', () => {
  afterEach(() => vi.restoreAllMocks());

  it('shrinks a photo to its box as people see it, away from the page', async () => {
    const decodeOnPage = vi.spyOn(globalThis, 'createImageBitmap');
    const photo = await aPicture(1200, 900);
    const lying = await service().optimizeFile(photo, box);
    const upright = await service().optimizeFile(await turned(photo), box);
    expect(decodeOnPage).not.toHaveBeenCalled();
    expect(lying).toMatchObject({ name: 'Foto 1200.webp', type: 'image/webp', lastModified: 1000 });
    expect(await seen(lying)).toBe('640x480 red blue blue blue');
    expect(await seen(upright)).toBe('480x640 blue red blue blue');
  });

  it('takes a photo of 48 megapixels where the caller allows it', async () => {
    const photo = await aPicture(8064, 6048);
    await expect(service().optimizeBlob(photo, box)).rejects.toThrow(/resolução demasiado elevada/);
    const small = await service().optimizeBlob(photo, { ...box, maxSourcePixels: 50_000_000 });
    expect(await seen(small)).toBe('640x480 red blue blue blue');
  });

  it('tries smaller and coarser pictures until one fits its budget, four at most', async () => {
    const photo = await aPicture(1000, 1000, 'image/png', true);
    const sizeWithin = async (maxBytes: number) =>
      (await seen(await service().optimizeBlob(photo, { ...box, quality: 0.84, maxBytes }))).split(' ')[0];
    expect(await sizeWithin(1)).toBe('353x353');
    expect(await sizeWithin(0)).toBe('640x640');
  });

  it('keeps a small picture that gets no smaller', async () => {
    const icon = await aPicture(4, 4, 'image/png');
    expect(await service().optimizeFile(icon, { ...box, outputType: 'image/png' })).toBe(icon);
  });

  it('answers a photo as JPEG where the platform cannot encode what is asked', async () => {
    const photo = await aPicture(1200, 900, 'image/jpeg', true);
    const small = await service().optimizeFile(photo, { ...box, outputType: 'image/unknown' });
    expect(small).toMatchObject({ name: 'Foto 1200.jpg', type: 'image/jpeg' });
  });

  it.each(['Worker', 'OffscreenCanvas'])('works on the page where there is no %s', async (missing) => {
    const photo = await aPicture(1200, 900);
    vi.stubGlobal(missing, undefined);
    const small = await service().optimizeBlob(photo, box);
    vi.unstubAllGlobals();
    expect(await seen(small)).toBe('640x480 red blue blue blue');
  });

  it('refuses what is no picture', async () => {
    const torn = (await aPicture(900, 900, 'image/png', true)).slice(0, 60, 'image/png');
    for (const file of [new Blob(['olá'], { type: 'image/png' }), torn]) {
      await expect(service().optimizeBlob(file, box)).rejects.toThrow(
        'O ficheiro selecionado não contém uma imagem válida.',
      );
    }
  });
});
