import { localKeep } from '../tools/storage';

export const appLanguages = ['pt-PT', 'en-GB', 'es-ES'] as const;
export type AppLanguage = (typeof appLanguages)[number];

/** Kept on this device, so that the app speaks the same language after a sign-out. */
export const preferredLanguageKey = 'tovalo-preferred-language';

/** Profiles, leagues and browsers name languages freely; the app speaks three. */
export function normalizeAppLanguage(language: string | null | undefined): AppLanguage {
  const code = language?.toLowerCase() ?? '';
  if (code.startsWith('en')) return 'en-GB';
  if (code.startsWith('es')) return 'es-ES';
  return 'pt-PT';
}

/** While no user says otherwise, the app speaks as last time on this device, else as the browser does. */
export const preferredLanguage = (): AppLanguage =>
  normalizeAppLanguage(localKeep.read(preferredLanguageKey) ?? navigator.language);
