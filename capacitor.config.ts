import type { CapacitorConfig } from '@capacitor/cli';

const config: CapacitorConfig = {
  appId: 'example.tovalo.app',
  appName: 'Tovalo',
  webDir: 'dist/tovalo/browser',
};

export default config;
