import type { AppLanguage, InLanguages } from '../../core/language/app-language';
import { isAfterMidnight } from './match-time.rules';

const nights: InLanguages<(day: string) => string> = {
  'pt-PT': (day) => `noite de ${day}`,
  'en-GB': (day) => `night of ${day}`,
  'es-ES': (day) => `noche del ${day}`,
};
/** A match after midnight belongs to the day before: "noite de quinta, 24/12" for one that starts on Friday at 00:30. */
export const dayOfStart = (day: string, start: string | undefined, language: AppLanguage): string =>
  start && isAfterMidnight(start) ? nights[language](day) : day;
