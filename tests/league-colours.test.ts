import { expect, test } from './club';

/** Light colours that are used unchanged as a background. */
const light = [
  '#ffd60a',
  '#f4b400',
  '#f97316',
  '#f472b6',
  '#c084fc',
  '#06b6d4',
  '#22c55e',
  '#84cc16',
  '#fde68a',
  '#00ff00',
];
const others = ['#3880ff', '#111827', '#ef4444', '#ec4899', '#a855f7', '#0ea5e9', '#16a34a', '#0000ff', '#8b5e3c'];
const greys = ['#ffffff', '#fafafa', '#d1d5db', '#6b7280', '#000000'];

/** Runs in the page: measures the contrast of the colour pairs that the app uses for a league colour. */
function measure(colour: string): Record<string, number | string> {
  const look = document.documentElement;
  look.style.setProperty('--app-league-primary', colour);
  const pen = document.createElement('canvas').getContext('2d', { willReadFrequently: true })!;
  const probe = document.body.appendChild(document.createElement('i'));
  const painted = (name: string): number[] => {
    probe.style.color = `var(${name})`;
    pen.fillStyle = getComputedStyle(probe).color;
    pen.fillRect(0, 0, 1, 1);
    return [...pen.getImageData(0, 0, 1, 1).data].slice(0, 3);
  };
  const luminance = (name: string): number => {
    const [red = 0, green = 0, blue = 0] = painted(name)
      .map((channel) => channel / 255)
      .map((share) => (share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4));
    return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
  };
  const contrast = (one: string, other: string): number => {
    const [dark = 0, bright = 0] = [luminance(one), luminance(other)].sort((a, b) => a - b);
    return (bright + 0.05) / (dark + 0.05);
  };
  const found = {
    fill: painted('--primary-fill').join(),
    chosen: painted('--app-league-primary').join(),
    textOnFill: contrast('--on-primary', '--primary-fill'),
    textOnEnd: contrast('--on-primary', '--primary-end'),
    wordsOnWash: contrast('--primary-deep', '--primary-wash'),
    wordsOnGround: contrast('--primary-deep', '--ground'),
    lines: contrast('--primary-line', '--surface'),
  };
  probe.remove();
  return found;
}

test('keeps text readable for every league colour, and uses light colours unchanged', async ({ visit }) => {
  const page = await visit('/auth/login');
  await expect(page.locator('input[type=email]').first()).toBeVisible();
  for (const colour of [...light, ...others, ...greys]) {
    const { fill, chosen, lines, ...texts } = await page.evaluate(measure, colour);
    for (const [place, contrast] of Object.entries(texts)) {
      expect.soft(contrast, `${colour}: ${place}`).toBeGreaterThanOrEqual(4.5);
    }
    expect.soft(lines, `${colour}: lines`).toBeGreaterThanOrEqual(3);
    if (light.includes(colour)) expect.soft(fill, colour).toBe(chosen);
  }
});
