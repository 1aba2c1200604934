/** A blue picture with a red top left quarter. With `noise` it compresses as badly as a photo. */
export async function aPicture(width: number, height: number, type = 'image/jpeg', noise = false): Promise<File> {
  const surface = new OffscreenCanvas(width, height);
  const context = surface.getContext('2d') as OffscreenCanvasRenderingContext2D;
  context.fillStyle = 'blue';
  context.fillRect(0, 0, width, height);
  context.fillStyle = 'red';
  context.fillRect(0, 0, width / 2, height / 2);
  if (noise) {
    const pixels = context.getImageData(0, 0, width, height);
    let seed = 1;
    for (let index = 0; index < pixels.data.length; index++) {
      seed = (seed * 48271) % 2147483647;
      if (index % 4 < 3) pixels.data[index] = seed % 256;
    }
    context.putImageData(pixels, 0, 0);
  }
  const encoded = await surface.convertToBlob({ type, quality: 0.9 });
  return new File([encoded], `Foto ${width}.${type.slice(6)}`, { type, lastModified: 1000 });
}

/** Adds the EXIF orientation "rotate by 90°", as phones do for portrait photos. */
export async function turned(jpeg: File): Promise<File> {
  const bytes = new Uint8Array(await jpeg.arrayBuffer());
  const exif = [0x45, 0x78, 0x69, 0x66, 0, 0];
  const head = [0x4d, 0x4d, 0, 42, 0, 0, 0, 8];
  const orientation = [0, 1, 0x01, 0x12, 0, 3, 0, 0, 0, 1, 0, 6, 0, 0, 0, 0, 0, 0];
  const content = [...exif, ...head, ...orientation];
  const segment = Uint8Array.from([0xff, 0xe1, 0, content.length + 2, ...content]);
  return new File([bytes.slice(0, 2), segment, bytes.slice(2)], jpeg.name, { type: jpeg.type });
}
