/*
 * Taps push notifications in a page that acts as the phone app and checks where the player ends
 * up. Both tests wait in `openApp` until the home page has settled, then call `tapPush` with the
 * data of a notification; one expects the chat to open, the other a message on an unchanged page.
 */
import type { Page } from '@playwright/test';

import { expect, test } from './club';
import { actAsPhoneApp, tapPush } from './phone-app';

const leagueId = 'liga-noturna';
const division = `${leagueId}-season-1-division-1`;

async function openApp(visitAs: (uid: string) => Promise<Page>): Promise<Page> {
  const page = await visitAs('ana');
  await actAsPhoneApp(page);
  await page.goto('/app/home');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  // The page shows cached data first, while the sign-in is restored.
  await page.waitForTimeout(3000);
  return page;
}

test('opens a tapped notification about a league that is new to the player', async ({ club, visitAs }) => {
  const path = `divisionMembers/${division}-ana`;
  const place = await club.document(path);
  // The original place is kept in `place`, so that the test can restore it later.
  await club.write(path, { ...place, leagueStatus: 'inactive' });
  const page = await openApp(visitAs);
  // The phone has slept since the player got a place in the league.
  await page.context().setOffline(true);
  // Written while the page is offline, so the tap arrives before the page can learn of the new
  // place.
  await club.write(path, place);
  const channelId = `${leagueId}__division__${division}`;
  const message = (await club.collection('messages')).find(({ data }) => data['channelId'] === channelId)!;
  const target = { leagueId, channelId, messageId: message.id, userId: 'ana' };
  await tapPush(page, { kind: 'chat_mention', category: 'chat', targetType: 'chat', ...target });
  // Reconnecting after the tap makes the app wait for the league instead of giving up at once.
  await page.context().setOffline(false);
  await expect(page.getByRole('log')).toContainText(String(message.data['text']));
});

test('explains why a tapped notification about a deleted league does not open', async ({ visitAs }) => {
  const page = await openApp(visitAs);
  const target = { leagueId: 'liga-antiga', divisionId: 'divisao', matchId: 'jogo', userId: 'ana' };
  await tapPush(page, { kind: 'substitute_released', category: 'match', targetType: 'match', ...target });
  await expect(page.locator('.toast-line')).toContainText('já não tens acesso');
  await expect(page).toHaveURL('/app/home');
});
