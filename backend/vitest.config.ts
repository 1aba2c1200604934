import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    root: import.meta.dirname,
    environment: 'node',
    include: ['**/*.test.ts'],
    globalSetup: './testing/shared-emulator.ts',
    // Tests are slow on a busy machine, so these limits only stop tests that hang.
    testTimeout: 300_000,
    hookTimeout: 300_000,
    // Stops the Admin SDK from looking for Google credentials on this machine.
    env: { METADATA_SERVER_DETECTION: 'none' },
  },
});
