import { defineConfig } from 'vitest/config';

/** Tests of what needs no page: in Node they take seconds, each in a page of its own would take a minute. */
export default defineConfig({
  test: {
    // On a busy machine the first import alone takes seconds: only what never comes fails.
    testTimeout: 40_000,
    include: ['src/**/*.{rules,record,records,writes,texts,plain}.test.ts'],
    setupFiles: 'src/testing/no-page.ts',
    globals: true,
    isolate: false,
  },
});
