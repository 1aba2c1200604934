import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const browserBuild = (path: string) => fileURLToPath(new URL(`node_modules/@firebase/${path}`, import.meta.url));

export default defineConfig({
  plugins: [
    {
      // Each page would load the libraries' source maps inside the scripts, four times as large as these.
      name: 'libraries-without-maps',
      enforce: 'post',
      transform: (code, id) => (id.includes('/node_modules/') ? { code, map: { mappings: '' } } : undefined),
    },
    {
      // Vite asks for workers with a question mark behind their names, under which nobody finds them.
      name: 'built-workers',
      configureServer: ({ middlewares }) => {
        middlewares.use((request, _response, next) => {
          request.url = request.url?.replace(/^(\/worker-\w+\.js)\?.*/, '$1');
          next();
        });
      },
    },
  ],
  resolve: {
    // The bundler would pick the SDK's Node builds, which need `process` and `Buffer`.
    alias: {
      '@firebase/firestore': browserBuild('firestore/dist/index.esm.js'),
      '@firebase/storage': browserBuild('storage/dist/index.esm.js'),
    },
  },
  test: {
    // Each file opens the SDK for a world of its own, which a page allows only once.
    isolate: true,
    provide: {
      backendPort: Number(process.env['TOVALO_BACKEND_PORT'] ?? 8787),
      clockAhead: Number(process.env['TOVALO_CLOCK_AHEAD'] ?? 0),
      matchOrders: Number(process.env['TOVALO_MATCH_ORDERS'] ?? 12),
      raceSeed: Number(process.env['TOVALO_RACE_SEED'] ?? Math.floor(Math.random() * 1e9)),
    },
    // Machines that build beside the tests are slow: only what never comes fails.
    testTimeout: 900_000,
    hookTimeout: 300_000,
    // A test that needs a second try passes, and is listed at the end of the output.
    retry: 1,
    expect: { poll: { timeout: 10_000 } },
  },
});
