import { localKeep } from '../tools/storage';
import { normalizeAppLanguage, type AppLanguage } from './app-language';

export const preferredLanguageKey = 'tovalo-preferred-language';

/** For signed-out users: the last language on this device, or that of the browser. */
export const preferredLanguage = (): AppLanguage =>
  normalizeAppLanguage(localKeep.read(preferredLanguageKey) ?? navigator.language);
