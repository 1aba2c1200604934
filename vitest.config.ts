import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const browserBuild = (path: string) => fileURLToPath(new URL(`node_modules/@firebase/${path}`, import.meta.url));

export default defineConfig({
  plugins: [
    {
      // Vite would inline the libraries' source maps, which are four times as large as their scripts.
      name: 'libraries-without-maps',
      enforce: 'post',
      transform: (code, id) => (id.includes('/node_modules/') ? { code, map: { mappings: '' } } : undefined),
    },
    {
      // Vite adds a query to the names of worker files, and then doesn't find them.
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
    // Each file initialises the SDK with its own project, which is possible only once per page.
    isolate: true,
    provide: {
      backendPort: Number(process.env['TOVALO_BACKEND_PORT'] ?? 8787),
      clockAhead: Number(process.env['TOVALO_CLOCK_AHEAD'] ?? 0),
      matchOrders: Number(process.env['TOVALO_MATCH_ORDERS'] ?? 12),
      raceSeed: Number(process.env['TOVALO_RACE_SEED'] ?? Math.floor(Math.random() * 1e9)),
    },
    // Tests are slow on a busy machine: the limits only catch what never happens.
    testTimeout: 900_000,
    hookTimeout: 300_000,
    // Tests that pass at the second try are listed at the end of the output.
    retry: 1,
    expect: { poll: { timeout: 10_000 } },
  },
});
