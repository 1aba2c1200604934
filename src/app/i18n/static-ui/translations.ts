import { signal } from '@angular/core';

import type { AppLanguage } from '../../core/language/app-language';
import { inNumber } from '../../core/language/plural.rules';
import { preferredLanguage } from '../../core/language/preferred-language';
import { withValues, type Phrase } from './phrase-values';

/** Loaded on demand: the tables are as large as a page, and Portuguese users hardly need them. */
const tables = signal<typeof import('./translate') | undefined>(undefined);

export async function fetchTranslations(): Promise<void> {
  tables.set(await import('./translate'));
}

/** Loads a page with fixed Portuguese texts, together with the translations if the user needs them. */
export async function withTranslations<Page>(page: Promise<Page>): Promise<Page> {
  const [loaded] = await Promise.all([page, preferredLanguage() === 'pt-PT' || fetchTranslations()]);
  return loaded;
}

/** Translates a text with `translateShownText`, as soon as the translations are loaded. */
export function shownIn(language: AppLanguage, phrase: Phrase, ...added: readonly unknown[]): string {
  const [text, ...own] = typeof phrase === 'string' ? [phrase] : phrase;
  return textIn(language, text, [...own, ...added]);
}

/** The same for any text of a template, which may have no translation. */
export function textIn(language: AppLanguage, text: string, values: readonly unknown[] = []): string {
  return inNumber(tables()?.translateShownText(text, language, values) ?? withValues(text, values));
}
