import type { Locator, Page } from '@playwright/test';

import { asleep, expect, expectAccessible, expectAtRest, test } from './club';
import { accept, matchPath, played, season } from './match-page';

const other = `${season}-division-2`;

/** The browser's own setting, as somebody leaves it who reads with twice the usual letters. */
async function doubleLetters(page: Page): Promise<void> {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Page.setFontSizes', { fontSizes: { standard: 32, fixed: 26 } });
}

/** What is wider than the screen, and words that go on in the next line. Rows of leagues and filters are pushed sideways. */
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
    // An address may break anywhere.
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

/** Where the focus is, and what is wrong with that place. */
function lookAtFocus(): { isBack?: boolean; fault?: string } {
  const control = document.activeElement as HTMLElement;
  // Between the last control and the first stands the browser itself.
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

/** Goes through the page with the tab key alone: it reaches everything, in sight and large enough for a thumb. */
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

const nameOneself = async (page: Page) => {
  await page.getByRole('button', { name: 'Criar conta' }).first().click();
  await page.getByLabel('Nome', { exact: true }).fill('Inês Prata');
  await page.getByLabel('Email').fill('ines@clube.test');
  for (const field of await page.locator('input[type=password]').all()) await field.fill('Padel2026');
};

/** Where each of these people comes through, one place after the other. */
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
      'the sign-up': nameOneself,
      'the verification': async (page) => {
        await page.locator('button[type=submit]').first().click();
        await page.waitForURL('**/verify-email**');
      },
    },
  },
  {
    who: 'somebody invited',
    path: '/invite/tvo8k4m2?invite=segredo',
    places: { 'the invitation': (page) => expect(page.getByText('TVO-8K4M2')).toBeVisible() },
  },
  {
    who: 'somebody without a club',
    uid: 'nuno',
    places: {
      'the club search': async (page) => {
        await page.waitForURL('**/select-league?discover=1');
        await expect(page.getByRole('button', { name: 'Pedir entrada' }).first()).toBeVisible();
      },
    },
  },
  {
    who: 'somebody who is asked about a result',
    uid: 'filipe',
    path: `/app/league/division/${other}/match/${other}-round-2-match-1`,
    places: { 'the match': (page) => expect(accept(page)).toBeVisible() },
  },
  {
    who: 'somebody whose match waits for its result',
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
        // The most that there can be.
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
        // Until its page has come, the league is still there.
        await expect(page.locator('app-profile [data-ready]')).toBeVisible();
      },
    },
  },
];

for (const { who, uid, path = '/', places } of ways) {
  test(`${who} with letters twice as large on 320 px, and a keyboard, gets everywhere`, async ({ visit }) => {
    const page = await visit(asleep, { width: 320, uid });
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

test('a conversation on 320 px keeps all its buttons in sight, with letters twice as large too', async ({
  visitAs,
}) => {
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

test('whoever types a result has each pair above its own fields, which stay where they are', async ({ visit }) => {
  const page = await visit(asleep, { uid: 'ana' });
  const fields = page.getByRole('spinbutton', { name: 'Set 1 · ' });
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
  await fields.first().fill('6');
  await expect(page.getByText('Existem alterações pendentes por guardar.')).toBeVisible();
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

test('what waits for a club’s admins has its words on 320 px, with letters twice as large', async ({ visit }) => {
  const page = await visit(asleep, { width: 320, uid: 'olga' });
  await doubleLetters(page);
  await page.goto('/app/admin');
  await expect(page.locator('app-health-card').first()).toBeVisible({ timeout: 40_000 });
  await expectAccessible(page);
  expect(await page.evaluate(findMisfits)).toEqual([]);
  await page.getByRole('button', { name: 'Navegação' }).click();
  await page.getByRole('button', { name: /^Jogos/ }).click();
  await expect(page.getByRole('button', { name: 'Confirmar já' })).toBeVisible({ timeout: 40_000 });
  expect(await page.evaluate(findMisfits)).toEqual([]);
});
