import { localKeep } from '../tools/storage';
import { normalizeAppLanguage, type AppLanguage } from './app-language';

/** Kept on this device, so that the app speaks the same language after a sign-out. */
export const preferredLanguageKey = 'tovalo-preferred-language';

/** While no user says otherwise, the app speaks as last time on this device, else as the browser does. */
export const preferredLanguage = (): AppLanguage =>
  normalizeAppLanguage(localKeep.read(preferredLanguageKey) ?? navigator.language);
