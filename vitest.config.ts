import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const browserBuild = (path: string) => fileURLToPath(new URL(`node_modules/@firebase/${path}`, import.meta.url));

export default defineConfig({
  resolve: {
    // The bundler would pick the SDK's Node builds, which need `process` and `Buffer`.
    alias: {
      '@firebase/firestore': browserBuild('firestore/dist/index.esm.js'),
      '@firebase/storage': browserBuild('storage/dist/index.esm.js'),
    },
  },
  test: {
    provide: { backendPort: Number(process.env['TOVALO_BACKEND_PORT'] ?? 8787) },
    testTimeout: 15_000,
  },
});
