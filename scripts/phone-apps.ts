// Applies phone-apps.config.ts, the app's version and the oldest iOS to `android/` and `ios/`. `npm run phones` runs it.
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import sharp from 'sharp';

import { phoneApps as app } from '../phone-apps.config';
import { appVersion } from '../src/config/app-version';

const root = fileURLToPath(new URL('..', import.meta.url));
const resources = 'android/app/src/main/res';
const iosApp = 'ios/App/App';

function write(path: string, content: string | Buffer): void {
  mkdirSync(dirname(join(root, path)), { recursive: true });
  writeFileSync(join(root, path), content);
}

/** Replaces the value that follows each pattern, and fails if a pattern has no match. */
function fill(path: string, places: readonly (readonly [before: RegExp, value: string])[]): void {
  let text = readFileSync(join(root, path), 'utf8');
  for (const [before, value] of places) {
    const place = new RegExp(`(${before.source})[^<";\\n]*`, 'g');
    if (!place.test(text)) throw new Error(`${path} has no place for "${value}".`);
    text = text.replace(place, (_found, start: string) => start + value);
  }
  write(path, text);
}

function replaceIn(path: string, place: RegExp, text: string): void {
  const before = readFileSync(join(root, path), 'utf8');
  if (!place.test(before)) throw new Error(`${path} has no place for "${text}".`);
  write(path, before.replace(place, text));
}

/** Adds the settings from Firebase to the files of the iPhone app, after each line that names another such file. */
const withFirebase = (xcodeProject: string): string =>
  xcodeProject.replace(
    /^.*PrivacyInfo\.xcprivacy.*\n/gm,
    (line) =>
      line +
      line
        .replaceAll('7A10C00', '7A10C01')
        .replace('path = PrivacyInfo.xcprivacy', 'path = "GoogleService-Info.plist"')
        .replaceAll('PrivacyInfo.xcprivacy', 'GoogleService-Info.plist'),
  );

const escaped = (text: string): string =>
  text
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll("'", String.raw`\'`);

const valuesFile = (kind: 'string' | 'color', values: Readonly<Record<string, string>>): string =>
  [
    '<?xml version="1.0" encoding="utf-8"?>',
    '<!-- Written from phone-apps.config.ts. -->',
    '<resources>',
    ...Object.entries(values).map(([name, value]) => `    <${kind} name="${name}">${escaped(value)}</${kind}>`),
    '</resources>',
    '',
  ].join('\n');

write(
  `${resources}/values/strings.xml`,
  valuesFile('string', {
    app_name: app.name,
    title_activity_main: app.name,
    package_name: app.id,
    custom_url_scheme: app.scheme,
    web_host: app.webHost,
    notification_channel: app.notificationChannel,
  }),
);
write(`${resources}/values/colors.xml`, valuesFile('color', { brand: app.brand, ground: app.ground }));
fill('android/app/build.gradle', [
  [/applicationId "/, app.id],
  [/versionCode /, String(appVersion.build)],
  [/versionName "/, appVersion.version],
]);

const manifest = 'android/app/src/main/AndroidManifest.xml';
const pathLines = app.linkedPaths.map((path) => `                <data android:pathPrefix="${path}" />\n`);
replaceIn(manifest, /(?:^ *<data android:pathPrefix="[^"]*" \/>\n)+/m, pathLines.join(''));

fill(`${iosApp}/Info.plist`, [
  [/<key>CFBundleDisplayName<\/key>\s*<string>/, app.name],
  [/<key>CFBundleURLSchemes<\/key>\s*<array>\s*<string>/, app.scheme],
]);
fill(`${iosApp}/App.entitlements`, [[/<string>applinks:/, app.webHost]]);
const project = 'ios/App/App.xcodeproj/project.pbxproj';
const oldestIos = Number(/^iOS >= (.+)$/m.exec(readFileSync(join(root, '.browserslistrc'), 'utf8'))?.[1]);
fill(project, [
  [/PRODUCT_BUNDLE_IDENTIFIER = /, app.id],
  [/CURRENT_PROJECT_VERSION = /, String(appVersion.build)],
  // Apple only allows numbers here: "0.1.0" of "0.1.0-alpha.51".
  [/MARKETING_VERSION = /, appVersion.version.replace(/-.*/, '')],
  [/IPHONEOS_DEPLOYMENT_TARGET = /, oldestIos.toFixed(1)],
]);
const withoutFirebase = readFileSync(join(root, project), 'utf8').replace(/^.*GoogleService-Info.*\n/gm, '');
// Xcode refuses to build if the project names a missing file.
write(
  project,
  existsSync(join(root, iosApp, 'GoogleService-Info.plist')) ? withFirebase(withoutFirebase) : withoutFirebase,
);

// The web host lists the apps that may open its links.
if (app.androidCertificates.length > 0) {
  const target = {
    namespace: 'android_app',
    package_name: app.id,
    sha256_cert_fingerprints: app.androidCertificates,
  };
  const links = [{ relation: ['delegate_permission/common.handle_all_urls'], target }];
  write('public/.well-known/assetlinks.json', `${JSON.stringify(links, undefined, 2)}\n`);
}
if (app.appleTeam) {
  const components = app.linkedPaths.map((path) => ({ '/': `${path}*` }));
  const applinks = { details: [{ appIDs: [`${app.appleTeam}.${app.id}`], components }] };
  write('public/.well-known/apple-app-site-association', `${JSON.stringify({ applinks }, undefined, 2)}\n`);
}

const icon = readFileSync(join(root, app.icon), 'utf8');
/** The icon without rounded corners: each phone applies its own shape. */
const square = icon.replace(/rx="\d+"/, '');
const symbol = icon.replace(/<rect[^>]*\/>/, '');

const drawn = (svg: string, size: number) => sharp(Buffer.from(svg), { density: (72 * size) / 128 }).resize(size, size);

/** The drawing, centred on a larger square of one colour. */
async function framed(svg: string, size: number, share: number, background: string): Promise<Buffer> {
  const inner = Math.round(size * share);
  const input = await drawn(svg, inner).png().toBuffer();
  return sharp({ create: { width: size, height: size, channels: 4, background } })
    .composite([{ input }])
    .png({ compressionLevel: 9 })
    .toBuffer();
}

const densities = { mdpi: 1, hdpi: 1.5, xhdpi: 2, xxhdpi: 3, xxxhdpi: 4 };
for (const [name, scale] of Object.entries(densities)) {
  const size = 48 * scale;
  const circle = Buffer.from(`<svg width="${size}" height="${size}"><circle cx="50%" cy="50%" r="50%"/></svg>`);
  const folder = `${resources}/mipmap-${name}`;
  write(`${folder}/ic_launcher.png`, await drawn(icon, size).png().toBuffer());
  const round = drawn(square, size).composite([{ input: circle, blend: 'dest-in' }]);
  write(`${folder}/ic_launcher_round.png`, await round.png().toBuffer());
  write(`${folder}/ic_launcher_foreground.png`, await framed(symbol, 108 * scale, 0.62, '#00000000'));
}
const opaque = await drawn(square, 1024).removeAlpha().png().toBuffer();
write(`${iosApp}/Assets.xcassets/AppIcon.appiconset/AppIcon-512@2x.png`, opaque);
write(`${iosApp}/Assets.xcassets/Splash.imageset/splash.png`, await framed(icon, 1366, 0.14, app.ground));
