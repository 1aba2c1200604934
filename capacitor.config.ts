import type { CapacitorConfig } from '@capacitor/cli';

import { phoneApps } from './phone-apps.config';

const config: CapacitorConfig = {
  appId: phoneApps.id,
  appName: phoneApps.name,
  webDir: 'dist/tovalo/browser',
  backgroundColor: phoneApps.ground,
  plugins: {
    // The app is light on every phone, so the clock above it is dark.
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
    Keyboard: { resizeOnFullScreen: true },
  },
};

export default config;
