export const appLanguages = ['pt-PT', 'en-GB', 'es-ES'] as const;
export type AppLanguage = (typeof appLanguages)[number];
export type InLanguages<T> = Readonly<Record<AppLanguage, T>>;

/** Each language in its own words. */
export const languageNames: InLanguages<string> = {
  'pt-PT': 'Português',
  'en-GB': 'English',
  'es-ES': 'Español',
};

/** Maps any language tag to a supported language. */
export function normalizeAppLanguage(language: string | null | undefined): AppLanguage {
  const code = language?.toLowerCase().slice(0, 2);
  return appLanguages.find((known) => known.slice(0, 2) === code) ?? 'pt-PT';
}
