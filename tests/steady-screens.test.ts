import { expect, test } from './club';
import { forgetTheApp, slowDown, watchForMoves } from './steady';

/** In a small club less stands between the top of a page and what comes last. */
const places = [
  ['grande', '/app/home', 'app-upcoming-match'],
  ['grande', '/app/chats', 'app-channel-list button.row'],
  ['grande', '/app/league', 'app-player-table'],
  ['clube', '/app/league', 'app-player-table'],
] as const;

for (const [seed, path, complete] of places) {
  test.describe(`in the club "${seed}"`, () => {
    test.use({ seed });
    for (const device of ['a device that has been there', 'a new device'] as const) {
      test(`nothing moves under the thumb while ${path} loads, on ${device}`, async ({ visitAs }) => {
        const page = await visitAs('ana');
        await page.goto(path);
        await expect(page.locator(complete).first()).toBeVisible({ timeout: 60_000 });
        // What the device remembers is kept a moment after it was read.
        await page.waitForTimeout(3000);
        if (device === 'a new device') await forgetTheApp(page);
        await page.addInitScript(watchForMoves);
        await slowDown(page);
        await page.goto(path);
        await expect(page.locator(complete).first()).toBeVisible({ timeout: 60_000 });
        await page.waitForTimeout(6000);
        expect(await page.evaluate(() => globalThis.watched().length)).toBeGreaterThan(6);
        expect(await page.evaluate(() => globalThis.moves)).toEqual([]);
      });
    }
  });
}
