import { safeLocalStorage } from '../tools/storage';
import { normalizeAppLanguage, type AppLanguage } from './app-language';

export const preferredLanguageKey = 'tovalo-preferred-language';

/**
 * The last language of the app on this device, or else that of the browser. Works without injection, unlike
 * `AppLanguageService`.
 */
export const preferredLanguage = (): AppLanguage =>
  normalizeAppLanguage(safeLocalStorage.read(preferredLanguageKey) ?? navigator.language);
