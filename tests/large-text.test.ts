import type { Locator, Page } from '@playwright/test';

import { blankPath, expect, expectAccessible, expectAtRest, test } from './club';
import { accept, matchPath, played, season } from './match-page';

const other = `${season}-division-2`;

/** Doubles the font size in the browser's settings. */
async function doubleLetters(page: Page): Promise<void> {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Page.setFontSizes', { fontSizes: { standard: 32, fixed: 26 } });
}

/** Runs in the page: finds broken words, and text wider than the screen. Ignores rows that scroll horizontally. */
function findMisfits(): string[] {
  const misfits: string[] = [];
  const layer = [...document.querySelectorAll('dialog:modal')].at(-1);
  const texts = document.createTreeWalker(layer ?? document.body, NodeFilter.SHOW_TEXT);
  for (let text = texts.nextNode(); text; text = texts.nextNode()) {
    const parent = text.parentElement;
    if (
      !parent?.checkVisibility() ||
      parent.closest(
        '.visually-hidden, ion-header, app-league-topbar, ion-tab-bar, table, app-league-choice, app-queue-panel .tabs',
      )
    )
      continue;
    // Email addresses may break anywhere.
    for (const { 0: word, index } of (text.textContent ?? '').matchAll(/(?<![\w@.])\p{L}{2,}(?![\w@.]*@|\w)/gu)) {
      const range = document.createRange();
      range.setStart(text, index);
      range.setEnd(text, index + word.length);
      const lines = [...range.getClientRects()].filter(({ width }) => width > 0);
      if (new Set(lines.map(({ top }) => Math.round(top))).size > 1) misfits.push(`${word} is broken`);
      if (lines.some(({ left, right }) => left < 0 || right > window.innerWidth)) misfits.push(`${word} sticks out`);
    }
  }
  for (const button of (layer ?? document.body).querySelectorAll('.button, .round')) {
    const { left, right } = button.getBoundingClientRect();
    if (button.checkVisibility() && (left < 0 || right > window.innerWidth))
      misfits.push(`${button.textContent} sticks out`);
    const words = document.createRange();
    words.selectNodeContents(button);
    const written = words.getBoundingClientRect();
    if (button.checkVisibility() && written.width > 0 && (written.left < left || written.right > right))
      misfits.push(`${button.textContent} is wider than its button`);
  }
  for (const count of document.querySelectorAll('.count-badge, .row .count')) {
    const range = document.createRange();
    range.selectNodeContents(count);
    const [figure, box] = [range.getBoundingClientRect(), count.getBoundingClientRect()];
    const edge = count.closest('ion-tab-button')?.getBoundingClientRect().right ?? window.innerWidth;
    if (figure.height > box.height || figure.width > box.width || box.right > edge + 1) {
      misfits.push(`the count ${count.textContent} is cut`);
    }
  }
  return misfits;
}

/** Runs in the page: checks whether the focused control is visible and large enough. */
function lookAtFocus(): { isBack?: boolean; fault?: string } {
  const control = document.activeElement as HTMLElement;
  // After the last control, the focus leaves the page before it returns to the first one.
  if (control === document.body) return {};
  if ('reached' in control.dataset) return { isBack: true };
  control.dataset['reached'] = '';
  if (control.matches('dialog, ion-tab-button')) return {};
  const name = control.getAttribute('aria-label') ?? control.textContent?.trim();
  const target = control.closest('label') ?? control;
  const { x, y, width, height } = target.getBoundingClientRect();
  const isHit = (up: number) => {
    const hit = document.elementFromPoint(x + width / 2, y + height / 2 - up);
    return hit !== null && (target.contains(hit) || hit.contains(target));
  };
  if (!isHit(0)) return { fault: `${name} is out of sight` };
  const isSmall = target.matches('.button.small') ? height < 36 : height < 43.5;
  return isSmall || width < 43.5 ? { fault: `${name} is ${width} × ${height}` } : {};
}

/** Presses Tab through the page, and expects to reach every control, each one visible and large enough to tap. */
async function walk(page: Page): Promise<void> {
  await page.evaluate(() => {
    for (const { dataset } of document.querySelectorAll<HTMLElement>('[data-reached]')) delete dataset['reached'];
  });
  const faults: string[] = [];
  for (let step = 0; step < 60; step++) {
    await page.keyboard.press('Tab');
    const { isBack, fault } = await page.evaluate(lookAtFocus);
    if (fault) faults.push(fault);
    if (isBack) break;
  }
  expect(faults).toEqual([]);
  const controls = 'button:enabled, a[href], input:enabled:not([type=file], [readonly])';
  const missed = await page.evaluate((selector) => {
    const pages = [...document.querySelectorAll('ion-content')].filter((place) => place.checkVisibility());
    const top = document.querySelector('dialog:modal') ?? pages.at(-1);
    return [...(top?.querySelectorAll<HTMLElement>(selector) ?? [])]
      .filter((control) => control.checkVisibility() && control.tabIndex >= 0 && !('reached' in control.dataset))
      .map((control) => control.outerHTML.slice(0, 120));
  }, controls);
  expect(missed).toEqual([]);
}

const fillSignUp = async (page: Page) => {
  await page.getByRole('button', { name: 'Criar conta' }).first().click();
  await page.getByLabel('Nome', { exact: true }).fill('Inês Prata');
  await page.getByLabel('Email').fill('ines@clube.test');
  for (const field of await page.locator('input[type=password]').all()) await field.fill('Padel2026');
};

/** The pages that each kind of user visits, in this order. */
const ways: readonly {
  readonly who: string;
  readonly uid?: string;
  readonly path?: string;
  readonly places: Readonly<Record<string, (page: Page) => Promise<unknown>>>;
}[] = [
  {
    who: 'a visitor',
    path: '/auth/login',
    places: {
      'the sign-in': (page) => expect(page.locator('input[type=email]')).toBeVisible(),
      'the sign-up': fillSignUp,
      'the verification': async (page) => {
        await page.locator('button[type=submit]').first().click();
        await page.waitForURL('**/verify-email**');
      },
    },
  },
  {
    who: 'an invited person',
    path: '/invite/tvo8k4m2?invite=segredo',
    places: { 'the invitation': (page) => expect(page.getByText('TVO-8K4M2')).toBeVisible() },
  },
  {
    who: 'a user without a club',
    uid: 'nuno',
    places: {
      'the club search': async (page) => {
        await page.waitForURL('**/select-league?discover=1');
        await expect(page.getByRole('button', { name: 'Pedir entrada' }).first()).toBeVisible();
      },
    },
  },
  {
    who: 'a player who has to confirm a result',
    uid: 'filipe',
    path: `/app/league/division/${other}/match/${other}-round-2-match-1`,
    places: { 'the match': (page) => expect(accept(page)).toBeVisible() },
  },
  {
    who: 'a player who has to submit a result',
    uid: 'ana',
    path: matchPath(played),
    places: { 'the match': (page) => expect(page.getByRole('button', { name: 'Submeter resultado' })).toBeVisible() },
  },
  {
    who: 'a player',
    uid: 'ana',
    places: {
      'the home page': (page) => expect(page.locator('app-results-card')).toContainText('6-4 · 6-3'),
      'the league': async (page) => {
        await page.locator('#tab-button-league').click();
        await expect(page.locator('app-division-leaders-card')).toContainText('Ana Reis');
        // "99+" is the longest text that a badge can show.
        for (const count of await page.locator('.count-badge:visible').all()) {
          await count.evaluate((badge) => (badge.textContent = '99+'));
        }
      },
      'the inbox': async (page) => {
        await page.getByRole('button', { name: 'Abrir notificações' }).click();
        await expect(page.getByRole('button', { name: 'Fechar notificações' })).toBeVisible();
      },
      'the profile': async (page) => {
        await page.keyboard.press('Escape');
        await page.locator('#tab-button-profile').click();
        // The league page stays visible until the profile is loaded.
        await expect(page.locator('app-profile [data-ready]')).toBeVisible();
      },
    },
  },
];

for (const { who, uid, path = '/', places } of ways) {
  test(`shows all content and controls to ${who}, with double font size on 320 px`, async ({ visit }) => {
    const page = await visit(blankPath, { width: 320, uid });
    await doubleLetters(page);
    await page.goto(path);
    for (const [place, open] of Object.entries(places)) {
      await test.step(place, async () => {
        await open(page);
        await expect(page.locator('.app-brand__loading:visible')).toHaveCount(0);
        await expectAccessible(page);
        expect(await page.evaluate(findMisfits)).toEqual([]);
        await walk(page);
      });
    }
  });
}

test('keeps all buttons of a conversation visible on 320 px, also with double font size', async ({ visitAs }) => {
  const page = await visitAs('ana', { width: 320 });
  await page.locator('#tab-button-chats').click();
  await page.getByRole('button', { name: /Geral/ }).click();
  const controls = page.locator('app-conversation-header button, app-composer button');
  const expectInSight = async () => {
    await expect(page.getByText('Alguém quer treinar').last()).toBeVisible();
    for (const control of await controls.all()) await expect(control).toBeInViewport({ ratio: 1 });
  };
  await expectInSight();
  await page.getByRole('button', { name: 'Informação da conversa' }).click();
  const about = page.getByRole('dialog', { name: 'Geral' });
  await expect(about).toContainText('Participantes');
  await page.keyboard.press('Escape');
  await expect(about).toBeHidden();
  await doubleLetters(page);
  await expectInSight();
  await expectAccessible(page);
});

test('shows each pair above its score fields, which do not move while the user types', async ({ visit }) => {
  const page = await visit(blankPath, { uid: 'ana' });
  const fields = page.getByRole('textbox', { name: 'Set 1 · ' });
  const boxOf = async (found: Locator) => (await found.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  const expectPairsAbove = async () => {
    for (const [place, pair] of ['Ana / Carla', 'Bruno / Duarte'].entries()) {
      const [name, field] = [await boxOf(page.getByText(pair, { exact: true }).last()), await boxOf(fields.nth(place))];
      expect(Math.abs(name.x + name.width / 2 - field.x - field.width / 2), pair).toBeLessThan(2);
      expect(name.y + name.height, pair).toBeLessThan(field.y);
    }
  };
  await page.goto(`${matchPath(played)}?focus=submit`);
  await expect(fields.first()).toBeVisible();
  await expectAtRest(page);
  await expectPairsAbove();
  const { y } = await boxOf(fields.first());
  await expect(page.getByText('Sem alterações pendentes.')).toBeHidden();
  await fields.first().fill('6');
  await expect(page.getByText('Existem alterações pendentes por guardar.')).toBeVisible();
  expect((await boxOf(fields.first())).y).toBe(y);
  await fields.first().fill('9');
  await fields.last().click();
  await expect(fields.first()).toHaveAccessibleDescription('De 0 a 7.');
  expect((await boxOf(fields.first())).y).toBe(y);

  await page.setViewportSize({ width: 320, height: 844 });
  await doubleLetters(page);
  await page.goto(`${matchPath(played)}?focus=submit`);
  await expect(fields.first()).toBeVisible();
  await expectAtRest(page);
  await expectPairsAbove();
  await expectAccessible(page);
  expect(await page.evaluate(findMisfits)).toEqual([]);
});

test('shows the dashboard’s pending items on 320 px with double font size', async ({ visit }) => {
  const page = await visit(blankPath, { width: 320, uid: 'olga' });
  await doubleLetters(page);
  await page.goto('/app/admin');
  await expect(page.locator('app-health-card').first()).toBeVisible({ timeout: 40_000 });
  await expectAccessible(page);
  expect(await page.evaluate(findMisfits)).toEqual([]);
  await page.getByRole('button', { name: 'Navegação' }).click();
  await page.getByRole('button', { name: /^Jogos/ }).click();
  await expect(page.getByRole('button', { name: 'Confirmar já' })).toBeVisible({ timeout: 40_000 });
  expect(await page.evaluate(findMisfits)).toEqual([]);
  const names = page.locator('app-match-players .player .one-line');
  const cutOff = await names.evaluateAll((all) => all.filter((name) => name.scrollWidth > name.clientWidth).length);
  expect(cutOff).toBe(0);
});

test('shows a typed message in the chosen font size', async ({ visit }) => {
  const page = await visit(blankPath, { uid: 'ana' });
  await doubleLetters(page);
  await page.goto('/app/chats?channelId=liga-de-verao__division__liga-de-verao-season-1-division-1');
  await expect(page.getByRole('textbox', { name: 'Escreve mensagem' })).toHaveCSS('font-size', '32px');
});

test('shows in forced colours which page and which options are chosen', async ({ visitAs }) => {
  const page = await visitAs('ana');
  await page.emulateMedia({ forcedColors: 'active' });
  const borderOf = (element: Locator) => element.evaluate((shown) => getComputedStyle(shown).borderWidth);
  const tab = (name: string) => page.locator('ion-tab-button', { hasText: name });
  expect(await borderOf(tab('Home'))).not.toBe(await borderOf(tab('Liga')));
  await page.getByRole('button', { name: 'Criar jogo' }).click();
  const option = (name: string) => page.getByRole('button', { name });
  expect(await borderOf(option('M1'))).not.toBe(await borderOf(option('M2')));
});
