import { signal } from '@angular/core';

import type { AppLanguage } from '../../core/language/app-language';
import { preferredLanguage } from '../../core/language/preferred-language';

/** What is known weighs as much as a page, and Portuguese readers hardly need it. */
const tables = signal<typeof import('./translate') | undefined>(undefined);

export async function fetchTranslations(): Promise<void> {
  tables.set(await import('./translate'));
}

/** Loads a page whose fixed texts are Portuguese. For readers of other languages it never stands without their own. */
export async function withTranslations<Page>(page: Promise<Page>): Promise<Page> {
  const [loaded] = await Promise.all([page, preferredLanguage() === 'pt-PT' || fetchTranslations()]);
  return loaded;
}

/** See `translateShownText`; the text itself as long as nothing is known yet. */
export const shownIn = (language: AppLanguage, text: string): string =>
  tables()?.translateShownText(text, language) ?? text;
