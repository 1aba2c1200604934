/**
 * Removes metadata from JPEG, PNG, WebP and GIF files without decoding their pixels. The first
 * bytes select a cleaner, which walks through the file block by block and keeps only blocks on its
 * list, as views of the original bytes. Except in GIF, the orientation is read from the Exif data
 * and written back as a minimal block of its own. Reading behind the end throws a `RangeError`,
 * which stops the loops and becomes undefined for the caller.
 */
type Bytes = Uint8Array<ArrayBuffer>;

/**
 * Returns the parts of a picture that its display needs: pixels, colours, animation and orientation. The rest can tell
 * where a photo was taken. Undefined if the format is unknown or the file is damaged.
 */
export function partsWithoutMetadata(file: Bytes): Bytes[] | undefined {
  // "RIFF" also starts other kinds of files, so `cleanWebp` checks the name at byte 8 as well.
  const clean = cleaners.find(({ start }) => textAt(file, 0, start.length) === start)?.clean;
  try {
    return clean?.(file);
  } catch (error) {
    // A length in the file points behind its end.
    if (error instanceof RangeError) return undefined;
    throw error;
  }
}

const cleaners: readonly { readonly start: string; readonly clean: (file: Bytes) => Bytes[] }[] = [
  { start: '\xff\xd8', clean: cleanJpeg },
  { start: '\x89PNG\r\n\x1a\n', clean: cleanPng },
  { start: 'RIFF', clean: cleanWebp },
  { start: 'GIF8', clean: cleanGif },
];

function cleanJpeg(file: Bytes): Bytes[] {
  const kept: Bytes[] = [];
  let orientation = 1;
  let at = 2;
  for (let isOver = false; !isOver;) {
    const marker = byteAt(file, at + 1);
    if (byteAt(file, at) !== 0xff) throw new RangeError('No marker');
    // Phones append further pictures and videos, with metadata of their own.
    isOver = marker === 0xd9;
    // The length counts its own two bytes but not the two of the marker.
    let end = isOver ? at + 2 : at + 2 + viewOf(file).getUint16(at + 2);
    // Compressed pixels follow this segment.
    if (marker === 0xda) end = endOfScan(file, end);
    // The end is capped so that a truncated scan is kept. After any other truncated segment, the
    // next `byteAt` throws.
    const [name, segment] = [textAt(file, at + 4, 12), partOf(file, at, Math.min(end, file.length))];
    const isExif = marker === 0xe1 && name.startsWith('Exif\0');
    // The marker, the length and "Exif\0\0" take 10 bytes.
    if (isExif) orientation = orientationIn(segment.subarray(10));
    const isForDisplay =
      marker < 0xe0 ||
      (marker > 0xef && marker !== 0xfe) ||
      // Without a thumbnail, this segment has 18 bytes.
      (marker === 0xe0 && name.startsWith('JFIF\0') && segment.length === 18) ||
      (marker === 0xe2 && name === 'ICC_PROFILE\0') ||
      (marker === 0xee && name.startsWith('Adobe'));
    if (isForDisplay) kept.push(segment);
    at = end;
    // Browsers show the first part of a truncated photo.
    isOver ||= marker === 0xda && at >= file.length;
  }
  // The length 34 is 2 for itself, 6 for "Exif\0\0" and 26 for the data. Upright photos need no
  // segment.
  const exif = orientation > 1 ? [joined([0xff, 0xe1, 0, 34], 'Exif\0\0', exifWith(orientation))] : [];
  return [partOf(file, 0, 2), ...exif, ...kept];
}

/**
 * Finds the next real marker after compressed pixels. In ff 00 ff d3 12 ff d9, the first pair is
 * an escaped ff and the second a restart marker, so the result is the position of ff d9.
 */
function endOfScan(file: Bytes, start: number): number {
  for (let at = file.indexOf(0xff, start); at >= 0; at = file.indexOf(0xff, at + 1)) {
    const next = file[at + 1] ?? 0;
    const isPixels = next === 0 || next === 0xff || (next >= 0xd0 && next <= 0xd7);
    if (!isPixels) return at;
  }
  return file.length;
}

const chunksOfPng = 'IHDR PLTE IDAT IEND tRNS gAMA cHRM sRGB iCCP sBIT cICP mDCV cLLI acTL fcTL fdAT'.split(' ');

function cleanPng(file: Bytes): Bytes[] {
  const kept = [partOf(file, 0, 8)];
  for (let at = 8, name = ''; name !== 'IEND';) {
    // Length, name and checksum take 4 bytes each, and the length counts only the content.
    const end = at + 12 + viewOf(file).getUint32(at);
    name = textAt(file, at + 4, 4);
    const chunk = partOf(file, at, end);
    if (chunksOfPng.includes(name)) kept.push(chunk);
    const orientation = name === 'eXIf' ? orientationIn(chunk.subarray(8, -4)) : 1;
    if (orientation > 1) {
      const content = joined('eXIf', exifWith(orientation));
      // The checksum covers the name and the content, but the length covers only the 26 bytes of
      // content.
      kept.push(joined(bigEndian(content.length - 4), content, bigEndian(checksumOf(content))));
    }
    at = end;
  }
  return kept;
}

const chunksOfWebp = ['VP8X', 'VP8 ', 'VP8L', 'ALPH', 'ANIM', 'ANMF', 'ICCP'];
/** The flags in "VP8X" for the chunks "EXIF" and "XMP ". */
const [exifFlag, xmpFlag] = [0x08, 0x04];

function cleanWebp(file: Bytes): Bytes[] {
  if (textAt(file, 8, 4) !== 'WEBP') throw new RangeError('Not a WebP picture');
  const kept: Bytes[] = [];
  let orientation = 1;
  // The size in the header counts from byte 8. Bytes behind it are dropped.
  const whole = Math.min(file.length, 8 + viewOf(file).getUint32(4, true));
  for (let at = 12; at < whole;) {
    const size = viewOf(file).getUint32(at + 4, true);
    const name = textAt(file, at, 4);
    // Chunks start at even positions. Some encoders leave out the last padding.
    const end = at + 8 + size + (size % 2);
    const isPadded = end <= file.length;
    const chunk = partOf(file, at, isPadded ? end : at + 8 + size);
    // Some files repeat the JPEG prefix "Exif\0\0" before the data, 6 bytes more to skip.
    if (name === 'EXIF') orientation = orientationIn(chunk.subarray(textAt(chunk, 8, 4) === 'Exif' ? 14 : 8));
    if (chunksOfWebp.includes(name)) kept.push(chunk, ...(isPadded ? [] : [Uint8Array.of(0)]));
    at = end;
  }
  if (orientation > 1) kept.push(joined('EXIF', [26, 0, 0, 0], exifWith(orientation)));
  // Waits until all chunks are read, because "EXIF" comes after "VP8X". Flags of 0x1c become 0x10,
  // or 0x18 if an orientation is written.
  const parts = kept.map((chunk) => {
    if (textAt(chunk, 0, 4) !== 'VP8X') return chunk;
    const flags = byteAt(chunk, 8) & ~(exifFlag | xmpFlag);
    return joined(chunk.subarray(0, 8), [flags | (orientation > 1 ? exifFlag : 0)], chunk.subarray(9));
  });
  // Starts at 4 for the letters "WEBP", which the size includes.
  const size = parts.reduce((sum, { length }) => sum + length, 4);
  return [joined('RIFF', bigEndian(size).reverse(), 'WEBP'), ...parts];
}

/** The extensions that repeat an animation. */
const loops = ['NETSCAPE2.0', 'ANIMEXTS1.0'];

function cleanGif(file: Bytes): Bytes[] {
  // The size of a colour table in bytes, or 0 without one. Flags of 0x81 give 3 * 2 ** 2 = 12.
  const coloursAt = (flags: number) => (byteAt(file, flags) & 0x80 ? 3 * 2 ** ((byteAt(file, flags) & 7) + 1) : 0);
  // Skips blocks that each begin with their length, up to the empty one that ends them: 3, x, x,
  // x, 0 ends at `start + 5`.
  const afterBlocks = (start: number) => {
    let at = start;
    while (byteAt(file, at) !== 0) at += 1 + byteAt(file, at);
    return at + 1;
  };
  let at = 13 + coloursAt(10);
  const kept = [partOf(file, 0, at)];
  for (let kind = 0; kind !== 0x3b;) {
    kind = byteAt(file, at);
    const label = kind === 0x21 ? byteAt(file, at + 1) : 0;
    if (kind !== 0x21 && kind !== 0x2c && kind !== 0x3b) throw new RangeError('Unknown block');
    // An image has 10 bytes of description, perhaps its own colours, and one byte before its
    // blocks.
    const end = kind === 0x3b ? at + 1 : afterBlocks(kind === 0x21 ? at + 2 : at + 11 + coloursAt(at + 9));
    const isMetadata = label === 0xfe || (label === 0xff && !loops.includes(textAt(file, at + 3, 11)));
    if (!isMetadata) kept.push(partOf(file, at, end));
    at = end;
  }
  return kept;
}

/** The orientation in Exif data: 1 for upright, up to 8. */
function orientationIn(exif: Bytes): number {
  try {
    const view = viewOf(exif);
    const isLittle = textAt(exif, 0, 2) === 'II';
    const first = view.getUint32(4, isLittle);
    // Entries have 12 bytes, with the tag first and the value at byte 8.
    for (let at = first + 2; at < first + 2 + 12 * view.getUint16(first, isLittle); at += 12) {
      if (view.getUint16(at, isLittle) !== 0x112) continue;
      const orientation = view.getUint16(at + 8, isLittle);
      // A 0 passes through, but the callers act only on values above 1.
      return orientation <= 8 ? orientation : 1;
    }
  } catch {
    // Browsers ignore damaged Exif data, too.
  }
  return 1;
}

/** Exif data that contain only the orientation: 26 bytes. */
const exifWith = (orientation: number): Bytes =>
  joined('MM', [0, 42, 0, 0, 0, 8, 0, 1, 1, 0x12, 0, 3, 0, 0, 0, 1, 0, orientation, 0, 0, 0, 0, 0, 0]);

/**
 * Parts share the buffer of the file, so the view needs their offset.
 */
const viewOf = ({ buffer, byteOffset, byteLength }: Bytes) => new DataView(buffer, byteOffset, byteLength);

const byteAt = (file: Bytes, at: number): number => viewOf(file).getUint8(at);

const textAt = (file: Bytes, at: number, length: number): string =>
  String.fromCharCode(...file.subarray(at, at + length));

/**
 * `subarray` would shorten a part silently, so the end is checked first.
 */
function partOf(file: Bytes, start: number, end: number): Bytes {
  if (end > file.length) throw new RangeError('The file is truncated');
  return file.subarray(start, end);
}

function joined(...parts: readonly (string | ArrayLike<number>)[]): Bytes {
  const bytes = parts.flatMap((part) =>
    typeof part === 'string' ? [...part].map((letter) => letter.charCodeAt(0)) : Array.from(part),
  );
  return Uint8Array.from(bytes);
}

/**
 * `>>>` also gives the right bytes for the negative numbers that `checksumOf` can return.
 */
const bigEndian = (value: number): number[] => [24, 16, 8, 0].map((shift) => (value >>> shift) & 0xff);

/** The CRC-32 of a PNG chunk. */
function checksumOf(bytes: Bytes): number {
  let sum = -1;
  for (const byte of bytes) {
    sum ^= byte;
    for (let bit = 0; bit < 8; bit++) sum = (sum >>> 1) ^ (sum & 1 ? 0xedb88320 : 0);
  }
  return ~sum;
}
