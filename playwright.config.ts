import { availableParallelism } from 'node:os';

import { defineConfig } from '@playwright/test';

const report = process.env['TOVALO_ROAD_REPORT'];

export default defineConfig({
  testDir: 'tests',
  outputDir: 'test-results/roads',
  testMatch: '**/*.test.ts',
  fullyParallel: true,
  // People wait more than they do: a road needs less than a core, and some are left for the hosted project.
  workers: Math.max(4, availableParallelism() - 2),
  // Machines that do other work beside the tests are slow: only what never comes fails.
  timeout: 300_000,
  expect: { timeout: 45_000 },
  // What failed runs once more and leaves a trace: keeping one of every road took a seventh of all work.
  retries: 1,
  reporter: [['list'], ...(report ? [['json', { outputFile: report }] as const] : [])],
  use: {
    // A mistyped selector fails soon. In the hosted project rows come later, and so do buttons.
    actionTimeout: process.env['TOVALO_PROJECT'] ? 45_000 : 15_000,
    navigationTimeout: 45_000,
    baseURL: `http://localhost:${process.env['TOVALO_APP_PORT']}`,
    locale: 'pt-PT',
    timezoneId: 'Europe/Lisbon',
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    // Each frame of a slide costs a machine without a graphics card as much as a tap. Roads about what moves have it moving.
    contextOptions: { reducedMotion: 'reduce' },
    launchOptions: { executablePath: process.env['CHROME_BIN'] },
    trace: 'on-first-retry',
  },
});
