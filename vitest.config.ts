import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

export default defineConfig({
  resolve: {
    alias: {
      // The bundler would pick the SDK's Node build, which needs `process`.
      '@firebase/firestore': fileURLToPath(
        new URL('node_modules/@firebase/firestore/dist/index.esm.js', import.meta.url),
      ),
    },
  },
  test: {
    provide: { backendPort: Number(process.env['TOVALO_BACKEND_PORT'] ?? 8787) },
    testTimeout: 15_000,
  },
});
