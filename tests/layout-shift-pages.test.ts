import { blankPath, withAnimations, test } from './club';
import { expectNoLayoutShift } from './layout-shift';

test.use({ contextOptions: withAnimations });

/** A small club has shorter pages, so late content moves other controls. */
const places = [
  ['grande', '/app/home', 'app-upcoming-match'],
  ['grande', '/app/chats', 'app-channel-list button.row'],
  ['grande', '/app/league', 'app-ranking-table'],
  ['clube', '/app/league', 'app-ranking-table'],
  ['clube', '/app/profile', 'app-preferences-card'],
] as const;

for (const [seed, path, complete] of places) {
  test.describe(`in the club "${seed}"`, () => {
    test.use({ seed });
    test(`${path} keeps its controls in place while it loads`, async ({ visitAs }) => {
      const page = await visitAs('ana', { path: blankPath });
      // Tall enough to show the whole page, including the controls below the fold.
      if (path === '/app/profile') await page.setViewportSize({ width: 390, height: 1800 });
      await expectNoLayoutShift(page, path, complete);
    });
  });
}
