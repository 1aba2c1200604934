import type { InLanguages } from '../core/language/app-language';

const ptPT = {
  isReady: 'O que pediste está pronto.',
  open: 'Abrir',
  failedBefore: (why: string) => `Na página de onde saíste: ${why}`,
};

export const readyPageTexts: InLanguages<typeof ptPT> = {
  'pt-PT': ptPT,
  'en-GB': {
    isReady: 'What you asked for is ready.',
    open: 'Open',
    failedBefore: (why) => `On the page you left: ${why}`,
  },
  'es-ES': {
    isReady: 'Lo que pediste está listo.',
    open: 'Abrir',
    failedBefore: (why) => `En la página que has dejado: ${why}`,
  },
};
