/*
 * Checks the cleaners on photos that carry a place, a device and a comment. Each result is joined
 * and turned into text, so that one pattern can search the bytes of every format.
 */
import { photoWithPlace, type PhotoFormat } from './photo.fixture';
import { partsWithoutMetadata } from './picture-metadata.rules';

/**
 * One character for each byte, so byte values such as "\x88" can be matched.
 */
const textOf = (bytes: Uint8Array) => String.fromCharCode(...bytes);
const cleaned = (file: Uint8Array<ArrayBuffer>) => {
  const parts = partsWithoutMetadata(file);
  return parts && Uint8Array.from(parts.flatMap((part) => [...part]));
};
/** The device and a comment of the photos. "\x88\x25" begins the coordinates in Exif data. */
const metadata = /Telemovel|casa da Ana|GPS|\x88\x25/;
/** Exif data whose only entry is the orientation 6. */
const turned = 'MM\0*\0\0\0\b\0\x01\x01\x12\0\x03\0\0\0\x01\0\x06';

describe.each<PhotoFormat>(['jpeg', 'png', 'webp', 'gif'])('a photo as %s', (format) => {
  it('keeps its orientation and loses all other metadata', () => {
    const photo = photoWithPlace(format);
    expect(textOf(photo)).toMatch(metadata);
    const clean = cleaned(photo)!;
    expect(textOf(clean)).not.toMatch(metadata);
    // The GIF cleaner writes no orientation.
    expect(textOf(clean).includes(turned)).toBe(format !== 'gif');
    // Cleaning a clean file changes nothing, which also shows that the rewritten sizes and
    // orientation can be read again.
    expect(cleaned(clean)).toEqual(clean);
  });

  it('ends without an endless loop or metadata if it is truncated', () => {
    const photo = photoWithPlace(format);
    for (let length = 0; length < photo.length; length += 5) {
      // Damaged files may give undefined, which counts as empty here.
      expect(textOf(cleaned(photo.slice(0, length)) ?? new Uint8Array())).not.toMatch(metadata);
    }
  });
});

it('leaves other files to the caller', () => {
  expect(partsWithoutMetadata(new TextEncoder().encode('%PDF-1.7'))).toBeUndefined();
});
