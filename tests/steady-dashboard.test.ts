/*
 * Opens the admin dashboard once for each section and hands it to expectSteady, together with a
 * selector for something inside that section.
 */
import { asleep, moving, test } from './club';
import { expectSteady } from './steady';

test.use({ seed: 'grande', contextOptions: moving });

for (const [section, complete] of [
  ['overview', 'app-health-card.selected'],
  ['players', 'app-directory-pane li .words'],
  ['roles', 'app-admins-tab li'],
  ['matches', 'app-match-row'],
  ['setup', 'app-league-row .pill.good'],
  ['structure', 'app-format-tab input'],
  ['training', 'app-coach-cards article'],
] as const) {
  test(`nothing moves under the thumb while the dashboard's ${section} load`, async ({ visitAs }) => {
    const page = await visitAs('olga', { path: asleep });
    // Opens with this section, as after a new release.
    await page.addInitScript((key) => sessionStorage.setItem('tovalo-dashboard-section', key), section);
    // The section is set by then: an init script runs before the scripts of each new document.
    await expectSteady(page, '/app/admin', complete);
  });
}
