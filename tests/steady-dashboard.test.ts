import type { Page } from '@playwright/test';

import { expect, test } from './club';
import { forgetTheApp, slowDown, watchForMoves } from './steady';

test.use({ seed: 'grande' });
test.setTimeout(300_000);

/** Three hundred people come over a slow line. */
const patient = { timeout: 120_000 };

/** Opens with this section, as after a new release. */
const beginWith = (page: Page, section: string) =>
  page.addInitScript((key) => sessionStorage.setItem('tovalo-dashboard-section', key), section);

for (const [section, complete] of [
  ['overview', 'app-health-card.selected'],
  ['players', 'app-directory-pane li .words'],
  ['roles', 'app-admins-tab li'],
  ['matches', 'app-match-row'],
  ['setup', 'app-league-row .pill.good'],
  ['structure', 'app-format-tab input'],
  ['training', 'app-coach-cards article'],
] as const) {
  for (const device of ['a device that has been there', 'a new device'] as const) {
    test(`nothing moves under the thumb while the dashboard's ${section} load, on ${device}`, async ({ visitAs }) => {
      const page = await visitAs('olga');
      await beginWith(page, section);
      await page.goto('/app/admin');
      await expect(page.locator(complete).first()).toBeVisible(patient);
      await page.waitForTimeout(3000);
      if (device === 'a new device') await forgetTheApp(page);
      await page.addInitScript(watchForMoves);
      await slowDown(page);
      await page.goto('/app/admin');
      await expect(page.locator(complete).first()).toBeVisible(patient);
      await page.waitForTimeout(6000);
      expect(await page.evaluate(() => globalThis.watched().length)).toBeGreaterThan(6);
      expect(await page.evaluate(() => globalThis.moves)).toEqual([]);
    });
  }
}
