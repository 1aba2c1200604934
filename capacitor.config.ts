import { existsSync, readFileSync } from 'node:fs';

import type { CapacitorConfig } from '@capacitor/cli';

import { phoneApps } from './phone-apps.config';

const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8')) as { dependencies: Record<string, string> };
/** Without the project's own file Android's push service stops the whole app as soon as it is asked for anything. */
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
    // The app is light on every phone, so the clock above it is dark.
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
    Keyboard: { resizeOnFullScreen: true },
  },
};

export default config;
