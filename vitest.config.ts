import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const browserBuild = (path: string) => fileURLToPath(new URL(`node_modules/@firebase/${path}`, import.meta.url));

export default defineConfig({
  plugins: [
    {
      // Inline source maps would make the libraries' scripts five times as large for each page.
      name: 'libraries-without-maps',
      enforce: 'post',
      transform: (code, id) => (id.includes('/node_modules/') ? { code, map: { mappings: '' } } : undefined),
    },
    {
      // Vite requests workers with a query string, which the server of the built files does not match.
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
    // Each file opens its own Firebase project, and a page can initialise the SDK only once.
    isolate: true,
    provide: {
      backendPort: Number(process.env['TOVALO_BACKEND_PORT'] ?? 8787),
      clockAhead: Number(process.env['TOVALO_CLOCK_AHEAD'] ?? 0),
      matchOrders: Number(process.env['TOVALO_MATCH_ORDERS'] ?? 12),
      raceSeed: Number(process.env['TOVALO_RACE_SEED'] ?? Math.floor(Math.random() * 1e9)),
    },
    // Generous, because a machine that builds beside the tests is slow.
    testTimeout: 900_000,
    hookTimeout: 300_000,
    // A test that passes on the second try is listed at the end of the output.
    retry: 1,
    expect: { poll: { timeout: 10_000 } },
  },
});
