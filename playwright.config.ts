import { availableParallelism } from 'node:os';

import { defineConfig } from '@playwright/test';

const report = process.env['TOVALO_E2E_REPORT'];

export default defineConfig({
  testDir: 'tests',
  outputDir: 'test-results/e2e',
  testMatch: '**/*.test.ts',
  fullyParallel: true,
  // An end-to-end test mostly waits and needs less than a core. Some cores are left for the hosted project.
  workers: Math.max(4, availableParallelism() - 2),
  // Generous, because a machine that does other work beside the tests is slow.
  timeout: 300_000,
  expect: { timeout: 45_000 },
  // Only a retry records a trace: recording one for every test took a seventh of the running time.
  retries: 1,
  reporter: [['list'], ...(report ? [['json', { outputFile: report }] as const] : [])],
  use: {
    // Short, so that a wrong selector fails early. In the hosted project rows arrive later, and buttons with them.
    actionTimeout: process.env['TOVALO_PROJECT'] ? 45_000 : 15_000,
    navigationTimeout: 45_000,
    baseURL: `http://localhost:${process.env['TOVALO_APP_PORT']}`,
    locale: 'pt-PT',
    timezoneId: 'Europe/Lisbon',
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    // Animations are slow without a graphics card. Tests that are about movement turn them on (`withAnimations`).
    contextOptions: { reducedMotion: 'reduce' },
    launchOptions: { executablePath: process.env['CHROME_BIN'] },
    trace: 'on-first-retry',
  },
});
