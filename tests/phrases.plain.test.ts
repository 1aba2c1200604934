import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

import {
  Binary,
  BindingPipe,
  Conditional,
  Interpolation,
  LiteralPrimitive,
  ParenthesizedExpression,
  parseTemplate,
  tmplAstVisitAll,
  TmplAstRecursiveVisitor,
  type AST,
  type ASTWithSource,
  type TmplAstBoundAttribute,
  type TmplAstBoundText,
  type TmplAstElement,
  type TmplAstText,
} from '@angular/compiler';
import { expect, test } from 'vitest';

import { staticUiPhrases } from '../src/app/i18n/static-ui/phrases';
import { translateStaticUiText } from '../src/app/i18n/static-ui/translate';

const app = fileURLToPath(new URL('../src/app', import.meta.url));
/** Templates in these folders are in Portuguese, and a directive translates them. */
const translatedAreas = ['admin', 'platform'];
/** Attributes and component inputs whose values are visible. */
const shownAttributes =
  /^(aria-?label|placeholder|title|heading|eyebrow|(\w+L|l)abel|note|state|ribbon|before|after|question)$/i;

/** Names, examples and words that are the same in every language. */
const unchanged = [
  ...['YouTube', 'https://www.youtube.com/@clube-marlume', 'Health Check', 'Super Admin', 'Liga Admin'],
  ...['Tovalo', 'TVO-8K4M2', 'Sub'],
];
const hasWords = (text: string): boolean => /\p{L}{3}/u.test(text) && !unchanged.includes(text);
const isKnown = (text: string): boolean => translateStaticUiText(text, 'en-GB') !== undefined;

/** The possible results of an expression: `b` and `c` for `a ? b : c`. */
function outcomesOf(value: AST): readonly AST[] {
  if (value instanceof ParenthesizedExpression) return outcomesOf(value.expression);
  if (value instanceof Conditional) return [...outcomesOf(value.trueExp), ...outcomesOf(value.falseExp)];
  if (value instanceof Binary && ['||', '??'].includes(value.operation))
    return [...outcomesOf(value.left), ...outcomesOf(value.right)];
  return [value];
}

/** The literal text in an expression: " jogadores" for `count + ' jogadores'`. */
function wordsOf(value: AST): string {
  if (value instanceof LiteralPrimitive) return typeof value.value === 'string' ? value.value : '';
  if (value instanceof ParenthesizedExpression) return wordsOf(value.expression);
  if (value instanceof Conditional) return wordsOf(value.trueExp);
  return value instanceof Binary && value.operation === '+' ? wordsOf(value.left) + wordsOf(value.right) : '';
}

class PhraseVisitor extends TmplAstRecursiveVisitor {
  /** Portuguese texts without a translation. */
  readonly untranslated: string[] = [];
  readonly texts: string[] = [];

  override visitText({ value }: TmplAstText): void {
    this.say(value);
  }

  override visitElement(element: TmplAstElement): void {
    for (const { name, value } of element.attributes) {
      if (!shownAttributes.test(name)) continue;
      // A component does not translate its inputs, because they may be names.
      if (!element.name.startsWith('app-')) this.say(value);
      else if (hasWords(value)) this.untranslated.push(`${name}="${value}" without the pipe`);
    }
    super.visitElement(element);
  }

  override visitBoundText({ value }: TmplAstBoundText): void {
    const { ast } = value as ASTWithSource;
    if (!(ast instanceof Interpolation)) return;
    const around = ast.strings.join(' ').trim();
    if (/\p{L}{4}/u.test(around) && around !== 'total') this.untranslated.push(`"${around}" around a bound text`);
    for (const bound of ast.expressions) this.checkBound(bound);
  }

  override visitBoundAttribute({ name, value }: TmplAstBoundAttribute): void {
    if (shownAttributes.test(name)) this.checkBound((value as ASTWithSource).ast);
  }

  private say(text: string): void {
    const shown = text.replace(/\s+/g, ' ').trim();
    this.texts.push(shown);
    if (hasWords(shown) && !isKnown(shown)) this.untranslated.push(shown);
  }

  private checkBound(value: AST): void {
    for (const outcome of outcomesOf(value)) {
      const isPiped = outcome instanceof BindingPipe && outcome.name === 'phrase';
      for (const part of isPiped ? outcomesOf(outcome.exp) : [outcome]) {
        const words = wordsOf(part);
        if (!hasWords(words)) continue;
        if (!isPiped) this.untranslated.push(`"${words}" without the pipe`);
        else if (part instanceof LiteralPrimitive) this.say(words);
      }
    }
  }
}

const templatesIn = (area: string) =>
  readdirSync(join(app, area), { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.(html|component\.ts|page\.ts)$/.test(file))
    .map((file) => {
      const source = readFileSync(join(app, area, file), 'utf8');
      const template = file.endsWith('.html') ? source : (/template: `(.*?)`,\n/s.exec(source)?.[1] ?? '');
      const visitor = new PhraseVisitor();
      tmplAstVisitAll(visitor, parseTemplate(template, file).nodes);
      return { file, ...visitor };
    });
const templates = translatedAreas.flatMap(templatesIn);

test('has a translation for every text in the dashboard’s templates', () => {
  expect(templates.flatMap(({ file, untranslated }) => untranslated.map((text) => `${file}: ${text}`))).toEqual([]);
});

test('has no fixed texts in the players’ templates, which nothing translates', () => {
  const areas = readdirSync(app).filter((area) => !translatedAreas.includes(area));
  const fixed = areas.flatMap(templatesIn).flatMap(({ file, texts, untranslated }) => {
    const found = new Set([...texts.filter(hasWords), ...untranslated]);
    return [...found].map((text) => `${file}: ${text}`);
  });
  expect(fixed).toEqual([]);
});

/** Sentences that the code puts together from several texts. The translation is that of the whole sentence. */
const composed = /^(Calendarização iniciada|Liga apagada): /;
const isPortuguese = (text: string): boolean => /[ãõçê]|\b(do|da|uma|para)\b/i.test(text);

test('has a translation for every Portuguese sentence in the dashboard’s code', () => {
  const dashboard = join(app, 'admin');
  const untranslated = readdirSync(dashboard, { recursive: true, encoding: 'utf8' })
    .filter((file) => /(?<!\.(texts|test|fixture))\.ts$/.test(file))
    .flatMap((file) => {
      // Tables of texts and calls of `translate` have all three languages.
      const source = readFileSync(join(dashboard, file), 'utf8').replace(/\btranslate\([^)]*\)/g, '');
      const sentences = source.matchAll(/(?<!'pt-PT': )(['`])(\p{Lu}[^'`\n]+ [^'`\n]+\.)\1/gu);
      return [...sentences].map(([, , text = '']) => text.replace(/\$\{.+?\}/g, '3'));
    })
    .filter((text) => isPortuguese(text) && !composed.test(text) && !isKnown(text));
  expect(untranslated).toEqual([]);
});

/** Removes differences in spaces, ellipses, quotes, accents and final punctuation. */
const loosely = (text: string): string =>
  text
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .replace(/…|\.\.\.$/g, '...')
    .replace(/[“”]/g, '"')
    .replace(/\s+/g, ' ')
    .replace(/[.:]$/, '')
    .trim();

test('finds no text that misses its translation only by a typo', () => {
  const known = new Map([...staticUiPhrases.keys()].map((text) => [loosely(text), text]));
  const slips = templates.flatMap(({ file, texts }) =>
    texts
      .filter((text) => known.has(loosely(text)) && translateStaticUiText(text, 'pt-PT') === undefined)
      .map((text) => `${file}: "${text}" instead of "${known.get(loosely(text))}"`),
  );
  expect(slips).toEqual([]);
});
