import type { AppLanguage } from '../../core/language/app-language';
import { translateNumberedNames, translateNumberedParts } from '../../core/language/competition-label.rules';
import { withValues } from './phrase-values';
import { staticUiPhrases, translationIn } from './phrases';

/** Returns the translation of a fixed text, or undefined for an unknown text. */
export function translateStaticUiText(text: string, language: AppLanguage): string | undefined {
  const phrase = staticUiPhrases.get(text);
  return phrase && (language === 'pt-PT' ? text : translationIn(language, phrase));
}

/**
 * Translates a fixed text with its values, or generated names as in "Divisão 2 · Jornada 13". Returns any other text
 * unchanged.
 */
export function translateShownText(text: string, language: AppLanguage, values: readonly unknown[] = []): string {
  const known = translateStaticUiText(text, language);
  const shown = withValues(known ?? text, values);
  return known === undefined ? translateNumberedParts(shown, language) : translateNumberedNames(shown, language);
}
