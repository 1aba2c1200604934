import type { Page } from '@playwright/test';

import { blankPath, dateIn, expect, expectAtRest, test } from './club';

/** On this evening, each division plays a match. */
const evening = `${dateIn(3)}T18:00`;
const untilMorning = 15 * 60 * 60_000;

/** What the page says, once it has stopped changing. */
async function textOf(page: Page): Promise<string> {
  await expectAtRest(page);
  let text = '';
  await expect(async () => {
    const before = text;
    text = await page.locator('body').innerText();
    await expect(
      page.locator(':is(app-startup-splash > *, [aria-busy=true], .skeleton, app-section-loading):visible'),
    ).toHaveCount(0);
    // A count that isn't known yet is shown as a dash.
    expect(text).not.toMatch(/A carregar| –$/m);
    expect(text).toBe(before);
  }).toPass({ intervals: [400] });
  return text;
}

/** The texts of the page, with each of its tabs. */
async function textsOf(page: Page): Promise<readonly string[]> {
  const texts = [await textOf(page)];
  const tabs = page.locator('ion-content [role=tab]:visible');
  for (let place = 0; place < (await tabs.count()); place++) {
    await tabs.nth(place).click();
    texts.push(await textOf(page));
  }
  return texts.length > 1 ? texts.slice(1) : texts;
}

const match = 'liga-de-verao-season-1-division-1/match/liga-de-verao-season-1-division-1-round-3-match-1';
const sections = 'overview matches players setup structure training chat roles audit broadcasts'.split(' ');
const screens: readonly { uid: string; path: string }[] = [
  ...sections.map((section) => ({ uid: 'olga', path: `/app/admin?section=${section}` })),
  { uid: 'ana', path: '/app/home' },
  { uid: 'ana', path: '/app/league' },
  { uid: 'ana', path: `/app/league/division/${match}` },
  { uid: 'ana', path: '/app/chats' },
  { uid: 'bruno', path: '/app/aulas' },
];

for (const { uid, path } of screens) {
  test(`says the same after an open night as after a start: ${path}`, async ({ visitAs }) => {
    test.slow();
    const page = await visitAs(uid, { path: blankPath, width: 1280 });
    const start = async (): Promise<void> => {
      await page.goto(path);
      // Some tabs remember what was open in them, so both pages are visited twice.
      await textsOf(page);
    };
    await page.clock.install({ time: evening });
    await start();
    await page.clock.fastForward(untilMorning);
    const texts = await textsOf(page);
    await page.goto(blankPath);
    await start();
    expect(texts).toEqual(await textsOf(page));
  });
}

test('says in the open details of a match that it is overdue', async ({ visitAs }) => {
  const ana = await visitAs('ana', { path: blankPath });
  await ana.clock.install({ time: evening });
  await ana.goto('/app/home');
  await ana.getByRole('button', { name: /Jornada 3/ }).click();
  const details = ana.getByRole('dialog');
  await expect(details).toContainText('Agendado');
  await ana.clock.fastForward(untilMorning);
  await expect(details).toContainText('Atrasado há 12 h');
});
