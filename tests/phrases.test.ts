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
  const markup = template.replace(/<!--[\s\S]*?-->|@let [^;]*;/g, '');
  const texts = [
    ...markup.matchAll(/>([^<>{}@]+)</g),
    ...markup.matchAll(/\s(?:aria-label|ariaLabel|placeholder|title|heading|eyebrow|closeLabel)="([^"]+)"/g),
  ];
  return texts
    .map(([, text = '']) => text.replace(/&amp;/g, '&').replace(/&#64;/g, '@').replace(/\s+/g, ' ').trim())
    .filter((text) => text);
}

const filesOf = (area: string): string[] =>
  readdirSync(area, { recursive: true, encoding: 'utf8' }).filter((file) =>
    /\.(html|component\.ts|page\.ts)$/.test(file),
  );

/** The same in every language: names, examples, and a few words that stay as they are. */
const unchanged = [
  'YouTube',
  'https://www.youtube.com/@clube-marlume',
  'responsavel@clube.pt',
  'nome@plataforma.pt',
  'Health Check',
  'Super Admin',
  'Liga Admin',
];

test('Every fixed text of the dashboard has its form in each language', () => {
  const templateOf = (file: string, source: string) =>
    file.endsWith('.html') ? source : (/template: `(.*?)`,\n/s.exec(source)?.[1] ?? '');
  const missing = translatedAreas.flatMap((area) =>
    filesOf(area).flatMap((file) =>
      textsOf(templateOf(file, readFileSync(join(area, file), 'utf8')))
        .filter((text) => /\p{L}{3}/u.test(text.replace(/&\w+;/g, '')) && !unchanged.includes(text))
        .filter((text) => translateStaticUiText(text, 'en-GB') === undefined)
        .map((text) => `${file}: ${text}`),
    ),
  );
  expect(missing).toEqual([]);
});

test('No text of the dashboard falls out of the phrase table by a slip', () => {
  const known = new Map([...staticUiPhrases.keys()].map((text) => [loosely(text), text]));
  const slips = translatedAreas.flatMap((area) =>
    filesOf(area)
      .flatMap((file) => textsOf(readFileSync(join(area, file), 'utf8')).map((text) => ({ file, text })))
      .filter(({ text }) => known.has(loosely(text)) && translateStaticUiText(text, 'pt-PT') === undefined)
      .map(({ file, text }) => `${file}: "${text}" instead of "${known.get(loosely(text))}"`),
  );
  expect(slips).toEqual([]);
});
