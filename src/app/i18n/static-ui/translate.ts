import type { AppLanguage } from '../../core/language/app-language';
import { staticUiPatterns } from './patterns';
import { staticUiPhrases } from './phrases';
import { sectionWordPatterns, sectionWords } from './section-words';
import { setupOutcomePatterns, setupOutcomes } from './setup-outcomes';

const outcomes = new Map(
  Object.entries({ ...setupOutcomes, ...sectionWords }).map(([text, [enGB, esES]]) => [
    text,
    { 'en-GB': enGB, 'es-ES': esES },
  ]),
);
const patterns = [...staticUiPatterns, ...setupOutcomePatterns, ...sectionWordPatterns];

/** A known Portuguese text in another language; undefined for a text that nobody translates. */
export function translateStaticUiText(text: string, language: AppLanguage): string | undefined {
  const phrase = staticUiPhrases.get(text) ?? outcomes.get(text);
  if (phrase) return language === 'pt-PT' ? text : phrase[language];
  for (const { source, translate } of patterns) {
    const parts = source.exec(text);
    if (parts) return language === 'pt-PT' ? text : translate[language](...parts.slice(1));
  }
  return undefined;
}
