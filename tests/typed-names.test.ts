import type { Page } from '@playwright/test';

import type { AppLanguage } from '../src/app/core/language/app-language';
import { translateStaticUiText } from '../src/app/i18n/static-ui/translate';
import { expect, expectAtRest, test, type Club } from './club';

/** Names that are also texts of the app's interface, which it translates. */
const typedNames: Readonly<Record<string, string>> = {
  'Bruno Sá': 'Domingo',
  'Carla Pinto': 'Sair',
  'Liga de Verão': 'Clientes',
  'Divisão 1': 'Identificador',
  'Rui Lobo': 'Suspensos',
};
const collections = [
  ...['leagues', 'users', 'clubPlayers', 'divisions', 'divisionMembers', 'matches', 'chats'],
  ...['trainingCoaches', 'trainingGroups'],
];

async function rename(club: Club): Promise<void> {
  for (const collection of collections) {
    for (const { id, data } of await club.collection(collection)) {
      const stored = JSON.stringify(data);
      const renamed = Object.entries(typedNames).reduce((text, [name, typed]) => text.replaceAll(name, typed), stored);
      if (renamed !== stored) await club.write(`${collection}/${id}`, JSON.parse(renamed) as Record<string, unknown>);
    }
  }
}

/** All texts of the page, including those for screen readers. */
const textsOn = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    const nodes = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT | NodeFilter.SHOW_ELEMENT);
    const texts: (string | null)[] = [];
    for (let node: Node | null = nodes.nextNode(); node; node = nodes.nextNode()) {
      if (!(node instanceof Element)) texts.push(node.nodeValue);
      else texts.push(...['aria-label', 'placeholder', 'title'].map((name) => (node as Element).getAttribute(name)));
    }
    return texts.map((text) => text?.replace(/\s+/g, ' ').trim() ?? '').filter((text) => text);
  });

/** Buttons that open a dialog with a name in it. */
const openers = [
  'app-coach-cards .act',
  'app-week-calendar .event',
  'app-directory-pane .actions .act',
  'app-league-row .act',
  'app-admin-chat-channel-list li button',
];

for (const language of ['en-GB', 'es-ES'] satisfies AppLanguage[]) {
  test(`translates no typed names anywhere in the dashboard in ${language}`, async ({ club, visitAs }) => {
    test.slow();
    await rename(club);
    const profile = await club.document('users/olga');
    await club.write('users/olga', { ...profile, language });
    const olga = await visitAs('olga', { path: '/app/admin', language, width: 1280 });
    const sections = olga.locator('aside app-admin-navigation button:enabled');
    await expect(sections.first()).toBeVisible({ timeout: 30_000 });

    const dialog = olga.locator('dialog.app-dialog:visible');
    const read = new Set<string>();
    const coming = olga.locator(':is(app-section-loading, app-list-loading, .skeleton, [aria-busy=true]):visible');
    const readPage = async () => {
      await expect(coming).toHaveCount(0, { timeout: 30_000 });
      await expectAtRest(olga);
      for (const text of await textsOn(olga)) read.add(text);
    };
    for (const section of await sections.all()) {
      await section.click();
      await expect(section).toHaveAttribute('aria-current', 'page');
      await readPage();
      const tabs = olga.locator('app-admin-section-tabs').first().getByRole('tab');
      for (const tab of [...(await tabs.all()), undefined]) {
        await tab?.click();
        if (tab) await expect(tab).toHaveAttribute('aria-selected', 'true');
        await readPage();
        for (const opener of openers) {
          const button = olga.locator(opener).first();
          if (!(await button.isVisible())) continue;
          await button.click();
          await expect(dialog).toBeVisible();
          await readPage();
          await olga.keyboard.press('Escape');
          await expect(dialog).toBeHidden();
        }
      }
    }

    const texts = [...read];
    const typed = Object.values(typedNames);
    const inThisLanguage = (text: string) => translateStaticUiText(text, language) ?? text;
    expect(typed.filter((name) => !texts.some((text) => text.includes(name)))).toEqual([]);
    const translated = typed.map(inThisLanguage).filter((name) => !typed.includes(name));
    expect(texts.filter((text) => translated.some((name) => text.includes(name)))).toEqual([]);
    // All other texts are translated.
    expect(texts.filter((text) => !typed.includes(text) && inThisLanguage(text) !== text)).toEqual([]);
  });
}
