import type { Page } from '@playwright/test';

import { expect, expectAccessible, expectAtRest, tabTo, withAnimations, test, type Club } from './club';

test.use({ contextOptions: withAnimations });

const patient = { timeout: 30_000 };

/** Gives the club long names and its leagues an extreme colour. */
async function dressUp(club: Club, primary: string): Promise<void> {
  for (const collection of ['clubAccounts', 'leagues', 'users', 'clubPlayers', 'matches']) {
    for (const { id, data } of await club.collection(collection)) {
      const renamed = JSON.parse(
        JSON.stringify(data)
          .replaceAll('Bruno Sá', 'Maximiliano Vasconcelos-Brito')
          .replaceAll('Clube Marlume', 'Clube Marlume Norte'),
      ) as object;
      const colours = collection === 'leagues' && { colors: { ...(data['colors'] as object), primary } };
      await club.write(`${collection}/${id}`, { ...renamed, ...colours });
    }
  }
}

/** Doubles the font size of every element, like a phone's text size setting. */
const doubleLetters = (page: Page): Promise<void> =>
  page.evaluate(() => {
    const all = (root: ParentNode): HTMLElement[] =>
      [...root.querySelectorAll<HTMLElement>('*')].flatMap((element) => [
        element,
        ...(element.shadowRoot ? all(element.shadowRoot) : []),
      ]);
    const elements = all(document).filter((element) => element instanceof HTMLElement);
    // Reset first, because new elements may have inherited doubled sizes.
    for (const { style } of elements) style.fontSize = '';
    const sizes = elements.map((element) => Number.parseFloat(getComputedStyle(element).fontSize));
    for (const [place, { style }] of elements.entries()) style.fontSize = `${2 * (sizes[place] ?? 0)}px`;
  });

async function expectToFit(page: Page): Promise<void> {
  await expectAtRest(page);
  await doubleLetters(page);
  const beyond = await page.evaluate(() =>
    [...document.querySelectorAll('.ion-page:not(.ion-page-hidden) .page *, dialog[open] *')]
      .filter(
        (element) =>
          !element.closest('.chips, [role=tablist]') && element.getBoundingClientRect().right > innerWidth + 1,
      )
      .map((element) => `${element.tagName} ${element.textContent.trim().slice(0, 30)}`),
  );
  expect(beyond).toEqual([]);
  await expectAccessible(page);
}

for (const primary of ['#0b0b0d', '#fdfdfd']) {
  test(`opens and closes all dialogs by keyboard, with large text and the league colour ${primary}`, async ({
    club,
    visitAs,
  }) => {
    await dressUp(club, primary);
    const page = await visitAs('ana', { width: 320 });
    const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
    const layer = page.locator('dialog:modal');
    await expect(page.getByText('Jornada 3').first()).toBeVisible(patient);
    await expectToFit(page);

    for (const name of ['Liga de Verão', 'Criar jogo', 'Jogos Abertos', /Jogo oficial/]) {
      await tabTo(page, button(name));
      await page.keyboard.press('Enter');
      await expect(layer).toBeVisible(patient);
      await expectToFit(page);
      await page.keyboard.press('Escape');
      await expect(layer).toHaveCount(0);
      await expect(button(name)).toBeFocused();
    }

    await button(/Jogo oficial/).click();
    await layer.getByRole('link', { name: 'Ver jogo' }).click();
    await expect(page.locator('app-match-court-lineup')).toBeVisible();
    await expectToFit(page);
    await tabTo(page, button('Ações'));
    await page.keyboard.press('Enter');
    await expect(page.getByRole('menuitem').first()).toBeFocused();
    await page.keyboard.press('ArrowUp');
    await expect(page.getByRole('menuitem', { name: 'Submeter resultado' })).toBeFocused();
    await expectToFit(page);
    await page.keyboard.press('Enter');
    await expect(layer).toContainText('Set 1');
    await expectToFit(page);
    await page.keyboard.press('Escape');
    await expect(layer).toHaveCount(0);
    await expect(button('Ações')).toBeFocused();

    await page.getByRole('tab', { name: 'Liga' }).click();
    await expect(page.locator('app-ranking-table')).toContainText('Vasconcelos', patient);
    await expectToFit(page);
  });
}

test('closes the open dialog on "back", and then returns to the previous page', async ({ visitAs }) => {
  const page = await visitAs('ana');
  const league = page.getByRole('tab', { name: 'Liga' });
  await league.click();
  const second = page.locator('app-standings-card').getByRole('button', { name: 'Div 2' });
  await second.click(patient);
  // A second tap on the tab keeps its state.
  await league.click();
  await page.locator('app-match-tile').first().click(patient);
  await page.getByRole('button', { name: 'Voltar' }).click();
  await expect(second).toHaveAttribute('aria-pressed', 'true');

  await page.getByRole('tab', { name: 'Home' }).click();
  const details = page.getByRole('dialog');
  await page.getByRole('button', { name: /Jogo oficial/ }).click(patient);
  await expect(details).toContainText('Campo 1');
  // The app cancels the navigation, so `goBack` never resolves.
  await page.goBack({ timeout: 1000 }).catch(() => undefined);
  await expect(details).toBeHidden();
  await expect(page).toHaveURL(/\/app\/home$/);
  await page.getByRole('button', { name: /Jogo oficial/ }).click();
  await details.getByRole('link', { name: 'Ver jogo' }).click();
  await expect(page).toHaveURL(/\/match\//);
  await expect(details).toBeHidden();
  await page.getByRole('button', { name: 'Voltar' }).click();
  await expect(page).toHaveURL(/\/app\/home$/);
});
