import { asleep, moving, test } from './club';
import { expectSteady } from './steady';

test.use({ contextOptions: moving });

/** In a small club less stands between the top of a page and what comes last. */
const places = [
  ['grande', '/app/home', 'app-upcoming-match'],
  ['grande', '/app/chats', 'app-channel-list button.row'],
  ['grande', '/app/league', 'app-player-table'],
  ['clube', '/app/league', 'app-player-table'],
  ['clube', '/app/profile', 'app-preferences-card'],
] as const;

for (const [seed, path, complete] of places) {
  test.describe(`in the club "${seed}"`, () => {
    test.use({ seed });
    test(`nothing moves under the thumb while ${path} loads`, async ({ visitAs }) => {
      const page = await visitAs('ana', { path: asleep });
      // Whoever has scrolled down has other things under the thumb.
      if (path === '/app/profile') await page.setViewportSize({ width: 390, height: 1800 });
      await expectSteady(page, path, complete);
    });
  });
}
