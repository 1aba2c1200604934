// `node scripts/run.mjs node scripts/phones-picture.mjs` draws docs/phones.webp, the picture at the top of README.md: three
// pages of the app, as a player of the large sample club sees them. The machine needs a font with emoji.
import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright';
import sharp from 'sharp';
import { ensureChromium, root } from './prepare.mjs';
import { finish } from './processes.mjs';
import { clockAt } from './test-clock.mjs';

/** The names of the pictured screens in `screens-of-players.mjs`. */
const screens = ['home-full', 'league-full', 'chat-result'];
/** The simulated time in UTC: an early evening, so that the messages have times of day at which people write. */
const time = '2027-05-12T17:41';
const localTime = new Date(`${time}Z`).toLocaleTimeString('pt-PT', { timeZone: 'Europe/Lisbon', timeStyle: 'short' });
/** The size of a page of the app, in CSS pixels. The drawn phone adds a status bar. */
const screen = { width: 390, height: 780 };
/** GitHub shows a README about 900 pixels wide. */
const width = 900;

const dataUrl = (type, file) => `data:${type};base64,${readFileSync(file).toString('base64')}`;

const statusBar = `
  <header>
    <time>${localTime}</time>
    <svg viewBox="0 0 54 14" width="54" height="14">
      <path d="M1 9h3v4H1zM6 6.5h3V13H6zM11 4h3v9h-3zM16 1h3v12h-3z"/>
      <rect x="26.5" y="1.5" width="23" height="11" rx="3.5" fill="none" stroke="#0b1b33" opacity=".45"/>
      <rect x="28.5" y="3.5" width="17" height="7" rx="1.8"/><rect x="51" y="5" width="1.8" height="4" rx=".9" opacity=".45"/>
    </svg>
  </header>`;

const pageOf = (files) => `<!doctype html>
  <style>
    @font-face { font-family: Nunito; font-weight: 200 1000; src: url(${dataUrl(
      'font/woff2',
      join(root, 'node_modules/@fontsource-variable/nunito/files/nunito-latin-wght-normal.woff2'),
    )}) }
    * { margin: 0; box-sizing: border-box }
    main { display: flex; justify-content: center; gap: 26px; width: ${width}px; padding: 30px 0; border-radius: 26px;
      background: linear-gradient(160deg, #eef4ff, #d5e3fb) }
    figure { zoom: 0.66; padding: 11px; border-radius: 54px; background: #0b1b33; box-shadow: 0 22px 44px #17336647 }
    div { overflow: hidden; border-radius: 43px; background: #fff }
    header { display: flex; align-items: center; justify-content: space-between; height: 42px; padding: 6px 26px 0 32px;
      color: #0b1b33; font: 800 16px Nunito }
    svg { fill: currentColor }
    img { display: block; width: ${screen.width}px; height: ${screen.height}px }
  </style>
  <main>
    ${files.map((file) => `<figure><div>${statusBar}<img src="${dataUrl('image/png', file)}"></div></figure>`).join('')}
  </main>`;

const folder = mkdtempSync(join(tmpdir(), 'tovalo-phones-'));
const options = [`--out=${folder}`, `--widths=${screen.width}`, `--height=${screen.height}`, '--scale=2'];
const env = clockAt(time);
if (await finish('node', ['scripts/screens.mjs', ...screens, ...options], { env })) process.exit(1);

const browser = await chromium.launch({ executablePath: ensureChromium() });
const page = await browser.newPage({ viewport: { width, height: 100 }, deviceScaleFactor: 2 });
await page.setContent(pageOf(screens.map((name) => join(folder, `${name}-${screen.width}.png`))));
await page.evaluate(() => document.fonts.ready);
const drawn = await page.locator('main').screenshot({ omitBackground: true });
await browser.close();
const { size } = await sharp(drawn).webp({ quality: 82, effort: 6 }).toFile(join(root, 'docs/phones.webp'));
if (size > 200_000) throw new Error(`The picture takes ${size} bytes, more than 200 kB.`);
