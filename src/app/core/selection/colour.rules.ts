export const defaultPrimary = '#3880ff';

/** Users type colours. Anything but "#rrggbb" becomes the default. */
export const normalizeHex = (colour: string): string =>
  /^#[0-9a-f]{6}$/i.test(colour.trim()) ? colour.trim() : defaultPrimary;

const channelsOf = (colour: string): number[] => {
  const hex = normalizeHex(colour);
  return [1, 3, 5].map((start) => Number.parseInt(hex.slice(start, start + 2), 16));
};

/** The red, green and blue of a colour, such as "56, 128, 255". */
export const hexToRgb = (colour: string): string => channelsOf(colour).join(', ');

/** Adds `delta` to each channel. A negative one makes the colour darker. */
export const adjustColor = (colour: string, delta: number): string =>
  `#${channelsOf(colour)
    .map((channel) => Math.min(255, Math.max(0, channel + delta)))
    .map((channel) => channel.toString(16).padStart(2, '0'))
    .join('')}`;

/** The text colour with the better contrast on `colour`. */
export const textOn = (colour: string): string => (luminanceOf(colour) > 0.18 ? 'var(--ink)' : '#ffffff');

function luminanceOf(colour: string): number {
  const [red = 0, green = 0, blue = 0] = channelsOf(colour)
    .map((channel) => channel / 255)
    .map((share) => (share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4));
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}
