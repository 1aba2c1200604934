import { defineConfig } from 'vitest/config';

/** Tests that need no browser: they run in Node within seconds. */
export default defineConfig({
  test: {
    // On a busy machine, the first import alone takes seconds.
    testTimeout: 40_000,
    include: ['src/**/*.{rules,record,records,writes,texts,plain}.test.ts', 'tests/**/*.plain.test.ts'],
    setupFiles: 'src/testing/no-page.ts',
    globals: true,
    isolate: false,
  },
});
