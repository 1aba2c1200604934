import type { AppLanguage } from '../core/language/app-language';

/** The code itself, or Portuguese: a stored "en" is not "en-GB" here. */
export const exactLanguage = (language: string | null | undefined): AppLanguage =>
  language === 'en-GB' || language === 'es-ES' ? language : 'pt-PT';

/** Pages about one league speak the user's language, else the league's. */
export const pageLanguage = (
  userLanguage: string | null | undefined,
  leagueDefault: string | null | undefined,
): AppLanguage => exactLanguage(userLanguage || leagueDefault);
