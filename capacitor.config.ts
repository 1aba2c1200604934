import { existsSync, readFileSync } from 'node:fs';

import type { CapacitorConfig } from '@capacitor/cli';

import { phoneApps } from './phone-apps.config';

const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8')) as { dependencies: Record<string, string> };
/** Without the Firebase settings of the project, Android's push plugin crashes the app on its first call. */
const hasAndroidPushes = existsSync('android/app/google-services.json');
const androidPlugins = Object.keys(dependencies).filter(
  (name) => hasAndroidPushes || name !== '@capacitor/push-notifications',
);

const config: CapacitorConfig = {
  appId: phoneApps.id,
  appName: phoneApps.name,
  webDir: 'dist/tovalo/browser',
  backgroundColor: phoneApps.ground,
  android: { includePlugins: androidPlugins },
  plugins: {
    // The app has a light background, so the status bar needs dark text.
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
    Keyboard: { resizeOnFullScreen: true },
  },
};

export default config;
