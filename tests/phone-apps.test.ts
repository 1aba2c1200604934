import { readFileSync } from 'node:fs';

import { phoneApps } from '../phone-apps.config';
import { appVersion } from '../src/config/app-version';
import { expect, test } from './club';

const file = (path: string): string => readFileSync(new URL(`../${path}`, import.meta.url), 'utf8');

/** The string values of a key in a property list. */
const read = (xml: string, key: string): string[] => {
  const [, after = ''] = xml.split(`<key>${key}</key>`);
  return [
    ...(/^\s*(?:<array>.*?<\/array>|<string>.*?<\/string>)/s.exec(after)?.[0] ?? '').matchAll(/<string>(.*?)</g),
  ].map(([, text = '']) => text);
};

test('applies phone-apps.config.ts and the version to the Android and iOS projects', async ({ page }) => {
  const values = file('android/app/src/main/res/values/strings.xml');
  const manifest = file('android/app/src/main/AndroidManifest.xml');
  for (const text of [
    phoneApps.name,
    phoneApps.id,
    phoneApps.scheme,
    phoneApps.webHost,
    phoneApps.notificationChannel,
  ]) {
    expect(values).toContain(`>${text}</string>`);
  }
  for (const path of phoneApps.linkedPaths) expect(manifest).toContain(`android:pathPrefix="${path}"`);
  const gradle = file('android/app/build.gradle');
  expect(gradle).toContain(`applicationId "${phoneApps.id}"`);
  expect(gradle).toMatch(new RegExp(`versionCode ${appVersion.build}\\s+versionName "${appVersion.version}"`));

  const info = file('ios/App/App/Info.plist');
  const entitlements = file('ios/App/App/App.entitlements');
  expect(read(info, 'CFBundleDisplayName')).toEqual([phoneApps.name]);
  expect(read(info, 'CFBundleURLSchemes')).toEqual([phoneApps.scheme]);
  expect(read(entitlements, 'com.apple.developer.associated-domains')).toEqual([`applinks:${phoneApps.webHost}`]);
  const project = file('ios/App/App.xcodeproj/project.pbxproj');
  expect(new Set(project.match(/(PRODUCT_BUNDLE_IDENTIFIER|CURRENT_PROJECT_VERSION) = .*;/g))).toEqual(
    new Set([`CURRENT_PROJECT_VERSION = ${appVersion.build};`, `PRODUCT_BUNDLE_IDENTIFIER = ${phoneApps.id};`]),
  );

  const broken = await page.evaluate(
    (documents) =>
      documents.filter((xml) => new DOMParser().parseFromString(xml, 'text/xml').querySelector('parsererror')),
    [values, manifest, info, entitlements, file('android/app/src/main/res/values/styles.xml')],
  );
  expect(broken).toEqual([]);
});
