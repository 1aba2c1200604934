import { blankPath, withAnimations, test } from './club';
import { expectNoLayoutShift } from './layout-shift';

test.use({ seed: 'grande', contextOptions: withAnimations });

for (const [section, complete] of [
  ['overview', 'app-health-card.selected'],
  ['players', 'app-directory-pane li .words'],
  ['roles', 'app-admins-tab li'],
  ['matches', 'app-match-row'],
  ['setup', 'app-league-row .pill.good'],
  ['structure', 'app-format-tab input'],
  ['training', 'app-coach-cards article'],
] as const) {
  test(`the dashboard keeps its controls in place while the section "${section}" loads`, async ({ visitAs }) => {
    const page = await visitAs('olga', { path: blankPath });
    await expectNoLayoutShift(page, `/app/admin?section=${section}`, complete);
  });
}
