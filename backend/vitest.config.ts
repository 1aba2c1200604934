import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    root: import.meta.dirname,
    environment: 'node',
    include: ['**/*.test.ts'],
    globalSetup: './testing/shared-emulator.ts',
    // Machines that do other work beside the tests are slow: only what never comes fails.
    testTimeout: 300_000,
    hookTimeout: 300_000,
    // Else the hosted project's library looks for an account of this machine.
    env: { METADATA_SERVER_DETECTION: 'none' },
  },
});
