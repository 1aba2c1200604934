import { existsSync, readFileSync } from 'node:fs';

import { expect, it } from 'vitest';

const file = (path: string): string => readFileSync(path, 'utf8');
const project = file('ios/App/App.xcodeproj/project.pbxproj');

it('installs the iPhone app from the oldest iOS that the build supports', () => {
  const [, oldest = ''] = /^iOS >= (\d+)/m.exec(file('.browserslistrc')) ?? [];
  const targets = [...project.matchAll(/IPHONEOS_DEPLOYMENT_TARGET = (.+);/g)].map(([, version]) => version);
  expect(new Set(targets)).toEqual(new Set([`${oldest}.0`]));
  expect(file('ios/App/CapApp-SPM/Package.swift')).toContain(`.iOS(.v${oldest})`);
});

it('translates each question of the iPhone', () => {
  const { strings } = JSON.parse(file('ios/App/App/InfoPlist.xcstrings')) as {
    strings: Record<string, { localizations: Record<string, { stringUnit: { value: string } }> }>;
  };
  const asked = [...file('ios/App/App/Info.plist').matchAll(/<key>(NS\w+UsageDescription)<\/key>\s*<string>(.+?)</g)];
  expect(asked.map(([, key]) => key).sort()).toEqual(Object.keys(strings).sort());
  for (const [, key = '', text] of asked) {
    const { localizations = {} } = strings[key] ?? {};
    expect(Object.keys(localizations).sort()).toEqual(['en', 'es', 'pt-PT']);
    expect(localizations['pt-PT']?.stringUnit.value).toBe(text);
  }
});

it.each([
  ['android/app/google-services.json', 'android/capacitor.settings.gradle', '@capacitor-firebase/messaging'],
  ['ios/App/App/GoogleService-Info.plist', 'ios/App/CapApp-SPM/Package.swift', '@capacitor-firebase/messaging'],
  ['ios/App/App/GoogleService-Info.plist', 'ios/App/App.xcodeproj/project.pbxproj', 'GoogleService-Info.plist'],
])('includes pushes only with the settings of Firebase: %s in %s', (settings, built, named) => {
  expect(file(built).includes(named)).toBe(existsSync(settings));
});
