import { appLanguages, type AppLanguage, type InLanguages } from '../core/language/app-language';

/** Returns a supported language. Any other code means Portuguese, even "en". */
export const exactLanguage = (language: string | null | undefined): AppLanguage =>
  appLanguages.find((known) => known === language) ?? 'pt-PT';

/** The text with the name of each language. */
export const languageLabels = {
  'pt-PT': 'languagePortugueseLabel',
  'en-GB': 'languageEnglishLabel',
  'es-ES': 'languageSpanishLabel',
} as const satisfies InLanguages<string>;

/** Pages of a league use the user's language, or else the league's. */
export const pageLanguage = (
  userLanguage: string | null | undefined,
  leagueDefault: string | null | undefined,
): AppLanguage => exactLanguage(userLanguage || leagueDefault);
