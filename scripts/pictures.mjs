// `node scripts/run.mjs node scripts/pictures.mjs` draws the illustrations in public/assets: a court in four kinds of
// light, with different people and objects on it.
// With `--phones` it draws only docs/phones.webp, for which it builds and starts the app.
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import sharp from 'sharp';

if (process.argv.includes('--phones')) {
  const { drawPhones } = await import('./phones-picture.mjs');
  await drawPhones(fileURLToPath(new URL('../docs/phones.webp', import.meta.url)));
  process.exit(0);
}

const lights = {
  day: {
    sky: ['#7cbcec', '#bfe0f5'],
    hills: ['#8fb4e0', '#6f9fd6'],
    disc: '#ffe9a8',
    glass: 0.22,
    wall: '#1d3a63',
    floor: ['#2f80f5', '#1a4fb8'],
  },
  golden: {
    sky: ['#8f6a8c', '#f3ab6e'],
    hills: ['#a8708a', '#7d5b86'],
    disc: '#ffe2a0',
    glass: 0.2,
    wall: '#3b2b4a',
    floor: ['#2f6fe0', '#183f96'],
  },
  night: {
    sky: ['#0a1730', '#1f3a72'],
    hills: ['#152a55', '#10203f'],
    disc: '#dfe8f7',
    glass: 0.12,
    wall: '#081226',
    floor: ['#2364d8', '#123a8e'],
  },
  club: {
    sky: ['#24427f', '#5a83dc'],
    hills: ['#34589f', '#2b4c8e'],
    disc: '#eceff7',
    glass: 0.14,
    wall: '#1b2b4d',
    floor: ['#2f80f5', '#1a469f'],
  },
};

const round = (value) => Math.round(value * 10) / 10;
const points = (...corners) => corners.map(([x, y]) => `${round(x)},${round(y)}`).join(' ');

/** Projects a point of the court: `across` from -1 to 1, `away` from 0 (near) to 1 (back wall), `up` in wall heights. */
function camera({ width, height, horizon = 0.3 }) {
  const reach = width * 0.47;
  return (across, away, up = 0) => {
    const scale = 1 / (1 + away * 0.78);
    const ground = height * horizon + height * (1.02 - horizon) * ((scale - 0.36) / 0.64);
    return [width / 2 + across * reach * scale, ground - up * reach * 0.52 * scale];
  };
}

function court(size, light) {
  const at = camera(size);
  const { width, height } = size;
  const line = Math.max(2, width / 260);
  const stroke = (from, to, thick = 1, colour = '#fff', opacity = 0.92) =>
    `<path d="M${from.map(round).join(' ')} L${to.map(round).join(' ')}" stroke="${colour}" stroke-width="${round(line * thick)}" stroke-opacity="${opacity}" stroke-linecap="round"/>`;
  const [, backY] = at(0, 1);
  const [discX, discY] = size.disc ?? [0.81, 0.2];

  return `
    <defs>
      <linearGradient id="sky" x2="0" y2=".55"><stop stop-color="${light.sky[0]}"/><stop offset="1" stop-color="${light.sky[1]}"/></linearGradient>
      <linearGradient id="floor" x2="0" y2="1"><stop stop-color="${light.floor[0]}"/><stop offset="1" stop-color="${light.floor[1]}"/></linearGradient>
    </defs>
    <rect width="${width}" height="${height}" fill="url(#sky)"/>
    <circle cx="${width * discX}" cy="${height * discY}" r="${Math.min(width, height) * 0.1}" fill="${light.disc}" opacity=".92"/>
    <path d="M0 ${backY * 0.86} Q${width * 0.2} ${backY * 0.62} ${width * 0.42} ${backY * 0.9} T${width} ${backY * 0.74} V${height} H0Z" fill="${light.hills[0]}" opacity=".6"/>
    <path d="M0 ${backY * 0.98} Q${width * 0.3} ${backY * 0.82} ${width * 0.55} ${backY * 0.97} T${width} ${backY * 0.88} V${height} H0Z" fill="${light.hills[1]}" opacity=".75"/>
    <rect y="${backY}" width="${width}" height="${height}" fill="${light.wall}" opacity=".5"/>
    <polygon points="${points(at(-1, 0), at(1, 0), at(1, 1), at(-1, 1))}" fill="url(#floor)"/>
    ${[-1, 1]
      .map((side) => {
        const wall = points(at(side, 0.12), at(side, 1), at(side, 1, 0.72), at(side, 0.12, 0.72));
        return `<polygon points="${wall}" fill="${light.wall}" opacity=".62"/><polygon points="${wall}" fill="#cfe4ff" opacity="${light.glass / 2}"/>
        ${stroke(at(side, 0.12, 0.72), at(side, 1, 0.72), 0.8, '#dbe8fb', 0.75)}${stroke(at(side, 0.12), at(side, 0.12, 0.72), 0.8, '#dbe8fb', 0.6)}
        ${stroke(at(side, 0.5), at(side, 0.5, 0.72), 0.5, '#dbe8fb', 0.4)}`;
      })
      .join('')}
    <polygon points="${points(at(-1, 1), at(1, 1), at(1, 1, 0.72), at(-1, 1, 0.72))}" fill="#dcecff" opacity="${light.glass}"/>
    ${[-1, -0.5, 0, 0.5, 1].map((across) => stroke(at(across, 1), at(across, 1, 0.72), 0.7, '#e6f0ff', 0.7)).join('')}
    ${stroke(at(-1, 1, 0.72), at(1, 1, 0.72), 0.8, '#e6f0ff', 0.85)}
    ${stroke(at(-1, 1), at(1, 1), 1.1)}${stroke(at(-1, 0), at(-1, 1), 1.1)}${stroke(at(1, 0), at(1, 1), 1.1)}
    ${stroke(at(-1, 0.86), at(1, 0.86), 0.8)}${stroke(at(0, 0.86), at(0, 0.16), 0.8)}${stroke(at(-1, 0.16), at(1, 0.16), 0.9)}
    <polygon points="${points(at(-1.04, 0.5), at(1.04, 0.5), at(1.04, 0.5, 0.17), at(-1.04, 0.5, 0.17))}" fill="#fff" opacity=".2"/>
    ${stroke(at(-1.04, 0.5, 0.17), at(1.04, 0.5, 0.17), 1.5, '#fff', 1)}`;
}

const ball = (x, y, r) => `
  <g transform="translate(${round(x)} ${round(y)}) scale(${round(r) / 10})">
    <circle r="10" fill="#d6f03c"/><path d="M-8.6-5.1Q-1 0-8.6 5.1M8.6-5.1Q1 0 8.6 5.1" fill="none" stroke="#fff" stroke-width="1.7"/>
  </g>`;

const holes = [-24, -12, 0, 12]
  .flatMap((dy) => [-14, -5, 5, 14].map((dx) => `<circle cx="${dx}" cy="${dy}" r="2.1"/>`))
  .join('');

const racket = (x, y, size, turn) => `
  <g transform="translate(${round(x)} ${round(y)}) rotate(${turn}) scale(${round(size) / 100})">
    <path d="M-7 38 L-5 92 Q0 97 5 92 L7 38Z" fill="#0b1b33"/><path d="M-6 66h12M-6 74h12M-5 82h10" stroke="#4d5f7a" stroke-width="2"/>
    <path d="M-20 26 L-6 48 H6 L20 26Z" fill="#d6f03c"/><ellipse cy="-8" rx="34" ry="42" fill="#d6f03c"/><ellipse cy="-8" rx="29" ry="37" fill="#12233f"/>
    <g fill="#fff" opacity=".5">${holes}</g>
  </g>`;

/** A player, `tall` pixels high, with the feet at (x, y). `side` is the side of the racket arm, `raise` its angle. */
function person(x, y, tall, { shirt, skin = '#c98a5e', hair = '#2b1d16', long = false, side = -1, raise = 40 }) {
  return `
  <g transform="translate(${round(x)} ${round(y)}) scale(${round(tall) / 100})">
    <ellipse cy="1" rx="20" ry="4" fill="#061227" opacity=".35"/>
    <path d="M-8-36 L-10-4M8-36 L10-4" stroke="${skin}" stroke-width="7.5" stroke-linecap="round"/><path d="M-14-1h9M5-1h9" stroke="#fff" stroke-width="5" stroke-linecap="round"/>
    <path d="M-13-46 H13 L14-28 H2 L0-36 L-2-28 H-14Z" fill="#0b1b33"/>
    <g transform="translate(${side * 13} -68) rotate(${side * -raise})"><path d="M0 0 V25" stroke="${skin}" stroke-width="6" stroke-linecap="round"/>${racket(0, 48, 26, 180)}</g>
    <path d="M${side * -13}-68 L${side * -18}-46" stroke="${skin}" stroke-width="6" stroke-linecap="round"/>
    <path d="M-15-70 Q-15-76-8-76 H8 Q15-76 15-70 L13-42 H-13Z" fill="${shirt}"/>
    <path d="M0-80 V-74" stroke="${skin}" stroke-width="7"/>${long ? `<path d="M-9-90 Q-12-70-4-68 H4 Q12-70 9-90Z" fill="${hair}"/>` : ''}
    <circle cy="-88" r="9" fill="${skin}"/><path d="M-9.5-88 Q-10-99 0-99 Q10-99 9.5-88 Q4-93-9.5-88Z" fill="${hair}"/>
  </g>`;
}

const mast = (x, foot, tall) => `
  <path d="M${x} ${foot}V${foot - tall}" stroke="#9fb2cf" stroke-width="${round(tall / 42)}"/>
  <path d="M${x} ${foot - tall} L${x - tall * 0.5} ${foot} H${x + tall * 0.5}Z" fill="#fff7d1" opacity=".13"/>
  <rect x="${x - tall * 0.1}" y="${foot - tall * 1.04}" width="${tall * 0.2}" height="${tall * 0.075}" rx="4" fill="#fffbe3"/>`;

const filmCamera = (x, y, size) => `
  <g transform="translate(${x} ${y}) scale(${size / 100})">
    <path d="M0 0 L-30 92M0 0 L30 92M0 0 V96" stroke="#0b1b33" stroke-width="6" stroke-linecap="round"/>
    <rect x="-38" y="-46" width="66" height="46" rx="9" fill="#dfe8f7"/><path d="M28-34 L52-46 V0 L28-12Z" fill="#9fb2cf"/>
    <circle cx="-20" cy="-58" r="14" fill="#b9c9e2"/><circle cx="10" cy="-58" r="14" fill="#b9c9e2"/><circle cx="-25" cy="-23" r="6" fill="#ff4b41"/>
    <path d="M-10-30h26M-10-18h18" stroke="#5f80b5" stroke-width="4" stroke-linecap="round"/>
  </g>`;

const basketOfBalls = (x, y, size) => `
  <g transform="translate(${x} ${y}) scale(${size / 100})">
    ${[
      [-22, -62],
      [0, -66],
      [22, -62],
      [-12, -76],
      [11, -77],
      [0, -88],
    ]
      .map(([dx, dy]) => ball(dx, dy, 12))
      .join('')}
    <path d="M-42-58 H42 L32 0 H-32Z" fill="#0b1b33"/><path d="M-38-42H38M-35-26H35M-33-11H33M-18-58l4 58M0-58V0M18-58l-4 58" stroke="#7fa0d4" stroke-width="3"/>
  </g>`;

const terraceLamps = ({ width, height }) => `
  <path d="M0 ${height * 0.06} Q${width * 0.25} ${height * 0.15} ${width * 0.5} ${height * 0.06} T${width} ${height * 0.06}" fill="none" stroke="#0b1b33" stroke-width="3" opacity=".6"/>
  ${[0.06, 0.16, 0.26, 0.36, 0.46]
    .map((at) => {
      const x = width * at;
      const y = height * (0.06 + 0.09 * 2 * (at / 0.5) * (1 - at / 0.5) + 0.012);
      return `<circle cx="${x}" cy="${y}" r="${width / 44}" fill="#ffe49a" opacity=".2"/><circle cx="${x}" cy="${y}" r="${width / 130}" fill="#ffe49a"/>`;
    })
    .join('')}`;

const team = {
  blue: { shirt: '#4b8bff' },
  lime: { shirt: '#d6f03c', skin: '#e3b08a', hair: '#7a4a22', side: 1 },
  white: { shirt: '#f5f8fd', skin: '#8a5a3c', side: 1 },
  coral: { shirt: '#ff7b6b', skin: '#e3b08a', hair: '#40251a', long: true },
};

/** Draws players on the court, starting with the ones at the back. */
function people(size, ...placed) {
  const at = camera(size);
  return placed
    .sort((a, b) => b[1] - a[1])
    .map(([across, away, looks, scale = 1]) => {
      const [x, y] = at(across, away);
      return person(x, y, ((size.width * 0.24) / (1 + away * 0.78)) * scale, looks);
    })
    .join('');
}

const wide = { width: 1440, height: 720 };
const tile = { width: 800, height: 480 };
const card = { width: 1200, height: 640 };
const page = { width: 1440, height: 1080, horizon: 0.42 };
const lifted = (looks) => ({ ...looks, raise: 140 });

const scene = (size, light, things) => ({ ...size, svg: court(size, lights[light]) + things(size) });

/**
 * A scene in the right third. To the left it fades out, because the app writes there on a plain colour. The things stand
 * in the upper part, above the title of a high tile.
 */
function besideText(light, things) {
  const room = { width: 640, height: 480 };
  return {
    ...tile,
    svg: `<linearGradient id="fade"><stop offset=".62" stop-color="#000"/><stop offset=".78" stop-color="#fff"/></linearGradient>
      <mask id="shown"><rect width="${tile.width}" height="${tile.height}" fill="url(#fade)"/></mask>
      <g mask="url(#shown)"><g transform="translate(335)">${court(room, { ...lights[light], disc: 'none' })}</g>${things()}</g>`,
  };
}

const scenes = {
  'auth/login-club-lounge-v1.webp': scene(
    { ...wide, height: 800 },
    'club',
    (size) => terraceLamps(size) + ball(860, 300, 26),
  ),
  'auth/verify-email-day-v1.webp': scene(page, 'day', () => ball(900, 420, 26)),
  'auth/verify-email-golden-hour-v1.webp': scene(page, 'golden', () => ball(900, 420, 26)),
  'auth/verify-email-night-v1.webp': scene(
    page,
    'night',
    () => mast(150, 620, 460) + mast(1290, 620, 460) + ball(900, 420, 26),
  ),
  // In these two, the lower part has only the court, because the app writes there.
  'league-competition-hero-v1.webp': scene(
    { ...wide, height: 640, horizon: 0.1, disc: [0.86, 0.13] },
    'day',
    (size) => people(size, [-0.4, 0.78, team.white], [0.45, 0.8, team.coral]) + ball(690, 120, 15),
  ),
  'training-hero-v1.webp': scene(
    { ...wide, height: 480, horizon: -0.05, disc: [0.93, 0.12] },
    'club',
    (size) =>
      people(size, [0.42, 0.78, lifted(team.lime), 0.72], [-0.05, 0.8, team.blue, 0.72]) +
      basketOfBalls(1010, 185, 80) +
      ball(830, 60, 12),
  ),
  'home/home-friendly-v2.webp': besideText('day', () => racket(690, 150, 215, 16) + ball(600, 80, 24)),
  'home/home-open-games-v1.webp': besideText(
    'golden',
    () =>
      person(618, 300, 250, { ...team.coral, raise: 25 }) + person(716, 300, 262, { ...team.blue, side: 1, raise: 6 }),
  ),
  'home/home-training-v1.webp': besideText(
    'club',
    () => person(650, 300, 250, lifted(team.lime)) + basketOfBalls(742, 300, 100),
  ),
  'home/home-broadcasts-v2.webp': besideText('night', () => mast(735, 300, 260) + filmCamera(640, 185, 120)),
  'home/home-featured-match-v1.webp': besideText('golden', () => ball(665, 185, 24)),
  'home/home-upcoming-empty-v2.webp': besideText('club', () => racket(670, 165, 250, 40) + ball(590, 100, 26)),
  'home/home-club-welcome-v1.webp': besideText(
    'day',
    () => person(640, 390, 290, lifted(team.blue)) + person(735, 400, 280, team.lime),
  ),
  'home/home-club-welcome-female-v1.webp': besideText(
    'day',
    () => person(640, 390, 290, lifted(team.coral)) + person(735, 400, 280, { ...team.white, long: true }),
  ),
  'home/home-open-games-day-v1.webp': scene(
    card,
    'day',
    (size) => people(size, [-0.5, 0.76, team.blue], [0.45, 0.78, team.lime]) + ball(560, 170, 20),
  ),
  'home/home-open-games-sunset-v1.webp': scene(
    card,
    'golden',
    (size) => people(size, [-0.5, 0.76, team.coral], [0.45, 0.78, team.white]) + ball(560, 170, 20),
  ),
  'home/home-open-games-night-v1.webp': scene(
    card,
    'night',
    (size) =>
      mast(120, 330, 280) +
      mast(1080, 330, 280) +
      people(size, [-0.5, 0.76, team.lime], [0.45, 0.78, team.blue]) +
      ball(560, 170, 20),
  ),
  'brand/tovalo-banner.webp': scene(
    { width: 1920, height: 640 },
    'club',
    (size) => people(size, [-0.55, 0.5, team.blue, 0.7], [0.5, 0.52, team.lime, 0.7]) + ball(1010, 150, 22),
  ),
  'brand/tovalo-court-discovery.png': scene(
    { width: 1200, height: 480 },
    'night',
    () => mast(140, 250, 220) + mast(1060, 250, 220) + ball(700, 130, 18),
  ),
  // A pale wall of glass panels, as a background for text.
  'chat/chat-padel-wall-v1.webp': {
    width: 960,
    height: 1280,
    svg: `<rect width="960" height="1280" fill="#f2f5fa"/><path d="M240 0V1280M480 0V1280M720 0V1280M0 320H960M0 640H960M0 960H960" stroke="#e1e8f2" stroke-width="3"/>
      <g opacity=".28">${ball(120, 160, 22)}${ball(600, 480, 22)}${ball(360, 800, 22)}${ball(840, 1120, 22)}</g>`,
  },
};

const icon = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 128 128"><defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="#4b93ff"/><stop offset="1" stop-color="#1c4fc4"/></linearGradient></defs><rect width="128" height="128" rx="30" fill="url(#g)"/><path d="M28 34h62v17H68v46H50V51H28Z" fill="#fff"/><circle cx="94" cy="88" r="15" fill="#d6f03c"/><path d="M82 80Q92 88 82 96M106 80Q96 88 106 96" fill="none" stroke="#fff" stroke-width="2.6"/></svg>`;

const clubIcon = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96" fill="none" stroke="#1c4fc4" stroke-width="5" stroke-linejoin="round" stroke-linecap="round"><path d="M12 42 48 16l36 26v38H12Z" fill="#eaf1ff"/><path d="M30 80V54h36v26M30 67h36M48 54v26"/><circle cx="48" cy="38" r="6" fill="#d6f03c" stroke="none"/></svg>`;

const folder = new URL('../public/assets/', import.meta.url);
async function target(name) {
  const file = fileURLToPath(new URL(name, folder));
  await mkdir(dirname(file), { recursive: true });
  return file;
}

for (const [name, { width, height, svg }] of Object.entries(scenes)) {
  const image = sharp(
    Buffer.from(
      `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${svg}</svg>`,
    ),
  );
  const encoded = name.endsWith('.png')
    ? image.png({ palette: true, colours: 96 })
    : image.webp({ quality: 78, effort: 6 });
  const { size } = await encoded.toFile(await target(name));
  if (size > 60_000) throw new Error(`${name} takes ${size} bytes, more than 60 kB.`);
}
await sharp(Buffer.from(icon), { density: 200 })
  .resize(256)
  .png({ palette: true })
  .toFile(await target('brand/tovalo-login-logo.png'));
await writeFile(await target('brand/icon.svg'), `${icon}\n`);
await writeFile(await target('brand/tovalo-club-icon.svg'), `${clubIcon}\n`);
