import type { InLanguages } from '../core/language/app-language';

export const unsavedTexts: InLanguages<string> = {
  'pt-PT': 'Existem alterações pendentes por guardar.',
  'en-GB': 'There are pending changes to save.',
  'es-ES': 'Hay cambios pendientes por guardar.',
};

export const discardTexts: InLanguages<string> = {
  'pt-PT': 'Descartar',
  'en-GB': 'Discard',
  'es-ES': 'Descartar',
};
