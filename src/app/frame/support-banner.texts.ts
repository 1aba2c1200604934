import type { InLanguages } from '../core/language/app-language';

const ptPT = {
  supportMode: 'Modo de suporte',
  end: 'Terminar suporte',
  ending: 'A terminar...',
  failed: 'Não foi possível terminar a sessão. Tenta novamente.',
};

export type SupportBannerTexts = typeof ptPT;

const enGB: SupportBannerTexts = {
  supportMode: 'Support mode',
  end: 'End support',
  ending: 'Ending...',
  failed: 'Could not end the session. Try again.',
};

const esES: SupportBannerTexts = {
  supportMode: 'Modo de soporte',
  end: 'Finalizar soporte',
  ending: 'Finalizando...',
  failed: 'No se pudo cerrar la sesión. Inténtalo de nuevo.',
};

export const supportBannerTexts: InLanguages<SupportBannerTexts> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
