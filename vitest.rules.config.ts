import { defineConfig } from 'vitest/config';

/** Tests that need no browser. In Node they take seconds, in a page each they would take a minute. */
export default defineConfig({
  test: {
    // Generous, because the first import alone takes seconds on a busy machine.
    testTimeout: 40_000,
    include: ['src/**/*.{rules,record,records,writes,texts,plain}.test.ts'],
    setupFiles: 'src/testing/no-page.ts',
    globals: true,
    isolate: false,
  },
});
