import { existsSync, readFileSync } from 'node:fs';

import type { CapacitorConfig } from '@capacitor/cli';

import { phoneApps } from './phone-apps.config';

const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8')) as { dependencies: Record<string, string> };
/** All plugins, but the one for pushes only with the project's settings from Firebase: it doesn't work without them. */
const pluginsWith = (firebaseSettings: string): string[] =>
  Object.keys(dependencies).filter((name) => name !== '@capacitor-firebase/messaging' || existsSync(firebaseSettings));

const config: CapacitorConfig = {
  appId: phoneApps.id,
  appName: phoneApps.name,
  webDir: 'dist/tovalo/browser',
  backgroundColor: phoneApps.ground,
  android: { includePlugins: pluginsWith('android/app/google-services.json') },
  ios: { includePlugins: pluginsWith('ios/App/App/GoogleService-Info.plist') },
  plugins: {
    // The app has a light background, so the status bar needs dark text.
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
    // An open app shows what is new itself.
    FirebaseMessaging: { presentationOptions: [] },
  },
};

export default config;
