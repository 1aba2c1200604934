import type { AppLanguage } from '../../core/language/app-language';
import { translateNumberedNames, translateNumberedParts } from '../../core/language/competition-label.rules';
import { calendarPatterns, calendarPhrases } from './calendar.phrases';
import { staticUiPatterns } from './patterns';
import { staticUiPhrases } from './phrases';
import { translateRefusal } from './refusals';
import { sectionWordPatterns, sectionWords } from './section-words';
import { setupOutcomePatterns, setupOutcomes } from './setup-outcomes';

const outcomes = new Map(
  Object.entries({ ...setupOutcomes, ...sectionWords, ...calendarPhrases }).map(([text, [enGB, esES]]) => [
    text,
    { 'en-GB': enGB, 'es-ES': esES },
  ]),
);
const patterns = [...staticUiPatterns, ...setupOutcomePatterns, ...sectionWordPatterns, ...calendarPatterns];

/** Returns the translation of a fixed text, or undefined for an unknown text. */
export function translateStaticUiText(text: string, language: AppLanguage): string | undefined {
  const phrase = staticUiPhrases.get(text) ?? outcomes.get(text);
  if (phrase) return language === 'pt-PT' ? text : phrase[language];
  for (const { source, translate } of patterns) {
    const parts = source.exec(text);
    if (parts) return language === 'pt-PT' ? text : translate[language](...parts.slice(1));
  }
  const refusal = translateRefusal(text, language === 'pt-PT' ? 'en-GB' : language);
  return language === 'pt-PT' ? refusal && text : refusal;
}

/** Translates a fixed text, or generated names as in "Divisão 2 · Jornada 13". Returns any other text unchanged. */
export function translateShownText(text: string, language: AppLanguage): string {
  const known = translateStaticUiText(text, language);
  return known === undefined ? translateNumberedParts(text, language) : translateNumberedNames(known, language);
}
