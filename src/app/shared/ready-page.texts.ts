import type { AppLanguage } from '../core/language/app-language';

export const readyPageTexts: Readonly<Record<AppLanguage, { readonly isReady: string; readonly open: string }>> = {
  'pt-PT': { isReady: 'O que pediste está pronto.', open: 'Abrir' },
  'en-GB': { isReady: 'What you asked for is ready.', open: 'Open' },
  'es-ES': { isReady: 'Lo que pediste está listo.', open: 'Abrir' },
};
