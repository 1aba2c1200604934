import type { Page } from '@playwright/test';

import { translateStaticUiText } from '../src/app/i18n/static-ui/translate';
import { expect, test } from './club';

const patient = { timeout: 40_000 };

/** The visible texts that are still Portuguese, although the phrase table has a translation. */
async function untranslatedTexts(page: Page): Promise<string[]> {
  const texts = await page.evaluate(() => {
    const nodes = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    const found: string[] = [];
    while (nodes.nextNode()) {
      const { nodeValue, parentElement } = nodes.currentNode;
      if (parentElement?.checkVisibility()) found.push(nodeValue?.trim() ?? '');
    }
    return found;
  });
  return texts.filter((text) => text && (translateStaticUiText(text, 'en-GB') ?? text) !== text);
}

test('shows no Portuguese text to an English admin, not even from code or the server', async ({ club, visitAs }) => {
  const profile = 'users/olga';
  await club.write(profile, { ...(await club.document(profile)), language: 'en-GB' });
  const card = { clubId: 'clube-marlume', displayName: 'Nuno Lima', accountStatus: 'invited', activeLeagueIds: [] };
  await club.write('clubPlayers/nuno-card', { ...card, id: 'nuno-card' });
  await club.call('nuno', 'requestClubJoin', { clubId: 'clube-marlume' });

  const olga = await visitAs('olga', { path: '/app/admin', width: 1280, language: 'en-GB' });
  const menu = olga.locator('aside app-admin-navigation button:enabled');
  await expect(menu).toHaveCount(10, patient);
  for (const entry of await menu.all()) {
    await entry.click();
    await expect(olga.locator('app-section-loading, .skeleton:visible')).toHaveCount(0, patient);
    await expect.poll(() => untranslatedTexts(olga)).toEqual([]);
  }

  await menu.filter({ hasText: 'Players & Divisions' }).click();
  await olga.getByRole('tab', { name: 'Join requests' }).click();
  await olga.getByRole('button', { name: 'Accept' }).click();
  await expect(olga.getByRole('dialog')).toContainText('Same name', patient);
  expect(await untranslatedTexts(olga)).toEqual([]);
});
