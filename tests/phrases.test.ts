import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

import { expect, test } from '@playwright/test';

import { staticUiPhrases } from '../src/app/i18n/static-ui/phrases';
import { translateStaticUiText } from '../src/app/i18n/static-ui/translate';

const translatedAreas = ['admin', 'platform'].map((area) =>
  fileURLToPath(new URL(`../src/app/${area}`, import.meta.url)),
);

/** What two texts share that differ by a space, an ellipsis, a quote, an accent or a last stop only. */
const loosely = (text: string): string =>
  text
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .replace(/…|\.\.\.$/g, '...')
    .replace(/[“”]/g, '"')
    .replace(/\s+/g, ' ')
    .replace(/[.:]$/, '')
    .trim();

/** The fixed texts and translated attributes of a template, as the page shows them. */
function textsOf(template: string): string[] {
  const markup = template.replace(/<!--[\s\S]*?-->/g, '');
  const texts = [
    ...markup.matchAll(/>([^<>{}@]+)</g),
    ...markup.matchAll(/\s(?:aria-label|placeholder|title)="([^"]+)"/g),
  ];
  return texts.map(([, text = '']) => text.replace(/&amp;/g, '&').replace(/\s+/g, ' ').trim()).filter((text) => text);
}

test('No text of the dashboard falls out of the phrase table by a slip', () => {
  const known = new Map([...staticUiPhrases.keys()].map((text) => [loosely(text), text]));
  const slips = translatedAreas.flatMap((area) =>
    readdirSync(area, { recursive: true, encoding: 'utf8' })
      .filter((file) => /\.(html|component\.ts|page\.ts)$/.test(file))
      .flatMap((file) => textsOf(readFileSync(join(area, file), 'utf8')).map((text) => ({ file, text })))
      .filter(({ text }) => known.has(loosely(text)) && translateStaticUiText(text, 'pt-PT') === undefined)
      .map(({ file, text }) => `${file}: "${text}" instead of "${known.get(loosely(text))}"`),
  );
  expect(slips).toEqual([]);
});
