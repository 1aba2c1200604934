import type { AppLanguage } from '../core/language/app-language';

/** Returns a supported language. Any other code means Portuguese, even "en". */
export const exactLanguage = (language: string | null | undefined): AppLanguage =>
  language === 'en-GB' || language === 'es-ES' ? language : 'pt-PT';

/** Pages of a league use the user's language, or else the league's. */
export const pageLanguage = (
  userLanguage: string | null | undefined,
  leagueDefault: string | null | undefined,
): AppLanguage => exactLanguage(userLanguage || leagueDefault);
