import type { InLanguages } from '../../core/language/app-language';

const ptPT = {
  closed: 'Não foi possível abrir a notificação: a liga ou o clube já não existe, ou já não tens acesso.',
};

const enGB: typeof ptPT = {
  closed: 'The notification could not be opened: its league or club no longer exists, or you no longer have access.',
};

const esES: typeof ptPT = {
  closed: 'No se pudo abrir la notificación: la liga o el club ya no existe, o ya no tienes acceso.',
};

export const pushRefusals: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
