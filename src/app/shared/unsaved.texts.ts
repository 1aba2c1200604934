import type { AppLanguage } from '../core/language/app-language';

export const unsavedTexts: Readonly<Record<AppLanguage, string>> = {
  'pt-PT': 'Existem alterações pendentes por guardar.',
  'en-GB': 'There are pending changes to save.',
  'es-ES': 'Hay cambios pendientes por guardar.',
};

export const discardTexts: Readonly<Record<AppLanguage, string>> = {
  'pt-PT': 'Descartar',
  'en-GB': 'Discard',
  'es-ES': 'Descartar',
};
