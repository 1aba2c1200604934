import { availableParallelism } from 'node:os';

import { defineConfig } from '@playwright/test';

const report = process.env['TOVALO_E2E_REPORT'];

export default defineConfig({
  testDir: 'tests',
  outputDir: 'test-results/e2e',
  projects: [
    { name: 'chromium', testIgnore: ['**/*.plain.test.ts', '**/webkit.test.ts'] },
    // WebKit's driver serves one browser at a time.
    { name: 'webkit', testMatch: '**/webkit.test.ts', workers: 1 },
  ],
  fullyParallel: true,
  // Tests mostly wait, so each needs less than a core. Two cores stay free for the emulators of the hosted project.
  workers: Math.max(4, availableParallelism() - 2),
  // Tests are slow on a busy machine: the limits only catch what never happens.
  timeout: 300_000,
  expect: { timeout: 45_000 },
  // Only retries record a trace: recording one for every test took a seventh of the CPU time.
  retries: 1,
  reporter: [['list'], ...(report ? [['json', { outputFile: report }] as const] : [])],
  use: {
    // A wrong selector should fail soon. In the hosted project, triggers update rows late, and buttons appear later.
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
